namespace Authoring.Models;

/// <summary>A tube as it is drawn from near, in steps along its axis.</summary>
public sealed record DrawnTube(TubePath Path)
{
    public Knot[] Steps { get; } = AxisLine.Of(Path.Knots).Steps;

    public Bounds Extent { get; } = Path.Knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(knot.Place)).Grown(Path.Knots.Max(knot => knot.HalfSize.X));

    public bool IsRing => Steps[0].Place == Steps[^1].Place;

    public Knot NearestTo(Vector3 place) => Steps.MinBy(step => Vector3.DistanceSquared(step.Place, place));

    /// <summary>How far outside its wall a place lies; negative within.</summary>
    public float HeightOf(Vector3 place) => NearestTo(place) is var step ? Vector3.Distance(step.Place, place) - step.HalfSize.X : 0;
}
