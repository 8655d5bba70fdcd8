namespace Courses;

/// <summary>passages.tsv and covers.tsv: what runs through what in life, and what runs under what.</summary>
public sealed class Passages(BodyTables tables, string table, string column)
{
    private readonly ILookup<BodyPart, (HashSet<BodyPart> Through, float Length)> byTube = tables.Rows(table).AsParallel().AsOrdered()
        .Select(row => Read(tables, row, column)).ToArray()
        .SelectMany(passage => passage.Tubes, (passage, tube) => (Tube: tube, passage.Through, passage.Length))
        .ToLookup(entry => entry.Tube, entry => (entry.Through, entry.Length));

    /// <summary>For how many millimetres a tube may lie in another structure: infinite where it belongs there.</summary>
    public float Allowed(BodyPart tube, BodyPart other) =>
        byTube[tube].Where(passage => passage.Through.Contains(other)).Select(passage => passage.Length).DefaultIfEmpty(0).Max();

    /// <summary>Whether any row speaks of it.</summary>
    public bool Know(BodyPart tube) => byTube.Contains(tube);

    private static (HashSet<BodyPart> Tubes, HashSet<BodyPart> Through, float Length) Read(BodyTables tables, TableRow row, string column)
    {
        try
        {
            return (tables.Leaves(row["what"]), tables.Leaves(row[column]), row.Float("mm", float.PositiveInfinity));
        }
        catch (FormatException fault)
        {
            throw new FormatException($"{row.Where}: {fault.Message}", fault);
        }
    }
}
