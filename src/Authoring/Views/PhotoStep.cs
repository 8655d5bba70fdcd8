using System.Diagnostics;

namespace Authoring.Views;

/// <summary>A step that works the pictures into others. The program must be able to start without its results.</summary>
public interface IPhotoUser : IBuildStep;

/// <summary>The last stage but one: the program itself draws the thumbnails and illustrations that other steps have ordered.</summary>
public sealed class PhotoStep(string program) : IBuildStep
{
    private const string Option = "--photograph";
    private const int NoOpenGl = 3;

    /// <summary>Raise it when the program draws the same order differently, so that the cached pictures are drawn again.</summary>
    private const int Edition = 2;

    private static readonly string[] Looks = ["shaders", "body/looks.tsv"];

    public PhotoStep()
        : this(Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../Veltis",
            new DirectoryInfo(AppContext.BaseDirectory).Name, "Veltis.dll")))
    {
    }

    public IEnumerable<string> Inputs => Looks;

    /// <summary>The program can't start before all that it reads is there.</summary>
    public bool Needs(IBuildStep other) => other is not IPhotoUser;

    public void Run(BuildContext build)
    {
        BuildCache cache = build.Cache("photos");
        Func<Photo, string> keyOf = KeysFor(build);

        Photo[] photos = [.. build.HandedOn(Photo.OrdersFolder).SelectMany(file => Table.Read(file).Rows).Select(Photo.Read)];
        Photo[] missing = [.. photos.DistinctBy(keyOf).Where(photo => cache.Find(keyOf(photo)) is null)];
        if (missing.Length > 0)
            Draw(build, missing, (photo, picture) => cache.Get(keyOf(photo), () => picture));
        foreach (Photo photo in photos)
            if (cache.Find(keyOf(photo)) is { } picture)
                build.Write(photo.Path, picture);
        cache.Sweep();
    }

    /// <summary>Gives a photo a text that differs whenever the program would draw it differently.</summary>
    internal static Func<Photo, string> KeysFor(BuildContext build)
    {
        string TextOf(params string[] paths) =>
            BuildCache.Hash(string.Concat(paths.SelectMany(path => build.Files(path)).Select(File.ReadAllText)));
        string looks = $"{Edition} {TextOf(Looks)}";
        return photo => $"{photo with { Path = "" }} {looks} {TextOf($"{CloseUpStep.Folder}/{photo.Scene}/looks.tsv")}";
    }

    private void Draw(BuildContext build, Photo[] photos, Action<Photo, byte[]> keep)
    {
        build.Say($"Drawing {photos.Length} pictures");
        string folder = Directory.CreateTempSubdirectory("veltis-photos").FullName, orders = Path.Combine(folder, "orders.tsv");
        try
        {
            File.WriteAllText(orders, Photo.ToTable(photos.Select((photo, i) => photo with { Path = $"{i}.png" })));
            using Process drawing = Process.Start(Environment.GetEnvironmentVariable("DOTNET_HOST_PATH") ?? "dotnet",
                [program, Option, orders, build.OutputFolder]);
            drawing.WaitForExit();
            if (drawing.ExitCode == NoOpenGl)
            {
                build.Say("There is no OpenGL here, so tiles will show their default picture.");
                build.IsUnfinished = true;
                return;
            }
            foreach ((int i, Photo photo) in photos.Index())
                keep(photo, Path.Combine(folder, $"{i}.png") is var file && File.Exists(file)
                    ? File.ReadAllBytes(file)
                    : throw new FormatException($"The program could not draw {photo.Path}."));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
