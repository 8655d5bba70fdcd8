namespace Authoring.Body.Geometry;

/// <summary>The last twigs of a vessel that is drawn only as far as it has a name, and would end in a thorn.</summary>
public static class Twigs
{
    /// <summary>In radii of a short vessel's end: how far from the end each begins, and how long it is.</summary>
    private static readonly (float From, float Length)[] Plan = [(6, 9), (14, 12), (25, 15)];

    /// <summary>Its course as shares of its length, along its stem and away from it, and its radius as a share of its stem's.</summary>
    private static readonly (float Along, float Away, float Radius)[] Course =
        [(-0.1f, 0, 0.6f), (0.2f, 0.05f, 0.6f), (0.47f, 0.2f, 0.5f), (0.7f, 0.42f, 0.42f), (0.96f, 0.58f, 0.3f)];

    /// <summary>In radii: how much of the end tells how the vessel bends.</summary>
    private const float Lookout = 40;

    /// <summary>As a share of the vessel's length: the stretch at its end that has twigs.</summary>
    private const float Crown = 0.5f;

    /// <summary>The share of their vessel's bend that twigs have: they end on what it lies on, neither in the air nor deep in it.</summary>
    private const float Grip = 0.85f;

    private const int FewestSteps = 8;

    /// <summary>A vessel that is longer than so many radii has larger twigs, up to so many times.</summary>
    private const float Short = 80, Largest = 2;

    /// <param name="tube">Its loose end comes first.</param>
    public static IEnumerable<Knot[]> Of(Knot[] tube)
    {
        Knot[] steps = AxisLine.Of(tube).Steps;
        if (steps.Length < FewestSteps)
            yield break;
        float radius = tube[0].HalfSize.X;
        float[] along = new float[steps.Length];
        for (int i = 1; i < along.Length; i++)
            along[i] = along[i - 1] + Vector3.Distance(steps[i - 1].Place, steps[i].Place);
        float unit = radius * Math.Clamp(along[^1] / (Short * radius), 1, Largest);
        int StepAt(float distance) => Math.Clamp(Array.FindIndex(along, place => place >= distance), 1, steps.Length - 2);

        // A vessel that lies on something bends with it, so that its twigs stay there when they part across the bend and bend as it does.
        int far = StepAt(MathF.Min(Lookout * radius, along[^1] * 0.98f)), middle = StepAt(along[far] / 2);
        Vector3 bend = steps[0].Place + steps[far].Place - 2 * steps[middle].Place, hollow = bend / MathF.Pow(along[far] / 2, 2);
        int side = 1;
        foreach ((float from, float length) in Plan)
        {
            if (from * unit > Crown * along[^1])
                yield break;
            Knot root = steps[StepAt(from * unit)];
            Vector3 heading = (steps[StepAt(from * unit - radius)].Place - steps[StepAt(from * unit + radius)].Place).Unit();
            Vector3 away = Vector3.Cross(heading, bend);
            away = side * (away.Length() > 1e-3f * along[far] ? away.Unit() : heading.AnyPerpendicular());
            side = -side;
            yield return [.. Course.Select(step => (step.Radius, Way: (heading * step.Along + away * step.Away) * (length * unit))).Select(step => new Knot(
                root.Place + step.Way + hollow * (Grip / 2 * step.Way.LengthSquared()), new Vector2(step.Radius * root.HalfSize.X)))];
        }
    }
}
