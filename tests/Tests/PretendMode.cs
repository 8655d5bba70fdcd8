namespace Tests;

/// <summary>A mode that is on from <see cref="Enter"/> until it is left, with whatever traits a test gives it.</summary>
public sealed class PretendMode : Component, IInfoBoxSource
{
    public bool IsOn { get; set; } = true;
    public ModeRank Rank { get; init; } = ModeRank.Detail;
    public ModeTraits Traits { get; set; } = ModeTraits.OwnView;
    public string? ScreenName { get; init; }
    public string? Title { get; init; }
    public VisibilityButtons? Buttons { get; init; }
    public InfoBoxTraits BoxTraits { get; init; }
    public string StoryText { get; init; } = "";
    public LandmarkDescription? Landmark { get; set; }
    public Func<InfoBoxState>? State { get; init; }

    /// <summary>Null until it is left.</summary>
    public bool? LeftWithReplay { get; private set; }

    public InfoBoxState? NewState() => State?.Invoke();

    public void Leave(bool replay) => (IsOn, LeftWithReplay) = (false, replay);

    public PretendMode Enter() => new SceneObject("Mode").Add(this);

    protected override void Wake() => ContentModes.Register(this);
}
