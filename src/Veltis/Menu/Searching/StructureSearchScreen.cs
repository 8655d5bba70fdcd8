/*
 * Shows found structures in two places: as a short group within the content search, and as a list
 * on a screen of its own. StructureAssetContainer sets the row height and makes the elements for
 * the group and its rows. The group's ExpandButton copies the contents into a new container and
 * hands it to StructureSearchScreen together with the typed text. Build must have made that screen
 * by then, or Required throws.
 */
namespace Veltis.Menu;

/// <summary>Structures, one to a line; three of them until the list has a screen of its own.</summary>
public sealed class StructureAssetContainer : AssetContainer
{
    public StructureAssetContainer(List<AssetContainerContent> assets, string t) : base(assets, t) =>
        (contentHeight, topPadding) = (UniversalAppMaster.IsIPad() ? 130 : 112, 7);

    protected override int CollapsedRows => 3;

    public override AssetContainerElement NewElement() => new StructureContainerElement();

    public override AssetContainerContentElement NewTile() => new StructureContentElement();
}

public sealed class StructureContainerElement : AssetContainerElement
{
    /// <summary>
    /// Derived from the title's key, so a container with a new titleID needs a text under
    /// "show_more_" plus that ID.
    /// </summary>
    protected override string ShowMoreTextID => "show_more_" + container.titleID;

    public override void ExpandButton()
    {
        SearchScreen.Report("Show more", container.titleID);
        // Copies, because a content remembers its tile in myElement and would otherwise lose the
        // one in the search to the new screen. The runtime type is kept, so close-up structures
        // stay such. It must have a public constructor that takes just system and id, or
        // CreateInstance throws.
        var copies = container.contents.Select(content =>
            (AssetContainerContent)Activator.CreateInstance(content.GetType(), content.system, content.id)!);
        StructureSearchScreen.Required.Open(new([.. copies], container.titleID), SearchScreen.Required.queryField.Text);
    }

    /// <summary>
    /// Rows 0, 2 and 4 get "panel", rows 1 and 3 "clear". The tile's content must be set before
    /// this, as its place in the list decides.
    /// </summary>
    protected override void TileMade(AssetContainerContentElement tile) =>
        ((StructureContentElement)tile).SetBGToggle(container.contents.IndexOf(tile.content!) % 2 == 1);
}

/// <summary>Lists all structures that the content search has found. It slides in from the right.</summary>
public sealed class StructureSearchScreen : AssetViewScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Structure Search Screen";

    private static StructureSearchScreen? current;

    private readonly UiRect topArea;
    private readonly Label searchText;

    private StructureSearchScreen(UiRect root) : base(root)
    {
        topArea = head.AddFill("Top Area", "panel").Rect;
        head.AddDivider();
        topArea.AddButton("back", BackButton, ButtonStyle.Link, "chevron_left");
        searchText = topArea.AddWords("Query", TextStyle.Title).Verbatim().OneLine().GrowWide();
    }

    public static StructureSearchScreen? instance => current.Alive() ? current : null;

    public static StructureSearchScreen Required => instance ?? throw new InvalidOperationException("There is no structure list yet.");

    protected override string BackButtonID => "structure_search_screen";

    public void Open(StructureAssetContainer newContainer, string s)
    {
        Open();
        // Only a caption, shown as typed; no search starts from it.
        searchText.Text = s;
        SetWithContents([newContainer]);
    }

    public void BackButton()
    {
        SearchScreen.Report("Back to main search");
        Close();
    }

    public override void UpdateFromRotation()
    {
        float side = AssetContainerContentElement.Inset;
        topArea.Row(Space.M, new(Margin.Left, Insets.Top + side, Margin.Right, side));
        base.UpdateFromRotation();
    }

    /// <summary>
    /// The sign is dropped, so the screen comes from the right and leaves to the right. With a
    /// width of 800, a place of 0.25 or -0.25 gives X = 200, and 0 is at rest.
    /// </summary>
    protected override void Place(float place) => Object.AsUi().X = Math.Abs(place) * ScalingManager.ScaledScreenWidth();

    protected override void GoBack() => BackButton();

    protected override void Closed()
    {
        base.Closed();
        Log.Message("Closing Window");
    }

    /// <summary>
    /// One above the order of SearchScreen, which stays open beneath.
    /// </summary>
    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 3)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Structure Search Screen").AsUi().Stretch().Hidden();
        return (current = root.Object.Add(new StructureSearchScreen(root))).Object;
    }
}
