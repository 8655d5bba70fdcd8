using System.Globalization;

namespace Veltis.Body;

/// <summary>
/// How the picture is slid and shrunk beyond what the camera's pose says, for the info box and for narrow screens. It goes with the pose:
/// a view, a saved one and a step of the history each bring back their own.
/// </summary>
/// <param name="Shift">Where its middle lies while the box is open, as the camera counts it; null for where it lies anyway.</param>
/// <param name="Zoom">Below 1 for what is too wide for the screen even from as far away as the camera can go.</param>
public sealed record Framing(Vector2? Shift = null, float Zoom = 1)
{
    private const float AspectTolerance = 0.2f;

    public static Framing None { get; } = new();

    /// <summary>The shape of the screen that it was made on.</summary>
    public float Aspect { get; private init; } = ScreenAspect;

    /// <summary>Only a screen of the same shape has its room in the same place.</summary>
    public Vector2? ShiftHere => Math.Abs(Aspect / ScreenAspect - 1) < AspectTolerance ? Shift : null;

    /// <summary>A wider screen has room for the view as it is.</summary>
    public float ZoomHere => ScreenAspect < Aspect * (1 + AspectTolerance) ? Zoom : 1;

    private static float ScreenAspect => (float)Screen.Width / Screen.Height;

    /// <summary>Anything but what <see cref="ToString"/> writes gives none.</summary>
    public static Framing Read(string? text)
    {
        float[] numbers = [.. (text ?? "").Split(' ')
            .Select(word => float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : float.NaN)];
        if (numbers is not [> 0.1f and < 10 and var aspect, var x, var y, > 0.1f and <= 1 and var zoom]) return None;
        return new(Math.Abs(x) < 1 && Math.Abs(y) < 1 ? new(x, y) : null, zoom) { Aspect = aspect };
    }

    /// <summary>"" where there is nothing to keep.</summary>
    public override string ToString() =>
        Shift == null && Zoom == 1 ? "" : FormattableString.Invariant($"{Aspect} {Shift?.X} {Shift?.Y} {Zoom}");
}
