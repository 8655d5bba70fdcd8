namespace Veltis.Content;

/// <summary>Writes the program's version into a label.</summary>
public sealed class VersionFetcher(Label versionNum) : Component
{
    protected override void Wake() => versionNum.Text = AssetStoreAnalytics.appVersion;
}
