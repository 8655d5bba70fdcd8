namespace Veltis.Ui;

/// <summary>The palette: colours by id, for the current theme or, with a theme number at the end of the id, for that one.</summary>
public static class ColorManager
{
    private const string ErrorID = "error";

    private static readonly Color Loud = new(1, 0, 1);
    private static Dictionary<(string ID, string Theme), Color>? colors;

    static ColorManager() => World.OnReset(() => colors = null);

    public static IEnumerable<string> IDs => Colors.Keys.Select(key => key.ID).Distinct();

    private static Dictionary<(string ID, string Theme), Color> Colors =>
        colors ??= Read(Resources.LoadTable("universal_assets/palette", ["id", .. Theme.All]));

    public static bool Has(string id) => Colors.ContainsKey((id, Theme.White));

    /// <summary>An empty or unknown id gives the colour of "error".</summary>
    public static Color GetColor(string? id) =>
        Colors.TryGetValue((id ?? "", Theme.Current), out var color) ? color : Colors.GetValueOrDefault((ErrorID, Theme.White), Loud);

    public static string GetBackgroundColorID() => GetBackgroundColorID(Theme.Current);

    public static string GetBackgroundColorID(string colorName) => "bg_trans_" + Theme.Number(colorName);

    public static Color GetBackgroundColor() => GetColor(GetBackgroundColorID());

    private static Dictionary<(string, string), Color> Read(Table? table)
    {
        // Everything would have the one loud colour, the words that say so too.
        if (table == null) Host.GiveUp($"Veltis cannot read its colours.\n\n{Constants.InstallAgain}");
        var read = new Dictionary<(string, string), Color>();
        foreach (var row in table?.Rows ?? [])
        {
            foreach (string theme in Theme.All)
            {
                string cell = row[theme] != "" ? row[theme] : row[Theme.White];
                if (!Color.TryParse(cell, out var color) && !read.TryGetValue((cell, theme), out color))
                {
                    Resources.ReportFault($"{row.Where}: \"{cell}\" is neither a colour nor an id further up.");
                    continue;
                }
                read[(row["id"], theme)] = color;
                foreach (string current in Theme.All) read[($"{row["id"]}_{Theme.Number(theme)}", current)] = color;
            }
        }
        return read;
    }
}
