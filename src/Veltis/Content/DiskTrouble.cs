using System.Globalization;

namespace Veltis.Content;

public static class DiskTrouble
{
    /// <summary>Why nothing could be written to a folder, in the user's language.</summary>
    public static string Reason(Exception fault, string folder) => SafeFile.IsLackOfRoom(fault)
        ? LocalizationManager.Text("disk_full")
        : string.Format(CultureInfo.InvariantCulture, LocalizationManager.Text("folder_closed"), Path.GetFileName(folder));
}
