namespace Courses;

/// <summary>
/// What it costs one station of a course to lie near a neighbour, which it now clears by <paramref name="height"/>. A true passage is cheap,
/// unless the course <paramref name="overstays"/> its length. What it runs through within a station or two must cost as much as a longer way.
/// </summary>
public readonly struct Hindrance(Neighbour neighbour, float radius, float height, bool overstays, bool cuts)
{
    /// <summary>A station that costs no more than this is left in peace: it nestles against something.</summary>
    public const float Tolerated = 0.8f;

    private const float CrossingCost = 3, CostPerDepth = 0.6f, DeepestFelt = 4, Reach = 14;

    /// <summary>The fat under the skin, in millimetres, and what each one deeper costs.</summary>
    private const float Subcutis = 3, CostUnderSubcutis = 0.2f;

    /// <summary>What belongs in an organ or canal is kept there.</summary>
    private readonly bool isHome = float.IsInfinity(neighbour.Allowed);

    private readonly float weight = neighbour switch
    {
        { Allowed: float.PositiveInfinity } => 0.3f,
        { Allowed: > 0 } when !overstays => 0.1f,
        { Other: Course } when cuts => 10,
        { Other: Course or Outside or { Family: not null } } => 2,
        { Other.Part.Tissue: "bone" or "tooth" or "cartilage" } => 2.5f,
        _ => 1,
    };

    private float Clearance => isHome ? MathF.Min(radius, -height) : radius + (neighbour.Other is Outside ? Outside.Room : 0.2f);

    /// <summary>From this height on nothing is paid. Under its cover a tube pays for depth too.</summary>
    private float Free => neighbour.IsCover ? float.PositiveInfinity : Clearance;

    /// <summary>Places are those of the original; <paramref name="moved"/> tells how far from the station this one is.</summary>
    public float CostAt(Vector3 place, float moved) => IsOutOfReach(moved) ? 0 : Cost(HeightAt(place, neighbour.IsCover ? Reach : Clearance + DeepestFelt));

    public Vector3 PushAt(Vector3 place, float moved)
    {
        if (IsOutOfReach(moved))
            return default;
        Vector3 there = neighbour.Course.Reflect(place);
        Footing footing = neighbour.Other.At(there, Clearance + DeepestFelt);
        float sign = isHome ? -1 : 1, sunk = Clearance - sign * footing.Height;
        if (sunk <= 0)
            return default;
        Vector3 way = neighbour.Other is Outside outside ? outside.Inward(there) : sign * footing.Outward;
        return (neighbour.Course.Original is null ? way : way.Mirrored()) * (MathF.Min(sunk, Clearance + 1) * MathF.Min(weight, 1.5f));
    }

    /// <summary>Adds the cost of each place around a station. One height answers for all places that are nearer to it than the surface is.</summary>
    public void AddCosts(Vector3 station, Vector3[] offsets, float[] costs)
    {
        (Vector3 Offset, float Height) known = (default, isHome ? -height : height);
        for (int k = 0; k < costs.Length; k++)
        {
            if (float.IsInfinity(costs[k]) || IsOutOfReach(offsets[k].Length()))
                continue;
            float away = Vector3.Distance(offsets[k], known.Offset);
            if (known.Height - away > Free)
                continue;
            if (known.Height + away > -DeepestFelt)
                known = (offsets[k], HeightAt(station + offsets[k], Reach));
            costs[k] += Cost(known.Height);
        }
    }

    private bool IsOutOfReach(float moved) => (isHome ? -height : height) - moved >= Free;

    private float HeightAt(Vector3 place, float reach) => neighbour.Other.At(neighbour.Course.Reflect(place), reach).Height * (isHome ? -1 : 1);

    private float Cost(float above)
    {
        float sunk = Math.Clamp(1 - above / MathF.Max(Clearance, 0.1f), 0, 1), depth = Math.Clamp(-above, 0, DeepestFelt);
        return weight * (sunk * sunk + CrossingCost * Numbers.Ease(0, -neighbour.Lowest, depth) + CostPerDepth * depth)
            + (neighbour.IsCover ? CostUnderSubcutis * MathF.Max(above - radius - Subcutis, 0) : 0);
    }
}
