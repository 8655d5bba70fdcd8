/*
 * Keeps changing the favorites library at random for up to a minute, with a "will" line before
 * each change and a "did" or "failed" line after it. When the process is killed, a "will" without
 * an answer names the change that was under way.
 */
namespace Drive;

/// <summary>
/// Saves, renames and deletes notecards until the program is killed, and says what it is about to do and what it has done.
/// </summary>
internal static class LibraryChurn
{
    private static readonly TimeSpan Longest = TimeSpan.FromMinutes(1);

    public static void Run(int seed)
    {
        var (library, random, picture) = (FavoritesManager.Required, new Random(seed), new Picture(8, 8));
        List<LibraryEntry> own = [];
        for (var end = DateTime.UtcNow + Longest; DateTime.UtcNow < end;)
        {
            string name = $"Card-{random.Next()}";
            // From three cards on, adding, renaming and deleting are equally likely: one third
            // adds, and the rest is halved below.
            if (own.Count < 3 || random.Next(3) == 0)
            {
                var card = new NotecardLibraryEntry(name, "");
                own.Add(card);
                Announced(card, name, () =>
                    library.AddElement(card, true, (card.GetTargetImgPath(), picture), (card.GetThumbPath(), picture)));
                continue;
            }
            var entry = own[random.Next(own.Count)];
            // A deleted card leaves the own list first, so it is not picked again even when the
            // library reports failure.
            if (random.Next(2) == 0) Announced(entry, name, () => library.Rename(entry, name));
            else Announced(entry, "none", () => own.Remove(entry) && library.DeleteElement(entry));
        }
    }

    private static void Announced(LibraryEntry entry, string outcome, Func<bool> change)
    {
        Console.WriteLine($"will {entry.fileID} {outcome}");
        Console.WriteLine($"{(change() ? "did" : "failed")} {entry.fileID} {outcome}");
    }
}
