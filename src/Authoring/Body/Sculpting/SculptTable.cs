using System.Collections.Concurrent;
using static Authoring.Body.Geometry.Numbers;

namespace Authoring.Body.Sculpting;

/// <summary>
/// Reads the tables in sculpt/. A row without a tool carries on the form of the row above. A name that is no work here is
/// looked for in <paramref name="borrowed"/>.
/// </summary>
public sealed class SculptTable(IReadOnlyList<TableRow> rows, SculptTable? borrowed = null)
{
    private readonly ILookup<string, TableRow> works = rows.ToLookup(row => row["work"]);
    private readonly ConcurrentDictionary<string, Lazy<Sculpture>> made = [];

    /// <summary>All that decides the works that are borrowed.</summary>
    public string BorrowedText => string.Concat(rows.SelectMany(Used).Distinct().Where(work => !Has(work)).Select(work => TextOf(work)));

    public static SculptTable Read(string folder, SculptTable? borrowed = null) =>
        new(Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*.tsv").Order().SelectMany(path => Table.Read(path).Rows)] : [], borrowed);

    public bool Has(string work) => works.Contains(work);

    public Sculpture this[string work] => Has(work)
        ? made.GetOrAdd(work, _ => new(() => new Sculpture([.. Strokes(work)]))).Value
        : borrowed?[work] ?? throw new FormatException($"There is no work \"{work}\".");

    /// <summary>The work of which a leaf says that it is a share, if any.</summary>
    public string? WholeOf(string work) => works[work].FirstOrDefault(row => row["tool"] == "share")?["form"];

    /// <summary>Whether a leaf has joints, the faces of which are painted from near.</summary>
    public bool HasJoints(string work) => works[work].Any(row => row["tool"] is "meet" or "fit");

    /// <summary>Whether a leaf says that the organ of which it is a share is never opened.</summary>
    public bool StaysWhole(string work) => works[work].Any(row => row["tool"] == "share" && row["amount"] != "");

    /// <summary>All that decides a work, with the works that it uses.</summary>
    public string TextOf(string work, params string[] users) => users.Contains(work)
        ? throw new FormatException($"\"{work}\" is made of itself.")
        : !Has(work) ? borrowed?.TextOf(work) ?? ""
        : string.Concat(works[work].Select(row =>
            $"{row["tool"]}|{row["soft"]}|{row["amount"]}|{row["form"]}|{row["within"]}|{row["fade"]}\n"
            + string.Concat(Used(row).Select(used => TextOf(used, [.. users, work])))));

    private static string[] Used(TableRow row) => [row["form"].Split(' ')[0], row["within"].Split(' ')[0]];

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

    private Form ReadForm(string text) => Parts(text, ' ') switch
    {
        [] => new ZoneForm(Zone.Parse("")),
        ["ball", string centre, string halfAxes] => new BallForm(Triple(centre), Triple(halfAxes), default),
        ["ball", string centre, string halfAxes, string turns] => new BallForm(Triple(centre), Triple(halfAxes), Triple(turns)),
        ["limb", .. string[] points] => new LimbForm(Groups(points, 4)),
        ["shell", .. string[] points] => new ShellForm(Array.ConvertAll(points, Padded)),
        ["outline", [>= 'x' and <= 'z' and char axis], string range, .. string[] points] when Group(range, 2) is var ends =>
            new OutlineForm(axis - 'x', ends[0], ends[1], Groups(points, 2)),
        ["zone", string planes] => new ZoneForm(Zone.Parse(planes)),
        ["box", string centre, string halfSize, string rounding, .. string[] turns] =>
            Placed(new BoxForm(Triple(halfSize), Numbers.Single(rounding)), [centre, .. turns]),
        ["strap", string wide, .. string[] points] => new StrapForm(Triple(wide), Groups(points, 5)),
        ["stack", .. string[] sections] => new StackForm(Groups(sections, 7)),
        ["plate", .. string[] points] => new PlateForm(
            [.. points.TakeWhile(word => word != "/").Select(Padded)], [.. points.SkipWhile(word => word != "/").Skip(1).Select(Padded)]),
        ["wedge", string apex, .. string[] corners] => new WedgeForm(Triple(apex), Array.ConvertAll(corners, Triple)),
        ["lumps", ..] => new LumpsForm(Figure.Parse(text["lumps".Length..])),
        [string work, "at", _, ..] and [_, _, .. string[] placing] => Placed(this[work], placing),
        [string work, "around", string part] => this[work].Around(this[part]),
        [string work] => this[work],
        _ => throw new FormatException($"\"{text}\" is neither a known form nor a work."),
    };

    private static PlacedForm Placed(Form form, string[] words) =>
        new(form, Triple(words[0]), Triple(words.ElementAtOrDefault(1) ?? "0,0,0"), Triple(words.ElementAtOrDefault(2) ?? "1,1,1"));

    /// <summary>Up to four numbers; those left out are zero.</summary>
    private static Vector4 Padded(string text) => new([.. Parts(text, ',').Select(Numbers.Single), 0, 0, 0, 0]);
}

/// <summary>A work that is not read until it is needed. Its text changes whenever its shape does.</summary>
public sealed record WorkText(SculptTable Table, string Name)
{
    public Sculpture Parse() => Table[Name];

    public override string ToString() => Table.TextOf(Name);
}
