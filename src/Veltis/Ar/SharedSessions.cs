/*
 * Builds two pieces of canvas from templates: a sliding screen that lists addresses, and a frame
 * of three bars. The screen keeps the distinct addresses in an array and gives the list only their
 * count; the list's row callback then looks each address up by index. The array must therefore be
 * replaced before the list is told to show. Both pieces lay themselves out again when the
 * orientation changes.
 */
namespace Veltis.Ar;

/// <summary>
/// The list in which a session on another device would be chosen. Nothing looks for sessions, so nothing puts it on the canvas.
/// </summary>
public sealed class ARSharedSessionSearchScreen : SlidingScreen<ARSharedSessionSearchScreen>
{
    public const string Path = "universal_assets/prefabs/ARStuff/ARSharedSessionSearchScreen";

    private const float RowHeight = 100, TabletWidth = 900;

    private string[] currentResults = [];
    private UiRect window = null!;

    /// <summary>Only the rows in view exist.</summary>
    public VirtualList<ARSharedSessionElement> Results { get; private set; } = null!;

    protected override string BackButtonID => "ar_shared_session_search";

    /// <summary>An address that comes twice is listed once.</summary>
    public void PopulateResults(IEnumerable<string> results) => Results.Show((currentResults = [.. results.Distinct()]).Length);

    public void ClearSearchResults()
    {
        Log.Message("Clearing Search Results");
        PopulateResults([]);
    }

    public void UpdateFromRotation()
    {
        // Comes first, because on an iPad the next line narrows the stretched window to a column
        // about the middle.
        window.Stretch(ScreenRoom.Taken);
        if (UniversalAppMaster.IsIPad()) window.Span(0, 0.5f, 0.5f).Width = TabletWidth;
    }

    /// <summary>
    /// The place is a share of the screen's width: 0.5 on a width of 1000 gives an X of 500.
    /// </summary>
    protected override void Place(float place) => Object.AsUi().X = place * ScalingManager.ScaledScreenWidth();

    /// <summary>
    /// Lays the window out at each opening, which also covers the case where Wake found no
    /// orientation manager to listen to.
    /// </summary>
    protected override void Opening() => UpdateFromRotation();

    /// <summary>
    /// Empties the list, so that old addresses are not there at the next opening.
    /// </summary>
    protected override void Closed() => ClearSearchResults();

    /// <summary>
    /// Registers without laying out, since Build assigns the window only after it has added this
    /// component.
    /// </summary>
    protected override void Wake() => OrientationManager.instance?.onOrientationChange.Add(this, _ => UpdateFromRotation());

    [Template(Path)]
    private static SceneObject Build()
    {
        var root = new SceneObject("AR Shared Session Search Screen").AsUi().Stretch().Blocking();
        var screen = root.Object.Add<ARSharedSessionSearchScreen>();
        screen.window = root.AddFill("Window", "panel").Column().Rect;
        var top = screen.window.AddChild("Top Area").Row(Space.M, (Space.L, Space.S));
        top.AddText("augmented_reality", TextStyle.Title).Filling();
        top.AddButton("cancel", screen.Close, ButtonStyle.Link);
        // The callback reads currentResults through the screen when a row is filled, so it sees
        // the array of the latest PopulateResults and not the empty one of this moment.
        screen.Results = screen.window.AddList("Results").GrowTall().Object.Add(new VirtualList<ARSharedSessionElement>(RowHeight,
            content => content.AddChild<ARSharedSessionElement>("Session"),
            (row, index) => row.Initialize(screen.currentResults[index], toggleColor: index % 2 == 1)));
        return root.Hidden().Object;
    }
}

public sealed class ARSharedSessionElement : UiComponent
{
    private PemrodImageCS background = null!;
    private Label objectName = null!;

    /// <summary>
    /// The label is the only place where the row keeps its address, so a change to the displayed
    /// text also changes what this returns.
    /// </summary>
    public string getAddress() => objectName.Text;

    /// <summary>
    /// Sets the colour in both cases, so a row filled again keeps nothing of its former index: 0
    /// gives "panel", 1 gives "page".
    /// </summary>
    public void Initialize(string result, bool toggleColor) =>
        (objectName.Text, background.colorID) = (result, toggleColor ? "page" : "panel");

    protected override void Wake()
    {
        background = this.AddFill("Background", "panel").Stretch();
        objectName = this.AddWords("Address").OneLine().Verbatim().Stretch((Space.L, 0));
    }
}

/// <summary>The frame that would tell the user that others are watching their session. No session is ever hosted.</summary>
public sealed class ARHostingIndicator : Singleton<ARHostingIndicator>
{
    public const string Path = "universal_assets/prefabs/ARStuff/ARHostingIndicator";

    private const float Thickness = 32;

    private UiRect upperBar = null!, lowerLeft = null!, lowerRight = null!;

    public void UpdateFromRotation()
    {
        // Other devices get zero insets, which leaves the pieces at the very edges.
        Edges insets = UniversalAppMaster.IsIPhone() ? SetCanvasBounds.Required.GetScaledSafeAreaOffsets() : default;
        // The bar grows by the inset instead of moving down, so it still reaches the top edge: an
        // inset of 40 makes it 72 high.
        upperBar.Dock(Align.Top, Thickness + insets.Top);
        lowerLeft.At(Align.BottomLeft, insets.Left, insets.Bottom);
        // The right inset is negated because X grows to the right, and the piece must move inwards
        // from its corner.
        lowerRight.At(Align.BottomRight, -insets.Right, insets.Bottom);
    }

    public void HideARHostingIndicator() => Object.SetActive(false);

    protected override void Begin()
    {
        UpdateFromRotation();
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        // The frame starts hidden, already laid out.
        HideARHostingIndicator();
    }

    [Template(Path)]
    private static SceneObject Build()
    {
        var root = new SceneObject("AR Hosting Indicator").AsUi().Stretch();
        UiRect Piece(string name) => root.AddFill(name, "alert_blue").Sized(Thickness).Passive().Rect;
        var frame = root.Object.Add<ARHostingIndicator>();
        (frame.upperBar, frame.lowerLeft, frame.lowerRight) = (Piece("Upper Bar"), Piece("Lower Left"), Piece("Lower Right"));
        return root.Object;
    }
}
