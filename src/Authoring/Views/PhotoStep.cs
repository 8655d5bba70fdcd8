using System.Diagnostics;
using System.Text;

namespace Authoring.Views;

/// <summary>A step that works the pictures into others. The program must be able to start without its results.</summary>
public interface IPhotoUser : IBuildStep;

/// <summary>
/// The last stage but one: the program itself draws the thumbnails and illustrations that other steps have ordered. Drawing takes long, so
/// after an edit of the program it first tells for each whether anything on it is new.
/// </summary>
public sealed class PhotoStep(string program) : IBuildStep
{
    private const string Option = "--photograph", Picture = ".png", Mark = ".txt";
    private const int NoOpenGl = 3;

    /// <summary>Several programs work at once, unless there is too little for each to be worth its start.</summary>
    private const int MostPrograms = 4, LeastPhotos = 20;

    private static readonly string[] Shaders = ["shaders"], Looks = ["body/looks.tsv"];

    private readonly DrawingCode code = new(program);

    public PhotoStep()
        : this(Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../Veltis",
            new DirectoryInfo(AppContext.BaseDirectory).Name, "Veltis.dll")))
    {
    }

    public IEnumerable<string> Inputs => [.. Shaders, .. Looks];

    public string Circumstances => code.Build;

    /// <summary>The program can't start before all that it reads is there.</summary>
    public bool Needs(IBuildStep other) => other is not IPhotoUser;

    public void Run(BuildContext build)
    {
        Photo[] photos = [.. build.HandedOn(Photo.OrdersFolder).SelectMany(file => Table.Read(file).Rows).Select(Photo.Read)];
        if (photos.Length == 0)
            return;
        var scenes = Ask(build, build.Cache("scenes", MarkOfStaging(build)), Mark, photos.ToLookup(photo => $"{photo with { Path = "" }}"));
        var pictures = Ask(build, build.Cache("photos", MarkOfBrush(build)), Picture,
            photos.Where(scenes.ContainsKey).ToLookup(photo => $"{photo.Meshes} {Encoding.UTF8.GetString(scenes[photo])}"));
        foreach ((Photo photo, byte[] picture) in pictures)
        {
            build.Write(photo.Path, picture);
            string[] spots = Encoding.UTF8.GetString(scenes[photo]).Split('\n')[1..];
            if (spots.Length > 0)
                build.Write(Path.ChangeExtension(photo.Path, Photo.SpotsEnding), string.Join('\n', spots));
        }
    }

    /// <summary>Changes whenever the program may draw any photo differently.</summary>
    internal string MarkOf(BuildContext build) => $"{MarkOfStaging(build)} {MarkOfBrush(build)}";

    private string MarkOfStaging(BuildContext build) => $"{code.Staging} {TextOf(build, Looks)} {StageColour(build)}";

    private string MarkOfBrush(BuildContext build) => $"{code.Brush} {TextOf(build, Shaders)}";

    private static string TextOf(BuildContext build, string[] paths) =>
        BuildCache.Hash(string.Concat(paths.SelectMany(path => build.Files(path)).Select(File.ReadAllText)));

    /// <summary>What is behind the model.</summary>
    private static string StageColour(BuildContext build) => string.Join(' ', build.Files("ui", "*.tsv")
        .SelectMany(file => Table.Read(file).Rows).Where(row => row["id"] == "stage").SelectMany(row => row.Cells));

    /// <summary>What the program makes of each photo, from the cache where that knows it. Those of one key are alike.</summary>
    private Dictionary<Photo, byte[]> Ask(BuildContext build, BuildCache cache, string ending, ILookup<string, Photo> photos)
    {
        var missing = photos.Where(alike => cache.Find(alike.Key) is null).ToDictionary(alike => alike.First(), alike => alike.Key);
        if (missing.Count > 0)
        {
            if (ending == Picture)
                build.Say($"Drawing {missing.Count} pictures");
            int programs = Math.Clamp(missing.Count / LeastPhotos, 1, Math.Clamp(Environment.ProcessorCount / 2, 1, MostPrograms));
            // Those of one scene stay together, since it must be loaded for them.
            Photo[][] shares =
                [.. missing.Keys.OrderBy(photo => photo.Scene, StringComparer.Ordinal).Chunk((missing.Count + programs - 1) / programs)];
            Jobs.Each(shares, programs, share => Ask(build, share, ending, (photo, made) => cache.Get(missing[photo], () => made)));
        }
        cache.Sweep();
        return (
            from alike in photos
            let made = cache.Find(alike.Key)
            where made is not null
            from photo in alike
            select (photo, made)).DistinctBy(pair => pair.photo).ToDictionary();
    }

    private void Ask(BuildContext build, Photo[] photos, string ending, Action<Photo, byte[]> keep)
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
                build.Say("There is no OpenGL here, so tiles will show their default picture.");
                build.IsUnfinished = true;
                return;
            }
            foreach ((int i, Photo photo) in photos.Index())
                keep(photo, Path.Combine(folder, $"{i}{ending}") is var file && File.Exists(file)
                    ? File.ReadAllBytes(file)
                    : throw new FormatException($"The program could not draw {photo.Path}."));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
