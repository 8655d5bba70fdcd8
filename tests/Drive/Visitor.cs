namespace Drive;

/// <summary>A user who presses only what can be seen and reached. Each deed answers whether it was possible.</summary>
internal sealed class Visitor(Hands hands)
{
    private const int Columns = 7;

    /// <summary>The phone keeps some buttons one press further in.</summary>
    private static readonly string[] Drawers = ["tools", "more"];

    /// <summary>In shares of the screen, from the middle outward.</summary>
    private static readonly Vector2[] Spots =
    [
        .. Enumerable.Range(0, Columns * Columns).Select(i => new Vector2(i % Columns + 2, i / Columns + 2) / (Columns + 3))
            .OrderBy(spot => Vector2.Distance(spot, new(0.5f))),
    ];

    public static bool HasSelection => SelectionFunctions.Required.SelectedObjects.Count > 0;

    public bool Do(string verb, string rest = "")
    {
        hands.TryDo(verb, rest);
        return true;
    }

    public static bool Wait(float seconds)
    {
        for (int frames = (int)(seconds / Clock.FrameSeconds); frames > 0; frames--) World.Step();
        return true;
    }

    /// <summary>Presses the first of these that is on offer.</summary>
    public bool Press(params string[] names) => names.Any(name => PressInSight(name) || PressInDrawer(name));

    /// <summary>Presses one after another, as far as they lead.</summary>
    public bool PressAll(params string[] names) => Array.TrueForAll(names, name => Press(name) && Wait(0.8f));

    public bool Write(string text) => Inputs.TextFocus && Do("key", "Control+A") && Do("type", $"\"{text}\"");

    /// <summary>Goes to the first hit.</summary>
    public bool Search(string text)
    {
        if (!Press("search") || !Wait(0.6f) || !Write(text)) return false;
        Wait(0.6f);
        bool isFound = AnatomySearchScreen.instance?.Hits.Count > 0;
        return Do("key", isFound ? "Enter" : "Escape") && isFound;
    }

    /// <summary>Clicks on the model, and with a number on the next structures of it.</summary>
    public bool Tap(int which = 0, string how = "click") =>
        StructuresInSight().Skip(which).Select(Place).FirstOrDefault() is { } place && Do(how, place);

    public bool Select(int which = 0)
    {
        int before = which == 0 ? 0 : SelectionFunctions.Required.SelectedObjects.Count;
        return Tap(which) && Wait(0.4f) && SelectionFunctions.Required.SelectedObjects.Count > before;
    }

    /// <summary>Closes a drawer of the phone's bar, and takes the pointer off whatever it lights up.</summary>
    public void StepAside()
    {
        if (BottomBarIPhone.instance is { } bar && bar.GetState() != BarState.Main && !AnnotateMode.Required.IsOn && PressInSight("back"))
            Wait(0.8f);
        Do("move", "9 300");
        Do("move", "3 300");
    }

    private static string Place(Vector2 point) => FormattableString.Invariant($"{(int)point.X} {(int)Screen.FlipY(point).Y}");

    private static IEnumerable<Vector2> StructuresInSight()
    {
        var (camera, tables) = (ObjectInspectionCamera.Required.MainCamera, SelectionFunctions.Required);
        return Spots.Select(spot => Vector2.Round(spot * Screen.Size)).Where(point => UiPointers.HitTest(point) == null)
            .Select(point => (Point: point, Color: PickingColor.Quantise(camera.Pick(point))))
            .Where(hit => tables.ExtraSecretColorToStructure.ContainsKey(hit.Color) || tables.SecretColorToStructure.ContainsKey(hit.Color))
            .DistinctBy(hit => hit.Color).Select(hit => hit.Point);
    }

    private bool PressInSight(string name)
    {
        if (UiFinder.Find(name) is not { } found || !UiFinder.Controls().Any(control => found.Rect.Object.IsWithin(control.Rect.Object)))
            return false;
        return Do("click", Place(found.Center));
    }

    private bool PressInDrawer(string name)
    {
        if (!UniversalAppMaster.IsIPhone()) return false;
        foreach (string drawer in Drawers)
        {
            if (!PressInSight(drawer)) continue;
            Wait(0.7f);
            if (PressInSight(name)) return true;
            PressInSight("back");
            Wait(0.7f);
        }
        return false;
    }
}
