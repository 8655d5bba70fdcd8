using System.Security.Cryptography;
using System.Text;

namespace Authoring;

/// <summary>
/// Results that are dear to make, filed under a hash of all they depend on. Several builds may use one folder at once.
/// <paramref name="maker"/> stands for the code that makes them and is part of every key.
/// </summary>
public sealed class BuildCache(string folder, string maker)
{
    private readonly CompiledCode? code;

    public BuildCache(string folder, CompiledCode code) : this(folder, code.Hash) => this.code = code;

    private static readonly TimeSpan KeptUnused = TimeSpan.FromDays(21), BetweenRenewals = TimeSpan.FromDays(1);

    public static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)), 0, 16);

    /// <summary>Null for what has not been made yet.</summary>
    public byte[]? Find(string key) => Read(PathOf(key));

    public byte[] Get(string key, Func<byte[]> make)
    {
        if (code?.Includes(make.Method) == false)
            throw new ArgumentException($"The cache was not told that {make.Method.DeclaringType} makes something for it.", nameof(make));
        string path = PathOf(key);
        if (Read(path) is { } known)
            return known;

        byte[] result = make();
        string beside = $"{path}.{Guid.NewGuid():N}.tmp";
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(beside, [.. BitConverter.GetBytes(result.Length), .. result]);
        File.Move(beside, path, overwrite: true);
        return result;
    }

    /// <summary>Removes what no build has asked for in weeks.</summary>
    public void Sweep()
    {
        foreach (FileInfo entry in Directory.CreateDirectory(folder).EnumerateFiles())
            if (DateTime.UtcNow - entry.LastWriteTimeUtc > KeptUnused)
                entry.Delete();
    }

    private string PathOf(string key) => Path.Combine(folder, Hash($"{maker} {key}"));

    private static byte[]? Read(string path)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            // Many file systems keep no time of reading, so that of writing tells when an entry was last used.
            if (DateTime.UtcNow - File.GetLastWriteTimeUtc(path) > BetweenRenewals)
                File.SetLastWriteTimeUtc(path, DateTime.UtcNow);

            // Flushing thousands of entries to disk would take longer than making them, so each starts with its length instead:
            // one that a crash cut short is made again.
            byte[] entry = File.ReadAllBytes(path);
            return entry.Length >= sizeof(int) && BitConverter.ToInt32(entry) == entry.Length - sizeof(int) ? entry[sizeof(int)..] : null;
        }
        catch (FileNotFoundException)
        {
            // Another build has just swept it away.
            return null;
        }
    }
}
