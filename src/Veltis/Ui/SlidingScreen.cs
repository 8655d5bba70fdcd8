namespace Veltis.Ui;

/// <summary>
/// A screen that slides over the model. From opening until it has left, it keeps input from the model; until it begins to leave, the
/// back button closes it. Its object is inactive while it is closed, so build it hidden. Either slide takes over from the other.
/// </summary>
public abstract class SlidingScreen<T> : Singleton<T> where T : SlidingScreen<T>
{
    private readonly Tween slide;
    private float place;

    protected SlidingScreen() => slide = new(this, () => place, value => Place(place = value));

    public bool IsClosing { get; private set; }

    /// <summary>The id of its entry on the back-button stack.</summary>
    protected abstract string BackButtonID { get; }

    /// <summary>What the usage statistics call it; null for a screen that they do not count.</summary>
    protected virtual string? ScreenName => null;

    protected virtual float SlideSeconds => 0.5f;

    /// <summary>Also true while it slides out.</summary>
    public bool IsOpen() => Object.ActiveSelf;

    public bool IsAnimating() => slide.IsPlaying;

    public void Open()
    {
        if (IsOpen() && !IsClosing) return;
        if (!IsOpen()) slide.Jump(1);
        IsClosing = false;
        Controls.DisableControls(this);
        Object.SetActive(true);
        slide.To(0, SlideSeconds);
        AndroidBackButtonStack.Instance.PushCallback(BackButtonID, GoBack);
        Opening();
        SlidingScreens.Enter(this, slide, ScreenName);
    }

    public void Close()
    {
        if (!IsOpen() || IsClosing) return;
        IsClosing = true;
        AndroidBackButtonStack.Instance.Remove(BackButtonID);
        Closing();
        SlidingScreens.Leave(this);
        slide.To(-1, SlideSeconds, whenEnded: () =>
        {
            Closed();
            Object.SetActive(false);
            Controls.EnableControls(this);
        });
    }

    /// <summary>Puts the screen where it stands in a slide: it comes from 1, rests at 0 and leaves for -1.</summary>
    protected abstract void Place(float place);

    /// <summary>It is active, and sets off.</summary>
    protected virtual void Opening() { }

    protected virtual void Closing() { }

    /// <summary>It has left the screen. Does not come when it was opened again on its way out.</summary>
    protected virtual void Closed() { }

    /// <summary>The back button.</summary>
    protected virtual void GoBack() => Close();
}

/// <summary>What can be asked about all sliding screens together.</summary>
public static class SlidingScreens
{
    private static readonly Dictionary<Component, Tween> slides = [];
    private static readonly List<(Component Screen, string Name)> backToFront = [];

    static SlidingScreens() => World.OnReset(() =>
    {
        slides.Clear();
        backToFront.Clear();
    });

    /// <summary>Raised with the name of the screen that has come to the front; with null when the last has left the model in view.</summary>
    public static Signal<string?> Viewed { get; } = new();

    public static bool AnyMoves => slides.Any(entry => entry.Key.IsRunning && entry.Value.IsPlaying);

    internal static void Enter(Component screen, Tween slide, string? name)
    {
        slides[screen] = slide;
        if (name == null) return;
        backToFront.Add((screen, name));
        Viewed.Raise(name);
    }

    internal static void Leave(Component screen)
    {
        bool wasInFront = backToFront.LastOrDefault().Screen == screen;
        backToFront.RemoveAll(entry => entry.Screen == screen);
        if (wasInFront) Viewed.Raise(backToFront.LastOrDefault().Name);
    }
}
