namespace Authoring.Views;

/// <summary>What an authored view shows, and from where. Its ids and camera numbers follow the models as they are now.</summary>
public sealed class StagedView
{
    /// <summary>Half the width and height that the subject may take, in halves of the picture's height.</summary>
    private static readonly Vector2 OnStage = new(1.3f, 0.82f), BesideInfoBox = new(0.78f, 0.8f);

    /// <summary>The same for a mode that slides the picture into the middle of what the info box leaves free.</summary>
    internal static readonly Vector2 OnFreeStage = new(1.08f, 0.82f);

    private const float InPhoto = 0.93f;

    private readonly Cast cast;
    private readonly HashSet<string> visible;
    private readonly Vector3[] framed;

    internal StagedView(Cast cast, HashSet<string> visible, IReadOnlyCollection<string> framedLeaves, string sex)
    {
        (this.cast, this.visible, Sex) = (cast, visible, sex);
        framed = [.. cast.MeshesOf(framedLeaves, sex)
            .SelectMany(mesh => mesh.Vertices.ToArray(), (_, vertex) => vertex.Position * cast.Place.W + cast.Place.AsVector3())];
    }

    /// <summary>Further points of the world that must be in the picture.</summary>
    internal IEnumerable<Vector3> AlsoFramed { init => framed = [.. framed, .. value]; }

    /// <summary>"" for the body.</summary>
    public required string Scene { get; init; }

    /// <summary>"" for either.</summary>
    public string Sex { get; }

    /// <summary>The ids of what it is about: what is selected, or else framed, or else shown.</summary>
    public required string[] Subjects { get; init; }

    internal HashSet<string> Faded { get; init; } = [];
    internal string[] Selected { get; init; } = [];

    /// <summary>Yaw toward the body's left, and pitch upward.</summary>
    internal Vector2 From { get; init; }

    internal float Zoom { get; init; }

    /// <summary>Null unless the body lies on the lab table.</summary>
    internal bool? IsFaceUp { get; init; }

    private Vector3? Rig => IsFaceUp switch { true => Lens.LabFaceUp, false => Lens.LabFaceDown, null => null };

    /// <summary>Whether anything of a structure or group is there.</summary>
    public bool Shows(string id) => cast.LeavesOf(id, Sex).Any(visible.Contains);

    /// <summary>Those of the structures called so of which something is there.</summary>
    internal string[] Shown(string item) => [.. cast.Called(item, Sex).Where(Shows)];

    /// <summary>A view that selects something always leaves room for the info box.</summary>
    public string Script(bool besideInfoBox = false) => Script(besideInfoBox || Selected.Length > 0 ? BesideInfoBox : OnStage);

    /// <summary>For a mode that keeps its subject clear of the info box by itself, and is told how much room that takes.</summary>
    public (string Script, Vector2 Stage) OnStageOfItsOwn()
    {
        Lens.Frame(framed, From, Rig ?? default, OnFreeStage * Zoom, out Vector2 taken);
        // What a zoom below 1 brings in round the subject is meant to be seen too, as far as a narrow screen can afford it.
        return (Script(OnFreeStage), Vector2.Min(taken / MathF.Sqrt(Zoom), OnFreeStage));
    }

    /// <summary>The same from nearer, with these structures selected and about half as large as the picture.</summary>
    internal StagedView PointingAt(string[] ids) =>
        new(cast, visible, [.. ids.SelectMany(id => cast.LeavesOf(id, Sex)).Where(visible.Contains)], Sex)
        {
            Scene = Scene,
            Faded = Faded,
            Selected = ids,
            Subjects = ids,
            From = From,
            Zoom = 0.55f,
            IsFaceUp = IsFaceUp,
        };

    /// <summary>A picture of it that its subject fills; <paramref name="path"/> is where it ships, with its extension.</summary>
    public Photo Photo(string path, int width = Views.Photo.ThumbnailSide, int height = Views.Photo.ThumbnailSide) =>
        new(path, Scene, Sex, width, height, Script(new Vector2((float)width / height, 1) * InPhoto),
            cast.MarkOf(visible.Order(StringComparer.Ordinal)));

    /// <summary>For a close-up of the left side that the program mirrors to show the right one.</summary>
    internal StagedView Mirrored() => new(cast, visible, [], Sex)
    {
        Scene = Scene,
        Faded = Faded,
        Selected = Selected,
        Subjects = Subjects,
        From = From with { X = -From.X },
        Zoom = Zoom,
        IsFaceUp = IsFaceUp,
        AlsoFramed = framed.Select(point => point.Mirrored()),
    };

    private string Script(Vector2 room)
    {
        IEnumerable<string> Each(string command, IEnumerable<string> ids) => ids.Select(id => $"{{0||{command}|~{id}}}");
        return string.Concat([
            Lens.Frame(framed, From, Rig ?? default, room * Zoom),
            Rig is { } turn ? $"{{0||r|{turn.X}|{turn.Y}|{turn.Z}}}" : "",

            // Without this, showing the front of the heart would bring all that usually goes with it.
            "{0||exact}",
            .. Each("e", cast.Cover(visible, Sex)),
            .. Each("t", cast.Cover(Faded, Sex)),
            .. Each("disableRender", cast.BroughtBesides(visible, Sex)),
            .. Each("s", Selected),
        ]);
    }
}
