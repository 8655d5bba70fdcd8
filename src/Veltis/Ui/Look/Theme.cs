namespace Veltis.Ui;

/// <summary>A component that takes its colours from the palette. It is told of a new theme, also while it is hidden.</summary>
public interface IThemed
{
    void ApplyTheme();
}

/// <summary>The user's choice of background. Widgets that hold colour ids follow it by themselves.</summary>
public static class Theme
{
    public const string PreferenceKey = "switchBackground", White = "white", Grey = "grey", Black = "black";

    private static string announced = Current;

    static Theme()
    {
        World.PointerStage.Add(Announce);
        World.OnReset(() =>
        {
            announced = White;
            Changed.Clear();
        });
    }

    public static IReadOnlyList<string> All { get; } = [White, Grey, Black];

    /// <summary>Raised with the new theme's name, after the widgets have taken their colours.</summary>
    public static Signal<string> Changed { get; } = new();

    /// <summary>A stored value that names no theme reads as white.</summary>
    public static string Current
    {
        get => Preferences.GetString(PreferenceKey) switch { Grey => Grey, Black => Black, _ => White };
        set
        {
            Preferences.SetString(PreferenceKey, value);
            Announce();
        }
    }

    public static bool IsDark => Current == Black;

    /// <summary>What ends a colour id that is tied to a theme; empty for an unknown name.</summary>
    public static string Number(string theme) => theme switch { White => "1", Black => "2", Grey => "3", _ => "" };

    private static void Announce()
    {
        if (announced == Current) return;
        announced = Current;
        foreach (var widget in World.Roots.SelectMany(root => root.GetAllInChildren<IThemed>()).ToArray()) widget.ApplyTheme();
        Changed.Raise(announced);
    }
}
