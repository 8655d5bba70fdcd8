using System.Text;

namespace Engine.Assets;

/// <summary>Writes beside the file, flushes, then replaces it: a crash leaves the old file or the new one, never half of one.</summary>
public static class SafeFile
{
    private const string UnfinishedEnding = ".tmp";

    /// <summary>What Linux, macOS and Windows call a full disk or a quota that is used up.</summary>
    private static readonly int[] CodesOfNoRoom = [28, 122, 69, unchecked((int)0x80070027), unchecked((int)0x80070070)];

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

    /// <summary>Deletes what programs have left behind that died while they wrote this file. None may be at it now.</summary>
    public static void ClearUpAfter(string path)
    {
        path = Path.GetFullPath(path);
        foreach (string file in Directory.GetFiles(Path.GetDirectoryName(path)!, Path.GetFileName(path) + ".*" + UnfinishedEnding))
            if (Guid.TryParseExact(file[(path.Length + 1)..^UnfinishedEnding.Length], "N", out _)) File.Delete(file);
    }

    /// <summary>The faults that a disk can cause, as opposed to a mistake in the program.</summary>
    public static bool IsDiskFault(Exception fault) => fault is IOException or UnauthorizedAccessException;

    /// <summary>Whether such a fault goes away once there is free space.</summary>
    public static bool IsLackOfRoom(Exception fault) => fault is IOException && CodesOfNoRoom.Contains(fault.HResult);

    private static void Write(string path, ReadOnlySpan<byte> bytes, bool overwrite)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string beside = $"{path}.{Guid.NewGuid():N}{UnfinishedEnding}";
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
