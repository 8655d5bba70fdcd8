using Authoring.Views;
using Veltis.Startup;

namespace Film;

/// <summary>The frames that show our models. The program draws them as it draws thumbnails; they are dear, so they are kept.</summary>
internal sealed class Studio(BuildContext build, string work)
{
    private readonly ViewReader views = new(build);

    /// <summary>The view of a line at each share of the flight that ends in it.</summary>
    public Func<float, Photo> Stage(Block line)
    {
        Photo end = views.Read(line).Photo("", Reel.Width, Reel.Height);
        if (line.Line("fly")?.Numbers(2) is not [float turn, float farther]) return _ => end;

        // A script begins with its camera, whose last three numbers are yaw, pitch and a zoom that grows with the distance.
        int length = end.Script.IndexOf('}');
        string[] camera = end.Script[..length].Split('|');
        (float yaw, float zoom) = (float.Parse(camera[^3]), float.Parse(camera[^1]));
        return share => end with
        {
            Script = $"{string.Join('|', camera[..^3])}|{yaw - turn * (1 - share):0.###}|{camera[^2]}"
                + $"|{zoom * Pow(farther, 1 - share):0.####}{end.Script[length..]}",
        };
    }

    public string FileOf(Photo photo) => Path.Combine(work, BuildCache.Hash(photo.ToString()) + ".png");

    public void Take(IEnumerable<Photo> photos)
    {
        Photo[] missing = [.. photos.Distinct().Select(photo => photo with { Path = FileOf(photo) }).Where(photo => !File.Exists(photo.Path))];
        if (missing.Length == 0) return;
        Console.WriteLine($"Drawing {missing.Length} views");
        string orders = Path.Combine(Directory.CreateTempSubdirectory("veltis-film").FullName, "orders.tsv");
        File.WriteAllText(orders, Photo.ToTable(missing));
        int result = Photographer.Run(orders, build.OutputFolder);
        Directory.Delete(Path.GetDirectoryName(orders)!, recursive: true);
        if (result != 0) throw new IOException("There is no OpenGL to draw the views with.");
    }
}
