using System.Text.RegularExpressions;
using Authoring.Views;
using SkiaSharp;
using Svg.Skia;

namespace Authoring.Slideshows;

/// <summary>Draws the slides and their thumbnails, once the program has drawn the pictures of the models that they hold.</summary>
public sealed partial class SlidePictures : IPhotoUser
{
    private const string Folder = "Contentful/illustrationSlideshows/";

    /// <summary>Pixels for each unit of a drawing: a slide can be zoomed twofold.</summary>
    private const int Density = 2, Quality = 90;

    public IEnumerable<string> Inputs => [];

    public bool Needs(IBuildStep other) => other is PhotoStep or SlideshowEntries;

    public bool Uses(string result) => result.StartsWith($"resources/{SlideshowEntries.ViewFolder}", StringComparison.Ordinal)
        || result.StartsWith($"{BuildContext.WorkFolder}/{SlideshowEntries.Drawings}/", StringComparison.Ordinal);

    public void Run(BuildContext build)
    {
        BuildCache cache = build.Cache("slides", typeof(SlidePictures));
        build.InParallel("Drawing slides", build.HandedOn(SlideshowEntries.Drawings), file =>
        {
            string kind = Path.GetFileName(Path.GetDirectoryName(file))!;
            string svg = ViewLink().Replace(ModelPicture.Resolve(File.ReadAllText(file), build), link => Embedded(build, link.Value));
            (int width, int height) = kind == "images"
                ? ((int)SlideLabel.Page.X * Density, (int)SlideLabel.Page.Y * Density)
                : (Photo.ThumbnailSide, Photo.ThumbnailSide);
            build.Write($"{Folder}{kind}/{Path.GetFileNameWithoutExtension(file)}.jpg",
                cache.Get(svg, () => Draw(svg, width, height).EncodeJpeg(Quality)));
        });
        cache.Sweep();
    }

    /// <summary>Its view box fills the picture, on white.</summary>
    internal static Picture Draw(string svg, int width, int height)
    {
        using var drawing = new SKSvg();
        SKPicture picture = drawing.FromSvg(svg) ?? throw new FormatException("A slide's drawing is empty.");
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Clear(SKColors.White);
        surface.Canvas.Scale(width / picture.CullRect.Width, height / picture.CullRect.Height);
        surface.Canvas.DrawPicture(picture);
        return Picture.From(surface);
    }

    /// <summary>Without OpenGL there are no pictures of the models, and their places stay empty.</summary>
    private static string Embedded(BuildContext build, string path) => "data:image/png;base64," + Convert.ToBase64String(
        File.Exists(Path.Combine(build.OutputFolder, path)) ? build.ReadShipped(path) : new Picture(1, 1).EncodePng());

    [GeneratedRegex(SlideshowEntries.ViewFolder + @"\w+\.png")]
    private static partial Regex ViewLink();
}
