/*
 * Makes labelled pictures of landmark views, one for each plan, subview and camera view. Pictures
 * selects the plans, loads each scene's model once, and for every plan stages the parts and paints
 * the subview before the photograph is taken. Labelled then projects the painted triangles through
 * the same camera, TappedAt confirms by picking where a landmark can be hit, and Write draws its
 * term there. Because Pictures is an iterator, work happens only as the caller asks for pictures,
 * and the model is destroyed after the last one of its scene.
 */
using System.IO.Enumeration;
using Authoring;
using Authoring.Landmarks;
using Authoring.Records;
using SkiaSharp;

namespace Viewer;

/// <summary>Landmark views, a row for each, with every term written where a real pick finds it.</summary>
internal static class LandmarkSheet
{
    /// <summary>How many places of a landmark are tried from each side.</summary>
    private const int Taps = 14;

    private const float LetterSize = 13;

    public static IEnumerable<Picture> Pictures(ViewerOptions options, Camera camera, Func<float[], Vector3[], Picture> photograph)
    {
        static string Folder(string path) => Path.Combine(AppContext.BaseDirectory, "../../../..", path);
        var build = new BuildContext(Folder("content"), Folder("build/resources"), Folder("build/cache"));
        // Keeps a plan if any of the patterns split at '|' matches its key; * and ? are wildcards
        // and case is ignored.
        LandmarkPlan[] plans = [.. new LandmarkPlans(build, new Structures(build)).All.Where(plan =>
            options.Subject.Split('|').Any(pattern => FileSystemName.MatchesSimpleExpression(pattern, plan.Block.Key)))];
        // Thrown when the caller starts to enumerate, not when it calls Pictures.
        if (plans.Length == 0) throw new FormatException($"There is no landmark view \"{options.Subject}\".");
        foreach (var scene in plans.GroupBy(plan => plan.Scene))
        {
            SceneObject root = ViewerProgram.LoadModel(scene.Key == "" ? BodyScene.Name : scene.Key, options.Female);
            foreach (LandmarkPlan plan in scene)
            {
                Renderer[] subject = Stage(root, plan, options);
                foreach (var subview in plan.Landmarks.GroupBy(landmark => landmark.Subview))
                {
                    // The object is dropped because its constructor does the work. It has to run
                    // before the photograph and before the picks, which compare the painted
                    // colours.
                    _ = new LandmarkPaint([root], Resources.LoadPicture(LandmarkPaint.Rainbow)!, subview.Key);
                    Console.WriteLine($"{plan.Block.Key} {subview.Key}");
                    // The photograph is an argument, so it is taken before Labelled starts. The
                    // camera must stay where it stood then, or the terms land beside their places.
                    foreach (float[] view in options.Views)
                        yield return Labelled(photograph(view, ViewerProgram.Framed(subject, options)), camera, subject, subview);
                }
            }
            root.DestroyNow();
        }
    }

    private static Renderer[] Stage(SceneObject root, LandmarkPlan plan, ViewerOptions options)
    {
        // The first owner that is not on side "R" and not of the other sex; a part without a sex
        // passes. First throws if none is left, even for a named scene, where the owner is not
        // used.
        string owner = plan.Owners.First(part => part.Side != "R" && part.Sex != (options.Female ? "male" : "female")).Id;
        // The hidden parts join those of the options with '|': "A" and the lines "B" and "C"
        // become "A|B|C".
        string hidden = string.Join('|', plan.Block.Lines("hide").SelectMany(line => line.Items()));
        return ViewerProgram.Stage(root,
            options with { Subject = plan.Scene == "" ? owner : "*", Without = $"{options.Without}|{hidden}" });
    }

    private static Picture Labelled(Picture picture, Camera camera, Renderer[] subject, IEnumerable<Landmark> landmarks)
    {
        // Gathers screen points by parcel, one for each triangle whose first corner's normal
        // points against the view direction. The point is the mean of the corners, bent by the
        // warp if there is one, and the parcel comes from the first corner's map coordinate. Such
        // a point may still be covered by something nearer, which only the pick can tell.
        var places = (from leaf in subject
                      where leaf.ShowsMap
                      let mesh = leaf.Substitute!
                      from corners in mesh.Triangles.ToArray().Chunk(3)
                      let first = mesh.Vertices[corners[0]]
                      let middle = corners.Aggregate(Vector3.Zero, (sum, corner) => sum + mesh.Vertices[corner].Position) / 3
                      where Vector3.Dot(first.Normal, camera.Object.Forward) < 0
                      let screen = camera.WorldToScreen(leaf.Object.ToWorldPoint(leaf.Warp?.Of(middle) ?? middle))
                      select (Parcel: Rainbow.ParcelAt(first.Uv), Point: new Vector2(screen.X, screen.Y)))
            .ToLookup(place => place.Parcel, place => place.Point);
        using SKImage image = picture.ToImage();
        using var surface = SKSurface.Create(image.Info);
        surface.Canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default);
        foreach (Landmark landmark in landmarks)
        {
            // A parcel without triangles gives an empty lookup entry, and then a null point and no
            // label. Screen points count from the bottom and the canvas from the top: at a height
            // of 800, y = 300 is drawn at 500.
            if (TappedAt([.. places[landmark.Parcel]], Rainbow.Of(landmark.Parcel), camera) is { } point)
                Write(surface.Canvas, landmark.Term.Key, new SKPoint(point.X, picture.Height - point.Y), picture.Width);
        }
        return Picture.From(surface);
    }

    /// <summary>Of the places at which a pick answers with this colour, the one nearest to their middle.</summary>
    private static Vector2? TappedAt(Vector2[] places, Rgb color, Camera camera)
    {
        // GetItems throws on an empty array, as does the seedless Aggregate below, so both need
        // their check.
        if (places.Length == 0) return null;
        // The fixed seed draws the same places on each run. Draws may repeat, so a landmark with
        // fewer than 14 places works too.
        Vector2[] hits = [.. new Random(1).GetItems(places, Taps).Where(place => camera.Pick(place, PickMode.Map) == color)];
        if (hits.Length == 0) return null;
        Vector2 middle = hits.Aggregate(Vector2.Add) / hits.Length;
        // The mean itself may lie off the landmark, so a confirmed hit is returned: x of 0, 10 and
        // 50 have their mean at 20, and 10 is chosen.
        return hits.MinBy(hit => Vector2.Distance(hit, middle));
    }

    private static void Write(SKCanvas canvas, string text, SKPoint point, int width)
    {
        using var font = new SKFont(SKTypeface.Default, LetterSize);
        using var halo = new SKPaint { Color = SKColors.White, IsAntialias = true, IsStroke = true, StrokeWidth = 2.5f };
        using var ink = new SKPaint { Color = SKColors.Black, IsAntialias = true };
        // Starts 5 right of the point, but moves left where the text would pass the edge: a term
        // 90 wide in a picture of 800 starts at 710 at most.
        float left = MathF.Min(point.X + 5, width - font.MeasureText(text));
        // The white outline goes first, so the black dot and letters lie on top and stay readable
        // on dark ground.
        foreach (SKPaint paint in (SKPaint[])[halo, ink])
        {
            canvas.DrawCircle(point, 2, paint);
            canvas.DrawText(text, left, point.Y - 3, SKTextAlign.Left, font, paint);
        }
    }
}
