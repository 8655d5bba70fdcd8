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

    public void Place(bool faceUp)
    {
        table.LocalPosition = new Vector3(0, faceUp ? distance : -distance, 0);
        table.LocalEuler = faceUp ? upEuler : downEuler;
    }
}
