/*
 * Checks that the library survives programs killed while they write to it. Two rounds of three
 * parallel programs work on one user folder; RunAndKill feeds each its commands, gathers its
 * printed lines in a shared queue and kills it. Only then does the test start the library itself
 * and compare names and files with those lines.
 */
using System.Collections.Concurrent;
using Tests.Drive;

namespace Tests.Library;

public sealed class KilledProgramTests() : LibraryTest(start: false)
{
    private const int Rounds = 2, Programs = 3;

    /// <summary>Several real programs work on one library at once, and each is killed in the middle of it.</summary>
    [Fact]
    public void EveryEntryIsWholeAndNothingIsLeftOverAfterTheNextStart()
    {
        ConcurrentQueue<string> said = [];
        for (int round = 0; round < Rounds; round++) Parallel.For(round * Programs, (round + 1) * Programs, seed => RunAndKill(seed, said));
        Start();

        Assert.Empty(Complaints);
        Assert.DoesNotContain(said, line => line.StartsWith("failed "));
        var changes = said.Select(line => line.Split(' ')).Where(words => words is ["will" or "did", _, _]).ToLookup(words => words[1]);
        Assert.True(changes.Count >= Rounds * Programs * 3, string.Join('\n', said));
        foreach (var ofOneEntry in changes)
        {
            // Either the last finished or the last announced name is right: after "did 7 A" and
            // "will 7 B" the kill may have fallen before or after the write, so A and B both pass.
            // With no "did" at all, "none" stands for a missing entry.
            string[] oldOrNew = [ofOneEntry.LastOrDefault(words => words[0] == "did")?[2] ?? "none", ofOneEntry.Last()[2]];
            Assert.Contains(Library.GetEntryWithFileID(ofOneEntry.Key)?.name ?? "none", oldOrNew);
        }
        Assert.Equal(Own.SelectMany(card => (string[])[$"{card.fileID}.notecard", $"imgs/{card.fileID}.png", $"thumbs/{card.fileID}_t.png"])
            .Order(StringComparer.Ordinal), Files);
        Assert.All(Files.Where(file => file.EndsWith(".png")), file =>
            Assert.NotNull(Picture.Decode(File.ReadAllBytes($"{LibraryFolder.Root}/{file}"))));
    }

    private static void RunAndKill(int seed, ConcurrentQueue<string> said)
    {
        var random = new Random(seed);
        using var program = Driver.Start(["-", "--data", Host.UserFolder]);
        // Read alongside the output, so that a full error pipe cannot block the program.
        var errors = program.StandardError.ReadToEndAsync();
        program.StandardInput.Write($"until FavoritesManager.doneLoading = True\ncall LibraryChurn.Run {seed}\n");
        program.StandardInput.Close();
        for (int lines = random.Next(60, 300); lines > 0 && program.StandardOutput.ReadLine() is { } line; lines--) said.Enqueue(line);
        Thread.Sleep(random.Next(20));
        program.Kill();
        program.WaitForExit();
        // Lines printed before the kill but not yet read still count; without them a finished
        // change would look unfinished.
        foreach (string line in (program.StandardOutput.ReadToEnd() + errors.Result).Split('\n')) said.Enqueue(line.TrimEnd());
    }
}
