namespace Authoring.Body;

/// <summary>The cross-section of a muscle along its length. Where it has thinned out toward an end, the muscle is tendon.</summary>
public sealed class MuscleProfile
{
    private const int Stations = 48;

    private readonly Vector3 axis;
    private readonly float start, length;
    private readonly float[] girths = new float[Stations + 1];

    public MuscleProfile(Surface piece)
    {
        axis = LongAxis(piece);
        start = piece.Points.Min(point => Vector3.Dot(point.Position, axis));
        length = piece.Points.Max(point => Vector3.Dot(point.Position, axis)) - start;

        // The cut through a closed surface is as large as the shadow that everything before it throws along the axis.
        foreach (Triangle triangle in piece.Triangles)
        {
            float[] at = [Station(piece.At(triangle.A)), Station(piece.At(triangle.B)), Station(piece.At(triangle.C))];
            Array.Sort(at);
            float shadow = -Vector3.Dot(piece.AreaNormal(triangle), axis);
            for (int i = 0; i <= Stations; i++)
                girths[i] += shadow * ShareBefore(i, at[0], at[1], at[2]);
        }
        GreatestGirth = girths.Max();

        // A waist between two bellies stays flesh.
        int belly = Array.IndexOf(girths, GreatestGirth);
        for (int i = 1; i < belly; i++)
            girths[i] = MathF.Max(girths[i], girths[i - 1]);
        for (int i = Stations - 1; i > belly; i--)
            girths[i] = MathF.Max(girths[i], girths[i + 1]);
    }

    /// <summary>In square millimetres.</summary>
    public float GreatestGirth { get; }

    /// <summary>The direction in which the surface spreads most.</summary>
    public static Vector3 LongAxis(Surface piece)
    {
        (Vector3 Place, float Area)[] patches = [.. piece.Triangles.Select(t => (piece.Centre(t), piece.AreaNormal(t).Length()))];
        Vector3 middle = patches.Aggregate(Vector3.Zero, (sum, patch) => sum + patch.Place * patch.Area) / patches.Sum(patch => patch.Area);
        Vector3 axis = (patches.MaxBy(patch => Vector3.DistanceSquared(patch.Place, middle)).Place - middle).Unit();
        for (int round = 0; round < 12; round++)
        {
            Vector3 spread = default;
            foreach ((Vector3 place, float area) in patches)
                spread += (place - middle) * (Vector3.Dot(place - middle, axis) * area);
            axis = spread.Unit();
        }
        return axis;
    }

    /// <summary>How far a point is tendon, in a muscle whose thickest piece has the given girth.</summary>
    public float Tendon(Vector3 point, float bellyGirth)
    {
        float station = Math.Clamp(Station(point), 0, Stations - 0.001f);
        float girth = float.Lerp(girths[(int)station], girths[(int)station + 1], station % 1);

        // Short muscles are fleshy to their ends, and no tendon is thicker than a thumb.
        float threshold = MathF.Min(0.36f * bellyGirth, 240);
        return Numbers.Ease(threshold * 0.9f, threshold * 0.72f, girth) * Numbers.Ease(30, 80, length);
    }

    private float Station(Vector3 point) => (Vector3.Dot(point, axis) - start) / length * Stations;

    /// <summary>How much of a triangle lies before a station, its corners lying at three stations in rising order.</summary>
    private static float ShareBefore(float station, float first, float middle, float last) =>
        station <= first ? 0
        : station >= last ? 1
        : station <= middle ? (station - first) * (station - first) / ((middle - first) * (last - first))
        : 1 - (last - station) * (last - station) / ((last - middle) * (last - first));
}
