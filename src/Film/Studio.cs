using Authoring.Views;
using Veltis.Startup;
using Veltis.Timeline;

namespace Film;

/// <param name="LoopFrame">Where the scene stands in its own motion; null leaves it still.</param>
internal sealed record Exposure(Photo View, int? LoopFrame);

/// <summary>The frames that show our models. The program draws them as it draws thumbnails; they are dear, so they are kept.</summary>
internal sealed class Studio(BuildContext build, string work)
{
    /// <summary>
    /// One round of a scene's own motion, such as a heartbeat, is a whole number of frames, so that they can be used again.
    /// </summary>
    public const int LoopFrames = 21;

    private readonly ViewReader views = new(build);
    private readonly string program = new PhotoStep().MarkOf(build);

    /// <summary>The view of a line, for a share of the flight that ends in it and a moment of the film.</summary>
    public Func<float, float, Exposure> Stage(Block line)
    {
        Photo end = views.Read(line).Photo("", Reel.Width, Reel.Height);
        float[] flight = line.Line("fly")?.Numbers(2) ?? [0, 1];
        bool moves = line.Choice("moves", "no", "yes") == "yes";

        // A script begins with its camera, whose last three numbers are yaw, pitch and a zoom that grows with the distance.
        int length = end.Script.IndexOf('}');
        string[] camera = end.Script[..length].Split('|');
        (float yaw, float zoom) = (float.Parse(camera[^3]), float.Parse(camera[^1]));
        string Script(float away) =>
            $"{string.Join('|', camera[..^3])}|{yaw - flight[0] * away:0.###}|{camera[^2]}"
            + $"|{zoom * Pow(flight[1], away):0.####}{end.Script[length..]}";
        return (share, now) =>
            new(end with { Script = Script(1 - share) }, moves ? (int)Round(now * Reel.FramesPerSecond) % LoopFrames : null);
    }

    public string FileOf(Exposure exposure) => Path.Combine(work, BuildCache.Hash($"{exposure} {program}") + ".png");

    public void Take(IEnumerable<Exposure> exposures)
    {
        var missing = exposures.Distinct().Where(exposure => !File.Exists(FileOf(exposure))).ToDictionary(FileOf);
        if (missing.Count == 0) return;
        Console.WriteLine($"Drawing {missing.Count} views");
        string orders = Path.Combine(Directory.CreateTempSubdirectory("veltis-film").FullName, "orders.tsv");
        File.WriteAllText(orders, Photo.ToTable(missing.Select(pair => pair.Value.View with { Path = pair.Key })));
        int result = Photographer.Run(orders, build.OutputFolder, order =>
        {
            if (missing[order["path"]].LoopFrame is { } frame && ExtraScenes.Required.Root?.Get<Motion>() is { } motion)
                motion.Show(motion.Length * frame / LoopFrames);
        });
        Directory.Delete(Path.GetDirectoryName(orders)!, recursive: true);
        if (result != 0) throw new IOException("There is no OpenGL to draw the views with.");
    }
}
