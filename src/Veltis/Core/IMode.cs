namespace Veltis.Core;

/// <summary>
/// A kind of content that can take over the model view. The component that runs it implements this, or <c>IInfoBoxSource</c> if it
/// also has a say in the info box, and calls <see cref="ContentModes.Register"/> when it wakes. Nobody else knows its class.
/// </summary>
public interface IMode
{
    /// <summary>Asked every frame, as are the traits.</summary>
    bool IsOn { get; }

    ModeRank Rank { get; }

    /// <summary>They may change while the mode is on, as from one stop of a tour to the next.</summary>
    ModeTraits Traits { get; }

    /// <summary>What the usage statistics call the screen meanwhile; null leaves that to the modes behind it.</summary>
    string? ScreenName => null;

    /// <summary>What the bars call it as the mode that they lead back to; null where they need no name for it.</summary>
    string? ExitMode => null;

    /// <summary>Leaving would lose something that the user has made.</summary>
    bool HasUnsavedWork => false;

    /// <summary>Offers to save it, and unless the user cancels, leaves and goes on.</summary>
    void AskAboutUnsavedWork(Action goOn) => goOn();

    /// <summary>The id of the help's topic about it, which gets a badge when the user first meets the mode.</summary>
    string? HelpTopic => null;

    /// <param name="replay">True when the user asked to go back to what was there before; false when other content is coming.</param>
    void Leave(bool replay);
}

/// <summary>Of several modes that are on, the one that comes first here decides, and is left first.</summary>
public enum ModeRank
{
    /// <summary>Lies over whatever is shown, as notes do.</summary>
    Overlay,

    /// <summary>Leads through models with a text of its own, or fills the screen.</summary>
    Story,

    /// <summary>Moves a model; it may be started from a detail view.</summary>
    Movement,

    /// <summary>Shows one structure or region in a way of its own.</summary>
    Detail,

    /// <summary>Comes with an extra scene.</summary>
    Scene,

    /// <summary>Goes through views, each of which may turn on one of the modes above.</summary>
    Sequence,

    /// <summary>The place where the body is, such as a table or the user's room.</summary>
    Setting,
}

/// <summary>How a mode differs from the standard view. A trait holds while any mode that is on has it.</summary>
[Flags]
public enum ModeTraits
{
    None = 0,

    // Each of these three ends the standard view.

    /// <summary>The mode decides what is shown, not the user.</summary>
    OwnView = 1 << 0,

    /// <summary>Plays views that the user saved. It gives the title, also while one of them turns on another mode.</summary>
    PlaysViews = 1 << 1,

    /// <summary>The user writes or draws over the picture. Any Exit ends this too.</summary>
    Annotates = 1 << 2,

    // What keys and bars must not offer.
    NoHistory = 1 << 3,
    NoMultiSelect = 1 << 4,
    NoSharing = 1 << 5,
    NoSaving = 1 << 6,
    NoSexChange = 1 << 7,

    /// <summary>The body lies: the camera has other room, and replayed scripts follow the side that is up.</summary>
    LiesOnTable = 1 << 8,

    /// <summary>Its extra scene is a stack of slices, not a close-up, and the camera's limits outlast a script.</summary>
    ShowsSlices = 1 << 9,

    /// <summary>Its model is drawn whole for either sex.</summary>
    IgnoresSex = 1 << 10,

    /// <summary>Views that run meanwhile start no history: the one from before is kept to return to.</summary>
    ReturnsToHistory = 1 << 11,

    /// <summary>It hangs objects of its own into the body, so it is left before an extra scene comes in.</summary>
    OwnObjects = 1 << 12,

    /// <summary>A flat picture stands in for the model, and keys zoom that.</summary>
    ZoomsPicture = 1 << 13,

    /// <summary>Stays on when other content opens.</summary>
    Stays = 1 << 14,

    /// <summary>It shows the user's own readings, which no link may carry.</summary>
    ShowsHealthData = 1 << 18,

    // More that the bars must not offer.
    NoNotes = 1 << 20,
    NoFullScreen = 1 << 21,

    /// <summary>It fills the screen and has its own way out, so the tablet's bar goes.</summary>
    NoToolBar = 1 << 22,

    /// <summary>The phone's bar offers multi-select only where a mode asks for it.</summary>
    MultiSelectOnPhone = 1 << 23,

    /// <summary>Several structures are selected only by the bar's switch, not by holding a key.</summary>
    NoMultiSelectKey = 1 << 24,

    /// <summary>The body stands in the user's room. What needs a picture of the screen says that it is not available there.</summary>
    Augmented = 1 << 29,
}
