/*
 * Keeps a saved view as text fields and, when opened, turns them into a custom view for the main
 * GUI to run.
 */
namespace Veltis.Library;

[LibraryKind(".view")]
public sealed class ViewLibraryEntry : LibraryEntry
{
    public string timeline = "";
    public string gender = GenderController.Male;

    /// <summary>The extra scene; "" for the body.</summary>
    public string scene = "";

    /// <summary>See <see cref="Framing"/>.</summary>
    public string? framing;

    public ViewLibraryEntry() { }

    /// <summary>
    /// The framing is not set here and stays null unless the caller fills it in.
    /// </summary>
    public ViewLibraryEntry(string newName, string newTimeline, string newGender, string newScene) : base(newName) =>
        (timeline, gender, scene) = (newTimeline, newGender, newScene);

    public override bool IsView => true;

    public override bool Open(Action? report = null)
    {
        // Parsed only as a test, before anything on screen changes; on false the library tile
        // reports the entry as damaged.
        if (!TimelineScript.TryParse(timeline, out _)) return false;
        var view = new CustomView(name, timeline, creationOrder, gender, scene) { framing = Framing.Read(framing) };
        guiMenu.Required.ConvertAndRunCustomView(view, report);
        return true;
    }
}
