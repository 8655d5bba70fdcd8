namespace Drive;

/// <summary>What must hold whenever the user has let go of everything and the program has come to rest.</summary>
internal sealed class Inspection(Hands hands)
{
    private static BodyHighlightManager Looks => BodyHighlightManager.Required;
    private static SelectionFunctions Selecting => SelectionFunctions.Required;
    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;
    private static HistoryManager History => HistoryManager.Required;

    public void Run()
    {
        ComeToRest();
        Expect(!Log.Recent.Any(line => line.Level != LogLevel.Message), "The log has complaints.");
        CheckLooks();
        CheckInput();
        CheckComesBack("Undo and redo", UndoAndRedo);
        CheckComesBack("Playing the captured script", PlayCapture);
        History.GoToCurrentAction();
        Rest();
        Expect(!IsolateStructureManager.IsIsolateModeOn() || InfoBoxPositioner.Required.IsInSight || UiFinder.Find("isolatemode") != null,
            "Nothing on screen leads out of the isolation.");
    }

    private static void Expect(bool holds, string otherwise)
    {
        if (!holds) throw new JourneyException(otherwise);
    }

    private static void Rest()
    {
        for (int frame = 0; frame < 40 || CameraFunctions.Required.animating; frame++)
        {
            Expect(frame < 200, "The camera never stops.");
            World.Step();
        }
    }

    private void ComeToRest()
    {
        Rest();
        CheckTray();
        for (int tries = 0; IsAnythingOpen(); tries++)
        {
            Expect(tries < 10, "Escape does not close what is open.");
            // The menu is where Escape leads in the end; it is left by its button.
            if (SlidingScreens.Front is MainMenuScreen && Modals.Front == null) hands.TryDo("click", "\"menu_to_body\"");
            else hands.TryDo("key", "Escape");
            Rest();
        }

        // What follows is about the body, which a slideshow covers.
        if (!ContentModes.Has(ModeTraits.ZoomsPicture)) return;
        ContentModes.Leave(ModeTraits.ZoomsPicture);
        Rest();
    }

    private static bool IsAnythingOpen() => Modals.Front != null || SlidingScreens.Front != null || SlidingScreens.AnyMoves
        || SystemsTray.Required.IsOpen() || ToolBar.Current.isInFullScreenMode() || HistoryArea.instance?.IsOpen() == true
        || BottomBarIPhone.instance is { } bar && (bar.IsAnimating() || bar.GetState() != BarState.Main)
        || Selecting.ForceMultiSelect || Main_QX.Required.MultiHideMode;

    private static void CheckTray()
    {
        if (!SystemsTray.Required.IsOpen()) return;
        string region = RegionSelector.Required.GetRegion();
        foreach (var button in SystemsTray.Required.buttons)
        {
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
            Expect(look.Renderer.Tint == look.DetermineTargetColor() && look.Renderer.Visible == look.IsVisible(),
                $"{look.Object} is stuck half way.");
            Expect(look.IsSelected() == listed.Contains(look.Object), $"The highlight and the list disagree about {look.Object}.");
            Expect(!look.IsVisible() || SystemLoader.Required.DuplicateOf(look.Object) is not { } copy || Looks.IsHidden(copy),
                $"{look.Object} is drawn twice.");
        }
        var described = Selecting.LastSelectedObject;
        Expect(described == null || (listed.Contains(described) && !BodyState.IsOfOtherSex(described)), $"{described} is described.");
        Expect(InfoBoxPositioner.Required.IsInSight == (described != null), $"The info box does not follow \"{described}\".");
    }

    private void CheckInput()
    {
        Expect(!Selecting.MultiSelect && !Selecting.ParentSelect && !Selecting.TransparentSelect, "A key stays held.");
        CheckTurns("keyboard", _ => hands.TryDo("key", "Left 3"));
        int y = 5 + (int)(ScreenRoom.Taken.Top * ScalingManager.ScaleFactor());
        CheckTurns("mouse", x => Do($"press {x} {y}", $"move {x + 40} {y}", "release"));
        CheckTurns("finger", x => Do($"touch 1 began {x} {y}", $"touch 1 moved {x + 40} {y}", $"touch 1 ended {x + 40} {y}"));
    }

    private void CheckTurns(string device, Action<int> turnFrom)
    {
        var pose = Orbit.Pose;
        // Beside the bar of a phone that lies on its side.
        turnFrom(2 + (int)(ScreenRoom.Taken.Left * ScalingManager.ScaleFactor()));
        Expect(float.IsFinite(Orbit.Object.Position.Length()) && Orbit.X != pose.X, $"The {device} does not turn the body.");
        Orbit.UpdateCamera(pose);
    }

    private void Do(params string[] steps)
    {
        foreach (var (verb, rest) in steps.Select(Words.Cut)) hands.TryDo(verb, rest);
    }

    private static void UndoAndRedo()
    {
        int steps = 0;
        for (; steps < 3 && History.ShouldUndoBeAvailable(); steps++) History.Undo();
        for (; steps > 0; steps--) History.Redo();
    }

    private static void PlayCapture()
    {
        string text = TimelineLinkFunctions.GenerateTimeline();
        TimelineManagerFunctions.Required.initTimeline(text);
        Rest();
        Expect(text == TimelineLinkFunctions.GenerateTimeline(), $"{text}\ncame back as\n{TimelineLinkFunctions.GenerateTimeline()}");
    }

    private static void CheckComesBack(string name, Action roundTrip)
    {
        string[] before = Picture();
        roundTrip();
        Rest();
        string[] after = Picture();
        Expect(before.SequenceEqual(after),
            $"{name} lost {string.Join("; ", before.Except(after).Take(4))} and brought {string.Join("; ", after.Except(before).Take(4))}");
    }

    private static string[] Picture() =>
    [
        $"{GenderController.Required.getGender()}, described: {Selecting.LastSelectedObject}",
        .. BodyState.Structures().Where(part => Looks.IsVisible(part) && !BodyState.IsOfOtherSex(part))
            .Select(part => $"{part}: {Looks.AlphaState(part)} {Looks.IsSelected(part)}"),
    ];
}
