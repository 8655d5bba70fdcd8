/*
 * Common ground for the menu tests: it opens the menu in the running program, gives short ways to
 * its parts, and can swap a page for groups of made-up tiles that count their clicks and fills.
 * Tests call OpenOn first and ShowGroups after it, then compare what the tiles counted or where
 * they lie.
 */
using Tests.Toolbar;

namespace Tests.Menu;

/// <summary>The whole program with its menu open.</summary>
public abstract class MenuTest : BarTest
{
    protected static MainMenuScreen Main => MainMenuScreen.Required;
    protected static SearchScreen Finder => SearchScreen.Required;
    protected static string Place => MenuStateManager.Instance.CurrentMenuState.ID;

    /// <summary>The title of the tile that Enter would open.</summary>
    protected static string? RingedTile =>
        SlidingScreens.Front?.Object.GetAllInChildren<AssetContainerContentElement>()
            .Find(tile => tile.button.Object.Child("Focus Ring") != null)?.content?.Title;

    protected void OpenOn(string screen = "laptop")
    {
        StartOn(screen);
        Use("menu");
        // Drops what starting and opening have logged, so that a test sees only its own hits.
        Hits.Clear();
    }

    /// <summary>Puts groups of made-up tiles in place of the page.</summary>
    protected static AssetContainer[] ShowGroups(params int[] counts)
    {
        AssetContainer[] groups =
        [
            .. counts.Select(count =>
                new MainThumbGridAssetContainer([.. Enumerable.Range(0, count).Select(_ => new MadeUpTile())], "explore")),
        ];
        // Replaces the groups of the page. The two frames after it let the tiles be built before a
        // test measures them.
        Main.SetWithContents(groups);
        Frames(2);
        return groups;
    }

    /// <summary>
    /// Leaves out contents that have no element or whose element is not running, so the result can
    /// be much shorter than the group.
    /// </summary>
    protected static AssetContainerContentElement[] TilesShown(AssetContainer group) =>
        [.. group.contents.Select(content => content.myElement).OfType<AssetContainerContentElement>().Where(tile => tile.IsRunning)];

    protected sealed class MadeUpTile : AssetContainerContent
    {
        public int Fills { get; private set; }
        public int Clicks { get; private set; }

        public override string Title => "Made up";

        public override void OnClick() => Clicks++;

        public override void UpdateDisplay(SceneObject tileObject)
        {
            base.UpdateDisplay(tileObject);
            // Comes after the base call, as myElement must be set by now.
            myElement!.ShowPicture(() => new Picture(4, 4));
            Fills++;
        }
    }

    protected static void AskForSearch()
    {
        Send(new KeyEvent(Key.LeftControl, true));
        Press(Key.F);
        // Control is let go again, or it would count as held for the keys that follow.
        Send(new KeyEvent(Key.LeftControl, false));
    }
}
