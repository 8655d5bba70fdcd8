/*
 * Builds a card with a name field and cancel and save buttons in Wake, then runs it through one
 * cycle: Open empties the field, SaveAndClose slides the card out, and the subclass's Save then
 * gets the typed text. The subclasses differ in their title and in where Save sends that text: to
 * the favorites manager, the main menu or the check for taken names. Each has a template method
 * that builds it under its own path.
 */
namespace Veltis.Library;

/// <summary>
/// Asks for a name, for a layout that keeps such a screen and shows it again. Neither of ours puts one on its canvas: both ask with
/// popups.
/// </summary>
public abstract class LibraryCreationUIScreen(string titleTextID) : WarningUIScreen
{
    protected const string Folder = "universal_assets/prefabs/CanvasPrefabs/Shared/";

    public InputField inputField { get; private set; } = null!;

    public void Focus() => inputField.Select();

    public override void Open()
    {
        inputField.Text = "";
        base.Open();
    }

    /// <summary>The name is handed on once the screen has gone, so that no picture shows it.</summary>
    public void SaveAndClose()
    {
        // A second press while the card slides out is dropped, so one opening saves at most once.
        if (!IsOpen() || IsLeaving) return;
        SlideOut(() =>
        {
            Hide();
            Save(inputField.Text);
        });
    }

    protected abstract void Save(string typed);

    protected override void Wake()
    {
        OnBack = Close;
        Ask(titleTextID, null, Close);
        inputField = Card.AddNameElement();
        Card.AddBottomBarButton("cancel", highlighted: false, Close);
        Card.AddBottomBarButton("save", highlighted: true, SaveAndClose);
    }
}

public sealed class FavoriteCreationUIScreen() : LibraryCreationUIScreen("save_view")
{
    public const string Path = Folder + "Favorite Creation";

    protected override void Save(string typed) => FavoritesManager.Required.StartMakeNewView(typed.Trim());

    [Template(Path)]
    private static SceneObject Build() => Build<FavoriteCreationUIScreen>("Favorite Creation");
}

public sealed class NotecardCreationUIScreen() : LibraryCreationUIScreen("save_note")
{
    public const string Path = Folder + "Notecard Creation";

    protected override void Save(string typed) =>
        FavoritesManager.Required.StartMakeNewNotecard(typed.Trim(), ViewLoader.Required.lastQuickviewsSelection);

    [Template(Path)]
    private static SceneObject Build() => Build<NotecardCreationUIScreen>("Notecard Creation");
}

public sealed class TourCreationUIScreen() : LibraryCreationUIScreen("createtour")
{
    public const string Path = Folder + "Tour Creation";

    /// <summary>
    /// Blanks alone trim to nothing and give way to the localized default: "  " becomes the text of
    /// new_tour, "  Heart " becomes "Heart".
    /// </summary>
    protected override void Save(string typed) =>
        MainMenuScreen.Required.SetNewTourName(typed.Trim() is { Length: > 0 } name ? name : LocalizationManager.Text("new_tour"));

    [Template(Path)]
    private static SceneObject Build() => Build<TourCreationUIScreen>("Tour Creation");
}

public sealed class RenameFavoriteUIScreen() : LibraryCreationUIScreen("renamefavorite")
{
    public const string Path = Folder + "Rename Favorite";

    private LibraryContent? content;

    public void OpenWithContent(LibraryContent con)
    {
        // Open must come first, since it empties the field; a name put in before it would be lost.
        Open();
        (content, inputField.Text) = (con, con.entry.name);
    }

    /// <summary>
    /// Unlike the names of new entries, this text goes on untrimmed. Without a content nothing is
    /// renamed.
    /// </summary>
    protected override void Save(string typed)
    {
        if (content != null) PopupManager.RenameUnlessTaken(typed, FavoritesManager.Required.IsTaken, content.Rename);
    }

    [Template(Path)]
    private static SceneObject Build() => Build<RenameFavoriteUIScreen>("Rename Favorite");
}
