namespace ContentService.Downloads;

/// <summary>Says what a media file is; it changes neither what is fetched nor where it goes.</summary>
public enum AssetType { Subtitle, Texture, Sprite, Illustration, MP4, Pronunciation }

public sealed partial class ContentfulDownloader
{
    public void Save(string path, string content, bool saveToDataPath) =>
        (saveToDataPath ? DataFolder : StorageFolder).WriteText(path, content);

    /// <summary>A file that an earlier download has saved to ship; empty when there is none.</summary>
    public string Load(string path)
    {
        string? text = DataFolder.ReadText(path);
        if (text == null)
            Error($"File not found: {path}");
        return text ?? "";
    }

    /// <summary>Stores the file of an asset. <paramref name="relativePath"/> ends in "/".</summary>
    public Task<bool> DownloadAsset(Json? assetJSON, string relativePath, AssetType assetType) => Attempt("DownloadAsset", async () =>
    {
        if (assetJSON is not { Exists: true })
            throw new DownloadFailure("Provided JSON was null");
        string path = relativePath + PlainName(FileNameOf(assetJSON));
        ServiceAnswer answer = await connection.Get("https:" + assetJSON["fields"]["file"]["url"].Text);
        DataFolder.Write(path, answer.Error == null ? answer.Body : throw new DownloadFailure(answer.Error));
        return true;
    });

    /// <summary>The name of an asset's file, or null if it could not be had. The file itself is stored only for English.</summary>
    public async Task<string?> GetAndDownloadAsset(string assetID, string locale, string relativePath, AssetType assetType)
    {
        if (await GetAsset(assetID, locale, Plain) is not { Exists: true } asset)
            return null;
        bool stored = locale != English || await DownloadAsset(asset, relativePath, assetType);
        returnString = FileNameOf(asset);
        return stored ? FileNameOf(asset) : null;
    }

    public Task<bool> TestDownloadMediaAsset() => StartTestDownloadMediaAsset();

    public Task<bool> StartTestDownloadMediaAsset() => Logged("StartTestDownloadMediaAsset", async () =>
        await GetAndDownloadAsset("2YcrMHl3umbVvKsXjSZKaF", English, "animations/video/", AssetType.MP4) != null);

    private static string FileNameOf(Json asset) => asset["fields"]["file"]["fileName"].Text.Split('/', '\\')[^1];

    private static string PlainName(string name) =>
        ContentFolder.IsPlainName(name) ? name : throw new DownloadFailure($"\"{name}\" cannot name a file.");

    private async Task<string> RequiredFileName(Json entry, string field) =>
        FileNameOf(Required(await GetAssetJSONFromContentful(entry, field, English, Plain), $"The {field} of \"{IdOf(entry)}\""));
}
