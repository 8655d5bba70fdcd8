namespace Tests;

/// <summary>Starts the whole program with the real body, without a window, and hands it over showing its first view.</summary>
public abstract class ProgramTest : WorldTest
{
    protected const string Skeleton = "000755", TibiaLeft = "000923", TibiaRight = "000925", FibulaLeft = "000922";
    protected const string FemurMale = "000854", FemurFemale = "301849";

    /// <param name="start">False lets a test set preferences or the screen first, and call <see cref="Start"/> itself.</param>
    protected ProgramTest(bool start = true)
    {
        if (start) Start();
    }

    protected static SelectionFunctions Selecting => SelectionFunctions.Required;
    protected static VisibilityFunctions Visibility => VisibilityFunctions.Required;
    protected static BodyHighlightManager Looks => BodyHighlightManager.Required;
    protected static GenderController Gender => GenderController.Required;

    /// <summary>Every structure that has a mesh, of both sexes.</summary>
    protected static IEnumerable<SceneObject> Leaves => Main_QX.Required.AllRenderers.Select(renderer => renderer.Object);

    /// <summary>The ids of all that has a mesh and is on screen, in the order of the tree.</summary>
    protected static string[] Visible => Ids(Leaves.Where(Looks.IsVisible));

    protected static void Start() => Start(asUser: false);

    protected static void Start(bool asUser)
    {
        Veltis.Program.Boot(asUser);
        Until(() => SystemLoader.instance is { finishedLoading: true });
        Frames(2);
    }

    protected static SceneObject Structure(string id) =>
        XMLFunctions.Required.Find(id) ?? throw new ArgumentException($"The body has no {id}.");

    /// <summary>The structures with a mesh at or below these ids, in the order of the tree.</summary>
    protected static SceneObject[] LeavesOf(params string[] ids) => [.. Leaves.Where(leaf => ids.Any(id => leaf.IsWithin(Structure(id))))];

    /// <summary>The part of the screen that a structure or group lies in.</summary>
    protected static Rect Outline(SceneObject structure)
    {
        Camera camera = ObjectInspectionCamera.Required.MainCamera;
        Bounds box = structure.GetAllInChildren<Renderer>()
            .SelectMany(leaf => leaf.Mesh!.Vertices.ToArray(), (leaf, vertex) => leaf.Object.ToWorldPoint(vertex.Position))
            .Aggregate(Bounds.Empty, (sofar, point) => sofar.Including(camera.WorldToScreen(point)));
        return Rect.Between(box.Min.AsVector2(), box.Max.AsVector2());
    }

    protected static string[] Ids(IEnumerable<SceneObject> objects) => [.. objects.Select(obj => UtilityFunctions.getID(obj))];

    /// <summary>What a tap on a structure, or with null beside the body, does once it is picked. Picking itself needs a window.</summary>
    protected static void Tap(string? id)
    {
        Selecting.CurrentSecretColor = PickingColor.Quantise(id == null ? Rgb.White : Structure(id).Get<Renderer>()!.PickColor!.Value);
        Selecting.SelectEvent();
    }

    /// <summary>Presses Tab until the ring is on the control of this name.</summary>
    protected static void TabTo(string name)
    {
        const int MostControls = 100;
        for (int i = 0; i < MostControls && World.Find("Focus Ring")?.Parent?.Name != name; i++) Press(Key.Tab);
        Assert.Equal(name, World.Find("Focus Ring")?.Parent?.Name);
    }

    /// <summary>Taps what the structure quiz asks for; of a group, a piece.</summary>
    protected static void TapTheAnswer() => Tap(Ids(LeavesOf(
        [.. QuizManager.Required.GetCurrentQuestion()!.answers.SelectMany(id => GenderController.TwinsOf(id).Prepend(id))]))
        .First(id => !Gender.IsObjectsGenderMismatchedWithCurrentGender(id)));
}
