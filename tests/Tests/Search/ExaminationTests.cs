/*
 * Reads question lists line by line and puts each question to the search of the body or to that of
 * the menu. A heading such as "[en body]" sets the language and the search for the lines after it,
 * and a question reads "query = answer|other answer".
 */
using Tests.Menu;

namespace Tests.Search;

/// <summary>Asks both searches what people ask, from lists that state the answers.</summary>
public sealed class ExaminationTests : MenuTest
{
    private const int TilesSeenAtOnce = 5;

    [Theory]
    [InlineData("examination.txt")]
    [InlineData("second-examination.txt")]
    [InlineData("third-examination.txt")]
    public void WhatPeopleTypeIsFound(string questions)
    {
        OpenOn();
        string language = "", search = "";
        List<string> wrong = [];
        int asked = 0;
        foreach (string line in File.ReadLines(Path.Combine(ProjectRoot, "tests/Tests/Search", questions)))
        {
            // Blank lines and lines that begin with "#" are no questions and are not counted.
            if (line is "" or ['#', ..]) continue;
            if (line.StartsWith('['))
            {
                (language, search) = line.Trim('[', ']').Split(' ') is [var code, var kind] ? (code, kind) : throw new FormatException(line);
                LocalizationManager.Required.ChangeLanguage(language);
                Frames(5);
                continue;
            }
            string[] parts = line.Split(" = ");
            // In the body only the first hit counts; for any other kind, the answer may be among
            // the first five tiles.
            string[] found = search == "body" ? FirstInTheBody(parts[0]) : FirstTiles(parts[0]);
            asked++;
            if (!parts[1].Split('|').Any(answer => found.Any(name => name.StartsWith(answer, StringComparison.Ordinal))))
                wrong.Add($"{language} {search}: {parts[0]} gives {string.Join(" / ", found)} in place of {parts[1]}");
        }
        // Wrong answers are gathered up to here, so one run reports them all along with the score.
        Assert.True(wrong.Count == 0, $"{asked - wrong.Count} of {asked} were answered.\n{string.Join('\n', wrong)}");
    }

    private static string[] FirstInTheBody(string query) =>
        [.. AnatomySearch.Instance.PerformSearch(query, null, out _).Take(1).Select(hit => hit.name)];

    private static string[] FirstTiles(string query) =>
        [.. AssetFactory.ConvertSearchContent(AppSearchManager.Instance().PerformSearch(query)).SelectMany(group => group.contents)
            .Take(TilesSeenAtOnce).Select(tile => tile.Title)];
}
