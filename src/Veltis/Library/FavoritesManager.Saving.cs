namespace Veltis.Library;

public enum TourType { ModelTour, Slideshow, Mixed }

// Turns what is on screen into an entry. The picture is drawn apart from the window and all is put back within the same frame, so the
// user never sees the bars go, and no fault can leave them away.
public sealed partial class FavoritesManager
{
    public bool IsSaving { get; private set; }

    /// <summary>Raised with an entry that the user has just made, once it is on disk.</summary>
    public Signal<LibraryEntry> Saved { get; } = new();

    /// <summary>Makes a tour of a name and of entries that are views. The tours' own folder hands it in.</summary>
    public Func<string, IReadOnlyList<LibraryEntry>, LibraryEntry>? TourMaker { get; set; }

    /// <summary>Asks for a name, and saves the view under it.</summary>
    public void AskToSaveView() => PopupManager.Required.OpenCreateFavoritePopupWindow(StartMakeNewView);

    /// <summary>Asks for a name, and saves the screen with its notes under it.</summary>
    /// <param name="saved">Runs once the notecard is on disk: only then may the notes be thrown away.</param>
    /// <param name="cancelled">Runs when the user thinks better of it, or the disk refuses.</param>
    public void AskToSaveNotecard(Action? saved = null, Action? cancelled = null) => PopupManager.Required.OpenCreateNotecardPopupWindow(
        answer => StartMakeNewNotecard(answer.inputFieldValue, ViewLoader.Required.lastQuickviewsSelection, saved, cancelled), cancelled);

    /// <param name="newName">"" for the next default name.</param>
    public void StartMakeNewView(string newName) => StartTask(MakeNewView(newName));

    /// <param name="newName">"" for the next default name.</param>
    public void StartMakeNewNotecard(string newName, string systemName, Action? callback = null, Action? failed = null) =>
        StartTask(MakeNewNotecard(newName, systemName, callback, failed));

    public IEnumerator<Wait> MakeNewView(string newName) => Saving(() =>
    {
        if (UniversalAppMaster.IsIPad()) Log.Message("Saving View iPad");
        string name = newName == "" ? GetNextViewName() : newName, timeline = TimelineLinkFunctions.GenerateTimeline();
        var mode = ContentModes.First<ISavedMode>();
        var entry = mode?.NewEntry(name, timeline)
            ?? new ViewLibraryEntry(name, timeline, GenderController.Required.getGender(), guiMenu.Required.currExtraScene)
            {
                framing = CameraFunctions.Required.Framing.ToString() is { Length: > 0 } framing ? framing : null,
            };
        var thumbnail = mode?.Thumbnail is { } own ? Thumbnails.CutFrom(own) : Thumbnails.CutFromScreen(CaptureModel());
        return Store(entry, (entry.GetThumbPath(), thumbnail));
    });

    public IEnumerator<Wait> MakeNewNotecard(string newName, string systemName, Action? callback = null, Action? failed = null) =>
        Saving(() =>
        {
            if (UniversalAppMaster.IsIPad()) Log.Message("Saving Notecard iPad");
            var entry = new NotecardLibraryEntry(newName == "" ? GetNextAvailableName(Text(NotecardNameID)) : newName, systemName);
            var picture = CaptureWithNotes();
            return Store(entry, (entry.GetTargetImgPath(), picture), (entry.GetThumbPath(), Thumbnails.CutFromScreen(picture, AnnotateMode.Required.Written)));
        }, callback, failed);

    /// <param name="tourList">Entries that are views, in the order of the tour.</param>
    /// <param name="done">Runs unless the disk refuses.</param>
    public IEnumerator<Wait> MakeNewTour(string name, IReadOnlyList<LibraryEntry> tourList, TourType tourType, Action? done = null) =>
        Saving(() =>
        {
            if (tourType == TourType.ModelTour)
            {
                var entry = TourMaker!(name, tourList);
                if (!Store(entry, (entry.GetThumbPath(), tourList[0].LoadThumbTex()))) return false;
            }
            PemrodAnalyticsWrapper.doEventHit("Tours", "Tour Created", tourType == TourType.ModelTour ? "Model Tour" : tourType.ToString());
            return true;
        }, done);

    private static Picture? Capture() => Graphics.IsRunning ? Graphics.Capture() : null;

    private static Picture? CaptureModel()
    {
        var canvas = UniversalAppMaster.Required.GetCanvasObject()!.Get<UiCanvas>()!;
        canvas.Draws = false;
        try
        {
            return Capture();
        }
        finally
        {
            canvas.Draws = true;
        }
    }

    private static Picture? CaptureWithNotes()
    {
        SlidingAlertManager.Required.DestroyCurrentAlert();
        UiFocus.Clear();
        using var hidden = ToolBar.Current.HideForCapture();
        UiCanvas.UpdateLayout();
        return Capture();
    }

    private IEnumerator<Wait> Saving(Func<bool> save, Action? saved = null, Action? failed = null)
    {
        bool succeeded;
        IsSaving = true;
        InputGate.Close(this, "saving");
        try
        {
            using var busy = BusySign.Show();

            // What asked for the name has left the screen by then.
            yield return Wait.NextFrame;
            yield return Wait.EndOfFrame;
            succeeded = save();
        }
        finally
        {
            InputGate.Open(this, "saving");
            IsSaving = false;
        }
        (succeeded ? saved : failed)?.Invoke();
    }

    private bool Store(LibraryEntry entry, params (string Path, Picture? Picture)[] pictures)
    {
        if (!AddElement(entry, shouldSort: true, pictures)) return false;
        guiMenu.Required.FavoritesSaved(entry.name);
        Saved.Raise(entry);
        return true;
    }
}
