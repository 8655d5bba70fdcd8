using System.Text;

namespace Engine.Assets;

/// <summary>Writes beside the file, flushes, then replaces it: a crash leaves the old file or the new one, never half of one.</summary>
public static class SafeFile
{
    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, ReadOnlySpan<byte> bytes) => Write(path, bytes, overwrite: true);

    /// <summary>Replaces nothing: where the name is taken, a number follows it. Answers with the path.</summary>
    public static string WriteNew(string folder, string name, string extension, ReadOnlySpan<byte> bytes)
    {
        string path = Path.Combine(folder, name + extension);
        for (int number = 2; Path.Exists(path); number++) path = Path.Combine(folder, $"{name} ({number}){extension}");
        Write(path, bytes, overwrite: false);
        return path;
    }

    /// <summary>The faults that a disk can cause, as opposed to a mistake in the program.</summary>
    public static bool IsDiskFault(Exception fault) => fault is IOException or UnauthorizedAccessException;

    private static void Write(string path, ReadOnlySpan<byte> bytes, bool overwrite)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string beside = $"{path}.{Guid.NewGuid():N}.tmp";
        try
        {
            using (var stream = new FileStream(beside, FileMode.CreateNew))
            {
                stream.Write(bytes);
                stream.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite);
        }
        finally
        {
            File.Delete(beside);
        }
    }
}
