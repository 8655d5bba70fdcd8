/*
 * Turns SVG text into a list of paths with paints and matrices once, on construction, and replays
 * that list whenever it is drawn. Read walks the element tree, gathering transforms on the way
 * down; Outline rewrites a shape as path data, so that Skia's path parser serves them all, and
 * Paint resolves the inherited colours. Malformed input ends in a FormatException or XmlException,
 * which Sprite.Decode turns into null.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;

namespace Engine.Canvas;

/// <summary>The plain part of SVG: paths and basic shapes in groups, with flat fills, strokes and transforms.</summary>
internal sealed partial class SvgDrawing
{
    /// <summary>
    /// In document order, which is also the drawing order: later marks cover earlier ones.
    /// </summary>
    private readonly List<(SKPath Path, SKPaint Paint, SKMatrix Matrix)> marks = [];
    private readonly SKRect view;

    public SvgDrawing(string svg)
    {
        var root = XElement.Parse(svg);
        // Width and height must be above zero because Draw divides by them; a missing attribute
        // gives no numbers and so throws too.
        view = Numbers((string?)root.Attribute("viewBox")) is [var x, var y, > 0 and var width, > 0 and var height]
            ? SKRect.Create(x, y, width, height)
            : throw new FormatException("It has no viewBox.");
        Read(root, SKMatrix.Identity);
    }

    public Vector2 Size => new(view.Width, view.Height);

    public void Draw(SKCanvas canvas, SKRect into)
    {
        // The view's corner is moved to the origin before scaling: with a view of 0 0 24 24 and a
        // box 48 wide at 10, x 12 lands at 34. The axes scale separately, so keeping proportions
        // is up to the caller.
        var fit = SKMatrix.CreateScaleTranslation(into.Width / view.Width, into.Height / view.Height, into.Left, into.Top)
            .PreConcat(SKMatrix.CreateTranslation(-view.Left, -view.Top));
        foreach (var (path, paint, matrix) in marks)
        {
            canvas.Save();
            canvas.Concat(fit.PreConcat(matrix));
            canvas.DrawPath(path, paint);
            canvas.Restore();
        }
    }

    private void Read(XElement element, SKMatrix matrix)
    {
        // The step written last acts first: "translate(10 0) scale(2)" takes x 3 to 16. The matrix
        // is a copy, so siblings don't see these steps.
        foreach (Match step in TransformStep().Matches((string?)element.Attribute("transform") ?? ""))
            matrix = matrix.PreConcat(Transform(step.Groups[1].Value, Numbers(step.Groups[2].Value)));
        foreach (var child in element.Elements()) Read(child, matrix);
        // A group has no outline and ends here, after its children were read.
        if (Outline(element) is not { } data) return;

        var path = SKPath.ParseSvgPathData(data) ?? throw new FormatException($"Bad path: {data}");
        if (Inherited(element, "fill-rule") == "evenodd") path.FillType = SKPathFillType.EvenOdd;
        // The fill goes in before the stroke so that the stroke lies on top; both marks share one
        // path.
        if (Paint(element, "fill", "#000") is { } fill) marks.Add((path, fill, matrix));
        if (Paint(element, "stroke", "none") is not { } stroke) return;
        stroke.IsStroke = true;
        stroke.StrokeWidth = Number(Inherited(element, "stroke-width"), 1);
        stroke.StrokeCap = Enum.TryParse(Inherited(element, "stroke-linecap"), true, out SKStrokeCap cap) ? cap : SKStrokeCap.Butt;
        stroke.StrokeJoin = Enum.TryParse(Inherited(element, "stroke-linejoin"), true, out SKStrokeJoin join) ? join : SKStrokeJoin.Miter;
        marks.Add((path, stroke, matrix));
    }

    private static string? Outline(XElement element)
    {
        float Get(string name) => Number((string?)element.Attribute(name), 0);
        // Further pairs after an M count as lines, so a list of points needs no more than that
        // prefix. Numbers are formatted invariantly, since a decimal comma would read as a
        // separator.
        return element.Name.LocalName switch
        {
            "path" => (string?)element.Attribute("d"),
            "line" => FormattableString.Invariant($"M{Get("x1")} {Get("y1")}L{Get("x2")} {Get("y2")}"),
            "polyline" => $"M{(string?)element.Attribute("points")}",
            "polygon" => $"M{(string?)element.Attribute("points")}z",
            "circle" => Oval(Get("cx"), Get("cy"), Get("r"), Get("r")),
            "ellipse" => Oval(Get("cx"), Get("cy"), Get("rx"), Get("ry")),
            "rect" => RoundBox(Get("x"), Get("y"), Get("width"), Get("height"), Get("rx")),
            _ => null,
        };
    }

    /// <summary>
    /// Two half arcs from the leftmost point and back: centre 12 12 with radius 10 starts at 2 12
    /// and goes 20 right, then 20 left.
    /// </summary>
    private static string Oval(float x, float y, float rx, float ry) =>
        FormattableString.Invariant($"M{x - rx} {y}a{rx} {ry} 0 0 0 {2 * rx} 0a{rx} {ry} 0 0 0 {-2 * rx} 0z");

    /// <summary>
    /// Runs clockwise from the end of the top left corner; with r 0 the arcs have no length and a
    /// plain box remains.
    /// </summary>
    private static string RoundBox(float x, float y, float width, float height, float r)
    {
        string arc = FormattableString.Invariant($"a{r} {r} 0 0 1 ");
        return FormattableString.Invariant(
            $"M{x + r} {y}H{x + width - r}{arc}{r} {r}V{y + height - r}{arc}{-r} {r}H{x + r}{arc}{-r} {-r}V{y + r}{arc}{r} {-r}z");
    }

    private static SKPaint? Paint(XElement element, string kind, string fallback)
    {
        string value = Inherited(element, kind) ?? fallback;
        if (value == "none") return null;
        // A value that isn't a hex colour, such as currentColor, becomes white.
        var color = SKColor.TryParse(value, out var parsed) ? parsed : SKColors.White;
        // The two opacities multiply: 0.5 and 0.5 on opaque black give alpha 63.
        float opacity = Number(Inherited(element, kind + "-opacity"), 1) * Number(Inherited(element, "opacity"), 1);
        return new SKPaint { IsAntialias = true, Color = color.WithAlpha((byte)(color.Alpha * Math.Clamp(opacity, 0, 1))) };
    }

    /// <summary>
    /// Chosen by name and number of values; anything else, such as matrix, rejects the whole
    /// drawing.
    /// </summary>
    private static SKMatrix Transform(string name, float[] values) => (name, values) switch
    {
        ("translate", [var x]) => SKMatrix.CreateTranslation(x, 0),
        ("translate", [var x, var y]) => SKMatrix.CreateTranslation(x, y),
        ("scale", [var both]) => SKMatrix.CreateScale(both, both),
        ("scale", [var x, var y]) => SKMatrix.CreateScale(x, y),
        ("rotate", [var degrees]) => SKMatrix.CreateRotationDegrees(degrees),
        ("rotate", [var degrees, var x, var y]) => SKMatrix.CreateRotationDegrees(degrees, x, y),
        _ => throw new FormatException($"Unknown transform: {name}"),
    };

    /// <summary>
    /// The search starts at the element itself and climbs to the root, so the nearest attribute
    /// wins.
    /// </summary>
    private static string? Inherited(XElement element, string name) =>
        (string?)element.AncestorsAndSelf().Select(each => each.Attribute(name)).FirstOrDefault(found => found != null);

    /// <summary>
    /// Text with a unit, such as 2px, throws a FormatException.
    /// </summary>
    private static float Number(string? text, float fallback) => text == null ? fallback : float.Parse(text, CultureInfo.InvariantCulture);

    private static float[] Numbers(string? text) =>
        [.. (text ?? "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries).Select(part => Number(part, 0))];

    /// <summary>
    /// Splits "rotate(45 12 12)" into the name and the text between the brackets.
    /// </summary>
    [GeneratedRegex(@"(\w+)\(([^)]*)\)")]
    private static partial Regex TransformStep();
}
