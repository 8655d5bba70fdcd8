/*
 * Offers heart rates on a snapping wheel and hands the one that comes to rest to the scene's
 * player. Built must run first, then Configure fills the rows. A drag, a tap, a notch or a
 * caller's rate ends in SetDialIndex, which chooses a row, blocks input and rolls there;
 * SelectCurrentDialOption then unblocks the wheel and announces the rate. After a drag, Step first
 * waits until the wheel is slow. Opening and closing is a separate tween on Height, which the
 * surrounding card follows.
 */
using System.Globalization;

namespace Veltis.Media;

/// <summary>The wheel on which the user picks the heart's rate. It shows five rates, the chosen one in the middle.</summary>
public sealed class BPMDial : UiComponent
{
    public const float Seconds = 0.25f;

    /// <summary>
    /// Two empty rows above and below let the first and last rate reach the middle of five, so row
    /// i is chosen when Content.Y is i times OptionHeight.
    /// </summary>
    private const int VisibleNumbers = 5, PaddingNumbers = 2;
    private const float VelocityThreshold = 50;

    private readonly List<DialOption> m_activeDialOptions = [];
    private readonly Stack<DialOption> m_pooledDialOptions = [];
    private readonly Tween roll, opening;
    private PlayableSceneController? m_playableSceneController;
    private DialOption? m_selectedDialOption;
    private UiRect m_inputBlocker = null!;
    /// <summary>
    /// A grab sets m_shouldUpdateDial and letting go leaves it set, which tells Step that a row
    /// must still be found; SetDialIndex clears it.
    /// </summary>
    private bool m_wasDialExpanded, m_interactingWithDial, m_shouldUpdateDial, m_shouldShowHeartIcon;

    public BPMDial()
    {
        roll = new(this, () => Content.Y, y => Content.Y = y);
        // Height is stored before the signal goes out, because the card's layout reads the
        // property and not the argument.
        opening = new(this, () => Height, height => Resized.Raise(Height = height));
    }

    /// <summary>Raised with the height while it opens and closes.</summary>
    public Signal<float> Resized { get; } = new();

    /// <summary>Raised with the rate that the wheel has come to rest at.</summary>
    public Signal<int> Selected { get; } = new();

    public static float OpenHeight => UniversalAppMaster.IsIPhone() ? 205 : 270;

    public ScrollView DialScroll { get; private set; } = null!;
    public HeartControlButton Button { get; private set; } = null!;
    public bool IsExpanded { get; private set; }

    /// <summary>It came with the ECG, not by its own button.</summary>
    public bool IsBesideEcg { get; private set; }
    public float Height { get; private set; }

    public int BPM => m_selectedDialOption?.BPM ?? -1;

    public IReadOnlyList<DialOption> Options => m_activeDialOptions;

    public bool Interactable { get => !m_inputBlocker.Object.ActiveSelf; set => m_inputBlocker.Object.SetActive(!value); }

    private static float OptionHeight => OpenHeight / VisibleNumbers;

    private UiRect Content => DialScroll.Content!;

    /// <summary>
    /// The rates that a text such as "16|40-100:4" lists, in rising order. It may come from a file, so no list is endless.
    /// </summary>
    public static int[] ParseRange(string? range) => [.. (range ?? "").Split('|').SelectMany(RatesOf).Distinct().Order()];

    public void Configure(BeatingHeartTourStop? stop, PlayableSceneController? player)
    {
        ClearHeartIcons();
        m_playableSceneController = player;
        if (stop != null) ConfigureBPMDialValues(stop.BPMDialRange);
    }

    /// <summary>
    /// Leaves the wheel without a chosen row, so BPM is -1 until SetDialIndex runs. Interactable is
    /// set here because the stopped roll may have left the blocker up.
    /// </summary>
    public void ConfigureBPMDialValues(string? range)
    {
        roll.Stop();
        ClearHeartIcons();
        foreach (var option in m_activeDialOptions) m_pooledDialOptions.Push(option.Hidden());
        m_activeDialOptions.Clear();
        (m_selectedDialOption, m_shouldUpdateDial, Interactable) = (null, false, true);
        foreach (int bpm in ParseRange(range)) AddNewBPMToDial(bpm, insert: false);
    }

    /// <summary>A rate that the wheel lacks is put into it.</summary>
    public void UpdateCurrentBPM(int bpm, bool animate, bool showHeartIcon)
    {
        if (m_activeDialOptions.Count == 0) return;
        m_interactingWithDial = m_shouldUpdateDial = false;
        SetDialIndex(m_activeDialOptions.IndexOf(InsertNewBPMToDial(bpm)), animate, Seconds, showHeartIcon);
    }

    public void SetHeartIconStyleForBPM(int bpm, HeartIconStyle style) => InsertNewBPMToDial(bpm).ShowHeartIcon(style, animate: true);

    public void ClearHeartIcons() => m_activeDialOptions.ForEach(option => option.HideHeartIcon());

    public DialOption InsertNewBPMToDial(int bpm) => AddNewBPMToDial(bpm, insert: true);

    /// <param name="insert">At its place among the others, not after the last.</param>
    public DialOption AddNewBPMToDial(int bpm, bool insert)
    {
        bpm = Math.Clamp(bpm, PlayableSceneController.SlowestBPM, PlayableSceneController.FastestBPM);
        if (FindDialIndexOfBPM(bpm) is >= 0 and var known) return m_activeDialOptions[known];
        // The place serves as list index and as sibling index, which must agree: the roll's target
        // comes from the list, the row's position from its siblings.
        int place = insert ? FindInsertDialIndexForBPM(bpm) : m_activeDialOptions.Count;
        var option = m_pooledDialOptions.TryPop(out var spare) ? spare : NewOption();
        (option.BPM, option.Object.SiblingIndex) = (bpm, place);
        option.Unhighlight();
        option.Object.SetActive(true);
        m_activeDialOptions.Insert(place, option);
        return option;
    }

    public int FindDialIndexOfBPM(int bpm) => m_activeDialOptions.FindIndex(option => option.BPM == bpm);

    /// <summary>
    /// Right only while the rows rise: with 40, 44 and 48, a new 46 has two slower ones and goes to
    /// place 2. Rates that are appended must therefore come in rising order, as ParseRange delivers
    /// them.
    /// </summary>
    public int FindInsertDialIndexForBPM(int bpm) => m_activeDialOptions.Count(option => option.BPM < bpm);

    public void SetDialIndex(int index, bool animate, float duration, bool showHeartIcon)
    {
        if (m_activeDialOptions.Count == 0) return;
        index = Math.Clamp(index, 0, m_activeDialOptions.Count - 1);
        DialScroll.StopMovement();
        m_selectedDialOption?.Unhighlight();
        (m_selectedDialOption, m_shouldShowHeartIcon, m_shouldUpdateDial) = (m_activeDialOptions[index], showHeartIcon, false);
        Rect.RebuildLayout();
        Interactable = false;
        if (showHeartIcon) ClearHeartIcons();
        // With rows 54 high, index 3 rolls to 162: the padding of 108 puts its top at 270, so it
        // shows 108 down, in the third of five places.
        roll.To(OptionHeight * index, duration, SelectCurrentDialOption);
        if (!animate || !IsRunning) roll.Finish();
    }

    /// <summary>
    /// Counts from the chosen row, and SetDialIndex clamps, so the wheel stops at its ends. Without
    /// a chosen row the count starts at -1, and one notch forward gives the first rate.
    /// </summary>
    public void StepBy(int notches) => SetDialIndex(FindDialIndexOfBPM(BPM) + notches, animate: false, 0, showHeartIcon: false);

    public void SelectCurrentDialOption()
    {
        Interactable = true;
        if (m_selectedDialOption is not { } option) return;
        // The icon comes before the report below, which takes it as the mark of the user's own
        // rate and then leaves out the number.
        if (m_shouldShowHeartIcon) option.ShowHeartIcon(HeartIconStyle.Full, animate: true);
        option.Highlight();
        Selected.Raise(option.BPM);
        if (!m_playableSceneController.Alive()) return;
        m_playableSceneController.SetBPM(option.BPM);

        // The user's own rate stays on this machine.
        string? number = option.HeartIcon == null ? option.BPM.ToString(CultureInfo.InvariantCulture) : null;
        BeatingHeartController.Report("Set BPM", number);
        Log.Message("Setting BPM to " + (number ?? "the user's own"));
    }

    public void ExpandBPMDial() => SetExpanded(true);

    public void CollapseBPMDial() => SetExpanded(false);

    public void ToggleBPMDial()
    {
        SetExpanded(!IsExpanded);
        BeatingHeartController.Report("BPM Toggle", IsExpanded ? "Expand" : "Collapse");
    }

    public void ExpandDialFromECG()
    {
        m_wasDialExpanded = IsExpanded;
        ExpandBPMDial();
        // Set last, because SetExpanded clears it. It stays false if the dial was open already,
        // and CollapseDialFromECG then leaves it open.
        IsBesideEcg = !m_wasDialExpanded;
    }

    /// <summary>Only a dial that the ECG has opened closes with it.</summary>
    public void CollapseDialFromECG()
    {
        if (!m_wasDialExpanded) CollapseBPMDial();
    }

    /// <summary>0 for anything else.</summary>
    internal static int WholeNumber(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int number) ? number : 0;

    internal BPMDial Built(HeartControlButton button)
    {
        Button = button;
        this.AddFill("Window", "accent_soft").Span(0, 0, 1).Rounded(Metrics.SmallRadius).Rect.SizeDelta = new(-Space.XS, OptionHeight);
        DialScroll = this.AddChild<Wheel>("Wheel").Stretch().Blocking().Masked().Set(wheel => wheel.Notched = StepBy);
        DialScroll.Content = DialScroll.AddChild("Content").Dock(Align.Top, 0).Column(0, (0, PaddingNumbers * OptionHeight)).FitHeight();
        var hand = DialScroll.Object.Add<InputDetector>();
        hand.OnPointerDownEvent += _ => Grab();
        hand.OnBeginDragEvent += _ => Grab();
        hand.OnPointerUpEvent += _ => m_interactingWithDial = false;
        hand.OnEndDragEvent += _ => m_interactingWithDial = false;
        hand.OnPointerClickEvent += RollToTapped;
        foreach (var edge in (Align[])[Align.Top, Align.Bottom])
            this.AddFill("Shade", "heart_panel_shade").Dock(edge, OptionHeight).Passive();
        AddChosenRow();
        m_inputBlocker = this.AddChild("Input Blocker").Stretch().Blocking().Hidden();
        return this;
    }

    protected override void Step()
    {
        if (!m_shouldUpdateDial || m_interactingWithDial || DialScroll.IsDragging || roll.IsPlaying) return;
        // At a Content.Y of 130 with rows 54 high, 2.4 rounds to row 2. An overshoot past either
        // end is clamped in SetDialIndex.
        if (MathF.Abs(DialScroll.Velocity.Y) < VelocityThreshold) RollTo((int)MathF.Round(Content.Y / OptionHeight));
    }

    private static IEnumerable<int> RatesOf(string item)
    {
        // Without a dash the second split is limited to one piece, so "16" is both first and last.
        // "40-100:4" splits into 40, 100 and 4 and gives 40, 44 and so on to 100.
        string[] ends = item.Split('-', 2), rest = ends[^1].Split(':', ends.Length);
        int first = WholeNumber(ends[0]), last = WholeNumber(rest[0]), step = rest.Length > 1 ? WholeNumber(rest[1]) : 1;
        // Filtering a fixed range bounds the result whatever the text says. A step that is 0 or
        // unreadable gives no rates, and is tested before the remainder, which would divide by
        // zero.
        return Enumerable.Range(PlayableSceneController.SlowestBPM, PlayableSceneController.FastestBPM)
            .Where(bpm => step > 0 && bpm >= first && bpm <= last && (bpm - first) % step == 0);
    }

    private DialOption NewOption() => Content.AddChild<DialOption>("Option").Built().Set(option => option.SetHeight(OptionHeight));

    /// <summary>
    /// For the keyboard, whose arrows turn the wheel under it, and whose Enter is content with the rate. Fingers and mouse reach through it.
    /// </summary>
    private void AddChosenRow() =>
        DialScroll.AddChild("Chosen Rate").Stretch().Span(1, (float)PaddingNumbers / VisibleNumbers, (PaddingNumbers + 1f) / VisibleNumbers)
            .With((Button row) => row.Clicked.Add(ToggleBPMDial));

    private void Grab()
    {
        m_interactingWithDial = m_shouldUpdateDial = true;
        m_selectedDialOption?.Unhighlight();
    }

    private void RollToTapped(PointerEvent pointer)
    {
        // The local Y counts from the bottom, the rows from the top. With rows 54 high, a tap 300
        // from the top falls in row 5, and less two of padding that is index 3.
        float fromTop = Content.Height - Content.ScreenToLocal(pointer.Position).Y;
        if (!DialScroll.IsDragging) RollTo((int)(fromTop / OptionHeight) - PaddingNumbers);
    }

    private void RollTo(int index) => SetDialIndex(index, animate: true, Seconds, showHeartIcon: false);

    private void SetExpanded(bool isExpanded)
    {
        IsBesideEcg = false;
        Button.SetButtonState(IsExpanded = isExpanded);
        opening.To(isExpanded ? OpenHeight : 0, Seconds);
    }

    /// <summary>A notch of the mouse's wheel is one rate.</summary>
    private sealed class Wheel : ScrollView
    {
        private float notches;

        public Action<int>? Notched { get; set; }

        /// <summary>
        /// The base is not called, so the wheel moves by whole rates. Fractions add up: three
        /// scrolls of -0.4 make 1.2, which steps one rate on and keeps 0.2.
        /// </summary>
        public override void OnScroll(PointerEvent pointer)
        {
            notches -= pointer.Scroll.Y;
            if ((int)notches != 0) Notched?.Invoke((int)notches);
            notches %= 1;
        }
    }
}
