/*
 * Plays one sound with and without a pretend output device and checks position, volume and the
 * samples delivered. Plug has to come before Play, as it sets the device that the player opens.
 */
using Engine.Audio;

namespace Tests.Engine.Audio;

public class SoundPlayerTests : WorldTest
{
    /// <summary>
    /// Two seconds of 600 frames with two channels. The samples rise steadily, so a lost or
    /// repeated one would show.
    /// </summary>
    private static readonly Sound TwoSeconds = new([.. Enumerable.Range(0, 2 * 2 * 600).Select(i => i / 4096f)], 600, 2);
    private readonly SoundPlayer player;
    private readonly PretendVoice device = new(TwoSeconds);

    public SoundPlayerTests() => player = new SceneObject("speaker").Add(new SoundPlayer { Sound = TwoSeconds });

    /// <summary>
    /// After 1.5 s, rate 0.01 has reached 0.375, as if it were 0.25. Rate 9 gives 0.5, which fits a
    /// limit of 3: 4.5 s wrapped at 2. Rate 1.5 passes the end, so the sound stops at 0.
    /// </summary>
    [Theory]
    [InlineData(false, 1, false, 1.5, true)]
    [InlineData(true, 1, false, 1.5, true)]
    [InlineData(false, 0.01, false, 0.375, true)]
    [InlineData(false, 9, true, 0.5, true)]
    [InlineData(true, 9, true, 0.5, true)]
    [InlineData(false, 1.5, false, 0, false)]
    [InlineData(true, 1.5, false, 0, false)]
    public void ThePositionFollowsRateAndLoopWithOrWithoutADevice(bool hasDevice, float rate, bool loop, double position, bool playing)
    {
        if (hasDevice) Plug();
        (player.Rate, player.Loop) = (rate, loop);
        player.Play();
        Seconds(1);
        // Playing again must not start over, or rate 1 would end at 0.5.
        player.Play();
        Seconds(0.5f);

        Assert.Equal(playing, player.IsPlaying);
        Assert.Equal(position, player.Position, 0.02);
    }

    [Fact]
    public void TheDeviceHearsEverySampleFromTheSoughtPositionOnce()
    {
        Plug();
        (player.Position, player.Volume) = (0.5, 0.4f);
        player.Play();
        Seconds(0.5f);
        Assert.Equal(0.4f, device.Gain);
        player.Pause();
        Seconds(3);
        player.Mute = true;
        player.Play();
        Seconds(3);

        // Half a second is frame 300, sample 600 with two channels. Muting sets the gain to 0 but
        // the samples still flow.
        Assert.Equal(TwoSeconds.Samples[600..], device.Heard);
        Assert.Equal(0, device.Gain);
    }

    [Fact]
    public void AWaveFileComesBackAsItWasWritten()
    {
        var decoded = Sound.Decode(Wave.Encode(TwoSeconds))!;
        Assert.Equal((600, 2), (decoded.SampleRate, decoded.Channels));
        Assert.Equal(TwoSeconds.Samples, decoded.Samples);
    }

    private void Plug()
    {
        SoundPlayer.OpenVoice = _ => device;
        World.PointerStage.Add(player, () => device.Play(Clock.FrameSeconds));
    }
}
