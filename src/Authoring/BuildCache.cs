using System.Security.Cryptography;
using System.Text;

namespace Authoring;

/// <summary>Results that are dear to make, filed under a hash of all they depend on. Several builds may use one folder at once.</summary>
public sealed class BuildCache(string folder)
{
    public static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)), 0, 16);

    public byte[] Get(string key, Func<byte[]> make)
    {
        string path = Path.Combine(folder, Hash(key));

        // Flushing thousands of entries to disk would take longer than making them, so each starts with its length instead:
        // one that a crash cut short is made again.
        if (File.Exists(path) && File.ReadAllBytes(path) is { Length: >= sizeof(int) } entry && BitConverter.ToInt32(entry) == entry.Length - sizeof(int))
            return entry[sizeof(int)..];

        byte[] result = make();
        string beside = $"{path}.{Guid.NewGuid():N}.tmp";
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(beside, [.. BitConverter.GetBytes(result.Length), .. result]);
        File.Move(beside, path, overwrite: true);
        return result;
    }
}
