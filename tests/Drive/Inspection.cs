/*
 * Checks the running program against rules that hold in any state at rest, and finds the way back
 * to the menu or the body from wherever a user may have got to. Glance looks without pressing
 * anything; TryTheModel first closes what is open, then turns the body and sends it through undo
 * and a captured script. GoToMenu and GoHome repeat StepBack until they arrive. A broken rule ends
 * in a JourneyException from Expect. Since the state behind the scenes is recorded on
 * construction, an instance must be made before anything is opened.
 */
namespace Drive;

/// <summary>What must hold whenever the user has let go of everything and the program has come to rest.</summary>
internal sealed class Inspection(Hands hands)
{
    /// <summary>The controls that lead one step towards the menu, the innermost first.</summary>
    private static readonly string[] WaysBack =
        ["no", "cancel", "ok", "close", "Exit Film", "menu", "leave_full_screen", "back", "exit", "done"];

    /// <summary>
    /// GoHome measures against this, so whatever is already open when it is taken counts as normal
    /// from then on.
    /// </summary>
    private readonly string[] atHome = Traces.BehindTheScenes();
    private readonly Tidying tidying = new();

    private static BodyHighlightManager Looks => BodyHighlightManager.Required;
    private static SelectionFunctions Selecting => SelectionFunctions.Required;
    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;
    private static HistoryManager History => HistoryManager.Required;

    /// <summary>Touches nothing.</summary>
    public void Glance()
    {
        Rest();
        // A step may have asked the program to quit; the request is dropped so that the run can go
        // on.
        Host.QuitRequested = false;
        Expect(!Log.Recent.Any(line => line.Level != LogLevel.Message), "The log has complaints.");
        CheckTray();
        CheckTexts();
        // One popup may be making way for another.
        for (int frame = 0; UiFinder.Controls().Length == 0; frame++, World.Step()) Expect(frame < 90, "Nothing can be pressed.");
        Graphics.DrawFrame();
        // The program's own loop does so, and without it the process would grow as it does for no user.
        tidying.AfterFrame(seconds: 1, wasDrawn: false);
        // One coordinate that is infinite or not a number makes the length so too, so this one
        // test covers all three.
        Expect(float.IsFinite(Orbit.Object.Position.Length()), "The camera is lost.");
    }

    /// <summary>Closes what lies over the content, and tries the model if there is one.</summary>
    public void TryTheModel()
    {
        // CheckLooks compares colours with their targets, and CheckInput needs the body in reach,
        // so everything must be closed and at rest first.
        ComeToRest();
        if (ContentModes.Has(ModeTraits.ZoomsPicture | ModeTraits.NoToolBar) || MoviePlayer.Required.IsActive) return;
        CheckLooks();
        if (!ContentModes.Has(ModeTraits.Augmented)) CheckInput();
        // Within a mode only looks and input are tried; undo and the captured script are left to
        // the plain body.
        if (ContentModes.Active.Any()) return;
        CheckComesBack("Undo and redo", UndoAndRedo);
        CheckComesBack("Playing the captured script", PlayCapture);
        History.GoToCurrentAction();
        Rest();
        // An isolated structure needs a visible way out, either the info box or the button for it.
        Expect(!IsolateStructureManager.IsIsolateModeOn() || InfoBoxPositioner.Required.IsInSight || UiFinder.Find("isolatemode") != null,
            "Nothing on screen leads out of the isolation.");
    }

    /// <summary>From anywhere the menu is reached.</summary>
    public void GoToMenu(bool byPointer)
    {
        // A panel over the menu counts as not having arrived. Each step back closes one thing, and
        // ten must be enough.
        for (int tries = 0; SlidingScreens.Front is not MainMenuScreen || Modals.Front != null; tries++)
        {
            Expect(tries < 10, $"The {(byPointer ? "pointer" : "Escape key")} does not lead to the menu.");
            StepBack(byPointer);
        }
    }

    /// <summary>After the way over the menu to the body nothing is left of what was open.</summary>
    public void GoHome(bool byPointer)
    {
        GoToMenu(byPointer);
        // It stays on from one view to the next.
        ARModeController.Required.TurnARModeOff();
        // The view names the female sex, so a caller that needs the one from before must read it
        // first and set it again afterwards, as Detours.Expect does.
        guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, GenderController.Female, ""));
        Rest();
        ComeToRest();
        string? difference = Traces.Difference(atHome, Traces.BehindTheScenes());
        Expect(difference == null, $"Back at the body there are {difference}");
        Expect(Traces.ChildrenEnd(), "A decoder goes on.");
    }

    private static void Expect(bool holds, string otherwise)
    {
        // The message is built on every call, even when the rule holds, so what it reads must not
        // throw or change anything.
        if (!holds) throw new JourneyException(otherwise);
    }

    public static void Rest()
    {
        // The first 40 frames always pass, because a movement may start a little after its cause.
        // From then on it waits only while something moves, and gives up at 400.
        for (int frame = 0; frame < 40 || IsAnythingMoving(); frame++)
        {
            Expect(frame < 400, "The camera never stops.");
            World.Step();
        }
    }

    private static bool IsAnythingMoving() =>
        CameraFunctions.Required.animating || CrossSectionManager.Required.IsAnimating() || BottomBarIPhone.instance?.IsAnimating() == true;

    private void ComeToRest()
    {
        for (int tries = 0; IsAnythingOpen(); tries++)
        {
            Expect(tries < 12, "Escape does not close what is open.");
            // The menu is where Escape leads in the end; it is left by its button.
            if (SlidingScreens.Front is MainMenuScreen && Modals.Front == null)
            {
                // Resuming is chosen only if the button is there and the last content was no
                // animation, since that would bring back what is to be left. Otherwise the button
                // to the body is pressed.
                bool resumes = UiFinder.Find("resume") != null && !MainMenuScreen.Required.LastAssetIsAnimation;
                hands.TryDo("click", resumes ? "\"resume\"" : "\"menu_to_body\"");
                Rest();
            }
            else StepBack(byPointer: false);
        }
    }

    private void StepBack(bool byPointer)
    {
        // Escape takes back the question about unsaved notes, and a second Escape asks it again.
        if (PopupManager.Required.IsOpen(PopupID.AnnotateWarning) || byPointer)
        {
            // A film shows its controls when the pointer moves.
            Do("move 5 200", "move 50 200");
            Rest();
            var controls = UiFinder.Controls().Select(control => control.Rect.Object.Name).ToArray();
            // The order of WaysBack decides, not that of the screen: with both "close" and "menu"
            // in sight, "close" is pressed, so the innermost thing goes first.
            string? way = WaysBack.FirstOrDefault(controls.Contains);
            Expect(way != null, $"None of these leads back: {string.Join(", ", controls)}");
            hands.TryDo("click", $"\"{way}\"");
        }
        else hands.TryDo("key", "Escape");
        Rest();
    }

    private static void CheckTexts()
    {
        // These show what the user has named, and each language under its own name.
        bool mayMix = LocalizationManager.Required.UsingAsianLanguage() || SettingsScreen.Required.IsOpen();
        var own = FavoritesManager.Required.entryList.Where(entry => !entry.sample).Select(entry => entry.name).ToArray();
        foreach (string text in UiFinder.VisibleTexts())
        {
            Expect(!text.Contains(LocalizationManager.MissingText), $"A text is missing: {text}");
            // Asian characters are a fault only when the language in use has none, the settings
            // are closed and the text holds no name that the user gave.
            Expect(mayMix || !Traces.IsAsian(text) || own.Any(text.Contains), $"Left in another language: {text}");
        }
    }

    /// <summary>
    /// Selecting several, hiding several and annotating count as open too, though they cover
    /// nothing: they change what a tap does and would spoil the checks that follow. An area or bar
    /// that does not exist counts as closed.
    /// </summary>
    private static bool IsAnythingOpen() => Modals.Front != null || SlidingScreens.Front != null || SlidingScreens.AnyMoves
        || SystemsTray.Required.IsOpen() || ToolBar.Current.isInFullScreenMode() || HistoryArea.instance?.IsOpen() == true
        || BottomBarIPhone.instance is { } bar && (bar.IsAnimating() || bar.GetState() != BarState.Main)
        || Selecting.ForceMultiSelect || Main_QX.Required.MultiHideMode || AnnotateMode.Required.IsOn;

    private static void CheckTray()
    {
        if (!SystemsTray.Required.IsOpen()) return;
        string region = RegionSelector.Required.GetRegion();
        foreach (var button in SystemsTray.Required.buttons)
        {
            // The button may be fully on exactly when the system's status is On; for any other
            // status it must not be.
            bool isOn = SystemAndRegionManager.Required.GetSystemStatus(button.system, region) == SystemAndRegionManager.On;
            Expect(button.IsFullyOn() == isOn, $"The tray is wrong about {button.system} in {region}.");
        }
    }

    private static void CheckLooks()
    {
        var listed = Selecting.SelectedObjects.ToHashSet();
        foreach (var look in BodyState.Structures().Select(structure => structure.Get<BodyAppearanceController>()!))
        {
            Expect(look.colorState != BodyAppearanceColorState.Suppressed, $"{look.Object} stays pale.");
            // Holds only at rest, for during a fade the tint is still on its way to the target.
            Expect(look.Renderer.Tint == look.DetermineTargetColor() && look.Renderer.Visible == look.IsVisible(),
                $"{look.Object} is stuck half way.");
            // Selection is kept twice, in each structure's look and in the list, and the two must
            // agree.
            Expect(look.IsSelected() == listed.Contains(look.Object), $"The highlight and the list disagree about {look.Object}.");
            // Some structures have a duplicate, and when one of the two is visible the other must
            // be hidden.
            Expect(!look.IsVisible() || SystemLoader.Required.DuplicateOf(look.Object) is not { } copy || Looks.IsHidden(copy),
                $"{look.Object} is drawn twice.");
        }
        if (ContentModes.Active.Any()) return;
        var described = Selecting.LastSelectedObject;
        Expect(described == null || (listed.Contains(described) && !BodyState.IsOfOtherSex(described)), $"{described} is described.");
        // The box must be in sight when something is described, and out of sight when nothing is.
        Expect(InfoBoxPositioner.Required.IsInSight == (described != null), $"The info box does not follow \"{described}\".");
    }

    private void CheckInput()
    {
        Expect(!Selecting.MultiSelect && !Selecting.ParentSelect && !Selecting.TransparentSelect, "A key stays held.");
        CheckTurns("keyboard", "key Left 3");
        // Tries a grid of 19 by 19 points for one with no control on it or 40 to its right, where
        // the drag will end. On a screen of 1000 by 500, column 3 and row 10 give (155, 250). Rows
        // are the outer loop, so the last point found is the rightmost free one of the highest
        // free row number.
        var free = from row in Enumerable.Range(1, 19)
                   from column in Enumerable.Range(0, 19)
                   let point = Vector2.Round(Screen.Size * new Vector2(column + 0.1f, row) / 20)
                   where UiPointers.HitTest(point) == null && UiPointers.HitTest(point + new Vector2(40, 0)) == null
                   select Screen.FlipY(point);
        // On a phone the user can unfold the info box until it covers all.
        if (free.ToArray() is not [.., var last]) return;
        var (x, y) = ((int)last.X, (int)last.Y);
        CheckTurns("mouse", $"press {x} {y}", $"move {x + 40} {y}", "release");
        CheckTurns("finger", $"touch 1 began {x} {y}", $"touch 1 moved {x + 40} {y}", $"touch 1 ended {x + 40} {y}");
    }

    private void CheckTurns(string device, params string[] steps)
    {
        // Away from a limit that the view may have set.
        var pose = Orbit.Pose;
        // With limits of -30 and 90 the camera starts from 30, so a turn either way has room.
        if (Orbit.GetLimitAction() is { Values: [var least, var most, ..] }) Orbit.UpdateCamera(pose with { X = (least + most) / 2 });
        // Read after the move to the middle, so that this move is not taken for the device's work.
        float before = Orbit.X;
        var seen = new List<string>();
        foreach (string step in steps)
        {
            Do(step);
            seen.Add($"{step} (over {UiPointers.HitTest(Controls.CurrentInputPostion())?.Object.Name ?? "the body"}, gate: "
                + $"{string.Join(", ", InputGate.Reasons)})");
        }
        Expect(float.IsFinite(Orbit.Object.Position.Length()) && Orbit.X != before,
            $"The {device} does not turn the body: {string.Join("; ", seen)}");
        // Puts the camera back, so the next device starts from the same pose.
        Orbit.UpdateCamera(pose);
    }

    private void Do(params string[] steps)
    {
        // The answer of TryDo is not looked at, so the verbs given here must be ones that it
        // knows.
        foreach (var (verb, rest) in steps.Select(Words.Cut)) hands.TryDo(verb, rest);
    }

    private static void UndoAndRedo()
    {
        int steps = 0;
        // Counts the undos that were really made, so that just as many are redone: with a single
        // action in the history it is one and one, with none nothing happens.
        for (; steps < 3 && History.ShouldUndoBeAvailable(); steps++) History.Undo();
        for (; steps > 0; steps--) History.Redo();
    }

    private static void PlayCapture()
    {
        // The state is written as a script, the script is played, and writing the state again must
        // give the same text.
        string text = TimelineLinkFunctions.GenerateTimeline();
        TimelineManagerFunctions.Required.initTimeline(text);
        Rest();
        Expect(text == TimelineLinkFunctions.GenerateTimeline(), $"{text}\ncame back as\n{TimelineLinkFunctions.GenerateTimeline()}");
    }

    private static void CheckComesBack(string name, Action roundTrip)
    {
        // Both states are taken as lines and must match in order too. The message names at most
        // four lines of each side.
        string[] before = Picture();
        roundTrip();
        Rest();
        string[] after = Picture();
        Expect(before.SequenceEqual(after),
            $"{name} lost {string.Join("; ", before.Except(after).Take(4))} and brought {string.Join("; ", after.Except(before).Take(4))}");
    }

    /// <summary>
    /// Only visible structures get a line, so one that became hidden shows up as lost. The camera
    /// is left out and may end elsewhere.
    /// </summary>
    private static string[] Picture() =>
    [
        $"{GenderController.Required.getGender()}, described: {Selecting.LastSelectedObject}",
        .. BodyState.Structures().Where(part => Looks.IsVisible(part) && !BodyState.IsOfOtherSex(part))
            .Select(part => $"{part}: {Looks.AlphaState(part)} {Looks.IsSelected(part)}"),
    ];
}
