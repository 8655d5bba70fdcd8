/*
 * Draws a heart and a bar on the button and animates them while a rate is fetched or entered.
 * PlayLoadingAnimation starts the ring, and CompleteLoadingAnimation lets it end its round. Loaded
 * then grows the heart when data has come, or goes straight to Finish, which sets the button again
 * and calls whoever waits. A typed rate skips the ring and starts with the growth, and SetState
 * breaks all of this off.
 */
namespace Veltis.Media;

/// <summary>The look of the info box's heart-rate button: a heart, with a bar under it once there is a rate.</summary>
public sealed class HealthIcon(AnimatedButton button) : Singleton<HealthIcon>
{
    private const float GrowSeconds = 0.3f;

    private PemrodImageCS heart = null!, bar = null!;
    private HealthIconAnimation m_loadingAnimation = null!;
    private AllAnimationsCompleteCallback? m_callback;
    private bool isInteractable = true, receivedData;

    public delegate void AllAnimationsCompleteCallback();

    public bool IsPlaying => Growth.IsPlaying || m_loadingAnimation.IsRunning;

    private Clip Growth => field ??= new(this);

    /// <summary>Ends every animation, and forgets who waited for it.</summary>
    public void SetState(bool isOn)
    {
        Growth.Clear();
        m_loadingAnimation.Hidden();
        m_callback = null;
        (heart.Rect.LocalScale, bar.Rect.LocalScale) = (Vector2.One, new(isOn ? 1 : 0, 1));
        // This comes after the animations have ended, because the button is not offered while
        // IsPlaying is true.
        SetInteractability(isInteractable);
    }

    public void SetInteractability(bool interactable)
    {
        isInteractable = interactable;
        heart.colorID = bar.colorID = interactable ? "health_data_icon_foreground" : "health_data_icon_foreground_disabled";
        // During an animation the button stays off whatever is asked; the wish is kept in
        // isInteractable, and Finish applies it.
        button.Reflect(isOn: false, isOffered: interactable && !IsPlaying);
    }

    public void PlayLoadingAnimation()
    {
        if (IsPlaying) return;
        // The bar goes while the store is asked. After a failure HealthDataManager calls SetState,
        // which brings it back if an earlier rate remains.
        bar.Rect.LocalScale = new(0, 1);
        button.Disable(force: true);
        m_loadingAnimation.Play();
    }

    /// <summary>The ring finishes its round first.</summary>
    public void CompleteLoadingAnimation(bool receivedData, AllAnimationsCompleteCallback? callback)
    {
        (this.receivedData, m_callback) = (receivedData, callback);
        // A running ring calls Loaded itself through onAnimationComplete; without one the answer
        // goes on at once.
        if (m_loadingAnimation.IsRunning) m_loadingAnimation.StopLooping();
        else Loaded();
    }

    public void PlayDataFoundAnimationWithCallback(AllAnimationsCompleteCallback? callback)
    {
        m_callback = callback;
        button.Disable(force: true);
        // Clear replaces a growth under way. At a size of 0.5 the heart is half as large both
        // ways, while the bar is half as wide at its full thickness.
        Growth.Clear().Add(0, 1, GrowSeconds, size => (heart.Rect.LocalScale, bar.Rect.LocalScale) = (new(size), new(size, 1)))
            .Play(Finish);
    }

    protected override void Wake()
    {
        var icon = (Image)button.image!;
        icon.Sprite = null;
        heart = icon.AddIcon("heart_full", "health_data_icon_foreground").Stretch();
        bar = icon.AddFill("Bar", "health_data_icon_foreground").Dock(Align.Bottom, 4, (Space.XS, 0)).Rounded(Corners.Full).Passive();
        m_loadingAnimation = icon.AddChild<HealthIconAnimation>("Loading").Stretch((-Space.XS, -Space.XS)).Hidden();
        m_loadingAnimation.onAnimationComplete.Add(Loaded);
    }

    private void Loaded()
    {
        if (receivedData) PlayDataFoundAnimationWithCallback(m_callback);
        else Finish();
    }

    private void Finish()
    {
        (var callback, m_callback) = (m_callback, null);
        button.Reflect(isOn: false, isOffered: isInteractable);
        // The field was emptied before this call, because the callback may start an animation with
        // a callback of its own, and emptying it afterwards would lose that one.
        callback?.Invoke();
    }
}

/// <summary>A ring that fills and empties round the heart while a store is asked.</summary>
public sealed class HealthIconAnimation : UiComponent
{
    /// <summary>
    /// A round takes about 1.8 seconds: 1 to fill, 0.3 at rest and 0.5 to empty. Another 0.3 pass
    /// before the next.
    /// </summary>
    private const float FillSeconds = 1, EmptySeconds = 0.5f, PauseSeconds = 0.3f;

    private bool stopsAtLastStep;

    /// <summary>Raised with 0 when the ring is full, with 1 when it is empty again.</summary>
    public Signal<int> onAnimationStepComplete { get; } = new();

    public Signal onAnimationComplete { get; } = new();

    public void Play()
    {
        // A stop left over from the last run would end this one after a single round.
        stopsAtLastStep = false;
        Object.SetActive(true);
        StartTask(Rounds(Object.GetOrAdd<Ring>().Passive().Colored(ColorManager.GetColor("health_data_icon_foreground"))));
    }

    public void StopLooping() => stopsAtLastStep = true;

    private IEnumerator<Wait> Rounds(Ring ring)
    {
        for (int step = 0; ; step = 1 - step)
        {
            var curve = step == 0 ? new Curve(0, 1, FillSeconds) : new Curve(1, 0, EmptySeconds);
            for (float time = 0; time < curve.Seconds; time += Clock.Delta)
            {
                ring.Amount = curve.At(time);
                yield return Wait.NextFrame;
            }
            // The loop leaves before the time reaches the end of the curve, so the last value is
            // set outright.
            ring.Amount = curve.To;
            onAnimationStepComplete.Raise(step);
            // The ring ends only when empty: an answer 0.2 seconds into the filling still waits
            // until about 1.8.
            if (step == 1 && stopsAtLastStep) break;
            yield return Wait.Seconds(PauseSeconds);
        }
        this.Hidden();
        onAnimationComplete.Raise();
    }
}
