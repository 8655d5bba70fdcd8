/*
 * Lays a picture out under a title bar and fades the whole in and out. ActivateNotecardDisplay
 * fills in the name and picture, fits the layout to the safe area and opens the screen; closing it
 * lets go of the picture. The layout is worked out again whenever the safe area changes, so
 * UpdateNotecardSize must not depend on the screen being open.
 */
namespace Veltis.Library;

/// <summary>Shows a notecard, whole and as large as fits, under a bar with its name.</summary>
public sealed class NotecardDisplayUIScreen : SlidingScreen<NotecardDisplayUIScreen>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Notecard Display";

    private const float BarHeight = Metrics.Touch + 2 * Space.XS;

    private readonly UiRect root, topArea, pictureArea;

    private NotecardDisplayUIScreen(UiRect root)
    {
        this.root = root;
        root.AddFill("Ground", "page").Stretch();
        pictureArea = root.AddChild("Picture Area");
        img = pictureArea.AddImage("Notecard").Rounded(Metrics.Radius);
        img.AddFill("Edge", "clear").Stretch().Rounded(Metrics.Radius).Outlined();
        topArea = root.AddFill("Top Area", "panel").Rect;
        topArea.AddFill("Edge", "line").Floating().Dock(Align.Bottom, Metrics.Hairline);
        textBox = topArea.AddWords("Name", TextStyle.Title).OneLine(TextAnchor.MiddleLeft).GrowWide();
        topArea.AddIconButton("close", DeactivateNotecardDisplay);
    }

    public Image img { get; }
    public Label textBox { get; }

    protected override string BackButtonID => "notecard_display";
    protected override string ScreenName => "Notecard View";
    protected override float SlideSeconds => Metrics.QuickSeconds;

    public void ActivateNotecardDisplay(string name, Picture newimg)
    {
        (textBox.Text, img.Picture) = (RichText.Escape(name), newimg);
        // The cast keeps the fraction: 1920 by 1080 gives about 1.78, where whole numbers would
        // give 1.
        img.KeepAspect((float)newimg.Width / newimg.Height);
        UpdateNotecardSize();
        Open();
    }

    public void DeactivateNotecardDisplay() => Close();

    public void UpdateNotecardSize()
    {
        var (left, top, right, bottom) = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        // The bar's ground reaches up under the unsafe strip while its content stays below it:
        // with a top offset of 40 the bar is 40 taller and pads its row by 40.
        topArea.Dock(Align.Top, BarHeight + top).Row(Space.S, new(left + Space.L, top, right + Space.S, 0));
        pictureArea.Stretch(new(left + Space.M, BarHeight + top + Space.M, right + Space.M, bottom + Space.M));
    }

    protected override void Begin() => SetCanvasBounds.Required.onSafeAreaChanged.Add(this, UpdateNotecardSize);

    /// <summary>
    /// A place of 0 is fully visible and 1 or -1 invisible, so the screen fades where others move;
    /// 0.25 gives an opacity of 0.75.
    /// </summary>
    protected override void Place(float place) => root.Faded(1 - Math.Abs(place));

    /// <summary>
    /// Cleared only after the fade, as the picture would otherwise vanish while still in view.
    /// </summary>
    protected override void Closed() => img.Picture = null;

    // Over the menu and the search, from which it is opened.
    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays - 1)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Notecard Display").AsUi().Stretch().Hidden();
        return root.Object.Add(new NotecardDisplayUIScreen(root)).Object;
    }
}
