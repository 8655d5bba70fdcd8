namespace Veltis.Core;

/// <summary>The sign that the program is at work. In a <c>using</c> it goes whatever happens, also when a task is stopped.</summary>
public sealed class BusySign : IDisposable
{
    public const string Key = "_qx_showSpinner";

    private BusySign() => Preferences.SetInt(Key, 1);

    public static bool IsAskedFor => Preferences.GetInt(Key) == 1;

    public static BusySign Show() => new();

    public static void Hide() => Preferences.SetInt(Key, -1);

    public void Dispose() => Hide();
}
