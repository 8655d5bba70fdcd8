namespace Veltis.Library;

/// <summary>A picture of the whole screen with its notes and drawings.</summary>
[LibraryKind(".notecard")]
public sealed class NotecardLibraryEntry : LibraryEntry
{
    /// <summary>The largest screens have some thirty million.</summary>
    private const long MostPixels = 1 << 26;

    public string? system;
    public int fileWidth, fileHeight;
    public string? targetImgPath;

    public NotecardLibraryEntry() { }

    public NotecardLibraryEntry(string newName, string newSystem) : base(newName) =>
        (system, fileWidth, fileHeight, targetImgPath) = (newSystem, Screen.Width, Screen.Height, LibraryFolder.ImageNameOf(fileID!));

    public override LibraryShelf Shelf => LibraryShelf.Notecards;

    public override bool UseThumbnailIcon() => true;

    public string GetTargetImgPath() => Path.Combine(LibraryFolder.Images, targetImgPath!);

    /// <summary>It lies over the menu, and what is open stays open.</summary>
    public override bool Open(Action? report = null)
    {
        if (LibraryFolder.ReadPicture(GetTargetImgPath(), MostPixels) is not { } picture) return false;
        report?.Invoke();
        NotecardDisplayUIScreen.Required.ActivateNotecardDisplay(name, picture);
        return true;
    }

    internal override void BindToFile(string id)
    {
        base.BindToFile(id);
        if (!LibraryFolder.IsPictureName(targetImgPath)) targetImgPath = LibraryFolder.ImageNameOf(id);
    }
}
