namespace Veltis.Media;

/// <summary>Stands for a system's own movie player. No system that the program runs on hands it one.</summary>
public sealed class PemrodMoviePlayerBinding : Component
{
    private const string SubtitlesKey = "_useSubtitles";

    public static bool useSubtitles
    {
        get => Preferences.GetInt(SubtitlesKey) == 1;
        set => Preferences.SetInt(SubtitlesKey, value ? 1 : 0);
    }

    public void PlayMovie(string file, string subtitleFilename, string subtitlesLanguageCode, bool subtitlesAtBottom) { }
}
