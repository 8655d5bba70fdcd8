/*
 * Checks how an animated scene and the transport bar work together: playing, holding, scrubbing,
 * looping, and giving way to another player. The constructor opens the exploded skull and listens
 * for logged hits, so each test begins with a scene already playing and an empty list of hits. The
 * tests then click the bar or call the scene directly, let time pass, and compare the position of
 * one bone, the slider and the icon on the button.
 */
using Tests.Infobox;

namespace Tests.Media;

/// <summary>The exploded skull and the transport in the running program.</summary>
public class AnimatedSceneTests : InfoBoxTest
{
    private const string Frontal = "400002_exploded", PlayPause = "Play Pause";

    private readonly List<string> hits = [];

    public AnimatedSceneTests()
    {
        Open("skull_exploded");
        AnalyticsClient.Logged.Add(Selecting, hit => hits.Add(hit.ToString()));
    }

    private static AnimatedSceneController Scene => AnimatedSceneController.instance!;
    private static TimelineControl Transport => TimelineControl.Required;
    private static Vector3 Place => Structure(Frontal).LocalPosition;
    /// <summary>
    /// The button shows what a press would do, so the pause icon means that something is playing.
    /// </summary>
    private static bool OffersPause => ((Image)Transport.playPauseButton.image!).Sprite == Icons.Get("pause");

    [Fact]
    public void ItPlaysByItselfUntilTheButtonHoldsIt()
    {
        Vector3 before = Place;
        Seconds(0.5f);
        Assert.NotEqual(before, Place);
        Assert.True(OffersPause);

        Click(PlayPause);
        before = Place;
        // A change of theme redraws the button and must not set the held scene going again.
        Theme.Current = "black";
        Seconds(1);
        Assert.Equal(before, Place);
        Assert.False(OffersPause);

        Click(PlayPause);
        Seconds(0.5f);
        Assert.NotEqual(before, Place);
        Assert.Equal(["Exploded Skull Controls | Exploded Skull: Pause |", "Exploded Skull Controls | Exploded Skull: Play |"], hits);
    }

    [Theory]
    [InlineData(1000, 700)]
    [InlineData(900, 600)]
    [InlineData(844, 390)]
    [InlineData(390, 844)]
    public void WhatComesApartIsWholeBetweenBarAndBox(int width, int height)
    {
        Screen.Set(width, height);
        // Pausing first keeps the scene at its middle while the layout settles.
        Scene.Pause();
        Scene.SeekAnimation(Scene.animationLength / 2);
        Seconds(2);
        Rect skull = Outline(ExtraScenes.Required.Root!), box = InfoBox.Required.Rect.ScreenArea;
        // The bar's width is scaled to pixels, as the outlines are. The skull must lie to the
        // right of the bar and either left of the box or above it.
        float bar = ScreenRoom.Taken.Left * ScalingManager.ScaleFactor();
        Assert.True(skull.X >= bar && skull.Y > 0 && skull.Max.Y < Screen.Height && (skull.Max.X <= box.X || skull.Max.Y <= box.Y), $"{skull}, {box}, {bar}");
    }

    [Fact]
    public void AHeldScrubberHoldsTheSceneAndItGoesOnFromThere()
    {
        UiRect track = Transport.slider.Handle!.Parent!;
        // Presses the mouse at three quarters of the track and holds it. The scene must wait
        // there, and the hit is logged only on release.
        Send(new MouseMoveEvent(track.LocalToScreen(track.Size * new Vector2(0.75f, 0.5f))), new MouseButtonEvent(MouseButton.Left, true));
        Seconds(1);
        Assert.Equal(0.75f, Scene.GetNormalizedCurrentTime(), 0.01f);
        Assert.Empty(hits);

        Release();
        // From 0.75 another 0.55 of the length makes 1.30, which the loop turns into 0.30.
        Seconds(Scene.animationLength * 0.55f);
        Assert.Equal(0.3f, Transport.slider.Value, 0.02f);
        Assert.Equal(["Animated Scene Controls | Animated Scene: Scrubber |"], hits);
    }

    [Fact]
    public void NoSeekIsLostAfterTheScrubberWasSetToWhereItStood()
    {
        Scene.Pause();
        Scene.ResetAnimation();
        // The second reset sets the slider to the value it already has, which changes nothing. The
        // scene must not go on waiting for that change and then ignore the next real one.
        Scene.ResetAnimation();
        Transport.slider.Value = 0.5f;
        Assert.Equal(Scene.animationLength / 2, Scene.currentTime, 0.001f);
    }

    [Fact]
    public void PlayedOnceItComesToRestAtItsStart()
    {
        // The scene loops from the start, so this turns looping off. The seek takes a time, as
        // animationLength / 2 does above, not a share of the length.
        Scene.ToggleLoopMode();
        Scene.SeekAnimation(0.95f);
        Seconds(1);
        Assert.Equal((false, false, 0f, 0f), (Scene.IsPlaying, OffersPause, Scene.currentTime, Transport.slider.Value));
    }

    [Fact]
    public void ItHoldsStillToBeAnnotated()
    {
        Enter(new PretendMode { Rank = ModeRank.Overlay, Traits = ModeTraits.Annotates });
        Assert.False(Scene.IsPlaying || OffersPause);
    }

    [Fact]
    public void APlayerOfHigherRankTakesTheTransport()
    {
        var other = new SceneObject("Other").Add(new OtherPlayer());
        Settle();
        // The slider shows the other player's fixed 0.25, and its icon shows that this player is
        // not yet running, although the scene still is.
        Assert.Equal((0.25f, false), (Transport.slider.Value, OffersPause));

        Click(PlayPause);
        // The press reaches only the player of higher rank, so the scene goes on undisturbed.
        Assert.True(other.IsPlaying && Scene.IsPlaying && OffersPause);
        Assert.Equal(["Other | Press |"], hits);
    }

    [Theory]
    [InlineData("dental_arches", true)]
    [InlineData("skull_exploded", true)]
    [InlineData("skull_coronal", false)]
    [InlineData("", false)]
    public void OnlyASceneThatMovesHasTheTransport(string next, bool moves)
    {
        ContentModes.LeaveOthers();
        Open(next);
        // The pattern also covers a missing controller, so a still scene and no scene both count
        // as not moving.
        Assert.Equal(moves, AnimatedSceneController.instance is { IsPlaying: true });
        Assert.Equal(moves, Transport.Data.CurrentHeight > 0);
        Assert.Empty(Complaints);
    }

    private static void Open(string scene)
    {
        Assert.True(ExtraScenes.Required.Switch(scene, () => { }));
        Seconds(1.2f);
    }

    /// <summary>
    /// A player that stands still at a quarter and ignores seeking, so a slider at 0.25 can only
    /// come from it. It registers itself when it wakes.
    /// </summary>
    private sealed class OtherPlayer : Component, ITimelinePlayer
    {
        public bool IsOn => true;
        public bool IsPlaying { get; private set; }
        public ModeRank Rank => ModeRank.Movement;
        public ModeTraits Traits => ModeTraits.None;
        public EventHit PlayPauseHit => new("Other", "Press");
        public EventHit ScrubHit => new("Other", "Scrub");

        public void TogglePlayState() => IsPlaying = !IsPlaying;

        public void SeekAnimation(float seekTime) { }

        public float GetNormalizedCurrentTime() => 0.25f;

        public void Leave(bool replay) { }

        protected override void Wake() => ContentModes.Register(this);
    }
}
