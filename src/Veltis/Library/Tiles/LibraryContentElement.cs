namespace Veltis.Library;

/// <summary>A tile of the library. While the tab is being edited it opens nothing, and offers to rename and to delete.</summary>
public sealed class LibraryContentElement : AssetContainerContentElement
{
    private const float Edge = Inset + Space.XS;

    private UiComponent deleteButton = null!, renameButton = null!;

    public bool AllowRenaming => Entry.allowRenaming;

    private LibraryEntry Entry => ((LibraryContent)content!).entry;

    private static FavoritesManager Library => FavoritesManager.Required;

    public void ToggleEditMode(bool val)
    {
        button.Interactable = !val;
        deleteButton.Object.SetActive(val);
        renameButton.Object.SetActive(val && AllowRenaming);
    }

    public void DeleteButton() => PopupManager.Required.OpenDeleteLibraryContentPopupWindow(ShownName(), () =>
    {
        if (Library.DeleteElement(Entry)) MainMenuScreen.Required.ShowLibraryAgain();
    });

    public void RenameButton() =>
        PopupManager.Required.OpenRenameFavoritePopupWindow(Entry.name, Library.IsTaken, ((LibraryContent)content!).Rename);

    protected override void Build()
    {
        base.Build();
        // From left to right, as Tab goes.
        renameButton = AddEditButton("pencil", RenameButton, ButtonStyle.Primary).At(Align.TopRight, -Edge - Metrics.Touch, -Edge);
        deleteButton = AddEditButton("trash", DeleteButton, ButtonStyle.Danger).At(Align.TopRight, -Edge, -Edge);
    }

    private AnimatedButton AddEditButton(string icon, Action press, ButtonStyle style) =>
        this.AddIconButton(icon, press, style).Sized(Metrics.Touch - Space.XS).Hidden();

    private string ShownName() => Entry.sample
        ? Entry.name.Replace(Constants.LINE_BREAK_CODE, " ").Replace(Constants.LINE_BREAK_WITH_HYPHEN, "")
        : Entry.name;
}

/// <summary>A view that can be picked for a tour, with its place in the tour once it is.</summary>
public sealed class TourCreationContentElement : AssetContainerContentElement
{
    private const float BadgeSide = 68, FrameWidth = 6;

    private UiComponent frame = null!;
    private Label number = null!;

    /// <param name="val">From 0; below that for a view that is not picked.</param>
    public void SetTourIndex(int val)
    {
        frame.Object.SetActive(val >= 0);
        number.Text = $"{val + 1}";
    }

    protected override void Build()
    {
        base.Build();
        frame = plate.AddFill("Picked", "clear").Stretch().Rounded(plate.Radius).Outlined("accent_fill", FrameWidth).Passive().Hidden();
        var disc = frame.AddFill("Number Badge", "accent_fill").Sized(BadgeSide).Rounded(Corners.Full).Passive()
            .At(Align.TopRight, -Space.S, -Space.S);
        number = disc.AddWords("Number", TextStyle.Title with { ColorID = "on_fill" }).Verbatim().Stretch()
            .OneLine(TextAnchor.MiddleCenter).ShrinksTo(TypeScale.Caption);
    }
}
