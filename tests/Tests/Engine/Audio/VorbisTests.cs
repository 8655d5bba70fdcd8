/*
 * Decodes a short Ogg Vorbis file and compares it with the tones it holds, then decodes damaged
 * copies, which must neither throw, hang nor yield more sound.
 */
using Engine.Audio;

namespace Tests.Engine.Audio;

public class VorbisTests : WorldTest
{
    // Half a second at 22050 Hz: 440 Hz at half strength on the left, 660 Hz at a quarter on the right.
    private static readonly byte[] TwoTones = File.ReadAllBytes(Path.Combine(ProjectRoot, "tests/Tests/Engine/Audio/two-tones.ogg"));

    [Fact]
    public void EachChannelComesOutWithItsOwnTone()
    {
        var sound = Sound.Decode(TwoTones)!;

        Assert.Equal((22050, 2), (sound.SampleRate, sound.Channels));
        Assert.Equal(0.5, sound.Seconds, 0.001);
        // Samples alternate left and right. The outer frames are skipped, and 0.03 allows for
        // lossy coding.
        for (int frame = 1000; frame < 10_000; frame += 37)
        {
            Assert.Equal(0.5 * Math.Sin(Math.Tau * 440 * frame / 22050), sound.Samples[2 * frame], 0.03);
            Assert.Equal(0.25 * Math.Sin(Math.Tau * 660 * frame / 22050), sound.Samples[2 * frame + 1], 0.03);
        }
    }

    /// <summary>
    /// The loop itself never awaits, so it runs on another thread for the timeout to take effect.
    /// </summary>
    [Fact(Timeout = 30_000)]
    public Task AFileThatIsCutOrScratchedAnywhereGivesLessSoundOrNone() => Task.Run(() =>
    {
        for (int place = 4; place < TwoTones.Length; place += 41)
        {
            byte[] scratched = [.. TwoTones];
            scratched[place] ^= 0xFF;
            // No sound counts as 0 seconds.
            Assert.InRange(Sound.Decode(TwoTones[..place])?.Seconds ?? 0, 0, 0.55);
            Assert.InRange(Sound.Decode(scratched)?.Seconds ?? 0, 0, 0.55);
        }
    });
}
