namespace Authoring.Body.Sculpting;

/// <summary>A space in which all above a place is larger, so that one even grid is fine enough for a face and quick for the rest.</summary>
public sealed record Magnifier(Vector3 Neck, float Factor)
{
    /// <summary>The height over which the scale changes, in the magnified space.</summary>
    private const float Ramp = 120;

    public static Magnifier None { get; } = new(default, 1);

    /// <summary>How long a magnified millimetre really is.</summary>
    public float Shrinkage(Vector3 magnified) => float.Lerp(1, 1 / Factor, Math.Clamp((magnified.Z - Neck.Z) / Ramp, 0, 1));

    /// <summary>A box of the magnified space that holds all of a true one.</summary>
    public Bounds RoomFor(Bounds box) =>
        box.Including(new Bounds(Neck + (box.Min with { Z = Neck.Z } - Neck) * Factor, Neck + (box.Max - Neck) * Factor));

    public Vector3 ToTrue(Vector3 magnified)
    {
        Vector3 offset = magnified - Neck;
        float shrinkage = Shrinkage(magnified), climbed = Math.Clamp(offset.Z, 0, Ramp);
        return Neck + (offset * shrinkage) with { Z = climbed * (1 + shrinkage) / 2 + (offset.Z - climbed) * shrinkage };
    }
}
