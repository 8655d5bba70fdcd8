/*
 * Random walks through the program's content: pressing and dragging whatever controls are there,
 * taking notes, making tours, browsing the menu, opening tiles and following links. DoSomething
 * picks among them, and they act mostly through the same Do, PokeControl and Wait as the other
 * deeds, so their steps join the trail in done. Waits are drawn at random and a control that is
 * not found is passed over, so a walk may go astray halfway and simply carries on. SomeControl
 * keeps the press counts that Run reports at the end.
 */
namespace Drive;

// The careless user's ways into every screen and every kind of content.
internal sealed partial class Monkey
{
    /// <summary>
    /// Besides plain words there are markup and quotes, a path that climbs out of its folder, a
    /// lone space and letters outside ASCII.
    /// </summary>
    private static readonly string[] Writings = ["Heart", "72", "999", "<b>a</b> & \"b\"", "../x", " ", "femur", "cusp", "Größe"];

    /// <summary>Each finds structures with details of some kind.</summary>
    private static readonly string[] Subjects = ["000982", "000923", "400030", "400863"];

    /// <summary>
    /// Counted by object name, so controls of the same name share a count.
    /// </summary>
    private readonly Dictionary<string, int> presses = [];
    private readonly Encounters encounters = new();
    /// <summary>
    /// Sorted, so that a seed picks the same views whatever order the table gives its keys in.
    /// </summary>
    private readonly string[] views = [.. ViewLoader.Required.viewsByID.Keys.Order()];
    private string? sharedLink;

    private static MainMenuScreen Menu => MainMenuScreen.Required;

    /// <summary>Of three controls the one that has been pressed least, so that what is rarely on screen gets its turn.</summary>
    private (UiRect Rect, Vector2 Center)? SomeControl(Func<UiRect, bool>? wanted = null)
    {
        var controls = Array.FindAll(UiFinder.Controls(), control => wanted?.Invoke(control.Rect) ?? true);
        // Every candidate is entered with 0, which is how Run can later name those that were seen
        // but never pressed.
        foreach (var (rect, _) in controls) presses.TryAdd(rect.Object.Name, 0);
        if (controls.Length == 0) return null;
        // GetItems may draw the same control twice, so fewer than three will do. Of counts 5, 0
        // and 2 the one with 0 is taken.
        var chosen = random.GetItems(controls, 3).MinBy(control => presses.GetValueOrDefault(control.Rect.Object.Name));
        presses[chosen.Rect.Object.Name] = presses.GetValueOrDefault(chosen.Rect.Object.Name) + 1;
        done.Add($"({chosen.Rect.Object.Name})");
        return chosen;
    }

    private void PokeSomeControl(Func<UiRect, bool>? wanted = null)
    {
        if (SomeControl(wanted) is { } control) Poke(Place(control.Center));
        if (Inputs.TextFocus && random.Next(3) > 0) Write();
    }

    /// <summary>Stays with the content: its panels and the info box, but not the bars.</summary>
    private void WorkTheContent()
    {
        for (int times = random.Next(1, 6); times > 0; times--)
        {
            // One time in four the body is poked instead of a panel.
            if (random.Next(4) == 0) Poke(OnBody());
            else PokeSomeControl(control => !IsOnBar(control.Object));
            Wait(Any([1, 20, 40]));
        }
    }

    private static bool IsOnBar(SceneObject control) => control.GetInParents<ToolBar>() != null || control.GetInParents<MenuBar>() != null;

    private void DragSomeControl()
    {
        if (SomeControl() is not { } control) return;
        Do("press", Place(control.Center));
        // A short move of at most 40 pixels each way comes before the long one, so the drag passes
        // through both.
        Do("move", Place(control.Center + new Vector2(random.Next(-40, 41), random.Next(-40, 41))));
        Do("move", Anywhere());
        // A whole other deed may happen while the button is still down.
        if (random.Next(4) == 0) DoSomething();
        Do("release", "left");
    }

    private void Write()
    {
        Do("type", $"\"{Any(Writings)}\"");
        // One time in three the text is left standing without Enter.
        if (random.Next(3) > 0) Do("key", "Enter");
    }

    private void TakeNotes()
    {
        foreach (string tool in (string[])["tools", "bar_notes", Any(["add_note", "phone_note", "draw"])])
        {
            PokeControl(tool);
            Wait(Any([10, 50, 50]));
        }
        if (Inputs.TextFocus) Write();
        Drag();
    }

    private void MakeTour()
    {
        if (random.Next(4) == 0) KeepOlderTour();
        string[] way = ["ok", "menu_to_body", "tools", "bar_save_view", "bar_save_view", "back", "menu", "Tours Button", "createtour"];
        // Each empty string stands for a press on some content tile, so three tiles are tried
        // between "createtour" and "save_tour".
        foreach (string control in (string[])[.. way, "", "", "", "save_tour"])
        {
            if (control != "") PokeControl(control);
            else PokeSomeControl(tile => tile.Object.GetInParents<AssetContainerContentElement>() != null);
            Wait(Any([20, 50, 50]));
            // Any of these presses may put the focus in a text field, so this is checked after
            // each one.
            if (!Inputs.TextFocus) continue;
            Write();
            Wait(50);
        }
    }

    /// <summary>The program no longer makes tours of plain views, but still plays them.</summary>
    private void KeepOlderTour()
    {
        done.Add("(older tour)");
        // A view may be drawn twice. Both lists below are made from this one array, so their
        // entries match by position.
        var steps = random.GetItems(views, 3).Select(id => ViewLoader.Required.viewsByID[id]).ToArray();
        FavoritesManager.Required.AddElement(new TourLibraryEntry("Older")
        {
            timelineList = [.. steps.Select(view => view.timeline)],
            sceneList = [.. steps.Select(view => view.scene)],
        }, shouldSort: true);
    }

    private void BrowseMenu()
    {
        PokeControl("menu");
        Wait(Any([10, 35, 35]));
        PokeControl($"{MenuStateManager.Instance.GetMenuStateBasedOnID(Any(Shelf.Pages))!.MenuTab} Button");
        Wait(Any([10, 35, 35]));
        Do("scroll", $"{random.Next(-20, 3)}");
        Wait(Any([1, 20]));
        PokeSomeControl(control => control.Object.GetInParents<AssetContainerContentElement>() != null);
    }

    /// <summary>As a tile in the menu would, but every kind equally often, however far down its tiles lie.</summary>
    private void OpenSomeKind()
    {
        if (!Menu.IsMainMenuOpen) PokeControl("menu");
        Wait(35);
        // OnClick is called directly further down, and nothing lying over a tile would stop it as
        // it stops a pointer. So the tile screen must be in front and at rest, with no modal and
        // no tour in the making.
        if (SlidingScreens.Front is not AssetViewScreen || SlidingScreens.AnyMoves) return;
        if (Modals.Front != null || Menu.InCreateTourMode()) return;
        // First a group is drawn, then a tile within it: with 200 tiles of one kind and 2 of
        // another, each kind still has an even chance.
        var tile = Any([.. Any([.. Tiles().GroupBy(tile => (tile.GetType(), HasHeart(tile)))])]);
        done.Add($"({tile.GetType().Name} {tile.system} {tile.id})");
        encounters.Add(tile);
        tile.OnClick();
        Wait(Any([1, 40, 90, 90]));
        WorkTheContent();
    }

    /// <summary>The few tours of the beating heart have a panel of their own, and count as a kind.</summary>
    private static bool HasHeart(AssetContainerContent tile) => tile.data is ModelTour { Stops: [BeatingHeartTourStop, ..] };

    private IEnumerable<AssetContainerContent> Tiles()
    {
        // Two letters of a structure's name make a broad query. The contents appended below are
        // made by hand, so their kinds are on offer whatever the search finds.
        var found = AppSearchManager.Instance().PerformSearch(StructureManager.GetStructureName(Any(Subjects))![..2]);
        return Shelf.Tiles().Concat(AssetFactory.MakeContentFromList(found.Values.SelectMany(hits => hits)))
            .Concat([
                new MuscleAttachmentsContent("", "400863"), new BonyLandmarksContent($"{random.Next(-1, 4)}", Any(["000982", "000923"])),
                new DentalLandmarksContent($"{random.Next(-1, 13)}", "400030"),
                new GenericLandmarksContent($"{random.Next(-1, 4)}", "450000"),
            ]);
    }

    /// <summary>A link can come at any moment.</summary>
    private void FollowLink()
    {
        // The link is kept after its mode has closed, so it may be followed much later and from a
        // quite different screen.
        if (ContentModes.First<ILinkedMode>() != null && !ContentModes.Has(ModeTraits.NoSharing))
            sharedLink = guiMenu.Required.GenerateShareLink();
        if (sharedLink != null && random.Next(2) == 0)
        {
            done.Add("(shared link)");
            AndroidShareLinkHandler.Required.handleSharedLinkReceived(sharedLink);
            return;
        }
        // Three draws in four take a known view. Its id is rewritten for the link, "view_12" to
        // "qv_12", while "qv_nowhere" goes through as it is.
        string id = Any([Any(views), Any(views), Any(views), "qv_nowhere"]);
        done.Add($"(link {id})");
        AndroidShareLinkHandler.Required.handleSharedLinkReceived("qxpath://open?i=" + id.Replace("view_", "qv_"));
    }
}
