/*
 * Keeps a step's fingerprint and file hashes as text: the fingerprint on the first line, then a
 * path, a tab and a hash on each further one. Write and Read must agree on this form;
 * FilesAreIntact hashes the files again to compare.
 */
using System.Security.Cryptography;

namespace Authoring;

/// <summary>What a step made when it last ran, and from what: a hash for each file, by its path below the build folder.</summary>
internal sealed record StepStamp(string Fingerprint, IReadOnlyDictionary<string, string> Files)
{
    /// <summary>
    /// The fingerprint that Read gives for a missing or empty stamp.
    /// </summary>
    public const string Unfinished = "unfinished";

    /// <summary>
    /// Half of the SHA-256: 16 bytes, so 32 hex digits.
    /// </summary>
    public static string Hash(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes), 0, 16);

    public static StepStamp Read(string path)
    {
        string[] lines = File.Exists(path) ? File.ReadAllLines(path) : [];
        var files = new Dictionary<string, string>();
        foreach (string line in lines.Skip(1))
            if (line.Split('\t') is [string file, string hash])
                files[file] = hash;
        return new StepStamp(lines.FirstOrDefault(Unfinished), files);
    }

    /// <summary>
    /// Sorted ordinally, so that equal files give equal text.
    /// </summary>
    public string Listing =>
        string.Concat(Files.OrderBy(file => file.Key, StringComparer.Ordinal).Select(file => $"{file.Key}\t{file.Value}\n"));

    public StepStamp Narrowed(Func<string, bool> counts) => this with { Files = Files.Where(file => counts(file.Key)).ToDictionary() };

    public void Write(string path) => SafeFile.Write(path, $"{Fingerprint}\n{Listing}");

    public bool FilesAreIntact(string buildFolder) => Files.AsParallel().All(file =>
    {
        string path = Path.Combine(buildFolder, file.Key);
        return File.Exists(path) && Hash(File.ReadAllBytes(path)) == file.Value;
    });
}
