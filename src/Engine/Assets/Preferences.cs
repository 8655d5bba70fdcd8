namespace Engine.Assets;

/// <summary>Ints, floats and strings by key. They live in memory, so asking every frame is free, and are written behind.</summary>
public static class Preferences
{
    private const double WriteInterval = 1;
    private static readonly HashSet<string> transient = [];
    private static Dictionary<string, object> values = [];
    private static PreferenceFile? file;
    private static Task writing = Task.CompletedTask;
    private static bool dirty;
    private static double lastWrite;

    /// <summary>Why the last attempt to store them failed; null if it did not.</summary>
    public static Exception? Trouble => file?.Trouble;

    /// <summary>Starts from what the file holds; without a path, from nothing, and nothing is ever written.</summary>
    public static void Open(string? path)
    {
        writing.Wait();
        file = path == null ? null : new PreferenceFile(path);
        values = file?.Read() ?? [];
        (dirty, lastWrite) = (false, 0);
    }

    /// <summary>Removes what programs have left behind that died while they stored theirs. Only for when no other runs.</summary>
    public static void ClearUp() => file?.ClearUp();

    /// <summary>For keys that only pass messages within one run: they never reach the disk.</summary>
    public static void KeepInMemory(params string[] keys) => transient.UnionWith(keys);

    public static bool Has(string key) => values.ContainsKey(key);
    public static object? Get(string key) => values.GetValueOrDefault(key);
    public static int GetInt(string key, int fallback = 0) => Get(key) is int value ? value : fallback;
    public static float GetFloat(string key, float fallback = 0) => Get(key) is float value ? value : fallback;
    public static string GetString(string key, string fallback = "") => Get(key) as string ?? fallback;
    public static void SetInt(string key, int value) => Set(key, value);
    public static void SetFloat(string key, float value) => Set(key, value);
    public static void SetString(string key, string value) => Set(key, value);

    public static void Delete(string key) => dirty |= values.Remove(key) && !transient.Contains(key);

    /// <summary>Returns when all changes are on the disk.</summary>
    public static void Flush()
    {
        StartWrite();
        writing.Wait();
    }

    /// <summary>Called every frame: writes changes now and then, without holding up the frame.</summary>
    internal static void WriteBehind()
    {
        if (Clock.Time - lastWrite >= WriteInterval && writing.IsCompleted) StartWrite();
    }

    private static void StartWrite()
    {
        if (!dirty || file == null) return;
        (dirty, lastWrite) = (false, Clock.Time);
        writing = WriteAfter(writing, file, values.Where(pair => !transient.Contains(pair.Key)).ToDictionary());
    }

    private static Task WriteAfter(Task earlier, PreferenceFile target, Dictionary<string, object> snapshot) =>
        earlier.ContinueWith(_ => target.Write(snapshot), TaskScheduler.Default);

    private static void Set<T>(string key, T value) where T : IEquatable<T>
    {
        if (Get(key) is T old && old.Equals(value)) return;
        values[key] = value;
        dirty |= !transient.Contains(key);
    }
}
