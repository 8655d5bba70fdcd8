using System.Globalization;

namespace Veltis.Library;

/// <summary>The tabs of the menu that list the library.</summary>
public enum LibraryShelf { Favorites, Notecards, Tours }

/// <summary>
/// One thing that the user saved. A kind derives from this and has a <see cref="LibraryKindAttribute"/> and an empty constructor;
/// its public fields (texts, whole numbers, truth values, lists of texts) are what its file holds.
/// </summary>
public abstract class LibraryEntry : MenuObject
{
    private const int RandomIDs = 1 << 20;

    public int creationOrder = -1;
    public string thumbFileName = "";
    public string? fileID;
    public bool allowRenaming = true;

    /// <summary>It ships with the program, and has no file.</summary>
    public bool sample;

    // Weak, so that a thousand entries hold only the pictures that are on screen.
    private readonly WeakReference<Picture?> heldThumb = new(null);

    /// <summary>For reading a file.</summary>
    protected LibraryEntry() { }

    protected LibraryEntry(string name)
    {
        this.name = LibraryDocument.Writable(name);
        creationOrder = 0;
        fileID = string.Create(CultureInfo.InvariantCulture, $"{DateTime.UtcNow.Ticks}_{Random.Shared.Next(RandomIDs)}");
        thumbFileName = LibraryFolder.ThumbNameOf(fileID);
    }

    public Picture? thumb { get => heldThumb.TryGetTarget(out var picture) ? picture : null; set => heldThumb.SetTarget(value); }

    public override string thumbStr => thumbFileName;

    public virtual LibraryShelf Shelf => LibraryShelf.Favorites;

    /// <summary>Tells its tile from that of a plain view.</summary>
    public virtual TileBadge? Badge => null;

    /// <summary>It can become a stop of a tour.</summary>
    public virtual bool IsView => false;

    /// <summary>Shows what was saved, in place of whatever is open. Goes through the <see cref="ContentLauncher"/>.</summary>
    /// <param name="report">For <see cref="Launch.Report"/>.</param>
    /// <returns>False when what the file holds makes no sense; the user is then told.</returns>
    public abstract bool Open(Action? report = null);

    public virtual bool UseThumbnailIcon() => false;

    public virtual string GetPath() => Path.Combine(LibraryFolder.Root, fileID + LibraryKindAttribute.ExtensionOf(GetType()));

    public virtual string GetThumbPath() => Path.Combine(LibraryFolder.Thumbs, thumbFileName);

    public override Picture? LoadThumbTex() => thumb ?? (thumb = LibraryFolder.ReadPicture(GetThumbPath(), Thumbnails.MostPixels));

    /// <summary>Writes the whole file. Like <see cref="Delete"/> it throws what the disk throws.</summary>
    public void Save()
    {
        if (!sample) LibraryFolder.Change(fileID!, () => SafeFile.Write(GetPath(), LibraryDocument.Write(this)));
    }

    /// <summary>The pictures go with the file.</summary>
    public virtual void Delete()
    {
        if (!sample) LibraryFolder.Change(fileID!, () => File.Delete(GetPath()));
        Preferences.SetString("_deleting_favorite_id", fileID!);
        Preferences.SetInt("_deleting_favorite", 1);
    }

    /// <summary>A file may come from anywhere, so nothing that it says is trusted as a path.</summary>
    /// <param name="id">The file's own name.</param>
    internal virtual void BindToFile(string id)
    {
        (fileID, sample) = (id, false);
        if (!LibraryFolder.IsPictureName(thumbFileName)) thumbFileName = LibraryFolder.ThumbNameOf(id);
    }
}
