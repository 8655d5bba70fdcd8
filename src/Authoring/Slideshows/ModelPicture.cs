using System.Text;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Authoring.Views;

namespace Authoring.Slideshows;

/// <summary>
/// A picture of the models in a slide's drawing. Where its structures lie is known only once the program has drawn it, so until then an
/// element stands for each line that leads to one.
/// </summary>
internal sealed partial class ModelPicture(XElement image, StagedView view)
{
    /// <summary>Pixels for each unit of the drawing.</summary>
    private const float Density = 1.5f;

    private readonly string path = (string)image.Attribute("href")!;
    private readonly Vector2 size = new(Number(image, "width"), Number(image, "height"));

    /// <summary>The ids of what each label points at.</summary>
    private readonly List<string> spots = [];

    public Photo Photo() => view.Photo(path, (int)(Density * size.X), (int)(Density * size.Y)) with { Spots = string.Join(';', spots) };

    /// <summary>Stands for a line from a label to a structure in the nearest of the pictures that show it.</summary>
    public static string Leader(ModelPicture[] pictures, Vector2 from, BlockLine name)
    {
        ModelPicture picture = pictures.Where(it => it.Shown(name.Value).Length > 0)
            .MinBy(it => Vector2.Distance(it.OnPage(new(0.5f)), from))
            ?? throw name.Fault($"points at \"{name.Value}\", which no picture of the models on this slide shows");
        picture.spots.Add(string.Join(' ', picture.Shown(name.Value)));
        (Vector2 corner, Vector2 end) = (picture.OnPage(Vector2.Zero), picture.OnPage(Vector2.One));
        return FormattableString.Invariant(
            $"<use href=\"{picture.path}#{picture.spots.Count - 1} {from.X} {from.Y} {corner.X} {corner.Y} {end.X} {end.Y}\"/>");
    }

    /// <summary>Puts the lines into a drawing. To what cannot be seen there is none.</summary>
    public static string Resolve(string svg, BuildContext build) => LeaderToSpot().Replace(svg, link =>
    {
        string spots = Path.ChangeExtension(link.Groups[1].Value, Authoring.Views.Photo.SpotsEnding);
        string[] lines = build.HasShipped(spots) ? Encoding.UTF8.GetString(build.ReadShipped(spots)).Split('\n') : [];
        if (lines.ElementAtOrDefault(int.Parse(link.Groups[2].Value)) is not { Length: > 0 } spot) return "";
        float[] places = Numbers.Group(link.Groups[3].Value, 6);
        (Vector2 from, Vector2 corner, Vector2 end) = (new(places.AsSpan(0)), new(places.AsSpan(2)), new(places.AsSpan(4)));
        return SlideLabel.Leader(from, Vector2.Round(corner + (end - corner) * new Vector2(Numbers.Group(spot, 2))));
    });

    private string[] Shown(string name) => view.Shown(name);

    /// <summary>From shares of the picture to the page's units.</summary>
    private Vector2 OnPage(Vector2 share)
    {
        Vector2 point = share * size;
        foreach (XElement group in image.AncestorsAndSelf())
        {
            if (group == image) point += new Vector2(Number(group, "x"), Number(group, "y"));
            string transform = (string?)group.Attribute("transform") ?? "";
            if (Scale().Match(transform) is { Success: true } scale) point *= Numbers.Single(scale.Groups[1].Value);
            if (Translation().Match(transform) is { Success: true } way) point += new Vector2(Numbers.Group(way.Groups[1].Value, 2));
        }
        return point;
    }

    private static float Number(XElement element, string attribute) => Numbers.Single((string?)element.Attribute(attribute) ?? "0");

    [GeneratedRegex(@"<use href=""([^""#]+)#(\d+) ([^""]+)"" ?/>")]
    private static partial Regex LeaderToSpot();

    [GeneratedRegex(@"scale\(([^)]+)\)")]
    private static partial Regex Scale();

    [GeneratedRegex(@"translate\(([^)]+)\)")]
    private static partial Regex Translation();
}
