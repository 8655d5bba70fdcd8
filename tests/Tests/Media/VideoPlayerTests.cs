/*
 * Plays real video files through VideoPlayer and its ffmpeg decoder process, and checks pictures,
 * timing and events. Play writes the bytes into the scratch folder, prepares the clip and waits
 * for the first event before it starts. The constructor records the player's events by name in one
 * list, so tests can assert their order as well as their number. PictureTime reads the time off
 * the picture itself, independently of what the player reports.
 */
using System.Diagnostics;
using Engine.Audio;
using Engine.Video;

namespace Tests.Media;

public sealed class VideoPlayerTests : WorldTest
{
    private readonly VideoPlayer player;
    private readonly List<string> events = [];

    public VideoPlayerTests()
    {
        player = new SceneObject("Player").Add<VideoPlayer>();
        player.Prepared.Add(() => events.Add("prepared"));
        player.SeekCompleted.Add(() => events.Add("sought"));
        player.Ended.Add(() => events.Add("ended"));
        player.Failed.Add(_ => events.Add("failed"));
    }

    /// <summary>
    /// Undoes the colouring of the counting video: a red of 50 is frame 25, which at 25 frames a
    /// second is 1 second. Its 100 frames reach a red of 198, within a byte. The usual tolerance of
    /// 0.08 is two frames.
    /// </summary>
    private double PictureTime => player.Picture!.Pixels[0] / 2.0 / Videos.Rate;

    /// <summary>
    /// The clock's settings are shared by all tests, so they are put back before the world is taken
    /// down.
    /// </summary>
    public override void Dispose()
    {
        (Clock.Skipped, Clock.IsReal) = (0, false);
        base.Dispose();
    }

    [Fact]
    public void A_video_plays_seeks_and_ends()
    {
        Play(Videos.Counting.Value);
        Seconds(1);
        Assert.Equal(1, PictureTime, 0.08);

        player.Seek(0.5);
        // Follows the first seek with no frame in between, so the later goal wins and only one
        // "sought" is reported.
        player.Seek(3);
        Frames();
        Assert.Equal(3, PictureTime, 0.08);
        Until(() => !player.IsPlaying, mostSeconds: 1.2f);
        Assert.Equal(["prepared", "sought", "ended"], events);
    }

    [Fact]
    public void A_slow_machine_drops_frames_and_not_time()
    {
        Play(Videos.Counting.Value);
        Clock.Skipped = 0.4f;
        // Each round counts 0.1 for the step and 0.4 skipped, so five rounds come to 2.5 seconds.
        for (int i = 0; i < 5; i++) World.Step(0.1f);
        Assert.Equal(2.5, PictureTime, 0.08);
    }

    [Fact]
    public void A_decoder_that_stays_behind_is_asked_for_fewer_frames()
    {
        Play(Videos.Counting.Value);
        int decoder = Assert.Single(Videos.DecodersIn(Scratch));
        // STOP halts the process without ending it: it delivers nothing more, yet does not count
        // as dead.
        Process.Start("sh", ["-c", $"kill -STOP {decoder}"]).WaitForExit();
        Clock.IsReal = true;
        Until(() => player.Stride == 2, mostSeconds: 3);

        Clock.IsReal = false;
        Until(() => player.Time > 3.5);
        Assert.Equal(player.Time, PictureTime, 0.1);
        Until(() => !player.IsPlaying, mostSeconds: 1);
        // Neither "sought" nor "failed" may appear: the change to fewer frames is not reported as
        // an event.
        Assert.Equal(["prepared", "ended"], events);
    }

    [Theory, InlineData(0), InlineData(1.3)]
    public void The_picture_keeps_to_the_sound_of_a_device_with_a_clock_of_its_own(double from)
    {
        PretendVoice? device = null;
        // Has to be in place before the video plays, so that its sound goes to the pretended
        // device, which advances only when told to.
        SoundPlayer.OpenVoice = sound => device = new(sound);
        Play(Videos.Counting.Value);
        player.Seek(from);
        Seconds(0.1f);
        player.Pause();
        player.Play();
        // Runs until the tone is first heard. It starts two seconds into the video, so the picture
        // must then show 2. The limit of 30 seconds is real time and keeps a silent device from
        // hanging the test.
        for (var watch = Stopwatch.StartNew(); !device!.Heard.Exists(sample => sample > 0.1f) && watch.Elapsed.TotalSeconds < 30;)
        {
            Frames();
            device.Play(0.007f);
        }
        Assert.Equal(2, PictureTime, 0.08);
    }

    [Theory]
    [InlineData("s=90x50:r=7:d=1 -vf setsar=2", 3.6f)]
    [InlineData("s=2000x3000:r=120:d=0.1 -preset ultrafast", 2 / 3f)]
    public void Size_and_rate_are_the_files_own(string source, float aspect)
    {
        Play(Videos.Make("-f lavfi -i testsrc=" + source));
        Assert.Equal(aspect, (float)player.Picture!.Width / player.Picture.Height, 0.01f);
        Until(() => !player.IsPlaying, mostSeconds: 1.2f);
        Assert.Equal(["prepared", "ended"], events);
    }

    [Theory, InlineData("empty"), InlineData("playlist"), InlineData("sound only"), InlineData("cut off")]
    public void A_damaged_or_foreign_file_fails(string kind)
    {
        // A good video for the playlist to point to, so that the playlist cannot fail merely for
        // lack of its target.
        File.WriteAllBytes(Path.Combine(Scratch, "other.mp4"), Videos.Counting.Value);
        Play(kind switch
        {
            "playlist" => "ffconcat version 1.0\nfile other.mp4\nduration 4\n"u8.ToArray(),
            "sound only" => Videos.Make("-f lavfi -i sine=d=1"),
            "cut off" => Videos.Counting.Value[..(Videos.Counting.Value.Length / 2)],
            _ => [],
        });
        Until(() => !player.IsPlaying);
        // The counting video carries its index at the front, so its first half can still be
        // prepared and fails only later.
        Assert.Equal(kind == "cut off" ? ["prepared", "failed"] : ["failed"], events);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_decoder_ends_with_the_video_and_the_video_with_its_decoder(bool decoderDies)
    {
        Play(Videos.Counting.Value);
        int decoder = Assert.Single(Videos.DecodersIn(Scratch));
        if (decoderDies) Process.GetProcessById(decoder).Kill();
        else World.Reset();
        // The process ends outside the world's clock, so this waits in real time, ten seconds at
        // most.
        Assert.True(SpinWait.SpinUntil(() => Videos.DecodersIn(Scratch) is [], 10_000));
        if (decoderDies) Until(() => events[^1] == "failed");
        Seconds(1);
        // After a reset the last event is still "prepared": taking the player away is no failure.
        Assert.Equal(decoderDies ? "failed" : "prepared", events[^1]);
    }

    private void Play(byte[] file)
    {
        // The leading dash would pass for an option if the bare name reached a command line.
        File.WriteAllBytes(Path.Combine(Scratch, "-clip.mp4"), file);
        Resources.Open(Scratch);
        player.Prepare(VideoClip.Find("-clip")!);
        Until(() => events.Count > 0);
        player.Play();
    }
}
