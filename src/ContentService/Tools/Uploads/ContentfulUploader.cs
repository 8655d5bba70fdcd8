using System.Diagnostics;

namespace ContentService.Tools.Uploads;

/// <summary>
/// The content team's tools, which read and change the entries of the content service. A tool logs what goes wrong, goes on with the
/// next row or entry, and counts in <see cref="Tally"/>. One runs at a time.
/// </summary>
public sealed partial class ContentfulUploader(ServiceConnection connection)
{
    private const string English = EntryFields.English;
    private const string CsvFolder = "Editor/ContentfulConverters/CSVs";

    private static readonly TimeSpan BetweenReports = TimeSpan.FromSeconds(2);

    /// <summary>The team's input files lie in their usual folders below it, or in it.</summary>
    public string InputFolder { get; init; } = ".";

    /// <summary>For the dump and the animations' names.</summary>
    public string OutputFolder { get; init; } = ".";

    public ContentFolder DataFolder { get => field ?? ContentFolder.Shipped; init; }
    public ContentFolder StorageFolder { get => field ?? ContentFolder.Storage; init; }

    // "{0}" stands for the language.
    public string modelTourFileLocation { get => field ?? Input("tours", "tour_stops_{0}.csv"); init; }
    public string m_quizFileLocation { get => field ?? Input("quizzes", "quizzes_{0}.csv"); init; }
    public string m_quizQuestionFileLocation { get => field ?? Input("quizzes", "quiz_questions_{0}.csv"); init; }

    public Action<LogLine> Logger { get; init; } = Log.Write;

    /// <summary>Told now and then how many of how many are done.</summary>
    public Action<int, int>? Progress { get; init; }

    public Tally Tally { get; } = new();

    public static Json MakeEntryLink(Json entry) => Entry.LinkTo(entry.SysID());

    /// <summary>Writes a record's texts into an entry. An empty text leaves the field as it is.</summary>
    public static Json UpdateJSON(string lang, ContentfulContent data, Json json)
    {
        foreach ((string field, string text) in data.TextsFor(json).Where(pair => pair.Text != ""))
            json.Set(field, lang, text);
        return json;
    }

    /// <summary>From "language, id" to "id, language".</summary>
    public static OrderedDictionary<string, OrderedDictionary<string, T>> ReverseDictionary<T>(
        OrderedDictionary<string, OrderedDictionary<string, T>> origDict)
    {
        var reversed = new OrderedDictionary<string, OrderedDictionary<string, T>>();
        foreach ((string outer, OrderedDictionary<string, T> records) in origDict)
            foreach ((string inner, T record) in records)
            {
                reversed.TryAdd(inner, []);
                reversed[inner].Add(outer, record);
            }
        return reversed;
    }

    public void Save(string path, string content, bool saveToDataPath) =>
        (saveToDataPath ? DataFolder : StorageFolder).WriteText(path, content);

    public List<SimpleRow> ParseCSV(string fileName, bool trim, params string[] required) =>
        CsvFiles.ReadSimple(Input(CsvFolder, fileName + ".csv"), trim, required, Error);

    public List<QuotedRow> ParseCSVVeltis(string filename) => CsvFiles.ReadQuoted(filename, Error);

    /// <summary>Runs a tool. A file that it can't use ends it with an error.</summary>
    public async Task Run(Func<Task> tool)
    {
        try
        {
            await tool();
        }
        catch (Exception fault) when (IsInputFault(fault))
        {
            Error(fault.Message);
        }
    }

    private static bool IsInputFault(Exception fault) => fault is FormatException || SafeFile.IsDiskFault(fault);

    private static IEnumerable<string> Parts(string list) => list.Split('|').Where(part => part.Trim() != "");

    private string Input(string usualFolder, string name = "") =>
        Path.Combine(Path.Combine(InputFolder, usualFolder) is var usual && Directory.Exists(usual) ? usual : InputFolder, name);

    private async Task Logged(string name, Func<Task> work)
    {
        Say($"{name} - Begin");
        await work();
        Say($"{name} - End");
    }

    private IEnumerable<T> Counted<T>(IReadOnlyCollection<T> items)
    {
        var watch = Stopwatch.StartNew();
        foreach ((int done, T item) in items.Index())
        {
            if (watch.Elapsed > BetweenReports)
            {
                Progress?.Invoke(done, items.Count);
                watch.Restart();
            }
            yield return item;
        }
    }

    private void Say(string text) => Write(LogLevel.Message, text);

    /// <summary>For what is passed over as it should be.</summary>
    private void Skip(string text, LogLevel level = LogLevel.Message)
    {
        Tally.Skipped++;
        Write(level, text);
    }

    private void Error(string text)
    {
        Tally.Failed++;
        Write(LogLevel.Error, text);
    }

    private void Write(LogLevel level, string text) => Logger(new LogLine(level, connection.Settings.WithoutTokens(text)));
}
