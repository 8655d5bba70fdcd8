namespace Veltis.Toolbar;

/// <summary>A mode in which structures are chosen and cannot be searched for: Tab goes through them before it comes to the buttons.</summary>
public interface IChoiceMode : IMode
{
    /// <summary>Empty while there is nothing to choose.</summary>
    IReadOnlyList<SceneObject> Choices { get; }

    /// <summary>What a tap on it does.</summary>
    void Choose(SceneObject choice);
}

/// <summary>
/// While no screen or card with keys of its own is in front, Tab moves a ring over all that the pointer could press, and Enter presses
/// what is in the ring. Page Up, Page Down, Home and End scroll the list round the ring, or else the one in front.
/// </summary>
internal sealed class CanvasKeys : Component
{
    private readonly FocusRing ring = new();

    /// <summary>Made once, as every frame hands it on.</summary>
    private Func<Selectable?>? usual;

    private Func<ScrollView?>? scrolled;

    /// <summary>It comes with every selection, as Undo brings one, too: only who has searched for a structure means to go on there.</summary>
    private readonly Drawer infoBox = new(() => InfoBoxPositioner.Required.IsInSight, control => control.Object.IsWithin(InfoBox.Required.Object));

    /// <summary>The list that the ring is in.</summary>
    private Drawer? list;

    private Drawer? newest;
    private SceneObject? selected;
    private bool isEntering, listened, takesOver;

    private static List<Drawer> Drawers => ToolBar.Current.Drawers;

    private Drawer Foremost => newest is { IsOpen: true } ? newest : infoBox;

    /// <summary>For a text field that the user leaves with Tab, which it has used up.</summary>
    public void TakeOver() => takesOver = true;

    /// <summary>For a key that has pressed something by itself: Enter then goes on from there, not from where the ring was.</summary>
    public void LetGo()
    {
        isEntering = false;
        ring.MoveTo(null);
    }

    protected override void Begin()
    {
        Drawers.Add(infoBox);
        InputGate.Close(this, "the arrows go through a list", InputKinds.Gestures, when: () => list != null);
        ContentLauncher.Required.Opening.Add(this, () =>
        {
            ring.MoveTo(null);
            newest = null;
        });
    }

    protected override void Step()
    {
        bool listens = !Inputs.TextFocus && Modals.Front == null && SlidingScreens.Front == null, hasPointer = Controls.IsPointerDown();
        FollowDrawers();
        if (listens != listened) FollowSelection(listened = listens);
        isEntering &= !hasPointer;
        ring.Follow(listens, hasPointer, IsReachable);
        list = ListAround(ring.Target);
        if (!listens) return;
        if (ScreenKeys.AskForSearch && BarRules.Search && !SlidingScreens.AreCovered)
        {
            SystemsTray.Required.GiveWay();
            AnatomySearchScreen.Required.Open();
        }
        if (Inputs.WentDown(Key.Tab) || takesOver) StepOn();
        else if (list != null && Inputs.WentDown(Key.Down)) StepThrough(list, 1);
        else if (list != null && Inputs.WentDown(Key.Up)) StepThrough(list, -1);
        else ring.PressOnEnter(usual ??= UsualForEnter);
        takesOver = false;
        ring.Scroll(scrolled ??= ListToScroll);
        if (isEntering) EnterNewest();
    }

    /// <summary>
    /// What has scrolled out of a list's sight can be scrolled back. Round a button that fills the window, as a film does, no ring is seen.
    /// </summary>
    private static bool IsReachable(Selectable control)
    {
        if (!control.AcceptsInput || control.Rect.ScreenArea.Height >= Screen.Height) return false;
        return IsInFront(control.Object.GetInParents<ScrollView>()?.Rect ?? control.Rect);
    }

    private static bool IsInFront(UiRect rect) => UiPointers.HitTest(rect.ScreenArea.Center)?.Object.IsWithin(rect.Object) == true;

    /// <summary>Past all drawers that have closed, to the button that is still there.</summary>
    private static Selectable Home(Selectable place) =>
        Drawers.Find(drawer => !drawer.IsOpen && drawer.Opener.Alive() && drawer.Holds(place)) is { } closed ? Home(closed.Opener!) : place;

    private static Drawer? ListAround(Selectable? place)
    {
        if (place == null) return null;
        foreach (var drawer in Drawers)
        {
            if (drawer.IsList && drawer.Holds(place)) return drawer;
        }
        return null;
    }

    private void FollowDrawers()
    {
        bool hasClosed = false;
        foreach (var drawer in Drawers)
        {
            if (!drawer.HasChanged()) continue;
            if (!drawer.IsOpen)
            {
                hasClosed = true;
                isEntering &= drawer != newest;
                continue;
            }
            newest = drawer;
            if (drawer == infoBox) continue;
            isEntering = ring.Target != null;
            drawer.Opener = ring.Target ?? UiFocus.Selected;
        }
        if (hasClosed && ring.Target is { } left && Home(left) is var home && home != left) ring.GoTo(home);
    }

    private void FollowSelection(bool isBack)
    {
        var now = SelectionFunctions.Required.LastSelectedObject;
        if (isBack && ring.Awaited != null && now != null && now != selected) (newest, isEntering) = (infoBox, true);
        selected = now;
    }

    /// <summary>It may still be on its way: its first button waits until it has come.</summary>
    private void EnterNewest()
    {
        if (newest is not { IsOpen: true }) return;
        var held = Pressable().Where(newest.Holds).ToList();
        bool IsChosen(Selectable row) => newest.IsList && row.Get<AnimatedButton>()?.IsOn() == true;
        if ((held.Find(IsChosen) ?? held.FirstOrDefault()) is { } first && IsReachable(first)) Enter(first);
    }

    private void Enter(Selectable first)
    {
        isEntering = false;
        ring.MoveTo(first);
    }

    private void StepOn()
    {
        isEntering = false;
        var buttons = Reachable();
        bool goesBack = Inputs.Modifiers.HasFlag(KeyModifiers.Shift);
        if (ContentModes.First<IChoiceMode>() is { Choices: { Count: > 0 } choices } mode) StepThrough(mode, choices, buttons, goesBack);
        else if (ring.Target == null && !goesBack && buttons.Find(Foremost.Holds) is { } first) Enter(first);
        else ring.StepThrough(buttons);
    }

    private void StepThrough(Drawer list, int direction)
    {
        if (list.Roll is { } roll) roll(direction);
        else ring.StepThrough(Reachable().FindAll(list.Holds), direction);
    }

    private void StepThrough(IChoiceMode mode, IReadOnlyList<SceneObject> choices, List<Selectable> buttons, bool goesBack)
    {
        int all = choices.Count + buttons.Count;
        int now = ring.Target is { } ringed ? choices.Count + buttons.IndexOf(ringed)
            : choices.Index().FirstOrDefault(choice => choice.Item == SelectionFunctions.Required.LastSelectedObject, (-1, null!)).Index;
        int next = now < 0 && goesBack ? all - 1 : (now + (goesBack ? all - 1 : 1)) % all;
        ring.MoveTo(next < choices.Count ? null : buttons[next - choices.Count]);
        if (next < choices.Count) mode.Choose(choices[next]);
    }

    private ScrollView? ListToScroll()
    {
        var lists = ScalingManager.Required.Object.GetAllInChildren<ScrollView>()
            .Where(view => view is { Vertical: true, Range.Y: > 0 } && IsInFront(view.Rect)).ToList();
        return lists.FindLast(view => ring.Target?.Object.IsWithin(view.Object) == true) ?? lists.LastOrDefault();
    }

    private Selectable? UsualForEnter() => Reachable().Find(control => control.Get<TakesEnter>() != null);

    private static IEnumerable<Selectable> Pressable() =>
        ScalingManager.Required.Object.GetAllInChildren<Selectable>()
            .Where(control => control is IPointerClick or InputField && control.AcceptsInput);

    /// <summary>
    /// The bars first, so that panels follow the info box, which came with them. What has opened from the tool bar is last, where
    /// Shift+Tab finds it at once.
    /// </summary>
    private List<Selectable> Reachable() => [.. Pressable().Where(IsReachable).OrderBy(PlaceOf)];

    private int PlaceOf(Selectable control)
    {
        var bar = ToolBar.Current;
        return control.Object.IsWithin(bar.rect.Object) ? 0
            : bar.Companions.Exists(control.Object.IsWithin) ? 1
            : infoBox.Holds(control) ? 2
            : control.Object.IsWithin(Object) ? 4 : 3;
    }
}
