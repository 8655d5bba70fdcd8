using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text;
using Authoring.Records;

namespace Authoring.Views;

/// <summary>A step that works the pictures into others. The program must be able to start without its results.</summary>
public interface IPhotoUser : IBuildStep;

/// <summary>
/// The last stage but one: the program itself draws the thumbnails and illustrations that other steps have ordered. Drawing takes long, so
/// it first tells what would be on each, and draws only those that it has never drawn so.
/// </summary>
public sealed class PhotoStep(string program) : IBuildStep
{
    private const string Option = "--photograph", Picture = ".png", Mark = ".txt";
    private const int NoOpenGl = 3;

    /// <summary>Several programs work at once, unless there is too little for each to be worth its start.</summary>
    private const int MostPrograms = 4, LeastPhotos = 20;

    private static readonly string[] OtherLanguages =
        [.. Language.All.Where(language => language != Language.English).Select(language => $"_{language.Code}")];

    public PhotoStep()
        : this(Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../Veltis",
            new DirectoryInfo(AppContext.BaseDirectory).Name, "Veltis.dll")))
    {
    }

    public IEnumerable<string> Inputs => [];

    /// <summary>The program with all that it is built of, its shaders and colours included.</summary>
    public string Circumstances => string.Join(' ', Directory.GetFiles(Path.GetDirectoryName(program)!, "*.dll")
        .Order(StringComparer.Ordinal).Select(part => StepStamp.Hash(File.ReadAllBytes(part))));

    /// <summary>The program can't start before all that it reads is there.</summary>
    public bool Needs(IBuildStep other) => other is not IPhotoUser;

    /// <summary>All that ships may show on a picture, but the program speaks English while it draws.</summary>
    public bool Uses(string result) => result.StartsWith($"{BuildContext.WorkFolder}/{Photo.OrdersFolder}/", StringComparison.Ordinal)
        || result.StartsWith("resources/", StringComparison.Ordinal)
            && !Array.Exists(OtherLanguages, Path.GetFileNameWithoutExtension(result).EndsWith);

    public void Run(BuildContext build)
    {
        Photo[] photos = [.. build.HandedOn(Photo.OrdersFolder).SelectMany(file => Table.Read(file).Rows).Select(Photo.Read).Distinct()];
        var seen = new ConcurrentDictionary<Photo, string[]>();
        Ask(build, photos, Mark, (photo, text) => seen[photo] = Encoding.UTF8.GetString(text).Split('\n'));
        string KeyOf(Photo photo) => $"{photo.Meshes} {seen[photo][0]}";

        BuildCache cache = build.Cache("photos", DrawingCode.Brush);
        Photo[] missing = [.. seen.Keys.DistinctBy(KeyOf).Where(photo => cache.Find(KeyOf(photo)) is null)];
        if (missing.Length > 0)
            build.Say($"Drawing {missing.Length} pictures");
        Ask(build, missing, Picture, (photo, picture) => cache.Get(KeyOf(photo), () => picture));
        foreach ((Photo photo, string[] lines) in seen)
        {
            if (cache.Find(KeyOf(photo)) is { } picture)
                build.Write(photo.Path, picture);
            if (lines.Length > 1)
                build.Write(Path.ChangeExtension(photo.Path, Photo.SpotsEnding), string.Join('\n', lines[1..]));
        }
        cache.Sweep();
        if (build.IsUnfinished)
            build.Say("There is no OpenGL here, so tiles will show their default picture.");
    }

    /// <summary>Changes whenever the program may draw any photo differently, for whoever does not ask it what it would draw.</summary>
    internal string MarkOf(BuildContext build) => BuildCache.Hash(string.Concat(
        build.Files("ui", "*.tsv").Select(File.ReadAllText).Append(DrawingCode.Brush).Append(DrawingCode.StagingOf(program))));

    /// <summary>Hands on what the program makes of each photo. Without OpenGL that is nothing.</summary>
    private void Ask(BuildContext build, Photo[] photos, string ending, Action<Photo, byte[]> take)
    {
        if (photos.Length == 0)
            return;
        int programs = Math.Clamp(photos.Length / LeastPhotos, 1, Math.Clamp(Environment.ProcessorCount / 2, 1, MostPrograms));
        // Those of one scene stay together, since it must be loaded for them.
        Photo[][] shares =
            [.. photos.OrderBy(photo => photo.Scene, StringComparer.Ordinal).Chunk((photos.Length + programs - 1) / programs)];
        Jobs.Each(shares, programs, share => AskOne(build, share, ending, take));
    }

    private void AskOne(BuildContext build, Photo[] photos, string ending, Action<Photo, byte[]> take)
    {
        string folder = Directory.CreateTempSubdirectory("veltis-photos").FullName, orders = Path.Combine(folder, "orders.tsv");
        try
        {
            File.WriteAllText(orders, Photo.ToTable(photos.Select((photo, i) => photo with { Path = $"{i}{ending}" })));
            using Process working = Process.Start(Environment.GetEnvironmentVariable("DOTNET_HOST_PATH") ?? "dotnet",
                [program, Option, orders, build.OutputFolder]);
            working.WaitForExit();
            if (working.ExitCode == NoOpenGl)
            {
                build.IsUnfinished = true;
                return;
            }
            foreach ((int i, Photo photo) in photos.Index())
                take(photo, Path.Combine(folder, $"{i}{ending}") is var file && File.Exists(file)
                    ? File.ReadAllBytes(file)
                    : throw new FormatException($"The program could not draw {photo.Path}."));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
