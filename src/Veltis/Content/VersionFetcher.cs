namespace Veltis.Content;

/// <summary>Writes the program's version into a label.</summary>
public sealed class VersionFetcher(Label versionNum) : Component
{
    public static string AppVersion { get; } = typeof(VersionFetcher).Assembly.GetName().Version!.ToString(fieldCount: 3);

    protected override void Wake() => versionNum.Text = AppVersion;
}
