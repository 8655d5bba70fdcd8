namespace Veltis.Ui;

/// <summary>
/// A screen that slides over the model. From opening until it has left, it keeps input from the model; until it begins to leave, the
/// back button closes it. Its object is inactive while it is closed, so build it hidden. Either slide takes over from the other.
/// </summary>
public abstract class SlidingScreen : Component
{
    private readonly Tween slide;
    private float place;

    protected SlidingScreen() => slide = new(this, () => place, value => Place(place = value));

    public bool IsClosing { get; private set; }

    /// <summary>The id of its entry on the back-button stack; null for a screen that the back button does not close.</summary>
    protected abstract string? BackButtonID { get; }

    /// <summary>What the usage statistics call it; null for a screen that they do not count.</summary>
    protected virtual string? ScreenName => null;

    protected virtual float SlideSeconds => 0.5f;

    /// <summary>It fills the window, so the model need not be drawn while it rests.</summary>
    protected virtual bool CoversModel => false;

    internal string? ReportedName => ScreenName;

    internal bool HidesModel => CoversModel && IsRunning && !IsAnimating();

    /// <summary>Also true while it slides out.</summary>
    public bool IsOpen() => Object.ActiveSelf;

    /// <summary>Open, and not on its way out.</summary>
    public bool IsUp => IsOpen() && !IsClosing;

    public bool IsAnimating() => slide.IsPlaying;

    public void Open()
    {
        if (IsUp) return;
        if (!IsOpen()) slide.Jump(1);
        IsClosing = false;
        SlidingAlertManager.instance?.DestroyCurrentAlert();
        Controls.DisableControls(this);
        Object.SetActive(true);
        slide.To(0, SlideSeconds, Arrived);
        if (BackButtonID is { } id) AndroidBackButtonStack.Instance.PushCallback(id, GoBack);
        Opening();
        SlidingScreens.Enter(this);
    }

    public void Close() => Close(reportsFront: true);

    /// <param name="reportsFront">Tells the usage statistics of the screen that it uncovers.</param>
    protected void Close(bool reportsFront)
    {
        if (!IsUp) return;
        IsClosing = true;
        if (BackButtonID is { } id) AndroidBackButtonStack.Instance.Remove(id);
        Closing();
        SlidingScreens.Leave(this, reportsFront);
        slide.To(-1, SlideSeconds, whenEnded: () =>
        {
            Closed();
            Object.SetActive(false);
            Controls.EnableControls(this);
        });
    }

    /// <summary>Brings a slide that is under way to its end now.</summary>
    public void FinishSlide() => slide.Finish();

    /// <summary>Puts the screen where it stands in a slide: it comes from 1, rests at 0 and leaves for -1.</summary>
    protected abstract void Place(float place);

    /// <summary>It is active, and sets off.</summary>
    protected virtual void Opening() { }

    /// <summary>It has come to rest.</summary>
    protected virtual void Arrived() { }

    protected virtual void Closing() { }

    /// <summary>It has left the screen. Does not come when it was opened again on its way out.</summary>
    protected virtual void Closed() { }

    /// <summary>The back button.</summary>
    protected virtual void GoBack() => Close();
}

/// <summary>A sliding screen of which there is one.</summary>
public abstract class SlidingScreen<T> : SlidingScreen where T : SlidingScreen<T>
{
    private static T? current;

    protected SlidingScreen() => current = (T)this;

    public static T? instance => current.Alive() ? current : null;

    public static T Required => instance ?? throw new InvalidOperationException($"There is no {typeof(T).Name}.");
}

/// <summary>What can be asked about all sliding screens together.</summary>
public static class SlidingScreens
{
    private static readonly List<SlidingScreen> known = [], backToFront = [];

    static SlidingScreens() => World.OnReset(() =>
    {
        known.Clear();
        backToFront.Clear();
        AreCovered = false;
    });

    /// <summary>
    /// Raised with the name of the screen that has come to the front; with null when the last has left the model in view.
    /// </summary>
    public static Signal<string?> Viewed { get; } = new();

    public static bool AnyMoves => known.Exists(static screen => screen.IsRunning && screen.IsAnimating());

    /// <summary>Set by what fills the window above them all, as a film does: meanwhile none is in front, and no model is seen.</summary>
    public static bool AreCovered { get; set; }

    public static bool HideModel => AreCovered || backToFront.Exists(static screen => screen.HidesModel);

    /// <summary>The one that was opened last and has not begun to leave.</summary>
    public static SlidingScreen? Front => backToFront.Count > 0 && !AreCovered ? backToFront[^1] : null;

    private static SlidingScreen? NamedFront => backToFront.FindLast(screen => screen.ReportedName != null);

    /// <summary>For when something that is no sliding screen has stopped covering them all.</summary>
    public static void ReportFront() => Viewed.Raise(NamedFront?.ReportedName);

    /// <summary>Closes all but one, from the front to the back.</summary>
    public static void CloseOthers(SlidingScreen? kept = null)
    {
        foreach (var screen in backToFront.Where(screen => screen != kept).Reverse().ToArray()) screen.Close();
    }

    internal static void Enter(SlidingScreen screen)
    {
        if (!known.Contains(screen)) known.Add(screen);
        backToFront.Add(screen);
        if (screen.ReportedName is { } name) Viewed.Raise(name);
    }

    internal static void Leave(SlidingScreen screen, bool reportsFront)
    {
        bool wasInFront = NamedFront == screen;
        backToFront.Remove(screen);
        if (wasInFront && reportsFront) ReportFront();
    }
}
