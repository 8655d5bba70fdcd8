namespace Courses;

/// <summary>relations.tsv and levels.tsv: what lies before, beside and above what, and at which vertebra.</summary>
public sealed class Relations(Anatomy body)
{
    /// <summary>In millimetres: by so much one thing must lie beyond another, and so near two things meet.</summary>
    private const float Clear = 0.5f, Touch = 4;

    /// <summary>In millimetres above and below the body of a vertebra: its discs count with it.</summary>
    private const float Disc = 8;

    /// <summary>In millimetres: the part of a course that counts as lying at a section.</summary>
    private const float SlabThickness = 20;

    private static readonly Dictionary<string, Vector3> Directions = new()
    {
        ["front to back"] = Vector3.UnitY,
        ["medial to lateral"] = Vector3.UnitX,
        ["top to bottom"] = -Vector3.UnitZ,
    };

    public IEnumerable<string> Broken() =>
        from table in new (string Name, Func<TableRow, int, string, string?> Check)[] { ("relations", CheckOrder), ("levels", CheckLevel) }
        from row in body.Tables.Rows(table.Name)
        from side in row["side"] switch { "L" => [1], "R" => [-1], _ => new[] { 1, -1 } }
        let faults = from sex in new[] { "male", "female" } where row["sex"] == "" || row["sex"] == sex select table.Check(row, side, sex)
        from fault in faults.OfType<string>().Take(1)
        select $"{row["place"]}, {(side > 0 ? "L" : "R")}: {fault}";

    /// <summary>The places, on the left side, at which a row speaks of a leaf.</summary>
    public static ILookup<BodyPart, Bounds> PlacesByLeaf(BodyTables tables) => (
        from row in tables.Rows("relations")
        let at = Numbers.Group(row["at"], 4)
        let size = new Vector3(2 * at[3]).WithElement(AxisOf(row), SlabThickness)
        from leaf in tables.Leaves(row["order"].Replace('>', '|'))
        select (Leaf: leaf, Slab: Bounds.Around(at.VectorAt(0), size))).ToLookup(place => place.Leaf, place => place.Slab);

    private static int AxisOf(TableRow row) => "xyz".IndexOf(row["cut"], StringComparison.Ordinal);

    /// <summary>In a section through the place, the middles of the structures follow one another.</summary>
    private string? CheckOrder(TableRow row, int side, string sex)
    {
        float[] at = Numbers.Group(row["at"], 4);
        Vector3 flip = new(side, 1, 1), centre = at.VectorAt(0) * flip, direction = Directions[row["from"]] * flip;
        int axis = AxisOf(row);
        (string Name, float Place) before = ("", float.MinValue);
        foreach (string name in Numbers.Parts(row["order"], '>'))
        {
            Vector3[] outline = [.. SurfacesOf(name, side, sex).SelectMany(surface => Section(surface, axis, centre[axis])).Where(point => Vector3.Distance(point, centre) < at[3])];
            if (outline.Length == 0)
                return $"{name} is not there";
            float place = (outline.Min(point => Vector3.Dot(point, direction)) + outline.Max(point => Vector3.Dot(point, direction))) / 2;
            if (place < before.Place + Clear)
                return $"from {row["from"]}, {before.Name} should come before {name}, but is {before.Place - place:0.0} mm beyond it";
            before = (name, place);
        }
        return null;
    }

    /// <summary>Two structures meet at the height of a vertebra.</summary>
    private string? CheckLevel(TableRow row, int side, string sex)
    {
        var other = new RayTree(Surface.Join(SurfacesOf(row["meets"], side, sex)));
        float[] heights = [.. SurfacesOf(row["what"], side, sex).SelectMany(Samples).Where(point => other.Nearest(point, Touch) is not null).Select(point => point.Z).Order()];
        if (heights.Length == 0)
            return $"{row["what"]} does not meet {row["meets"]}";
        float height = row["taken"] switch { "top" => heights[^1], "bottom" => heights[0], _ => heights[heights.Length / 2] };

        // The front of a vertebra is its body.
        float[] span = [.. SurfacesOf(row["vertebra"], side, sex).SelectMany(bone => bone.Points.OrderBy(point => point.Position.Y).Take(bone.Points.Count / 8)).Select(point => point.Position.Z)];
        return height > span.Min() - Disc && height < span.Max() + Disc ? null : $"it lies at z = {height:0}, and {row["vertebra"]} from {span.Min():0} to {span.Max():0}";
    }

    /// <summary>A name without a side stands for the leaf of this side, if there is one.</summary>
    private IEnumerable<Surface> SurfacesOf(string names, int side, string sex)
    {
        BodyPart[] leaves = [.. body.Tables.Leaves(names).Where(leaf => leaf.Sex == sex || leaf.Sex == BodyPart.BothSexes)];
        BodyPart[] own = Array.FindAll(leaves, leaf => leaf.Side != (side > 0 ? "R" : "L"));
        return body.Shapes.Where(shape => (own.Length > 0 ? own : leaves).Contains(shape.Part)).Select(shape => shape.Surface);
    }

    private static IEnumerable<(Vector3 From, Vector3 To)> Edges(Surface surface) =>
        surface.Triangles.SelectMany(t => new[] { (t.A, t.B), (t.B, t.C), (t.C, t.A) }).Select(edge => (surface.At(edge.Item1), surface.At(edge.Item2)));

    private static IEnumerable<Vector3> Section(Surface surface, int axis, float level) => Edges(surface)
        .Where(edge => edge.From[axis] < level && edge.To[axis] >= level)
        .Select(edge => Vector3.Lerp(edge.From, edge.To, (level - edge.From[axis]) / (edge.To[axis] - edge.From[axis])));

    /// <summary>Points along the edges, since those of a straight tube are long.</summary>
    private static IEnumerable<Vector3> Samples(Surface surface) =>
        from edge in Edges(surface)
        let steps = 1 + (int)(Vector3.Distance(edge.From, edge.To) / Touch)
        from step in Enumerable.Range(0, steps)
        select Vector3.Lerp(edge.From, edge.To, (float)step / steps);
}
