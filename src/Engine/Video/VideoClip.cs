using System.Globalization;

namespace Engine.Video;

/// <summary>A shipped video file. Only the index of resources can name one.</summary>
public sealed class VideoClip
{
    private VideoClip(string file) => File = file;

    internal string File { get; }

    internal Task<VideoFormat> Format => field ??= Task.Run(() => VideoFormat.Read(this));

    /// <summary>Null when there is no such resource.</summary>
    public static VideoClip? Find(string path) => Resources.FileOf(path) is { } file ? new(file) : null;

    /// <summary>Starts finding out what the file holds, which a player would otherwise have to wait for.</summary>
    public void ReadAhead() => _ = Format;
}

/// <summary>What a video file says of itself. The size is that of the upright picture with square pixels.</summary>
/// <param name="PictureSeconds">How long there are frames; the sound may go on after the last.</param>
internal sealed record VideoFormat(Vector2 Size, double FrameRate, double Seconds, double PictureSeconds, bool HasSound)
{
    private const double FastestRate = 60;

    private static readonly TimeSpan LongestProbe = TimeSpan.FromSeconds(20);

    /// <exception cref="IOException">It is no video that can be played.</exception>
    public static VideoFormat Read(VideoClip clip)
    {
        using var probe = Ffmpeg.Start("ffprobe", ["-of", "json", "-show_streams", "-show_format", .. Ffmpeg.Input(clip.File)]);
        Task<string> report = probe.StandardOutput.ReadToEndAsync(), complaint = probe.StandardError.ReadToEndAsync();
        if (!probe.WaitForExit(LongestProbe)) probe.Kill();
        return (Json.Parse(report.Result) is { } json ? From(json) : null)
            ?? throw new IOException($"The file is no MP4 video. {complaint.Result}".Trim());
    }

    private static VideoFormat? From(Json report)
    {
        var streams = report["streams"].Items;
        if (streams.FirstOrDefault(it => it["codec_type"].Text == "video" && it["disposition"]["attached_pic"].Int == 0) is not { } video)
            return null;
        Vector2 size = new(video["width"].Float * (float)(Ratio(video["sample_aspect_ratio"]) ?? 1), video["height"].Float);
        if (video["side_data_list"].Items.Any(data => Math.Abs(data["rotation"].Int) % 180 == 90)) size = new(size.Y, size.X);
        double seconds = report["format"]["duration"].Double, pictures = video["duration"].Double;
        if ((Ratio(video["avg_frame_rate"]) ?? Ratio(video["r_frame_rate"])) is not { } rate || size.X < 1 || size.Y < 1 || seconds <= 0)
            return null;
        return new(size, Math.Min(rate, FastestRate), seconds, pictures > 0 ? Math.Min(pictures, seconds) : seconds,
            streams.Any(it => it["codec_type"].Text == "audio"));
    }

    private static double? Ratio(Json text) => text.Text.Split('/', ':') is [var above, var below]
        && double.TryParse(above, CultureInfo.InvariantCulture, out double top) && top > 0
        && double.TryParse(below, CultureInfo.InvariantCulture, out double bottom) && bottom > 0 ? top / bottom : null;
}
