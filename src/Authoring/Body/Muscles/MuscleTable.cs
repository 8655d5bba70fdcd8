/*
 * Turns the table rows of a muscle into one surface. Build cuts the rows, kept in table order,
 * into pieces, makes each a belly or a sheet of fibres, lays it on the surfaces that its first row
 * names, and appends it to the whole. BedOf lists the labels without building anything.
 */
namespace Authoring.Body.Muscles;

/// <summary>Reads muscles.tsv. A row that gives a mesh begins a piece; those after it are its further fibres.</summary>
public sealed class MuscleTable(IReadOnlyList<TableRow> rows)
{
    private static readonly string[] Columns = ["mesh_mm", "pinch", "lies_on", "tendon", "fibre"];

    private readonly ILookup<string, TableRow> muscles = rows.ToLookup(row => row["id"]);

    public bool Has(string id) => muscles.Contains(id);

    public string TextOf(string id) => string.Join('\t', muscles[id].SelectMany(row => Columns.Select(column => row[column])));

    /// <summary>The labels of all that a muscle lies on.</summary>
    public IEnumerable<string> BedOf(string id) => muscles[id].SelectMany(Bed).Distinct();

    /// <summary><paramref name="surfaceOf"/> gives all that goes by a label.</summary>
    public Surface Build(string id, Func<string, IEnumerable<Surface>> surfaceOf)
    {
        var whole = new Surface();
        // An id without rows skips the loop and gives an empty surface.
        for (TableRow[] rest = [.. muscles[id]]; rest.Length > 0;)
        {
            TableRow head = rest[0];
            // The head is taken whatever its mesh_mm holds, so each turn uses up at least one row
            // and the loop ends. Cells that are filled, empty, empty, filled give pieces of three
            // rows and one.
            TableRow[] piece = [head, .. rest.Skip(1).TakeWhile(row => row["mesh_mm"] == "")];
            rest = rest[piece.Length..];
            var spacing = new Vector2(Numbers.Group(head["mesh_mm"], 2));
            if (spacing.X < 1 || spacing.Y < 1)
                throw new FormatException($"{head.Where}: a mesh cannot be finer than a millimetre.");
            // Only the head's lies_on counts here, while BedOf gathers the labels of all rows. The
            // query is lazy, and either branch below runs it once.
            IEnumerable<Surface> bed = Bed(head).SelectMany(surfaceOf);
            whole.Append(Words(head) is ["belly", .. string[] sections]
                ? new Belly(sections, head["tendon"], piece[1..].Select(Face)).LayOn([.. bed.Select(solid => new RayTree(solid))], spacing)
                : Sheet(piece, spacing, Surface.Join(bed)));
        }
        return whole;
    }

    private static Surface Sheet(TableRow[] piece, Vector2 spacing, Surface bed)
    {
        Fascicle[] fibres = [.. piece.Select(row => new Fascicle(row["fibre"], row["tendon"]))];
        var loft = new Loft(fibres, spacing, piece[0]["pinch"] == "" ? 1 : piece[0].Float("pinch"));
        // The pins come from the first fibre alone. An empty bed is passed on as null, not as a
        // tree without triangles.
        return new Flesh(loft.Grid(), fibres[0].Pins).LayOn(bed.Triangles.Count > 0 ? new RayTree(bed) : null);
    }

    private static (Vector3, string) Face(TableRow row) => Words(row) is ["face", string toward]
        ? (Numbers.Triple(toward), row["tendon"])
        : throw new FormatException($"{row.Where}: only faces may follow a belly.");

    private static string[] Words(TableRow row) => Numbers.Parts(row["fibre"], ' ');

    private static string[] Bed(TableRow row) => Numbers.Parts(row["lies_on"], '|');
}
