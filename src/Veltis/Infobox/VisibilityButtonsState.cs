/*
 * Maps a set of visibility buttons to the info box state that shows it, and cross-fades the button
 * row on entering and leaving. For picks the subclass, which only hands its fixed set to the base
 * constructor. Entering and leaving share CrossFade, which waits for a running change, then moves
 * row height and veil together until the veil stops.
 */
using static Veltis.Infobox.VisibilityButtons;

namespace Veltis.Infobox;

[Flags]
public enum VisibilityButtons { None = 0, Fade = 1, Hide = 2, SelectOthers = 4, Exit = 8 }

/// <summary>A set of visibility buttons. When none is left, the last set stays in place while the row folds away.</summary>
public class VisibilityButtonsState(VisibilityButtons buttonSet) : InfoBoxSectionState(VisibilityButtonsControl.Required)
{
    public VisibilityButtons ButtonSet => buttonSet;

    /// <summary>
    /// The set must match an arm as a whole, not bit by bit: Fade | Hide is 3 and has its own
    /// state, while Hide alone, 2, reaches the last arm and travels in a plain base state.
    /// </summary>
    public static VisibilityButtonsState For(VisibilityButtons set) => set switch
    {
        Fade | Hide | SelectOthers => new VisibilityButtonsNormalState(),
        Fade | SelectOthers => new VisibilityButtonsFadeAndSelectOthersOnlyState(),
        Fade | SelectOthers | Exit => new VisibilityButtonsExitAndNoHidingState(),
        Exit => new VisibilityButtonsExitOnlyState(),
        Fade => new VisibilityButtonsFadeOnlyState(),
        Fade | Exit => new VisibilityButtonsFadeAndExitOnlyState(),
        Fade | Hide => new VisibilityButtonsFadeAndHideOnlyState(),
        None => new VisibilityButtonsNoneState(),
        _ => new VisibilityButtonsState(set),
    };

    /// <summary>Enters through a veil that clears, in place of the plain change.</summary>
    public IEnumerator<Wait> WaitToBeginEnter() => CrossFade(entering: true);

    /// <summary>Leaves behind the veil.</summary>
    public IEnumerator<Wait> WaitToBeginExit() => CrossFade(entering: false);

    protected override void Fill()
    {
        if (buttonSet != None) VisibilityButtonsControl.Required.ShowSet(buttonSet);
    }

    private IEnumerator<Wait> CrossFade(bool entering)
    {
        var control = VisibilityButtonsControl.Required;
        yield return Wait.Until(() => !transitioning && !control.Veil.IsPlaying);
        // Raised only after the wait, which needs it false; raised earlier, this change would wait
        // for itself.
        transitioning = true;
        // Comes before the height is moved, so that DesiredHeight is read with the new set already
        // shown.
        if (entering) Fill();
        // An empty set folds the row to 0 on entering too.
        control.Data.MoveTo(entering && buttonSet != None ? control.Data.DesiredHeight : 0, defaultAnimationSpeed);
        control.Veil.To(entering ? 0 : 1, defaultAnimationSpeed, entering ? FinishEnter : FinishExit);
        yield return Wait.Until(() => !control.Veil.IsPlaying);
    }
}

public sealed class VisibilityButtonsNormalState() : VisibilityButtonsState(Fade | Hide | SelectOthers);

public sealed class VisibilityButtonsFadeAndSelectOthersOnlyState() : VisibilityButtonsState(Fade | SelectOthers);

public sealed class VisibilityButtonsExitAndNoHidingState() : VisibilityButtonsState(Fade | SelectOthers | Exit);

public sealed class VisibilityButtonsExitOnlyState() : VisibilityButtonsState(Exit);

public sealed class VisibilityButtonsFadeOnlyState() : VisibilityButtonsState(Fade);

public sealed class VisibilityButtonsFadeAndExitOnlyState() : VisibilityButtonsState(Fade | Exit);

public sealed class VisibilityButtonsFadeAndHideOnlyState() : VisibilityButtonsState(Fade | Hide);

public sealed class VisibilityButtonsNoneState() : VisibilityButtonsState(None);
