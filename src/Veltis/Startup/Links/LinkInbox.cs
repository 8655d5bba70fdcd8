using System.Diagnostics;

namespace Veltis.Startup;

/// <summary>
/// The way by which a second start hands its link to the program that already runs on the same data folder: a file in a folder that
/// only this user can enter. Of several running programs, the one that holds the lock in that folder takes the links.
/// </summary>
public sealed class LinkInbox : IDisposable
{
    private static readonly TimeSpan Interval = TimeSpan.FromSeconds(0.2), Patience = TimeSpan.FromSeconds(10);

    private readonly string folder;
    private readonly Lock gate = new();
    private readonly Timer timer;
    private FileStream? claim;
    private string? arrived;
    private bool isClosed;

    /// <summary>Looks from another thread until it is disposed.</summary>
    public LinkInbox(string userFolder)
    {
        folder = FolderIn(userFolder);
        Look();
        timer = new(_ => Look(), null, Interval, Interval);
    }

    /// <summary>No other program runs on this folder.</summary>
    public bool IsAlone => claim != null;

    /// <summary>False when no program runs there, or it ends before it has taken the link: the caller then opens it itself.</summary>
    public static bool HandOver(string userFolder, string link)
    {
        string folder = FolderIn(userFolder);
        try
        {
            if (!IsReceiverRunning(folder)) return false;
            SafeFile.Write(LetterIn(folder), link);
            for (var waited = Stopwatch.StartNew(); File.Exists(LetterIn(folder)); Thread.Sleep(Interval / 4))
            {
                if (waited.Elapsed < Patience && IsReceiverRunning(folder)) continue;
                File.Delete(LetterIn(folder));
                return false;
            }
            return true;
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            return false;
        }
    }

    /// <summary>The link that has come last, once.</summary>
    public string? Take() => Interlocked.Exchange(ref arrived, null);

    public void Dispose()
    {
        timer.Dispose();
        lock (gate)
        {
            isClosed = true;
            claim?.Dispose();
        }
    }

    private static string FolderIn(string userFolder) => Path.Combine(userFolder, "links");

    private static string LetterIn(string folder) => Path.Combine(folder, "link");

    private static bool IsReceiverRunning(string folder)
    {
        using var own = TryClaim(folder);
        return own == null;
    }

    /// <summary>Null while another program holds it.</summary>
    private static FileStream? TryClaim(string folder)
    {
        Directory.CreateDirectory(folder);
        // Throws for a folder of another user. On Windows the folder for application data is private as a whole.
        if (!OperatingSystem.IsWindows())
            File.SetUnixFileMode(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        try
        {
            return new(Path.Combine(folder, "receiver"), FileMode.OpenOrCreate, FileAccess.Write, FileShare.None);
        }
        catch (IOException)
        {
            return null;
        }
    }

    private void Look()
    {
        lock (gate)
        {
            try
            {
                if (isClosed) return;
                // What lies there when the lock is taken was meant for a program that is gone.
                if (claim == null && (claim = TryClaim(folder)) != null) File.Delete(LetterIn(folder));
                if (claim != null && File.Exists(LetterIn(folder))) arrived = Collect();
            }
            catch (Exception fault) when (SafeFile.IsDiskFault(fault))
            {
                // Without the folder every start has a window of its own, which loses nothing.
            }
        }
    }

    private string Collect()
    {
        // Moved first, so that a link that comes meanwhile is not deleted unread.
        string taken = Path.Combine(folder, "taken");
        File.Move(LetterIn(folder), taken, overwrite: true);
        using var reader =
            new StreamReader(new FileStream(taken, FileMode.Open, FileAccess.Read, FileShare.None, 0, FileOptions.DeleteOnClose));
        var letters = new char[AndroidShareLinkHandler.LongestLink + 1];
        return new(letters, 0, reader.ReadBlock(letters));
    }
}
