using System.Diagnostics;

namespace Tests.Media;

/// <summary>Small videos that were not made by our own tool.</summary>
internal static class Videos
{
    public const int Seconds = 4, Rate = 25;

    /// <summary>The red of frame n is 2 n. The tone starts after two seconds.</summary>
    public static readonly Lazy<byte[]> Counting = new(() => Make(
        $"-f lavfi -i color=s=96x64:r={Rate}:d={Seconds},format=rgb24,geq=r=2*N:g=0:b=0 "
        + $"-f lavfi -i aevalsrc=gte(t\\,2)*0.5*sin(2000*t):d={Seconds}:s=22050 "
        + "-pix_fmt yuv420p -crf 8 -g 30 -c:a aac -movflags +faststart"));

    public static byte[] Make(string arguments)
    {
        string file = Path.GetTempFileName();
        using (var encoder = Process.Start("ffmpeg", ["-v", "error", "-y", .. arguments.Split(' '), "-f", "mp4", file]))
            encoder.WaitForExit();
        byte[] bytes = File.ReadAllBytes(file);
        File.Delete(file);
        return bytes;
    }

    /// <summary>The decoders that are reading a file below this folder.</summary>
    public static int[] DecodersIn(string folder) =>
    [
        .. Process.GetProcessesByName("ffmpeg").Select(process => process.Id).Where(id =>
        {
            try
            {
                return File.ReadAllText($"/proc/{id}/cmdline").Contains(folder);
            }
            catch (IOException)
            {
                return false;
            }
        }),
    ];
}
