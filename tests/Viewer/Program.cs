/*
 * Draws chosen parts of a model, or poses of an action, from several sides and writes them as one
 * PNG sheet. Main parses the arguments, opens an offscreen session with a single camera, and picks
 * one of three picture sources: sides, poses or landmarks. Each source gets the local Photograph
 * function, which aims that shared camera at a set of world points and captures a picture.
 * SideBySide then joins the pictures into rows. A FormatException from any of these steps ends in
 * the usage text and exit code 2.
 */
using System.IO.Enumeration;

namespace Viewer;

/// <summary>Shows whoever edits the body's tables what came of it, drawn as the program draws it.</summary>
internal static class ViewerProgram
{
    /// <summary>
    /// Poses must stay above one, because PosesOf divides by one less.
    /// </summary>
    private const int ViewsInRow = 4, Poses = 5;

    private static int Main(string[] arguments)
    {
        try
        {
            var options = ViewerOptions.Parse(arguments);
            using var session =
                new Session("Viewer", new StartOptions { DataFolder = Path.Combine(AppContext.BaseDirectory, "data") }, offscreen: true);
            // The size is set before any view is aimed, since Aim fits the points to the camera's
            // aspect.
            session.Resize((int)options.Size[0], (int)options.Size[1]);
            Camera camera = new SceneObject("Camera").Add(new Camera { Background = new Color(0.93f, 0.94f, 0.95f), NearClip = 0.02f });
            // The light shares the camera's object, so it turns and moves with each view.
            camera.Object.Add<Light>();
            Picture Photograph(float[] view, Vector3[] points)
            {
                Aim(camera, view[0], view[1], points);
                session.Frame(drawing: false);
                return Graphics.Capture();
            }

            // The spreads run the lazy sequences here, inside the try, one photograph at a time.
            // Action wins if landmarks are asked for too. Two views of an action give ten
            // pictures, so two rows of five.
            Picture sheet = options.IsAction ? SideBySide([.. PosesOf(options, Photograph)], Poses)
                : options.IsLandmarks ? SideBySide([.. LandmarkSheet.Pictures(options, camera, Photograph)], options.Views.Length)
                : SideBySide([.. SidesOf(options, Photograph)], ViewsInRow);
            SafeFile.Write(options.File, sheet.EncodePng());
            return 0;
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine($"{fault.Message}\n\n{ViewerOptions.Usage}");
            return 2;
        }
    }

    private static IEnumerable<Picture> SidesOf(ViewerOptions options, Func<float[], Vector3[], Picture> photograph)
    {
        Renderer[] subject = Stage(LoadModel(options.Model, options.Female), options);
        Console.WriteLine($"{subject.Length} leaves, {subject.Sum(leaf => leaf.Mesh!.TriangleCount)} triangles");
        Vector3[] points = Framed(subject, options);
        return options.Views.Select(view => photograph(view, points));
    }

    private static IEnumerable<Picture> PosesOf(ViewerOptions options, Func<float[], Vector3[], Picture> photograph)
    {
        string key = options.Subject;
        ActionModel action = ActionModel.Load(key, key, parent: null) ?? throw new FormatException($"There is no action \"{key}\".");
        // The points are gathered once, before any pose is shown, so a view keeps the same framing
        // through its whole row.
        Vector3[] points = options.At is { } at ? [.. Around(at).Select(action.Object.ToWorldPoint)]
            : [.. action.Object.GetAllInChildren<Renderer>().Where(leaf => leaf.Deformation != null)
                .SelectMany(leaf => (Vector3[])[leaf.Bounds.Min, leaf.Bounds.Max])];
        return options.Views.SelectMany(view => Enumerable.Range(0, Poses), (view, pose) =>
        {
            // The float divisor avoids whole-number division: poses 0 to 4 show 0, 0.25, 0.5, 0.75
            // and 1.
            action.Show(pose / (Poses - 1f));
            return photograph(view, points);
        });
    }

    internal static Vector3[] Framed(Renderer[] subject, ViewerOptions options) =>
        options.At is { } at ? [.. Around(at).Select(subject[0].Object.ToWorldPoint)] : [.. subject.SelectMany(PointsOf)];

    internal static SceneObject LoadModel(string model, bool isFemale)
    {
        var body = new SceneObject("component");
        if (!Models.Load(model, body)) throw new FormatException($"There is no model \"{model}\".");
        if (model == BodyScene.Name) body.Add<WomansFigure>().Show(isFemale);
        return body;
    }

    /// <summary>Hides all that was not asked for, and answers what is to be framed.</summary>
    internal static Renderer[] Stage(SceneObject body, ViewerOptions options)
    {
        // The pattern for males cannot hit "#female", as "#" must stand right before "male".
        // Unwanted leaves are taken from both the subject and the additions, so leaving out wins.
        Renderer[] unwanted = [.. Choose(body, options.Without), .. Choose(body, options.Female ? "*#male*" : "*#female*")];
        // Except also drops repeats, so a leaf reached through both its group and its own name is
        // counted and framed once.
        Renderer[] subject = [.. Choose(body, options.Subject).Except(unwanted)];
        HashSet<Renderer> shown = [.. subject, .. Choose(body, options.With).Except(unwanted)];
        foreach (Renderer leaf in body.GetAllInChildren<Renderer>()) leaf.Visible = shown.Contains(leaf);
        return subject.Length > 0 ? subject : throw new FormatException($"Nothing of this sex is called \"{options.Subject}\".");
    }

    /// <summary>
    /// A pattern fits a whole name, a name followed by "#" and more, or the end of a name after
    /// "~": "rib" finds "rib", "rib#2" and "left~rib". Case is ignored, and a matching group yields
    /// every renderer beneath it. An empty choice yields nothing.
    /// </summary>
    private static IEnumerable<Renderer> Choose(SceneObject body, string choice) =>
        from pattern in choice.Split('|', StringSplitOptions.RemoveEmptyEntries)
        from part in body.SelfAndDescendants()
        where new[] { pattern, pattern + "#*", "*~" + pattern }.Any(form =>
            FileSystemName.MatchesSimpleExpression(form, part.Name.TrimStart('^')))
        from leaf in part.GetAllInChildren<Renderer>()
        select leaf;

    private static IEnumerable<Vector3> PointsOf(Renderer leaf) =>
        leaf.Mesh!.Vertices.ToArray().Select(vertex => leaf.Object.ToWorldPoint(vertex.Position));

    /// <summary>
    /// Gives six points, half the span to either side on each axis: a span of 100 reaches 50 each
    /// way.
    /// </summary>
    private static Vector3[] Around(float[] at)
    {
        var place = new Vector3(at);
        Vector3[] axes = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        return [.. axes.SelectMany(axis => new[] { place + axis * at[3] / 2, place - axis * at[3] / 2 })
            .Select(Authoring.Body.WorldFrame.ToWorld)];
    }

    private static void Aim(Camera camera, float yaw, float pitch, Vector3[] points)
    {
        SceneObject eye = camera.Object;
        eye.Euler = new Vector3(pitch, -yaw, 0);
        // The eye first stands in the middle of the points' box, already turned, so the local
        // points below are measured from there along the view.
        eye.Position = points.Aggregate(Bounds.Empty, (box, point) => box.Including(point)).Center;
        float slope = MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2)) * 0.95f;
        // A point fits once its offset is at most slope times its depth, so each needs a retreat
        // of offset / slope - Z, and the largest serves all. With a slope of 0.95, a height of
        // 0.95 at Z 0.2 needs 0.8. The factor 0.95 leaves a narrow margin.
        eye.Position -= eye.Forward * points.Select(eye.ToLocalPoint)
            .Max(p => MathF.Max(MathF.Abs(p.X) / camera.Aspect, MathF.Abs(p.Y)) / slope - p.Z);
    }

    private static Picture SideBySide(Picture[] views, int inRow)
    {
        // Every view must have the first one's size. Rows are rounded up: five views at four in a
        // row make two rows.
        int width = views[0].Width, height = views[0].Height, columns = Math.Min(views.Length, inRow);
        var sheet = new Picture(width * columns, height * ((views.Length + columns - 1) / columns));
        for (int i = 0; i < views.Length; i++)
            for (int y = 0; y < height; y++)
                Array.Copy(views[i].Pixels, y * width * 4, sheet.Pixels,
                    ((i / columns * height + y) * columns + i % columns) * width * 4, width * 4);
        return sheet;
    }
}
