using System.Text;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Authoring.Views;

namespace Authoring.Slideshows;

/// <summary>
/// A picture of the models in a slide's drawing. Where its structures lie is known only once the program has drawn it. Until then an
/// element stands for each line that leads to one, and a link for the place of whatever is drawn over one.
/// </summary>
internal sealed partial class ModelPicture(XElement image, StagedView view)
{
    /// <summary>On a group of the drawing: the structure at which it begins.</summary>
    public const string At = "at";

    /// <summary>Pixels for each unit of the drawing.</summary>
    private const float Density = 1.5f;

    private readonly string path = (string)image.Attribute("href")!;
    private readonly Vector2 corner = new(Number(image, "x"), Number(image, "y"));
    private readonly Vector2 size = new(Number(image, "width"), Number(image, "height"));

    /// <summary>The ids of what each label points at, and of what is drawn over.</summary>
    private readonly List<string> spots = [];

    public Photo Photo() => view.Photo(path, (int)(Density * size.X), (int)(Density * size.Y)) with { Spots = string.Join(';', spots) };

    /// <summary>Has a group of the drawing begin at the middle of the structure that it names, in the picture beside it.</summary>
    public static void Bind(ModelPicture[] pictures, XElement group, Block slide)
    {
        string name = (string)group.Attribute(At)!;
        ModelPicture picture = Array.Find(pictures, it => it.StandsBeside(group) && it.Shown(name).Length > 0)
            ?? throw slide.Fault($"draws something at \"{name}\", which no picture beside it shows");
        group.SetAttributeValue(At, null);
        group.SetAttributeValue("transform", FormattableString.Invariant(
            $"{picture.path}#{picture.Add(name, isMiddle: true)} {picture.corner.X} {picture.corner.Y} {picture.size.X} {picture.size.Y}"));
    }

    /// <summary>
    /// Stands for a line from a label to a structure in the nearest of the pictures that show it. "structure dx,dy" is a
    /// point so far from the structure's middle, whatever covers it.
    /// </summary>
    public static string Leader(ModelPicture[] pictures, Vector2 from, BlockLine target)
    {
        Match beside = PointBeside().Match(target.Value);
        string name = beside.Success ? beside.Groups[1].Value : target.Value;
        Vector2 way = beside.Success ? new(Numbers.Group(beside.Groups[2].Value, 2)) : default;
        ModelPicture picture = pictures.Where(it => it.Shown(name).Length > 0)
            .MinBy(it => Vector2.Distance(it.OnPage(new(0.5f)), from))
            ?? throw target.Fault($"points at \"{name}\", which no picture of the models on this slide shows");
        int spot = picture.Add(name, isMiddle: beside.Success);
        (Vector2 corner, Vector2 end) = (picture.OnPage(Vector2.Zero) + way, picture.OnPage(Vector2.One) + way);
        return FormattableString.Invariant(
            $"<use href=\"{picture.path}#{spot} {from.X} {from.Y} {corner.X} {corner.Y} {end.X} {end.Y}\"/>");
    }

    /// <summary>Puts the lines and places into a drawing. What cannot be seen has none.</summary>
    public static string Resolve(string svg, BuildContext build)
    {
        svg = LeaderToSpot().Replace(svg, link =>
        {
            if (SpotOf(link, build) is not { } spot) return "";
            float[] places = Numbers.Group(link.Groups[3].Value, 6);
            (Vector2 from, Vector2 corner, Vector2 end) = (new(places.AsSpan(0)), new(places.AsSpan(2)), new(places.AsSpan(4)));
            return SlideLabel.Leader(from, Vector2.Round(corner + (end - corner) * spot));
        });
        return PlaceOfSpot().Replace(svg, link =>
        {
            if (SpotOf(link, build) is not { } spot) return "transform=\"scale(0)\"";
            float[] box = Numbers.Group(link.Groups[3].Value, 4);
            Vector2 place = new Vector2(box.AsSpan(0)) + new Vector2(box.AsSpan(2)) * spot;
            return FormattableString.Invariant($"transform=\"translate({place.X:0.#} {place.Y:0.#})\"");
        });
    }

    /// <summary>As shares of the picture.</summary>
    private static Vector2? SpotOf(Match link, BuildContext build)
    {
        string spots = Path.ChangeExtension(link.Groups[1].Value, Authoring.Views.Photo.SpotsEnding);
        string[] lines = build.HasShipped(spots) ? Encoding.UTF8.GetString(build.ReadShipped(spots)).Split('\n') : [];
        return lines.ElementAtOrDefault(int.Parse(link.Groups[2].Value)) is { Length: > 0 } spot ? new Vector2(Numbers.Group(spot, 2)) : null;
    }

    private string[] Shown(string name) => view.Shown(name);

    private bool StandsBeside(XElement group) => image.Parent == group.Parent;

    /// <summary>Answers the number of the spot.</summary>
    private int Add(string name, bool isMiddle)
    {
        string ids = string.Join(' ', Shown(name));
        spots.Add(isMiddle ? $"{Authoring.Views.Photo.Middle} {ids}" : ids);
        return spots.Count - 1;
    }

    /// <summary>From shares of the picture to the page's units.</summary>
    private Vector2 OnPage(Vector2 share)
    {
        Vector2 point = corner + share * size;
        foreach (XElement group in image.AncestorsAndSelf())
        {
            string transform = (string?)group.Attribute("transform") ?? "";
            if (Scale().Match(transform) is { Success: true } scale) point *= Numbers.Single(scale.Groups[1].Value);
            if (Translation().Match(transform) is { Success: true } way) point += new Vector2(Numbers.Group(way.Groups[1].Value, 2));
        }
        return point;
    }

    private static float Number(XElement element, string attribute) => Numbers.Single((string?)element.Attribute(attribute) ?? "0");

    [GeneratedRegex(@"<use href=""([^""#]+)#(\d+) ([^""]+)"" ?/>")]
    private static partial Regex LeaderToSpot();

    [GeneratedRegex(@"^(.+) (-?\d+,-?\d+)$")]
    private static partial Regex PointBeside();

    [GeneratedRegex(@"transform=""([^""#]+)#(\d+) ([^""]+)""")]
    private static partial Regex PlaceOfSpot();

    [GeneratedRegex(@"scale\(([^)]+)\)")]
    private static partial Regex Scale();

    [GeneratedRegex(@"translate\(([^)]+)\)")]
    private static partial Regex Translation();
}
