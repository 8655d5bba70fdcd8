using System.Globalization;

namespace Veltis.Media;

// A card in the bottom left corner: a row of buttons, the scrubber above it, and above that the dial and the ECG while they are open.
// On a phone that lies on its side height is dear: there the card spans the screen, with scrubber or ECG beside the buttons.
public sealed partial class BeatingHeartController
{
    private const int CaptionSize = TypeScale.Caption - 2;
    private const float Width = 750, LeastWidth = 600, RowHeight = 120, ScrubberHeight = 52, DialWidth = 116, MoveSeconds = 0.25f;

    /// <summary>In heights of the room: the heart stands beside the card where that leaves it this much width, else above it.</summary>
    private const float HeartWidth = 0.62f;

    private readonly Tween ekgOpening, leaving;
    private UiRect container = null!, claim = null!, buttons = null!, dialArea = null!, ekgWaveArea = null!;
    private PemrodImageCS card = null!, dialTab = null!;
    private Label rate = null!, frameCounter = null!;
    private float ekgShare, away;
    private bool isCaptured;

    public BeatingHeartController()
    {
        ekgOpening = new(this, () => ekgShare, share =>
        {
            ekgShare = share;
            UpdateUI();
        });
        leaving = new(this, () => away, share =>
        {
            away = share;
            UpdateUI();
        });
    }

    public BPMDial Dial { get; private set; } = null!;
    public HeartControlButton bloodButton { get; private set; } = null!;
    public HeartControlButton bloodArrowButton { get; private set; } = null!;
    public HeartControlButton conductionButton { get; private set; } = null!;
    public HeartControlButton heartSoundsButton { get; private set; } = null!;
    public HeartControlButton ekgWaveButton { get; private set; } = null!;
    public AnimatedButton playPauseAnimatedButton { get; private set; } = null!;
    public HeartScrubber scrubber { get; private set; } = null!;
    public HeartScrubber ekgScrubber { get; private set; } = null!;

    /// <summary>What the open dial takes of a low screen without reserving it: the heart makes way for it.</summary>
    public Edges Covered { get; private set; }

    private static float Margin => UniversalAppMaster.IsIPhone() ? Space.XS : Space.M;

    private static bool IsLow => UniversalAppMaster.IsSidewaysPhone();

    /// <summary>Of the card while the ECG is closed.</summary>
    private static float ClosedHeight => IsLow ? RowHeight : RowHeight + ScrubberHeight;

    /// <summary>What the ECG adds to the card.</summary>
    private float EkgHeight => IsLow ? 0 : ekgShare * BPMDial.OpenHeight;

    public float GetHeight() => ClosedHeight + MathF.Max(EkgHeight, Dial.Height);

    public void UpdateSlider(float value)
    {
        scrubber.SetWithoutNotify(value);
        ekgScrubber.SetWithoutNotify(value);
        if (frameCounter.IsRunning) frameCounter.Text = CurrentFrame.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>For authors, who name the range of a stop by its frames.</summary>
    public void SetFrameCounterState(bool isOn) => frameCounter.Object.SetActive(isOn);

    /// <summary>The button shows what a press would do.</summary>
    public void SetPlayPauseState(bool isPlaying) =>
        playPauseAnimatedButton.ShowIcon(isPlaying ? "pause" : "play");

    /// <summary>Marks the range that the stop plays, in shares of the sliders.</summary>
    public void SetHighlightSection(float start, float end)
    {
        scrubber.SetHighlightSection(start, end);
        ekgScrubber.SetHighlightSection(start, end);
    }

    public void ToggleFullscreenPosition(bool isFullscreen) => leaving.To(isFullscreen ? 1 : 0, MoveSeconds);

    /// <summary>The panel stays in a picture of the heart, and goes down to where the bar was.</summary>
    public void PrepareForScreenshot(bool takenScreenshot)
    {
        isCaptured = !takenScreenshot;
        UpdateUI();
    }

    public void UpdateUI()
    {
        if (!IsActive) return;
        ScreenRoom.Release(claim);
        var taken = ScreenRoom.Taken;
        float free = ScalingManager.ScaledScreenWidth() - taken.Left - taken.Right;
        bool fillsWidth = UniversalAppMaster.IsIPhone();
        float width = fillsWidth ? free - 2 * Margin : Math.Clamp(free - InfoBoxRoom.Width - Margin, LeastWidth, Width);
        float bottom = Margin + taken.Bottom - (isCaptured ? ScreenRoom.BarsAt(ScreenEdge.Bottom) : 0);
        container.At(Align.BottomLeft, taken.Left + Margin, float.Lerp(bottom, -GetHeight() - Space.XL, away)).SizeDelta =
            new(width, GetHeight());

        card.Rect.Height = ClosedHeight + EkgHeight;
        buttons.Dock(Align.Bottom, RowHeight, new Edges(0, 0, IsLow ? width - LeastWidth : 0, 0));
        float besideBox = free - width - Margin - InfoBoxRoom.Width;
        PlaceScrubbers(hidden: fillsWidth ? 0 : Math.Max(0, -besideBox));
        // Above the scrubber it may begin a little lower than above the button.
        float dialBottom = ClosedHeight - (IsLow ? 0 : Space.S);
        dialArea.At(Align.BottomLeft, 4, dialBottom).Height = Dial.Height;
        dialTab.Rect.Height = dialBottom + Dial.Height + Space.S;
        dialTab.Object.SetActive(Dial.Height > EkgHeight);
        ClaimRoom(width, besideBox);
    }

    [Template("universal_assets/prefabs/BeatingHeartController"), CanvasPart(Order = CanvasOrder.InfoBox - 1)]
    private static SceneObject Build() =>
        new SceneObject("Beating Heart Controller").AsUi().Stretch().Object.Add<BeatingHeartController>().Built().Object;

    private static HeartControlButton AddSwitch(UiComponent row, string icon, string textID, Action onClick)
    {
        var button = row.AddToolButton(icon, textID, onClick, captionSize: CaptionSize).Tall(RowHeight - Space.S).GrowWide();
        button.AtLeast(width: 0).Get<LinearGroup>()!.Padding = (2, 0);
        button.text!.AtLeast(width: 0);
        row.Get<EvenCaptions>()!.Add(button);
        return new(button);
    }

    private void FollowScreen()
    {
        OrientationManager.Required.onOrientationChange.Add(this, _ =>
        {
            UpdateUI();
            DisplayOrientationWarning();
        });
        ScreenRoom.Changed.Add(this, UpdateUI);
        ScreenRoom.Float(container);
        ToolBar.Current.fullScreenChanged.Add(this, ToggleFullscreenPosition);
        // One that the ECG has brought along was not asked for.
        ToolBar.Current.Drawers.Add(new(() => Dial.IsExpanded && !Dial.IsBesideEcg, Dial) { IsList = true, Roll = Dial.StepBy });
        ToolBar.Current.hiddenForCapture.Add(this, hidden => PrepareForScreenshot(takenScreenshot: !hidden));
    }

    /// <summary>
    /// The two lie one above the other, so that the handle points at its place in the ECG. On a low screen the ECG takes the place of the
    /// scrubber.
    /// </summary>
    /// <param name="hidden">How much of the card's right end lies under the info box.</param>
    private void PlaceScrubbers(float hidden)
    {
        Edges Above(float bottom) => new((IsLow ? LeastWidth : DialWidth) + Space.M, 0, Space.M + hidden, bottom);
        float open = IsLow ? RowHeight - Space.XS : BPMDial.OpenHeight;
        ekgWaveArea.Dock(Align.Bottom, ekgShare * open, Above(IsLow ? 0 : RowHeight + ScrubberHeight - Space.S));
        ekgScrubber.Rect.Height = open - Space.XS;
        scrubber.Dock(Align.Bottom, ScrubberHeight, Above(IsLow ? (RowHeight - ScrubberHeight) / 2 : RowHeight - Space.XS));
        scrubber.Object.SetActive(!IsLow || ekgShare == 0);
    }

    private void ClaimRoom(float width, float besideBox)
    {
        Covered = default;
        if (away > 0.5f) return;
        claim.SizeDelta = new(width + Margin, Margin + ClosedHeight + (EKGOn && !IsLow ? BPMDial.OpenHeight : 0));
        ScreenRoom.Reserve(claim, besideBox > HeartWidth * ScreenRoom.Height ? ScreenEdge.Left : ScreenEdge.Bottom);
        if (IsLow && Dial.IsExpanded) Covered = new(ScreenRoom.Taken.Left + Margin + DialWidth, 0, 0, ScreenRoom.Taken.Bottom);
    }

    private void ShowRate(int bpm) => rate.Text = bpm.ToString(CultureInfo.InvariantCulture);

    private BeatingHeartController Built()
    {
        container = Object.AsUi().AddChild("Container");
        claim = container.AddChild("Claim").At(Align.BottomLeft);
        card = container.AddPanel("Card", "heart_panel").Rounded(Metrics.Radius).Dock(Align.Bottom, RowHeight);
        dialTab = container.AddPanel("Dial Tab", "heart_panel").Raised(4).Rounded(Metrics.Radius).At(Align.BottomLeft).Wide(DialWidth);
        var row = buttons = container.AddChild("Buttons").Dock(Align.Bottom, RowHeight).Row(4, (Space.XS, 0), Align.Center);
        row.Object.Add(new EvenCaptions(CaptionSize, CaptionSize - 5));
        AddDial(row);
        playPauseAnimatedButton =
            row.AddIconButton("play", TogglePlayState, ButtonStyle.Primary).Sized(Metrics.Touch - Space.XS, RowHeight - Space.S);
        playPauseAnimatedButton.Object.Name = "Play Pause";
        bloodButton = AddSwitch(row, "blood", "heart_blood", ToggleBloodFlow);
        bloodArrowButton = AddSwitch(row, "flow", "heart_arrows", ToggleBloodArrows);
        conductionButton = AddSwitch(row, "impulse", "heart_conduction", ToggleConduction);
        heartSoundsButton = AddSwitch(row, "speaker", "heart_sounds", ToggleHeartSounds);
        ekgWaveButton = AddSwitch(row, "ecg", "heart_ecg", ToggleEKGWave);
        AddScrubbers();
        frameCounter = container.AddWords("Frame Counter", TextStyle.Caption).OneLine(TextAnchor.MiddleCenter)
            .At(Align.BottomLeft, 0, RowHeight).Sized(DialWidth, Space.L).Hidden();
        container.Hidden();
        return this;
    }

    private void AddDial(UiRect row)
    {
        var button = row.AddPlainButton("Rate", () => Dial.ToggleBPMDial()).Column(0, default, Align.Center)
            .Sized(DialWidth - Space.S, RowHeight - Space.S);
        rate = button.AddWords("Number", TextStyle.Title with { ColorID = null }).OneLine(TextAnchor.MiddleCenter);
        var unit = button.AddText("heart_bpm", TextStyle.Caption with { Size = TypeScale.Caption - 2, ColorID = null });
        button.Showing(rate, unit.OneLine(TextAnchor.MiddleCenter).ShrinksTo(TypeScale.Caption - 6));

        dialArea = container.AddChild("Dial Area").Wide(DialWidth - 8).Masked();
        Dial = dialArea.AddChild<BPMDial>("BPM Dial").Dock(Align.Top, BPMDial.OpenHeight).Built(new(button));
        Dial.Resized.Add(_ => UpdateUI());
        Dial.Selected.Add(ShowRate);
    }

    private void AddScrubbers()
    {
        HeartScrubber Add(UiComponent parent, string name)
        {
            var slider = parent.AddChild<HeartScrubber>(name).Blocking();
            slider.ValueChanged.Add(OnScrubberValueChanged);
            slider.Grabbed.Add(ScrubberPointerDownHandler);
            slider.Released.Add(ScrubberPointerUpHandler);
            return slider;
        }

        ekgWaveArea = container.AddChild("ECG Area").Masked();
        ekgScrubber = Add(ekgWaveArea, "ECG Scrubber").Dock(Align.Top, BPMDial.OpenHeight - Space.XS);
        var paper = ekgScrubber.AddFill("Paper", "ecg_paper").Stretch().Rounded(Metrics.SmallRadius).Passive();
        var range = paper.AddChild("Highlight").Stretch();
        paper.AddChild<EcgTrace>("Trace").Stretch(new Edges(0, EcgTrace.LetterHeight, 0, 0));
        ekgScrubber.Marking(paper, range, "heart_panel_shade").Handle =
            paper.AddFill("Cursor", "accent").Dock(Align.Left, 4).Pivoted(Align.Center).Rect;

        scrubber = Add(container, "Scrubber");
        var track = scrubber.AddFill("Track", "line").Rounded(Corners.Full).Span(0, 0, 1);
        track.Rect.SizeDelta = new(0, Space.XS);
        scrubber.Marking(track, track.AddFill("Highlight", "accent_fill").Stretch().Rounded(Corners.Full), "clear").Handle =
            track.AddFill("Handle", "on_fill").Sized(Metrics.SmallIcon).Rounded(Corners.Full).Outlined("accent_fill", 4).Rect;
    }
}
