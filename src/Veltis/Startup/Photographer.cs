using System.Text;
using Engine.Platform.Sdl;

namespace Veltis.Startup;

/// <summary>
/// Draws the pictures that the content build orders, without a display: the program plays each view as it would for a user.
/// </summary>
public sealed class Photographer(Session session, Action<TableRow>? pose)
{
    /// <summary>Followed by the table of orders, beside which the pictures are put, and the folder of resources.</summary>
    public const string Option = "--photograph";

    /// <summary>
    /// An order with this ending wants no picture, but a text that changes whenever the picture would. A line follows for each of its spots.
    /// </summary>
    private const string Mark = ".txt";

    private const int NoOpenGl = 3, MostFrames = 600;

    /// <summary>As the build has them, which frames the picture.</summary>
    private const string ActionScene = "action:";

    private const float ActionShare = 0.6f;

    /// <summary>Long enough for every fade and highlight to end.</summary>
    private const float SettlingSeconds = 1.5f;

    /// <summary>Returns the exit code.</summary>
    /// <param name="pose">Has the last word on each picture before it is taken.</param>
    public static int Run(string orders, string resources, Action<TableRow>? pose = null)
    {
        string folder = Path.GetDirectoryName(orders)!;
        Resources.Open(resources);
        World.ThrowsFaults = true;
        try
        {
            using var session =
                new Session(Program.Name, new StartOptions { DataFolder = Path.Combine(folder, "data"), Language = "en" }, offscreen: true);
            var photographer = new Photographer(session, pose);
            Program.Boot();
            photographer.StepUntil(() => SystemLoader.instance is { finishedLoading: true });

            // Views of one scene follow one another, so that it is loaded once.
            foreach (TableRow order in Table.Read(orders).Rows.OrderBy(row => row["scene"], StringComparer.Ordinal))
                photographer.Take(order, Path.Combine(folder, order["path"]));
            return 0;
        }
        catch (NoWindowException)
        {
            return NoOpenGl;
        }
    }

    private void Take(TableRow order, string path)
    {
        if ((Screen.Width, Screen.Height) != (order.Int("width"), order.Int("height")))
            session.Resize(order.Int("width"), order.Int("height"));
        GenderController.Required.setGender(order["sex"] == "" ? GenderController.DEFAULT_GENDER : order["sex"],
            skipGenderTimelineSwitch: true);
        Show(order["scene"], order["script"]);
        double end = Clock.Time + SettlingSeconds;
        StepUntil(() => Clock.Time > end);

        // Half way through its loop a scene is farthest from rest, which tells best what it does.
        AnimatedSceneController.instance?.SeekAnimation(0.5f);
        pose?.Invoke(order);

        // Bars and the info box are not part of the picture, nor is the step aside that it takes for them.
        foreach (UiCanvas canvas in World.Roots.SelectMany(root => root.GetAllInChildren<UiCanvas>()))
            canvas.Draws = false;
        foreach (Camera camera in ObjectInspectionCamera.Required.Object.GetAllInChildren<Camera>())
            (camera.LensShift, camera.LensZoom) = (default, 1);
        byte[] result = path.EndsWith(Mark, StringComparison.Ordinal)
            ? Encoding.UTF8.GetBytes(string.Join('\n',
                [Graphics.MarkOfFrame(), .. order.List("spots", ';').Select(ids => PhotoSpot.Of(ids.Split(' ')))]))
            : Graphics.Capture().EncodePng();

        // A user is better off with most of the body than with none, but a picture is kept for good. Some meshes are read only as it is drawn.
        if (Resources.Fault is { } fault)
            throw new IOException($"A picture would not show all that it should. {fault}");
        File.WriteAllBytes(path, result);
    }

    private void Show(string scene, string script)
    {
        // Or it would stand behind everything that is drawn after a view on it.
        ContentModes.Leave(ModeTraits.LiesOnTable);
        if (scene.StartsWith(ActionScene, StringComparison.Ordinal))
            MuscleActionsControl.Required.Pose(scene[ActionScene.Length..], script, ActionShare);
        else if (!ExtraScenes.Required.Switch(scene, () => ViewLoader.Required.executeView(new(script, "", "") { scene = scene })))
            throw new InvalidOperationException($"The scene \"{scene}\" cannot be loaded.");
    }

    private void StepUntil(Func<bool> condition)
    {
        for (int frame = 0; !condition(); frame++)
            session.Frame(frame < MostFrames ? 0.1f : throw new InvalidOperationException("The program does not come to rest."),
                drawing: false);
    }
}
