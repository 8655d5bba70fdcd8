namespace Authoring.Body.Muscles;

/// <summary>A point on the underside of a muscle.</summary>
public record struct FleshPoint(Vector3 Place, float Thickness, bool IsTendon);

/// <summary>Fills the room between drawn fibres with a grid whose rows follow the borders of the tendons, which keeps them crisp.</summary>
public sealed class Loft(Fascicle[] fibres, Vector2 spacing, float pinch)
{
    /// <summary>A belly rises from its tendon over this many times its thickness.</summary>
    private const float Rise = 2.2f;

    public FleshPoint[][] Grid()
    {
        Fascicle first = fibres[0];
        if (fibres.Length < 2 || fibres.Any(fibre => !fibre.Stretches.IsLike(first.Stretches)))
            throw new FormatException("A piece needs two fibres or more, with tendons in the same order.");
        (int Stretch, float Share)[] rows = [.. Enumerable.Range(0, first.Stretches.Count).SelectMany(Rows), (first.Stretches.Count - 1, 1)];
        Vector4[][] drawn = Array.ConvertAll(rows, row => Array.ConvertAll(fibres, fibre => Point(fibre, row.Stretch, row.Share)));
        float[] columns = Columns(drawn);
        return [.. rows.Select((row, i) => Array.ConvertAll(columns, column =>
            Between(drawn[i], column, first.IsTendon(row.Stretch) || row.Share == 0 && first.IsTendon(row.Stretch - 1))))];
    }

    /// <summary>Rows of flesh crowd toward the ends of a belly, where it is rounded.</summary>
    private IEnumerable<(int, float)> Rows(int stretch)
    {
        bool isTendon = fibres[0].IsTendon(stretch);
        float length = fibres.Average(fibre => fibre.Length(stretch));
        int count = length == 0 ? 0 : (int)MathF.Ceiling(length / spacing.Y) + (isTendon ? 0 : 2);
        return Enumerable.Range(0, count).Select(i => (float)i / count)
            .Select(share => (stretch, float.Lerp(share, Numbers.Ease(0, 1, share), isTendon ? 0.3f : 0.75f)));
    }

    private Vector4 Point(Fascicle fibre, int stretch, float share)
    {
        Vector4 point = fibre.At(stretch, share);
        float length = fibre.Length(stretch), rise = MathF.Min(length / 2, Rise * point.W) + 1e-3f;
        float Swelling(int neighbour, float distance) => fibre.IsTendon(neighbour) ? MathF.Sin(MathF.Min(1, distance / rise) * MathF.PI / 2) : 1;
        float swelling = fibre.IsTendon(stretch) ? 0 : Swelling(stretch - 1, share * length) * Swelling(stretch + 1, (1 - share) * length);
        return point with { W = point.W * float.Lerp(pinch, 1, swelling) };
    }

    /// <summary>Counted in fibres. One more column beside each edge rounds it.</summary>
    private float[] Columns(Vector4[][] drawn)
    {
        var columns = new List<float>();
        for (int span = 0; span < fibres.Length - 1; span++)
        {
            int count = (int)MathF.Ceiling(drawn.Max(row => (row[span] - row[span + 1]).AsVector3().Length()) / spacing.X);
            columns.AddRange(Enumerable.Range(0, count).Select(i => span + (float)i / count));
        }
        columns.Add(fibres.Length - 1);
        return [0, columns[1] * 0.27f, .. columns[1..^1], float.Lerp(columns[^1], columns[^2], 0.27f), columns[^1]];
    }

    private static FleshPoint Between(Vector4[] row, float column, bool isTendon)
    {
        int i = Math.Min((int)column, row.Length - 2);
        Vector3 place = Numbers.OnCurve(Array.ConvertAll(row, point => point.AsVector3()), column);

        // Thickness arches over the thicker fibre instead of coming to a ridge.
        (float thin, float thick, float share) = row[i].W < row[i + 1].W ? (row[i].W, row[i + 1].W, column - i) : (row[i + 1].W, row[i].W, i + 1 - column);
        return new FleshPoint(place, float.Lerp(thin, thick, share * (2 - share)), isTendon);
    }
}
