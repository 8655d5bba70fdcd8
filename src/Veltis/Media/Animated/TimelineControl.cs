namespace Veltis.Media;

/// <summary>The info box's transport: a play/pause button and a scrubber for whichever <see cref="ITimelinePlayer"/> is on.</summary>
[InfoBoxPart(ModeSections.Timeline, Order = InfoBoxPartAttribute.Foot - 1, SizedByMode = true)]
public sealed class TimelineControl : InfoBoxSection<TimelineControl>
{
    /// <summary>The one that gets the commands, if any.</summary>
    public static ITimelinePlayer? Player => ContentModes.First<ITimelinePlayer>();

    public AnimatedButton playPauseButton { get; private set; } = null!;
    public Slider slider { get; private set; } = null!;

    /// <summary>The user holds the scrubber. A player waits meanwhile, or it would pull the handle from under the finger.</summary>
    public bool IsScrubbing { get; private set; }

    private static float Height => InfoBoxRoom.Size(112, 104);

    public override float GetDesiredHeight() => Data.DesiredHeight;

    public void PlayPauseButton()
    {
        if (Player is not { } player) return;
        player.PlayPauseHit.send();
        player.TogglePlayState();
        SetPlayPauseState(player.IsPlaying);
    }

    public void OnValueChanged(float val) => Player?.SeekAnimation(val);

    public void TriggerSliderAnalytics() => Player?.ScrubHit.send();

    public void UpdateSlider(float value) => slider.Value = value;

    /// <summary>The button shows what a press would do.</summary>
    public void SetPlayPauseState(bool isPlaying) => playPauseButton.ShowIcon(isPlaying ? "pause" : "play");

    public void AnimationIsDone() => SetPlayPauseState(isPlaying: false);

    // The transport may have passed to another player.
    public override void UpdateFromSelectionChange()
    {
        if (Player is not { } player) return;
        SetPlayPauseState(player.IsPlaying);
        if (!player.IsPlaying) slider.SetWithoutNotify(player.GetNormalizedCurrentTime());
    }

    protected override void Build()
    {
        Data.DesiredHeight = Height;
        var row = this.AddFill("Transport", "content_box_bg_normal").Dock(Align.Top, Height).Row(Space.M, (TextInset, 0), Align.Center);
        row.AddFill("Top Line", "line").Floating().Dock(Align.Top, Metrics.Hairline);
        playPauseButton = row.AddIconButton("play", PlayPauseButton, ButtonStyle.Primary);
        playPauseButton.Object.Name = "Play Pause";
        slider = row.AddSlider("Scrubber", OnValueChanged);
        slider.Grabbed.Add(() => IsScrubbing = true);
        slider.Released.Add(() =>
        {
            IsScrubbing = false;
            TriggerSliderAnalytics();
        });
    }
}
