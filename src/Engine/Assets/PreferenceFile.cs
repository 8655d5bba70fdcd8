/*
 * Keeps a dictionary of ints, floats and strings as indented JSON in two copies, at the given path
 * and at the same path with ".bak" added. Read returns the first copy that parses to an object,
 * trying the main one before the backup, and an empty dictionary if neither does. Write builds the
 * text once and replaces the copies one after the other. Disk faults are logged instead of thrown,
 * and Trouble holds the one from the last write.
 */
using System.Globalization;

namespace Engine.Assets;

/// <summary>The preferences on disk, written twice in turn so that damage to one copy loses nothing.</summary>
internal sealed class PreferenceFile(string path)
{
    /// <summary>
    /// Volatile because Preferences runs Write on a pool thread, while Trouble can be read from
    /// another.
    /// </summary>
    private volatile Exception? trouble;

    /// <summary>What the last write failed of; null if it went well.</summary>
    public Exception? Trouble => trouble;

    private string BackupPath => path + ".bak";

    public Dictionary<string, object> Read() => TryRead(path) ?? TryRead(BackupPath) ?? [];

    public void ClearUp()
    {
        try
        {
            SafeFile.ClearUpAfter(path);
            SafeFile.ClearUpAfter(BackupPath);
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            Log.Message($"Leftovers of the preferences stay: {fault.Message}");
        }
    }

    public void Write(Dictionary<string, object> values)
    {
        var document = Json.Object();
        foreach (var (key, value) in values)
        {
            // Floats go as text: JSON has no numbers for infinity and NaN.
            document[key] = value switch
            {
                int number => number,
                float number => Json.Object(("float", number.ToString("R", CultureInfo.InvariantCulture))),
                _ => (string)value,
            };
        }
        try
        {
            string text = document.ToString(indented: true);
            SafeFile.Write(path, text);
            // Reached only once the main copy is complete: if that write throws, the older backup
            // stays untouched.
            SafeFile.Write(BackupPath, text);
            trouble = null;
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            trouble = fault;
            Log.Warning($"The preferences could not be saved: {fault.Message}");
        }
    }

    private static Dictionary<string, object>? TryRead(string from)
    {
        if (!File.Exists(from)) return null;
        try
        {
            if (Json.Parse(File.ReadAllBytes(from)) is { Kind: JsonKind.Object } document)
                return document.Members.ToDictionary(member => member.Key, member => ValueOf(member.Value));
            Log.Warning($"The preferences in {from} are damaged.");
        }
        catch (Exception fault) when (SafeFile.IsDiskFault(fault))
        {
            Log.Warning($"The preferences could not be read: {fault.Message}");
        }
        return null;
    }

    /// <summary>
    /// Reverses the mapping in Write: a bare number becomes an int, {"float": "1.5"} the float 1.5.
    /// The boxed type matters, since Preferences.GetInt and GetFloat give their fallback for any
    /// other.
    /// </summary>
    private static object ValueOf(Json node) => node.Kind switch
    {
        JsonKind.Number => (object)node.Int,
        JsonKind.Object => node["float"].Float,
        _ => node.Text,
    };
}
