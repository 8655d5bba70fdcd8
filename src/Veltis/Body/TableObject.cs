namespace Veltis.Body;

/// <summary>
/// The dissection table. The body never moves; the camera turns until the body seems to lie, and the table stands behind or
/// before it. In this object's frame +y is the body's front and z runs along it.
/// </summary>
public sealed class TableObject : Singleton<TableObject>
{
    public const string Model = "lab_table";

    /// <summary>From the middle of the body to its back, where the top of the table lies.</summary>
    private const float RestHeight = 0.5f;

    private const float SlideSeconds = 0.5f, TurnSeconds = 1;

    private TaskHandle? flip;

    /// <summary>The moving part. It starts where it rests under a body that lies face down.</summary>
    public required SceneObject table { get; init; }

    /// <summary>The table's local height under a body that lies face up.</summary>
    public float distance => -RestHeight;

    public Vector3 upEuler => Vector3.Zero;

    public Vector3 downEuler => new(0, 0, 180);

    /// <summary>Makes the table, hidden.</summary>
    public static TableObject Build()
    {
        var frame = new SceneObject("Lab Table") { LocalEuler = new Vector3(-90, 0, 0) };
        frame.SetActive(false);
        TableObject lab = frame.Add(new TableObject { table = new SceneObject("Table", frame) });

        // The model is drawn in the body's own frame, behind its back.
        var model = new SceneObject("Table Model");
        Models.Load(Model, model);
        lab.Place(faceUp: true);
        model.SetParent(lab.table, keepWorld: true);
        lab.Place(faceUp: false);
        return lab;
    }

    public bool IsFlipping() => flip is { IsRunning: true };

    /// <summary>At once; a flip that is under way ends.</summary>
    public void Place(bool faceUp)
    {
        flip?.Stop();
        table.LocalPosition = RestingPlace(faceUp);
        table.LocalEuler = faceUp ? upEuler : downEuler;
    }

    /// <summary>Slides to the middle, turns over together with the camera, and slides out on the other side.</summary>
    /// <param name="host">Outlives the table's being hidden.</param>
    /// <param name="rigAngles">Where the camera's rig turns to.</param>
    public void Flip(Component host, bool faceUp, Vector3 rigAngles)
    {
        flip?.Stop();
        flip = host.StartTask(DoFlip(faceUp, rigAngles));
    }

    private static IEnumerable<Wait> Move(Vector3 from, Vector3 to, float seconds, Action<Vector3> set)
    {
        for (float time = 0; time < seconds; time += Clock.Delta)
        {
            set(Vector3.Lerp(from, to, time / seconds));
            yield return Wait.NextFrame;
        }
        set(to);
    }

    private Vector3 RestingPlace(bool faceUp) => new(0, faceUp ? distance : -distance, 0);

    private IEnumerator<Wait> DoFlip(bool faceUp, Vector3 rigAngles)
    {
        foreach (var wait in TranslateForFlip(Vector3.Zero)) yield return wait;
        ObjectInspectionCamera.Required.AnimateParentRotation(rigAngles);
        foreach (var wait in Move(faceUp ? downEuler : upEuler, faceUp ? upEuler : downEuler, TurnSeconds, angles =>
            table.LocalEuler = angles))
            yield return wait;
        foreach (var wait in TranslateForFlip(RestingPlace(faceUp))) yield return wait;
    }

    private IEnumerable<Wait> TranslateForFlip(Vector3 to) =>
        Move(table.LocalPosition, to, SlideSeconds, place => table.LocalPosition = place);
}
