using System.Security.Cryptography;

namespace Authoring;

/// <summary>What a step made when it last ran, and from what: a hash for each file, by its path below the build folder.</summary>
internal sealed record StepStamp(string Fingerprint, IReadOnlyDictionary<string, string> Files)
{
    public const string Unfinished = "unfinished";

    /// <summary>What an earlier run had made besides. A build that is ended from outside has not removed it yet.</summary>
    public IReadOnlyCollection<string> Former { get; init; } = [];

    public static string Hash(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes), 0, 16);

    public static StepStamp Read(string path)
    {
        string[] lines = File.Exists(path) ? File.ReadAllLines(path) : [];
        ILookup<int, string[]> rows = lines.Skip(1).Select(line => line.Split('\t')).ToLookup(row => row.Length);
        return new StepStamp(lines.FirstOrDefault(Unfinished), rows[2].DistinctBy(row => row[0]).ToDictionary(row => row[0], row => row[1]))
        {
            Former = [.. rows[1].Select(row => row[0])],
        };
    }

    public string Listing =>
        string.Concat(Files.OrderBy(file => file.Key, StringComparer.Ordinal).Select(file => $"{file.Key}\t{file.Value}\n"));

    public StepStamp Narrowed(Func<string, bool> counts) => this with { Files = Files.Where(file => counts(file.Key)).ToDictionary() };

    public void Write(string path) => SafeFile.Write(path, $"{Fingerprint}\n{Listing}{string.Join('\n', Former)}");

    public bool FilesAreIntact(string buildFolder) => Files.AsParallel().All(file =>
    {
        string path = Path.Combine(buildFolder, file.Key);
        return File.Exists(path) && Hash(File.ReadAllBytes(path)) == file.Value;
    });
}
