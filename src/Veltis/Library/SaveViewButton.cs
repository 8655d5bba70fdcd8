/*
 * Puts a save tool into the tablet's or the phone's bar when it wakes. A press runs
 * FavoriteButton, which hands over to the favorites manager unless AR refuses it.
 */
namespace Veltis.Library;

/// <summary>The button of both bars that saves what is on screen.</summary>
public sealed class SaveViewButton : Component
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Save View Button";

    private const int PhoneSlot = 1;

    public static void FavoriteButton()
    {
        // This comes before the AR check, so the search closes even when saving is then refused;
        // only a press that goes through is reported.
        AnatomySearchScreen.instance?.Close();
        if (PopupManager.Required.RefusesInAR()) return;
        ToolBar.Report("Favorite (saving a Favorite)");
        FavoritesManager.Required.AskToSaveView();
    }

    protected override void Wake()
    {
        var tool = new BarTool("bar_save_view", "bookmark", FavoriteButton)
        {
            IsUsable = () => !ContentModes.Has(ModeTraits.NoSaving | ModeTraits.Annotates),
        };
        if (UniversalAppMaster.IsIPad()) UIBarManager.Required.Add(TabletSlot.Favorite, tool);
        else BottomBarIPhone.Required.Add(BarState.Tools, PhoneSlot, tool);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars + 1)]
    private static SceneObject Build() => new SceneObject("Save View Button").Add<SaveViewButton>().Object;
}
