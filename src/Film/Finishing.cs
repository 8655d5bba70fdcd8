/*
 * Turns a reel and its narration into a video, a poster and a table of cue times. The frames are
 * drawn in small parallel batches and piped into a lossless working file, which two encoder passes
 * then read, the second adding the sound. The thumps have to be mixed into the narration before
 * its sound is written out. The finished files go to the build's content only after the video has
 * passed the size limit, so a failed encoding leaves the earlier ones alone.
 */
using System.Diagnostics;
using System.Text;
using Authoring.Views;
using Engine.Audio;

namespace Film;

/// <summary>Encodes a film and puts it beside its storyboard, with its poster and the times of its lines.</summary>
internal sealed class Finishing(BuildContext build, Storyboard board, string work)
{
    private const int MostBytes = 3_000_000, SoundKilobits = 40, FramesAtOnce = 12;

    /// <summary>The share of the bytes that is aimed at, since the encoder meets it only roughly.</summary>
    private const float Filled = 0.96f;

    /// <summary>Such a thin stream overshoots the peaks that it is given by some decibels, so they stay well below the top.</summary>
    private static readonly string SoundCoding =
        $"-af loudnorm=I=-18:TP=-4,aresample=32000,alimiter=limit=0.6:level=false -c:a aac -b:a {SoundKilobits}k -movflags +faststart";

    public void Make(Reel reel, Narration narration)
    {
        // The cast drops a last part of a frame: at 30 frames a second, 2.05 seconds would give 61
        // frames, from 0 to 2 s.
        float[] times =
            [.. Enumerable.Range(0, (int)(narration.Seconds * Reel.FramesPerSecond)).Select(i => (float)i / Reel.FramesPerSecond)];
        BlockLine poster = board.Head.Line("poster") ?? throw board.Head.Fault("needs \"poster: line@share; x, y, side\"");
        if (poster.Items() is not [var moment, var place]) throw poster.Fault("needs \"line@share; x, y, side\"");
        float[] square = (poster with { Value = place }).Numbers(3);
        // The poster's moment is prepared too, since its frame is drawn separately at the end and
        // need not fall on a frame of the film.
        reel.Prepare([.. times, narration.Moment(moment)]);

        string sound = Path.Combine(work, board.Key + ".wav"), video = Path.Combine(work, board.Key + ".mp4");
        foreach ((float time, float pitch) in reel.Thumps(times)) narration.AddThump(time, pitch);
        File.WriteAllBytes(sound, Wave.Encode(narration.Sound));
        string whole = Path.Combine(work, board.Key + ".mkv");
        string frames = $"-f rawvideo -pix_fmt bgra -s {Reel.Width}x{Reel.Height} -r {Reel.FramesPerSecond} -i -";
        // Raw video carries no times, so the frames must arrive in order, which AsOrdered keeps.
        // ToArray finishes one batch before the next begins, so at most 12 undisposed bitmaps wait
        // here.
        Encode($"{frames} -c:v libx264rgb -qp 0 -preset ultrafast \"{whole}\"",
            times.Chunk(FramesAtOnce).SelectMany(some => some.AsParallel().AsOrdered().Select(reel.Frame).ToArray()));

        // The first pass finds the stretches that need most, so that the second can spare for them.
        Encode($"-i \"{whole}\" {PictureCoding(narration.Seconds)} -pass 1 -an -f null -");
        Encode($"-i \"{whole}\" -i \"{sound}\" {PictureCoding(narration.Seconds)} -pass 2 {SoundCoding} \"{video}\"");
        File.Delete(whole);
        if (new FileInfo(video).Length > MostBytes) throw new IOException($"{video} is larger than {MostBytes} bytes.");

        SafeFile.Write(build.Content(board.Video), File.ReadAllBytes(video));
        SafeFile.Write(build.Content(board.Poster), Poster(reel.Frame(narration.Moment(moment)), square[0], square[1], square[2]));
        SafeFile.Write(build.Content(board.Times), Encoding.UTF8.GetBytes(Storyboard.ToTable(narration.Cues)));
    }

    /// <summary>
    /// Both passes need the same coding and log file, so both take them from here. The sound's
    /// share comes off the rate: for 60 seconds, 24000 kilobits × 0.96 / 60 is 384, less 40 leaves
    /// 344k for the picture.
    /// </summary>
    private string PictureCoding(float seconds) =>
        "-vf scale=out_color_matrix=bt709:flags=accurate_rnd,format=yuv420p -colorspace bt709 -color_primaries bt709 -color_trc bt709 "
        + $"-c:v libx264 -preset slow -tune animation -b:v {(int)(MostBytes * 8 / 1000 * Filled / seconds) - SoundKilobits}k "
        + $"-g {8 * Reel.FramesPerSecond} -passlogfile \"{Path.Combine(work, board.Key)}\"";

    private static void Encode(string arguments, IEnumerable<SKBitmap>? frames = null)
    {
        using var encoder = Process.Start(new ProcessStartInfo("ffmpeg", "-v error -y " + arguments) { RedirectStandardInput = true })!;
        foreach (SKBitmap frame in frames ?? [])
        {
            using (frame) encoder.StandardInput.BaseStream.Write(frame.GetPixelSpan());
        }
        // Closing the input tells the encoder that no more frames come; without it, the wait below
        // could last for ever.
        encoder.StandardInput.Close();
        encoder.WaitForExit();
        if (encoder.ExitCode != 0) throw new IOException("FFmpeg could not encode the film.");
    }

    /// <summary>
    /// Cuts out the square centred on (x, y), measured in the film's pixels, and scales it to the
    /// thumbnail's size. White stays where the square reaches past the frame.
    /// </summary>
    private static byte[] Poster(SKBitmap frame, float x, float y, float side)
    {
        using var whole = SKImage.FromBitmap(frame);
        using var square = SKSurface.Create(new SKImageInfo(Photo.ThumbnailSide, Photo.ThumbnailSide));
        square.Canvas.Clear(SKColors.White);
        square.Canvas.DrawImage(whole, SKRect.Create(x - side / 2, y - side / 2, side, side),
            SKRect.Create(Photo.ThumbnailSide, Photo.ThumbnailSide), Brush.Smaller);
        return Picture.From(square).EncodeJpeg(88);
    }
}
