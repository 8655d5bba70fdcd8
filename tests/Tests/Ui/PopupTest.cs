using Gallery.Ui;

namespace Tests.Ui;

/// <summary>A stage with the popup and alert layers, worked by what is on screen.</summary>
public abstract class PopupTest : WorldTest
{
    protected PopupTest(bool start = true)
    {
        if (start) Start();
    }

    protected static PopupManager Popups => PopupManager.Required;
    protected static SlidingAlertManager Alerts => SlidingAlertManager.Required;
    protected static CallbackStack BackStack => AndroidBackButtonStack.Instance;

    /// <summary>What callbacks and reports have said, in order.</summary>
    protected List<string> Heard { get; } = [];

    protected void Start(bool phone = false)
    {
        PopupSamples.Stage(phone: phone);
        AnalyticsClient.Logged.Add(Popups, hit =>
        {
            if (hit.Category != "Android") Heard.Add($"[{hit.Action}{(hit.Label == null ? "" : ": " + hit.Label)}]");
        });
        Frames(2);
    }

    protected static void Settle() => Seconds(ModalPanel.SlideSeconds + 0.05f);

    protected static void TapBackdrop() => Click(new Vector2(3, Screen.Height - 3));

    /// <summary>Steps parted by ";": a key's name, "outside", "+words" to type, or what to click. Then lets a slide end.</summary>
    protected static void Do(string steps)
    {
        foreach (string step in steps.Split(';'))
        {
            if (step == "outside") TapBackdrop();
            else if (step == "BackTab") PressWithShift(Key.Tab);
            else if (step[0] == '+') Send(new TextEvent(step[1..]));
            else if (Enum.TryParse(step, out Key key)) Press(key);
            else Click(step);
        }
        Settle();
    }

    /// <summary>Nothing modal is left, seen or unseen, and the scene has its input back.</summary>
    protected static void AssertAllClosed()
    {
        Assert.Null(Modals.Front);
        Assert.Empty(Popups.openPopupIDs);
        Assert.Empty(World.Roots.SelectMany(root => root.GetAllInChildren<PopupWindow>()));
        Assert.DoesNotContain(BackStack.IDs, id => id.EndsWith("_popup") || id.Contains("health_data"));
        Assert.True(Controls.AreControlsEnabled(), "Scene input is off.");
        Assert.False(Inputs.TextFocus);
    }

    private static void PressWithShift(Key key)
    {
        Send(new KeyEvent(Key.LeftShift, true));
        Press(key);
        Send(new KeyEvent(Key.LeftShift, false));
    }
}
