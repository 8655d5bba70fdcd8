using System.Globalization;

namespace Authoring.Slideshows;

/// <summary>Where a label stands on a slide and what it points at, in the units of the drawing, from its top left.</summary>
/// <param name="Place">The point at which its lines start.</param>
/// <param name="Targets">Where they end: at points,</param>
/// <param name="Named">or at structures.</param>
internal sealed record SlideLabel(string Side, Vector2 Place, float Width, Vector2[] Targets, string[] Named)
{
    public static readonly Vector2 Page = new(1608, 1244);

    private const float Height = 96, Gap = 12, Margin = 20, UsualWidth = 330;
    private const int TextSize = 36, HeadingSize = 42, LeastSize = 8;

    /// <summary>By where the words stand: the point of their box that lies at the place, which is also how they are aligned.</summary>
    private static readonly Dictionary<string, Vector2> Sides = new()
    {
        ["right"] = new(0, 0.5f),
        ["left"] = new(1, 0.5f),
        ["above"] = new(0.5f, 1),
        ["below"] = new(0.5f, 0),
        ["at"] = new(0.5f),
        ["heading"] = new(0.5f),
    };

    /// <summary>From "side x,y [width] [to x,y …]" or "… to structure; …".</summary>
    public static SlideLabel Read(BlockLine line)
    {
        string[] parts = line.Value.Split(" to ", 2);
        BlockLine head = line with { Value = parts[0] }, targets = line with { Value = parts.ElementAtOrDefault(1) ?? "" };
        bool hasPoints = char.IsDigit(targets.Value.FirstOrDefault());
        try
        {
            if (head.Items(' ') is [var side, var place, .. { Length: <= 1 } width] && Sides.ContainsKey(side))
                return new(side, Point(place), width is [] ? UsualWidth : Numbers.Single(width[0]),
                    hasPoints ? [.. targets.Items(' ').Select(Point)] : [], hasPoints ? [] : targets.Items());
        }
        catch (FormatException)
        {
            // The fault below says more.
        }
        throw line.Fault($"needs \"side x,y [width] [to x,y … or structure; …]\", with one of the sides {string.Join(", ", Sides.Keys)}");
    }

    /// <summary>The label's layout as the viewer reads it.</summary>
    public Json Layout()
    {
        Vector2 pivot = Sides[Side], size = new(Width, Height), corner = Place + (Vector2.One - 2 * pivot) * Gap - pivot * size;
        Vector2 from = Vector2.Max(corner, new(Margin, 0)) / Page, to = Vector2.Min(corner + size, Page - new Vector2(Margin, 0)) / Page;
        static Json Pair(float x, float y) => Json.Object(("x", Math.Round(x, 4)), ("y", Math.Round(y, 4)));
        bool isHeading = Side == "heading";
        return Json.Object(("fields", Json.Object(
            ("anchors", Json.Object(("min", Pair(from.X, 1 - to.Y)), ("max", Pair(to.X, 1 - from.Y)))),
            ("font", Json.Object(("name", isHeading ? "Sans-Bold" : "Sans"), ("size", isHeading ? HeadingSize : TextSize))),
            ("bestFit", true), ("minFontSize", LeastSize), ("lineSpacing", 0.88),
            ("alignment", (int)(2 * pivot.X + 6 * pivot.Y)),
            ("color", Json.Object(("r", 0.09), ("g", 0.13), ("b", 0.17))))));
    }

    /// <summary>One of its lines as SVG, dark on a pale one that keeps it visible over anything.</summary>
    public static string Leader(Vector2 from, Vector2 to) => string.Create(CultureInfo.InvariantCulture,
        $"""
        <path d="M{from.X} {from.Y}L{to.X} {to.Y}" stroke="#fff" stroke-opacity=".7" stroke-width="6.5"/>
        <circle cx="{to.X}" cy="{to.Y}" r="6" fill="#26323e" stroke="#fff" stroke-width="2"/>
        <path d="M{from.X} {from.Y}L{to.X} {to.Y}" stroke="#26323e" stroke-width="2.4"/>
        """);

    private static Vector2 Point(string text) => new(Numbers.Group(text, 2));
}
