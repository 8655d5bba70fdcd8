/*
 * Moves Japanese names, texts and readings back to the diseases they belong to, guided by a
 * correction table. FixJapaneseNIHData turns the table into a lookup by correct name and loads the
 * diseases. Corrected then handles a copy of each one, asking JapaneseOf for the texts of the
 * entry that wrongly holds them. The table's own Japanese cells serve when that entry yields no
 * name.
 */
namespace ContentService.Tools.Uploads;

public sealed partial class ContentfulUploader
{
    /// <summary>
    /// The order matters: the first column is the lookup key, and the other four become the array
    /// that Corrected splits into holder and fallback. The last three must stay in JapaneseOf's
    /// order: name, text, reading.
    /// </summary>
    public static IReadOnlyList<string> CorrectionColumns { get; } =
    [
        "CORRECT Medline Disease Term", "INCORRECT Medline Disease Term CURRENTLY IN CONTENTFUL",
        "Japanese Disease Term", "Japanese Explanation", "Japanese Hiragana",
    ];

    public Task FixJapaneseNIHDataButton() => Run(FixJapaneseNIHData);

    /// <summary>Finds the Japanese texts that were filed under the wrong disease. It only logs the corrected entries.</summary>
    public Task FixJapaneseNIHData() => Logged("FixJapaneseNIHData", async () =>
    {
        ILookup<string, string[]> corrections = ParseCSV("medline_nih_japanese_correx", trim: true, [.. CorrectionColumns])
            .ToLookup(row => row[CorrectionColumns[0]], row => CorrectionColumns.Skip(1).Select(column => row[column]).ToArray());
        IReadOnlyList<Json> diseases = await GetAllEntriesWithContentType("nihDisease") ?? [];
        Say($"READ IN diseases.Count: {diseases.Count}");

        // Copies are changed while the lookups read the untouched list. If A and B had swapped
        // texts, correcting A in place would leave B to read A's new texts.
        Json[] corrected = [.. diseases.Select(disease => Corrected(disease.Copy(), corrections, diseases)).OfType<Json>()];
        Say($"UPLOADING fixedDiseases.Count: {corrected.Length}");
        foreach (Json disease in corrected)
            Say("Uploading JSON: \n" + disease);
    });

    private Json? Corrected(Json disease, ILookup<string, string[]> corrections, IReadOnlyList<Json> diseases)
    {
        string name = disease.Field("name").Text;
        Say("Now fixing: " + name);
        Say("Starting JSON: \n" + disease);
        // A name without a row gives null, and of several rows for one name the first counts.
        string[]? row = corrections[name].FirstOrDefault();
        if (row != null)
            Say($"Found: {name} in CSV. It's data was put into: {row[0]}");
        if (row is not [{ Length: > 0 } holder, .. string[] fallback])
        {
            Skip($"Couldn't find an entry that {name}'s data went into!", LogLevel.Error);
            return null;
        }

        string[] texts = JapaneseOf(holder, name, diseases);
        // The name alone decides: it is empty when the holder is missing or has no Japanese name.
        // An empty text or reading does not trigger the fallback.
        if (texts[0] == "")
        {
            Write(LogLevel.Error, $"Couldn't find {holder} in the current Contentful data!");
            if (fallback[0] == "")
            {
                Tally.Skipped++;
                return null;
            }
            Say("Using data in the CSV instead!");
            texts = fallback;
        }
        disease.Set("name", "ja", texts[0]).Set("text", "ja", texts[1]).Set("hiraganaText", texts[2]);
        Say("Fixed JSON: \n" + disease);
        return disease;
    }

    /// <summary>Name, text and reading.</summary>
    private string[] JapaneseOf(string holder, string name, IReadOnlyList<Json> diseases)
    {
        Say($"Now looking for: {holder} in Contentful data...");
        if (diseases.FirstOrDefault(disease => disease.Field("name").Text == holder) is not { } source)
            return ["", "", ""];
        string[] texts = [source.Field("name", "ja").Text, source.Field("text", "ja").Text, source.Field("hiraganaText").Text];
        Say($"Found info for: {name} in: {holder}");
        Say("japaneseName: " + texts[0]);
        Say("japaneseText: " + texts[1]);
        Say("hiraganaName: " + texts[2]);
        return texts;
    }
}
