namespace Authoring.Myology;

/// <summary>A round spot on the surface of a leaf.</summary>
internal readonly record struct Dab(string Leaf, Vector3 Place, Vector3 Normal, float Radius);

/// <summary>
/// Where a muscle arises or inserts: strokes that are set down on the surface of some bones, so that they stay on a bone that is
/// resculpted, and the spot among them where the pin stands.
/// </summary>
internal sealed record Attachment(bool IsInsertion, string[] Leaves, Dab[][] Strokes, Dab Pin)
{
    /// <summary>In millimetres: what lies nearer to the middle of the body has no mirror image.</summary>
    public const float Midline = 12;

    /// <summary>In millimetres: a point that lies farther from its bones was not meant for them, or they have moved.</summary>
    private const float Reach = 45;

    /// <summary>Dabs to a radius, so that the border of a stroke looks straight.</summary>
    private const float Density = 2.5f;

    public IEnumerable<Dab> Dabs => Strokes.SelectMany(stroke => stroke);

    /// <summary>
    /// Reads "bones | x,y,z,r x,y,z! / x,y,z": "/" begins a stroke, "!" marks the pin, and a radius holds until the next.
    /// </summary>
    public static Attachment Read(BlockLine line, Specimen body, string side, string sex)
    {
        if (line.Items('|') is not [string bones, string course])
            throw line.Fault("needs \"bones | points\"");
        string[] leaves = body.Leaves([line with { Value = bones }], side, sex);
        var strokes = new List<Dab[]>();
        (Dab? pin, float radius) = (null, 0);
        foreach (string stroke in Numbers.Parts(course, '/'))
        {
            var knots = new List<Dab>();
            foreach (string word in Numbers.Parts(stroke, ' '))
            {
                float[] numbers = NumbersOf(line, word.TrimEnd('!'));
                radius = numbers.Length == 4 ? numbers[3] : radius > 0 ? radius : throw line.Fault("needs a radius at its first point");
                Vector3 point = Specimen.OnSide(numbers.VectorAt(0), side);
                Dab dab = SetDown(body, leaves, point, radius) ?? throw line.Fault($"has the point {word}, which lies on none of {bones}");

                // These hold the muscle where it is, which may be well above the bone.
                knots.Add(line.Name is Muscle.Sling or Muscle.Fascia ? dab with { Place = point } : dab);
                pin = word.EndsWith('!') ? knots[^1] : pin;
            }
            strokes.Add([knots[0], .. knots.Zip(knots.Skip(1)).SelectMany(span => Between(body, leaves, span.First, span.Second))]);
        }
        return new Attachment(line.Name == Muscle.Insertion, leaves, [.. strokes], pin ?? strokes[0][strokes[0].Length / 2]);
    }

    private static float[] NumbersOf(BlockLine line, string word) =>
        word.Split(',') is { Length: 3 or 4 } parts && parts.All(part => float.TryParse(part, out _))
            ? Array.ConvertAll(parts, Numbers.Single)
            : throw line.Fault($"has \"{word}\" in place of x,y,z or x,y,z,radius");

    private static IEnumerable<Dab> Between(Specimen body, string[] leaves, Dab from, Dab to)
    {
        float length = Vector3.Distance(from.Place, to.Place);
        int steps = (int)MathF.Ceiling(length * Density / MathF.Min(from.Radius, to.Radius));
        for (int step = 1; step < steps; step++)
        {
            // The straight way over a hump leads through the bone, and would come out on the far side of a thin one.
            float share = (float)step / steps, arch = length * 0.25f * share * (1 - share);
            Vector3 above = Vector3.Lerp(from.Place, to.Place, share) + Vector3.Lerp(from.Normal, to.Normal, share) * arch;
            if (SetDown(body, leaves, above, float.Lerp(from.Radius, to.Radius, share)) is { } dab)
                yield return dab;
        }
        yield return to;
    }

    private static Dab? SetDown(Specimen body, string[] leaves, Vector3 point, float radius)
    {
        (Dab? nearest, float reach) = (null, Reach);
        foreach (string leaf in leaves)
        {
            if (body.TreeOf(leaf).Nearest(point, reach) is not { Facet: var facet } footing)
                continue;
            List<SurfacePoint> points = body.SurfaceOf(leaf).Points;
            Vector2 shares = facet.SharesNearest(point);
            Vector3 normal = points[facet.Corners.A].Normal * (1 - shares.X - shares.Y)
                + points[facet.Corners.B].Normal * shares.X + points[facet.Corners.C].Normal * shares.Y;
            (nearest, reach) = (new Dab(leaf, facet.At(shares), normal.Unit(), radius), MathF.Abs(footing.Height));
        }
        return nearest;
    }
}
