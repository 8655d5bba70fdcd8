namespace Veltis.Media;

/// <summary>What a system's own movie player is told. No system that the program runs on hands it one.</summary>
public static class PemrodMoviePlayerBinding
{
    private const string SubtitlesKey = "_useSubtitles";

    public static bool useSubtitles
    {
        get => Preferences.GetInt(SubtitlesKey) == 1;
        set => Preferences.SetInt(SubtitlesKey, value ? 1 : 0);
    }
}
