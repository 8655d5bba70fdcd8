/*
 * Measures the signed distance to a core box, smaller by the rounding on each side, then takes the
 * rounding off.
 */
namespace Authoring.Body.Sculpting;

/// <summary>A box around the origin, with rounded edges.</summary>
public sealed class BoxForm : Form
{
    private readonly Vector3 core;
    private readonly float rounding;

    public BoxForm(Vector3 halfSize, float rounding)
    {
        (core, this.rounding) = (halfSize - new Vector3(rounding), rounding);
        Extent = new Bounds(-halfSize, halfSize);
    }

    public override float Distance(Vector3 point)
    {
        Vector3 beyond = Vector3.Abs(point) - core;
        // Outside the core the second term is zero; inside, the first is.
        return Vector3.MaxNative(beyond, default).Length() + MathF.Min(MathF.Max(beyond.X, MathF.Max(beyond.Y, beyond.Z)), 0) - rounding;
    }
}
