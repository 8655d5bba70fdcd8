using System.Runtime.CompilerServices;

namespace ContentService.Downloads;

/// <summary>
/// Pulls content from the service's delivery interface, puts linked records in place of their links, and writes the files that the
/// program reads. A download answers whether it wrote its files; one that fails logs why and leaves the old ones as they were.
/// </summary>
public sealed partial class ContentfulDownloader(ServiceConnection connection)
{
    private const string Plain = "sys.id,fields", Typed = "sys.id,fields,sys.contentType", English = Entry.DefaultLocale;

    private int errorCount;

    /// <summary>The running program's downloader, made on first use for the service that the environment names.</summary>
    /// <exception cref="FormatException">The environment names a service only in part.</exception>
    public static ContentfulDownloader instance { get => field ??= new(ServiceConnection.FromEnvironment()); set; }

    public string baseServer => connection.Settings.DeliveryAddress;
    public string spaceID => connection.Settings.SpaceID;

    /// <summary>The content ids of the program's own lists begin with it.</summary>
    public string appName { get; init; } = "veltis";

    /// <summary>Where the files go that are to ship.</summary>
    public ContentFolder DataFolder { get => field ?? ContentFolder.Shipped; init; }

    public ContentFolder StorageFolder { get => field ?? ContentFolder.Storage; init; }

    public Action<LogLine> Logger { get; init; } = Log.Write;

    /// <summary>Errors logged so far, also those that a download went on after, such as a link that stayed a link.</summary>
    public int ErrorCount => errorCount;

    // Every request also answers with its result, and the downloads use only that, so several may run at once.
    public Json currentJSON { get; private set; } = "";
    public IReadOnlyList<Json> currentJSONList { get; private set; } = [];
    public string returnString { get; private set; } = "";

    private string deliveryToken => connection.Settings.DeliveryToken;

    private static string IdOf(Json record) => record["sys"]["id"].Text;

    private static Json Required(Json? record, string what) =>
        record is { Exists: true } ? record : throw new DownloadFailure($"{what} could not be fetched.");

    /// <summary>All of them, one after the other, also after one has failed.</summary>
    private static async Task<bool> Each<T>(IEnumerable<T> items, Func<T, Task<bool>> download)
    {
        bool allWritten = true;
        foreach (T item in items)
            allWritten &= await download(item);
        return allWritten;
    }

    private void Say(string text) => Logger(new LogLine(LogLevel.Message, text));

    private void Error(string text)
    {
        Interlocked.Increment(ref errorCount);
        Logger(new LogLine(LogLevel.Error, connection.Settings.WithoutTokens(text)));
    }

    private async Task<bool> Attempt(string name, Func<Task<bool>> download)
    {
        try
        {
            return await download();
        }
        catch (Exception fault) when (fault is DownloadFailure || SafeFile.IsDiskFault(fault))
        {
            Error($"{name} - Failed: {fault.Message}");
            return false;
        }
    }

    /// <summary>Runs a download between its two log lines.</summary>
    private Task<bool> Logged(string name, Func<Task<bool>> download) => Attempt(name, async () =>
    {
        Say($"{name} - Begin");
        bool written = await download();
        Say($"{name} - End");
        return written;
    });

    /// <summary>The same for a download of one record into one file. A list loses the markers of its links and is logged whole.</summary>
    private Task<bool> LoggedList(string name, string path, Func<Task<Json>> fetch) => Attempt(name, async () =>
    {
        Say($"{name} - Begin");
        string content = FinalizeJSONString((await fetch()).ToString());
        Save(path, content, saveToDataPath: true);
        Say($"{name} - End\n{content}");
        return true;
    });

    private Task<bool> ForAllLocales(Func<string, Task<bool>> download, [CallerMemberName] string driver = "") =>
        Logged(driver, () => Each(Entry.Locales, download));

    /// <summary>Runs work on another thread, so that a task of the running program can wait for it without holding up a frame.</summary>
    public sealed class TaskWithResult<T>(Func<Task<T>>? operation)
    {
        private readonly Task<T>? running = operation == null ? null : Task.Run(operation);

        /// <summary>What the waiting task yields.</summary>
        public Wait Handle => running == null ? Wait.NextFrame : Wait.Until(() => running.IsCompleted);

        /// <summary>Nothing until the work has ended. What the work threw is thrown here.</summary>
        public T? Result => running is { IsCompleted: true } ? running.GetAwaiter().GetResult() : default;
    }
}

/// <summary>Ends a download before it writes a file that would be wrong.</summary>
public sealed class DownloadFailure(string message) : Exception(message);
