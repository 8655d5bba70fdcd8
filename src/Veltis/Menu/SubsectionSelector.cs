/*
 * Shows a menu state's substates as a row of buttons and tells listeners which one is chosen.
 * PopulateBasedOnMenuState replaces the buttons, then RecalculateSpacing measures them and decides
 * between spreading and scrolling. Presses and outside calls meet in SetCurrentSelection, which
 * keeps one button on and raises onSubsectionSelected if asked to. A button's index is its place
 * in the list and in Substates, so the two must keep the same order.
 */
namespace Veltis.Menu;

/// <summary>The strip under the tab bar. Its buttons spread over its width, and it scrolls sideways when they do not fit.</summary>
public sealed class SubsectionSelector : UiComponent
{
    private const float m_minSpacing = 50, m_defaultSpacing = 100, m_maxSpacing = 240, CenterSeconds = 0.5f;

    private readonly ScrollView view;
    private readonly Tween slide;
    private readonly List<SubsectionButton> buttons = [];
    private MenuState? shownState;
    /// <summary>
    /// -1 means that nothing is selected; lookups with it find no button.
    /// </summary>
    private int selected = -1;

    private SubsectionSelector(UiRect strip)
    {
        view = strip.AddList("Strip", horizontal: true).Stretch();
        slide = new(this, () => Content.X, x => Content.X = x);
    }

    public Signal<SubsectionButton> onSubsectionSelected { get; } = new();

    public UiRect Content => view.Content!;

    public static SubsectionSelector AddTo(UiRect parent)
    {
        var strip = parent.AddChild("Subsection Selector");
        strip.AddFill("Edge", "line").Dock(Align.Bottom, Metrics.Hairline).Passive();
        return strip.Object.Add(new SubsectionSelector(strip));
    }

    /// <summary>The gap between buttons that together have this width, and whether the strip must scroll then.</summary>
    public static (float Spacing, bool Scrolls) SpacingFor(float stripWidth, float buttonsWidth, int count) =>
        ((stripWidth - buttonsWidth) / count) switch
        {
            < m_minSpacing => (m_defaultSpacing, true),
            > m_maxSpacing => (m_defaultSpacing, false),
            var gap => (gap, false),
        };

    public void PopulateBasedOnMenuState(MenuState? state)
    {
        // Null or a state without substates leaves the present strip as it is, and the same state
        // again keeps its buttons and selection.
        if (state is not { HasSubstates: true } || state == shownState) return;
        (shownState, selected) = (state, -1);
        // Removed at once, because the new row is measured and laid out before this method ends.
        foreach (var button in buttons) button.Object.DestroyNow();
        buttons.Clear();
        foreach (var (index, substate) in state.Substates.Index())
            buttons.Add(SubsectionButton.AddTo(Content, index, substate, () => SetCurrentSelection(index, useCallback: true)));
        RecalculateSpacing();
    }

    /// <summary>The gaps are measured between the buttons' words, so they include what the buttons have around those.</summary>
    public void RecalculateSpacing()
    {
        // On a phone that lies on its side every line counts that the tiles get.
        this.Tall(AssetViewScreen.BarHeight - (UniversalAppMaster.IsSidewaysPhone() ? Space.XS : 0));
        // Comes after the height is set, so an empty strip has its height too; it also keeps
        // SpacingFor from dividing by zero.
        if (buttons.Count == 0) return;
        const float padding = 2 * SubsectionButton.Padding;
        float room = ScalingManager.ScaledScreenWidth() - SetCanvasBounds.Required.GetScaledSafeAreaOffsets().Sum(0);
        float words = buttons.Sum(button => button.Rect.Measure(0).Preferred - padding);
        // With a room of 1000, four buttons with 600 of words get a gap of 100 and fill the strip.
        // With 900 the gap would be 25, below 50, so they take 100 and scroll. Two buttons with
        // 200 would get 400, above 240, so they take 100 and stand centred.
        var (spacing, scrolls) = SpacingFor(room, words, buttons.Count);
        // Closer on a phone, which shows only two of them at once.
        if (scrolls && UniversalAppMaster.IsIPhone()) spacing = m_minSpacing + Space.XS;

        // Centres the words, with half a gap at each end. For a screen and room of 1000, 200 of
        // words and two gaps of 100, used is 400 and the first word starts at 350; the words and
        // the gap between them end at 650, leaving 350 again. The button's own padding is taken
        // off, as it lies before the word.
        float used = words + buttons.Count * spacing,
            end = (ScalingManager.ScaledScreenWidth() - Math.Min(room, used) + spacing - padding) / 2;
        Content.Row(spacing - padding, (scrolls ? end + Space.S : end, 0)).RebuildLayout();
        view.Horizontal = scrolls;
        if (scrolls) CenterOnIndex(selected, animate: false);
        else slide.Jump(0);
    }

    public void CenterOnIndex(int index, bool animate)
    {
        if (!view.Horizontal || buttons.ElementAtOrDefault(index) is not { } button) return;
        // Brings the button's X to the middle of the screen, but not past the content's ends: with
        // a width of 800 and content of 1500, X = 900 gives -500 and X = 300 gives 0. The inner
        // Max keeps the upper bound from falling below 0, which would make Clamp throw.
        float width = ScalingManager.ScaledScreenWidth(),
            target = -Math.Clamp(button.Rect.X - width / 2, 0, Math.Max(0, Content.Width - width));
        // Otherwise a scroll still running down would work against the slide.
        view.StopMovement();
        if (animate) slide.To(target, CenterSeconds);
        else slide.Jump(target);
    }

    /// <summary>
    /// With useCallback false the choice is shown but neither raised nor reported, for callers that
    /// already know of it.
    /// </summary>
    public void SetCurrentSelection(int index, bool useCallback)
    {
        if (index == selected || buttons.ElementAtOrDefault(index) is not { } button) return;
        buttons.ElementAtOrDefault(selected)?.Deselect();
        button.Select();
        // Set before the signal, so a listener that selects the same index again returns at once.
        selected = index;
        if (!useCallback) return;
        onSubsectionSelected.Raise(button);
        PemrodAnalyticsWrapper.doEventHit("Menu", "Subsection", button.Text);
    }
}

public sealed class SubsectionButton : UiComponent
{
    public const float Padding = Space.M;

    private static readonly ButtonStyle Style = ButtonStyle.Quiet with { Content = new("ink_soft", "ink", "accent", "accent") };

    /// <summary>The place of its substate.</summary>
    public required int Index { get; init; }

    public string Text => ((Label)Look.text!).Text;

    /// <summary>
    /// Found on the same object, since AddTo adds this component to the button's own.
    /// </summary>
    private AnimatedButton Look => Get<AnimatedButton>()!;

    public static SubsectionButton AddTo(UiRect strip, int index, MenuState state, Action onClick)
    {
        // As it stays on when pressed again, it is Deselect that turns it off once another is
        // chosen.
        var button = strip.AddButton(state.DisplayTitleID, onClick, Style, state.Icon).Toggling(staysOn: true).Tall(72);
        button.Row(Space.S - 4, (Padding, 0), Align.Center).usesSizeChanging = false;
        button.image!.Sized(Metrics.Icon);
        ((Box)button.background!).Rounded(Corners.Full);
        return button.Object.Add(new SubsectionButton { Index = index });
    }

    public void Select() => Look.TurnOn(force: true);

    public void Deselect() => Look.TurnOff(force: true);
}
