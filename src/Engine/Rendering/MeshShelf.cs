namespace Engine.Rendering;

/// <summary>A shipped <see cref="MeshPack"/> that is too large to hold: each mesh is read when it is asked for, and not kept.</summary>
public sealed class MeshShelf(string resource)
{
    private Dictionary<string, (long Offset, int Triangles)>? contents;

    /// <summary>A whole pack, read without a copy of the file in memory. Null, with a warning, when it is missing or damaged.</summary>
    public static OrderedDictionary<string, Mesh>? TakeAll(string resource) =>
        Resources.FileOf(resource) is not { } file ? Resources.Load(resource, MeshPack.Decode)
        : MeshPack.Read(file) is { Count: > 0 } meshes ? meshes : null;

    /// <summary>0 for a mesh that is not there.</summary>
    public int TrianglesOf(string name) => Contents.GetValueOrDefault(name).Triangles;

    /// <summary>A damaged file is one warning, and the shelf is empty from then on.</summary>
    public Mesh? Take(string name) =>
        Contents.TryGetValue(name, out var entry) ? Read(stream => MeshPack.ReadAt(stream, entry.Offset)) : null;

    private Dictionary<string, (long Offset, int Triangles)> Contents => contents ??= Read(MeshPack.List) ?? [];

    private T? Read<T>(Func<Stream, T> read) where T : class
    {
        try
        {
            using Stream stream = Resources.OpenRead(resource);
            return read(stream);
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault) || fault is FormatException)
        {
            Resources.ReportFault($"The meshes in \"{resource}\" cannot be read: {fault.Message}");
            contents = [];
            return null;
        }
    }
}
