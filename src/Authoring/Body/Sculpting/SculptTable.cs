using System.Collections.Concurrent;

namespace Authoring.Body.Sculpting;

/// <summary>Reads the tables in sculpt/. A row without a tool carries on the form of the row above.</summary>
public sealed class SculptTable(IReadOnlyList<TableRow> rows)
{
    private readonly ILookup<string, TableRow> works = rows.ToLookup(row => row["work"]);
    private readonly ConcurrentDictionary<string, Lazy<Sculpture>> made = [];

    public bool Has(string work) => works.Contains(work);

    public Sculpture this[string work] => Has(work)
        ? made.GetOrAdd(work, _ => new(() => new Sculpture([.. Strokes(work)]))).Value
        : throw new FormatException($"There is no work \"{work}\".");

    /// <summary>All that decides a work, with the works that it uses.</summary>
    public string TextOf(string work, params string[] users) => users.Contains(work)
        ? throw new FormatException($"\"{work}\" is made of itself.")
        : string.Concat(works[work].Select(row =>
            $"{row["tool"]}|{row["soft"]}|{row["amount"]}|{row["form"]}|{row["within"]}|{row["fade"]}\n"
            + TextOf(row["form"], [.. users, work]) + TextOf(row["within"], [.. users, work])));

    private IEnumerable<Stroke> Strokes(string work)
    {
        TableRow[] own = [.. works[work]];
        return own.Index().Where(entry => entry.Item["tool"] != "").Select(entry => Read(entry.Item,
            string.Join(' ', own.Skip(entry.Index + 1).TakeWhile(row => row["tool"] == "").Prepend(entry.Item).Select(row => row["form"]))));
    }

    private Stroke Read(TableRow row, string form)
    {
        try
        {
            Tool tool = Enum.TryParse(row["tool"], ignoreCase: true, out Tool known) ? known : throw new FormatException($"\"{row["tool"]}\" is no tool.");
            Form? within = row["within"] == "" ? null : ReadForm(row["within"]);
            return new Stroke(tool, ReadForm(form), Padded(row["soft"]).X, ReadAmount(tool, row["amount"]), within, Padded(row["fade"]).X);
        }
        catch (FormatException fault)
        {
            throw new FormatException($"{row.Where}: {fault.Message}", fault);
        }
    }

    private static Vector4 ReadAmount(Tool tool, string text) => tool != Tool.Paint ? Padded(text)
        : text is ['#', .. { Length: 8 } digits] && Convert.FromHexString(digits) is var bytes ? new Vector4(bytes[0], bytes[1], bytes[2], bytes[3]) / 255
        : throw new FormatException($"\"{text}\" should be a colour #RRGGBBAA.");

    private Form ReadForm(string text) => Numbers.Parts(text, ' ') switch
    {
        [] => new ZoneForm(Zone.Parse("")),
        ["ball", string centre, string halfAxes] => new BallForm(Triple(centre), Triple(halfAxes), default),
        ["ball", string centre, string halfAxes, string turns] => new BallForm(Triple(centre), Triple(halfAxes), Triple(turns)),
        ["limb", .. string[] points] => new LimbForm(Array.ConvertAll(points, point => Numbers.Group(point, 4))),
        ["shell", .. string[] points] => new ShellForm(Array.ConvertAll(points, Padded)),
        ["outline", [>= 'x' and <= 'z' and char axis], string range, .. string[] points] when Numbers.Group(range, 2) is var ends =>
            new OutlineForm(axis - 'x', ends[0], ends[1], Array.ConvertAll(points, point => Numbers.Group(point, 2))),
        ["zone", string planes] => new ZoneForm(Zone.Parse(planes)),
        [string work] => this[work],
        _ => throw new FormatException($"\"{text}\" is no ball, limb, shell, outline, zone or work."),
    };

    private static Vector3 Triple(string text) => Numbers.Group(text, 3).VectorAt(0);

    /// <summary>Up to four numbers; those left out are zero.</summary>
    private static Vector4 Padded(string text) => new([.. Numbers.Parts(text, ',').Select(Numbers.Single), 0, 0, 0, 0]);
}

/// <summary>A work that is not read until it is needed. Its text changes whenever its shape does.</summary>
public sealed record WorkText(SculptTable Table, string Name)
{
    public Sculpture Parse() => Table[Name];

    public override string ToString() => Table.TextOf(Name);
}
