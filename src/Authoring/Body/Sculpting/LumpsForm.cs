namespace Authoring.Body.Sculpting;

/// <summary>A figure of lumps as a form, to be refined with strokes.</summary>
public sealed class LumpsForm : Form
{
    /// <summary>Farther from its surface than this, in millimetres, a figure tells nothing about the distance.</summary>
    private const float Sight = 6;

    private readonly Figure figure;

    public LumpsForm(Figure figure) => (this.figure, Extent) = (figure, figure.Extent);

    public override float Distance(Vector3 point)
    {
        float value = figure.Value(point, out Vector3 gradient);
        return Math.Clamp((1 - value) / (gradient.Length() + 1e-3f), -Sight, Sight);
    }
}
