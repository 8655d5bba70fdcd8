/*
 * Builds the search screen's tree once and fits it to the device and the way it is held. Build
 * makes a hidden root, on which the constructor hangs the background and a window of two sections,
 * with the field and the list in the right one. UpdateFromRotation sizes the window and then has
 * UpdateFilter move the one filter between the sections. Place slides the window and fades the
 * background in step.
 */
namespace Veltis.Search;

public sealed partial class AnatomySearchScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Anatomy Search Screen";

    private const float TabletWidth = 920, SummaryHeight = 52, FilterColumnWidth = 173 + 2 * Space.S;
    internal const int LongestQuery = 120;

    private readonly UiRect window, leftLayoutSection, rightLayoutSection;
    private readonly SceneObject clearButton, summary, hint, nothingFound, nothingInCloseUp, shield;
    private readonly PemrodImageCS background;
    private readonly Label hitCount, systemNames;

    private AnatomySearchScreen(UiRect root)
    {
        // Starts at 0, the value that Place gives for a window wholly out of view.
        background = root.AddFill("Background", "search_veil").Stretch().Faded(0).OnClick(CloseOnClickBeside)
            .With((Button button) => button.Target = null);
        window = root.AddFill("Window", "panel").Raised().Rect;
        leftLayoutSection = window.AddChild("Left Section").Wide(FilterColumnWidth).GrowTall().Column();
        rightLayoutSection = window.AddChild("Right Section").GrowWide().GrowTall().Column();

        var topArea = rightLayoutSection.AddChild("Top Area").Row(Space.XS, new Edges(Space.M, Space.M, Space.XS, Space.M));
        inputField = topArea.AddField("Query", "search_placeholder", "search");
        (inputField.CharacterLimit, inputField.Padding) = (LongestQuery, inputField.Padding with { Right = Metrics.Touch });
        // Lies within the field at its right end; the padding set above keeps long queries from
        // running beneath it.
        clearButton = inputField.AddIconButton("clear", ClearButton).At(Align.Right).Hidden().Object;
        topArea.AddButton("cancel", CloseOnCancel, ButtonStyle.Link).Row(0, (Space.S, 0), Align.Center);

        var panel = rightLayoutSection.AddChild("Filter Panel");
        filter = panel.Object.Add(new AnatomyFilter(panel));

        var line = rightLayoutSection.AddChild("Summary").Tall(SummaryHeight).Row(Space.S, (Space.M, 0)).Hidden();
        line.AddText("structures", TextStyle.Section).OneLine();
        hitCount = line.AddWords("Count", TextStyle.Caption).OneLine();
        systemNames = line.AddWords("Systems", TextStyle.Section with { ColorID = "accent" }).OneLine(TextAnchor.MiddleRight).GrowWide();
        summary = line.Object;

        rightLayoutSection.AddDivider();
        var results = rightLayoutSection.AddList("Results").GrowTall();
        // Rows share one fixed height. AddTo builds a row and FillRow puts a hit into it.
        list = results.Object.Add(new VirtualList<AnatomySearchElement>(AnatomySearchElement.Height, AnatomySearchElement.AddTo, FillRow));
        // Of the three hints only this one starts visible, so it is what an untouched list shows.
        hint = AddHint(results, "search_hint");
        nothingFound = AddHint(results, "search_nothing_found").AsUi().Hidden().Object;
        nothingInCloseUp = AddHint(results, "search_nothing_close_up").AsUi().Hidden().Object;
        // Added last and stretched over the window, so that it covers both sections once it is
        // shown.
        shield = window.AddChild("Shield").Floating().Stretch().Blocking().Hidden().Object;
    }

    public InputField inputField { get; }
    public AnatomyFilter filter { get; }
    public VirtualList<AnatomySearchElement> list { get; }

    public void UpdateFromRotation()
    {
        // Stretch and Dock place the window anew, so its X is kept and put back; otherwise turning
        // the device would undo the offset that Place gave it.
        float x = window.X;
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        if (UniversalAppMaster.IsIPhone()) window.Stretch().Row(0, insets);
        else window.Dock(Align.Left, TabletWidth).Row(0, insets with { Right = 0 });
        window.X = x;
        UpdateFilter(onInit: false);
    }

    /// <summary>A phone on its side has no height to spare, so the filter stands beside the list.</summary>
    public void UpdateFilter(bool onInit)
    {
        bool beside = UniversalAppMaster.IsSidewaysPhone();
        leftLayoutSection.Object.SetActive(beside);
        // The same filter is moved, rather than a second one built, so what was chosen in it
        // outlasts a turn.
        filter.Object.SetParent((beside ? leftLayoutSection : rightLayoutSection).Object, keepWorld: false);
        // Has to follow the change of parent. In the right section, 1 puts it below the top area
        // and above the summary, where the constructor first had it.
        filter.Object.SiblingIndex = beside ? 0 : 1;
        if (beside) filter.SwitchToVerticalLayout(onInit);
        else filter.SwitchToHorizontalLayout(onInit);
    }

    protected override void Place(float place)
    {
        // At 0 the window is in place, at 1 or -1 a full screen's width to either side. With a
        // width of 1200, -0.25 gives X -300 and a background at 0.75.
        window.X = place * ScalingManager.ScaledScreenWidth();
        background.Faded(1 - Math.Abs(place));
    }

    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 1)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Anatomy Search Screen").AsUi().Stretch().Hidden();
        root.Object.Add(new AnatomySearchScreen(root));
        return root.Object;
    }

    private static SceneObject AddHint(UiComponent results, string textID)
    {
        var hint = results.AddChild("Hint").Stretch().Column(Space.M, new Edges(Space.XXL, 2 * Space.XL, Space.XXL, 0), Align.Top);
        hint.AddIcon(SearchAlerts.Icon, "ink_disabled", 1.5f * Metrics.LargeIcon);
        // The text goes in as a function, so it can be looked up again instead of being fixed when
        // the screen is built.
        hint.AddComposedText("Text", TextStyle.Soft, () => LocalizationManager.Text(textID));
        return hint.Object;
    }

    /// <summary>Not while it slides in: that would be the second half of a double click on the button that opened it.</summary>
    private void CloseOnClickBeside()
    {
        // A click during the slide is dropped, not kept for later; otherwise it takes the cancel
        // button's path.
        if (!IsAnimating()) CloseOnCancel();
    }
}
