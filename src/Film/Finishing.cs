using System.Diagnostics;
using System.Text;
using Authoring.Views;
using Engine.Audio;

namespace Film;

/// <summary>Encodes a film and puts it beside its storyboard, with its poster and the times of its lines.</summary>
internal sealed class Finishing(BuildContext build, Storyboard board, string work)
{
    private const int MostBytes = 3_000_000, SoundKilobits = 40, FramesAtOnce = 12;

    /// <summary>What a busy stretch may spend ahead of its share. With the highest rate it bounds the size of the file.</summary>
    private const int ReserveKilobits = 3000;

    public void Make(Reel reel, Narration narration)
    {
        float[] times =
            [.. Enumerable.Range(0, (int)(narration.Seconds * Reel.FramesPerSecond)).Select(i => (float)i / Reel.FramesPerSecond)];
        BlockLine poster = board.Head.Line("poster") ?? throw board.Head.Fault("needs \"poster: line@share; x, y, side\"");
        if (poster.Items() is not [var moment, var place]) throw poster.Fault("needs \"line@share; x, y, side\"");
        float[] square = (poster with { Value = place }).Numbers(3);
        reel.Prepare([.. times, narration.Moment(moment)]);

        string sound = Path.Combine(work, board.Key + ".wav"), video = Path.Combine(work, board.Key + ".mp4");
        foreach ((float time, float pitch) in reel.Thumps(times)) narration.AddThump(time, pitch);
        File.WriteAllBytes(sound, Wave.Encode(narration.Sound));
        using var encoder = Process.Start(new ProcessStartInfo("ffmpeg", Arguments(sound, video, narration.Seconds))
        {
            RedirectStandardInput = true,
        })!;
        foreach (SKBitmap frame in times.Chunk(FramesAtOnce).SelectMany(some => some.AsParallel().AsOrdered().Select(reel.Frame).ToArray()))
        {
            using (frame) encoder.StandardInput.BaseStream.Write(frame.GetPixelSpan());
        }
        encoder.StandardInput.Close();
        encoder.WaitForExit();
        if (encoder.ExitCode != 0) throw new IOException("FFmpeg could not encode the film.");
        if (new FileInfo(video).Length > MostBytes) throw new IOException($"{video} is larger than {MostBytes} bytes.");

        SafeFile.Write(build.Content(board.Video), File.ReadAllBytes(video));
        SafeFile.Write(build.Content(board.Poster), Poster(reel.Frame(narration.Moment(moment)), square[0], square[1], square[2]));
        SafeFile.Write(build.Content(board.Times), Encoding.UTF8.GetBytes(Storyboard.ToTable(narration.Cues)));
    }

    private static string[] Arguments(string sound, string video, float seconds)
    {
        int rate = (int)((MostBytes * 8 / 1000 * 0.97f - ReserveKilobits) / seconds) - SoundKilobits;
        return
        [
            .. $"-v error -y -f rawvideo -pix_fmt bgra -s {Reel.Width}x{Reel.Height} -r {Reel.FramesPerSecond} -i - -i".Split(), sound,
            .. "-vf scale=out_color_matrix=bt709:flags=accurate_rnd,format=yuv420p -colorspace bt709 -color_primaries bt709".Split(),
            .. $"-color_trc bt709 -c:v libx264 -preset slow -tune animation -crf 23 -maxrate {rate}k -bufsize {ReserveKilobits}k".Split(),
            .. $"-g {8 * Reel.FramesPerSecond} -af loudnorm=I=-18 -ar 32000 -c:a aac -b:a {SoundKilobits}k -movflags +faststart".Split(),
            video,
        ];
    }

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
