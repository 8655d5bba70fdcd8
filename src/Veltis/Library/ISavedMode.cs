namespace Veltis.Library;

/// <summary>A mode in which the save button stores an entry of the mode's own kind, not a plain view.</summary>
public interface ISavedMode : IMode
{
    /// <summary>A picture to cut the thumbnail from, for content that the model's picture does not show.</summary>
    Picture? Thumbnail => null;

    /// <param name="timeline">The script of what is on screen.</param>
    LibraryEntry NewEntry(string name, string timeline);
}
