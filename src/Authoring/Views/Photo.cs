using System.Text;

namespace Authoring.Views;

/// <summary>A picture that the program is to draw. <c>Meshes</c> changes whenever something that it shows may look different.</summary>
public sealed record Photo(string Path, string Scene, string Sex, int Width, int Height, string Script, string Meshes)
{
    public const int ThumbnailSide = 480;
    public const string OrdersFolder = "photos";

    /// <summary>With a muscle action's id after it, it stands in place of a scene. The action is drawn at this share of its way.</summary>
    public const string ActionScene = "action:";

    public const float ActionShare = 0.6f;

    /// <summary>
    /// What its labels point at: the ids of each, parted by ";". Beside the picture lies a file with this ending and a line for each:
    /// "x y" in shares of the picture from its top left, or nothing where it cannot be seen.
    /// </summary>
    public const string SpotsEnding = ".spots";

    /// <summary>Before the ids of a spot: their middle is wanted, whatever covers it.</summary>
    public const string Middle = "middle";

    public string Spots { get; init; } = "";

    /// <summary>Hands the wishes of a step on to <see cref="PhotoStep"/>.</summary>
    public static void Order(BuildContext build, string step, IEnumerable<Photo> photos) =>
        build.HandOn($"{OrdersFolder}/{step}.tsv", Encoding.UTF8.GetBytes(ToTable(photos)));

    internal static string ToTable(IEnumerable<Photo> photos) => string.Join('\n', photos
        .Select(photo => string.Join('\t', photo.Path, photo.Scene, photo.Sex, photo.Width, photo.Height, photo.Script, photo.Meshes, photo.Spots))
        .Prepend("path\tscene\tsex\twidth\theight\tscript\tmeshes\tspots"));

    internal static Photo Read(TableRow row) =>
        new(row["path"], row["scene"], row["sex"], row.Int("width"), row.Int("height"), row["script"], row["meshes"]) { Spots = row["spots"] };
}
