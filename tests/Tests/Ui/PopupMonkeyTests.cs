/*
 * Stresses popups and dialogs in the booted program with seeded random moves. Each round picks
 * three openers, makes its moves with pauses of varying length, then clears the screen with Escape
 * and checks that nothing is left. Pass checks the invariants after every frame, so a failure
 * shows up near the move that caused it. Callbacks handed to the popup manager are counted when
 * given and when run, and the two counts must agree after each round.
 */
using Gallery.Ui;

namespace Tests.Ui;

/// <summary>In the whole program: opens, closes, clicks and presses keys in random order and timing, checking each frame.</summary>
public class PopupMonkeyTests() : PopupTest(start: false)
{
    /// <summary>
    /// Makes 40 x 30 = 1200 moves for each seed.
    /// </summary>
    private const int Rounds = 40, MovesPerRound = 30;

    private static readonly Action[] Openers = [.. PopupSamples.AllPopups.Values, .. PopupSamples.AllDialogs.Values];
    /// <summary>
    /// Escape and Enter are listed twice, so each is drawn two times in seven.
    /// </summary>
    private static readonly Key[] Keys = [Key.Escape, Key.Escape, Key.Enter, Key.Enter, Key.Tab, Key.Space, Key.Left];

    /// <summary>
    /// When each window was last seen at rest, or first seen at all if it has not come to rest yet.
    /// </summary>
    private readonly Dictionary<PopupWindow, double> lastSettled = [];
    private Random random = new();
    private int promised, kept;

    /// <summary>
    /// Popups may hang below the manager or beside it under the same parent, so both sets of
    /// children are searched.
    /// </summary>
    private static List<PopupWindow> Windows =>
        [.. Popups.Object.Children.Concat(Popups.Object.Parent!.Children).Select(child => child.Get<PopupWindow>())
            .OfType<PopupWindow>().Where(window => window.Object.ActiveSelf)];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void No_order_of_events_leaves_a_popup_stuck_or_the_scene_deaf(int seed)
    {
        Veltis.Program.Boot();
        Until(() => SystemLoader.instance is { finishedLoading: true } && LoadingScreen.instance == null);
        // Tab and Enter would go on to its buttons, and open the search.
        ToolBar.Current.Object.SetActive(false);
        AnalyticsClient.Logged.Add(Popups, hit =>
        {
            if (hit.Category != "Android") Heard.Add(hit.Action!);
        });
        // The seed fixes the order of moves and pauses, so a failing run can be repeated.
        random = new(seed);
        for (int round = 0; round < Rounds; round++)
        {
            // Few kinds at a time, so that the same popup is met again while it is still there.
            var openers = random.GetItems(Openers, 3);
            for (int move = 0; move < MovesPerRound; move++)
            {
                Move(openers);
                // A pause of 0 runs no frame, so the next move meets the same state before any
                // queued input is handled.
                Pass(random.GetItems<int>([0, 0, 1, 1, 2, 7, 28, 29, 30, 31, 35], 1)[0]);
            }
            EscapeFromEverything();
            AssertAllClosed();
            Assert.Equal(promised, kept);
        }
        // Guards against a run that passes because its clicks and keys reached nothing.
        Assert.True(Heard.Count > 20, "The monkey hardly ever answered a popup.");
    }

    private void Move(Action[] openers)
    {
        var some = Popups.activePopupWindows.Count == 0 ? null : random.GetItems([.. Popups.activePopupWindows], 1)[0];
        bool force = random.Next(2) == 0;
        // The ranges are weights out of twenty: 4 for opening, 4 for a control, 2 for the corner,
        // 4 for a key and 1 for each other number. An 18 with no window open does nothing.
        switch (random.Next(20))
        {
            case < 4: openers[random.Next(openers.Length)](); break;
            case < 8: ClickAt(SomeControl()); break;
            case < 10: ClickAt(new(3, 3)); break;
            case < 14: Post(Keys[random.Next(Keys.Length)]); break;
            // Posts half a click, so the button may stay held over many later moves.
            case 14: Inputs.Post(new MouseButtonEvent(MouseButton.Left, force)); break;
            case 15: Popups.CloseWindow(some?.popupID ?? PopupID.None, force); break;
            case 16: Popups.CloseAll(); break;
            // The window may be null here, and the callback must still run.
            case 17: Popups.CloseWindowWithCallback(some, Promise(() => { })); break;
            case 18 when some != null: Popups.CloseAndOpenWindow(some, force, Promise(openers[0])); break;
            case 19 when force: Screen.Set(random.Next(900, 1400), 800); break;
            case 19: Inputs.Post(new TextEvent("72")); break;
        }
    }

    /// <summary>
    /// Counts the callback now and again when it runs. One that is dropped, or run twice, makes the
    /// totals differ.
    /// </summary>
    private Action Promise(Action then)
    {
        promised++;
        return () =>
        {
            kept++;
            then();
        };
    }

    private Vector2 SomeControl()
    {
        var controls = Windows.SelectMany(window => window.Object.GetAllInChildren<Selectable>()).ToArray();
        return controls.Length == 0 ? Screen.Size / 2 : controls[random.Next(controls.Length)].Rect.ScreenArea.Center;
    }

    /// <summary>
    /// Only queues the events; they take effect in later frames, possibly together with those of
    /// other moves.
    /// </summary>
    private static void ClickAt(Vector2 point)
    {
        Inputs.Post(new MouseMoveEvent(point));
        Inputs.Post(new MouseButtonEvent(MouseButton.Left, true));
        Inputs.Post(new MouseButtonEvent(MouseButton.Left, false));
    }

    private static void Post(Key key)
    {
        Inputs.Post(new KeyEvent(key, true));
        Inputs.Post(new KeyEvent(key, false));
    }

    /// <summary>Whatever is left must go with one press of Escape each.</summary>
    private void EscapeFromEverything()
    {
        // Lets go of a button that a random press may have left down, then works off queued input
        // before counting on Escape.
        Inputs.Post(new MouseButtonEvent(MouseButton.Left, false));
        while (Inputs.HasBacklog) Pass(1);
        for (Pass(70); Modals.Front is { } front; Pass(70))
        {
            Post(Key.Escape);
            Pass(35);
            Assert.False(front.Alive(), $"{front.Object.Name} is dead to Escape.");
        }
    }

    private void Pass(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Frames();
            var windows = Windows;
            // The manager's list must match the windows on screen in order as well. Windows
            // without an id are left out of it.
            Assert.Equal(windows.Select(window => window.popupID).Where(id => id != PopupID.None), Popups.openPopupIDs);
            Assert.Distinct(windows.Select(window => window.popupID));
            // Scene input is on exactly when no popup window is active.
            Assert.Equal(windows.Count == 0, Controls.AreControlsEnabled());
            windows.ForEach(AssertWholeOrOnItsWay);
        }
    }

    private void AssertWholeOrOnItsWay(PopupWindow window)
    {
        Assert.True(window.Object.ActiveInHierarchy, "An open popup is hidden.");
        if (window.IsSettled)
        {
            Assert.Equal(0, window.Card.windowObj.Rect.X);
            lastSettled[window] = Clock.Time;
        }
        // Adds a time just for a window not seen before; one already known keeps its last time at
        // rest.
        lastSettled.TryAdd(window, Clock.Time);
        // Leaves room for two slides and a little more. A window away from rest for longer is
        // stuck.
        Assert.True(Clock.Time - lastSettled[window] < 2.1 * ModalPanel.SlideSeconds, $"{window.Object.Name} is half open.");
    }
}
