namespace Authoring.Body.Muscles;

/// <summary>One drawn fibre of a muscle, from origin to insertion: its underside, its thickness, and where it is tendon.</summary>
public sealed class Fascicle
{
    private const int StepsInSpan = 8;
    private const char Pin = '!';

    private readonly Vector4[] curve;
    private readonly float[] lengths;

    /// <summary>Points are x,y,z,thickness; tendons are from,to as shares of the length.</summary>
    public Fascicle(string points, string tendons)
    {
        Vector4[] knots = [.. Numbers.Parts(points, ' ').Select(point => new Vector4(Numbers.Group(point.TrimEnd(Pin), 4)))];
        if (knots.Length < 2)
            throw new FormatException("A fibre needs two points.");
        Vector3[] places = Numbers.Curve(Array.ConvertAll(knots, knot => knot.AsVector3()), StepsInSpan, closed: false);
        float Thickness(int i) => float.Lerp(knots[i / StepsInSpan].W, knots[(i + StepsInSpan - 1) / StepsInSpan].W, Numbers.Ease(-2, StepsInSpan + 2, i % StepsInSpan));
        curve = [.. places.Select((place, i) => new Vector4(place, Thickness(i)))];
        lengths = new float[curve.Length];
        for (int i = 1; i < curve.Length; i++)
            lengths[i] = lengths[i - 1] + Vector3.Distance(places[i - 1], places[i]) + 1e-4f;
        Pins = (Numbers.Parts(points, ' ')[0].EndsWith(Pin), points.EndsWith(Pin));
        Stretches = new Stretches(tendons);
    }

    public Stretches Stretches { get; }

    /// <summary>The ends that stay where they are drawn, whatever lies beside them.</summary>
    public (bool Origin, bool Insertion) Pins { get; }

    public bool IsTendon(int stretch) => Stretches.IsTendon(stretch);

    public float Length(int stretch) => (Stretches.ShareAt(stretch, 1) - Stretches.ShareAt(stretch, 0)) * lengths[^1];

    /// <summary>Place and thickness at a share of a stretch.</summary>
    public Vector4 At(int stretch, float share)
    {
        float length = Stretches.ShareAt(stretch, share) * lengths[^1];
        int i = Math.Max(1, Array.FindIndex(lengths, reached => reached >= MathF.Min(length, lengths[^1])));
        return Vector4.Lerp(curve[i - 1], curve[i], (length - lengths[i - 1]) / (lengths[i] - lengths[i - 1]));
    }
}
