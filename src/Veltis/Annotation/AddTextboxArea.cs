/*
 * Gives the tablet bar a notes button with a panel of three tools, and hands their presses to
 * AnnotateMode, which owns the mode itself. Wake registers the button and builds the panel. From
 * then on the panel follows the mode's switched signal, so it opens and closes with the mode
 * whoever started or ended it.
 */
namespace Veltis.Annotation;

/// <summary>The tablet's notes button, and the panel that rises from it: add a note, draw, save.</summary>
public sealed class AddTextboxArea : Singleton<AddTextboxArea>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/iPadCanvas/Annotate Menu";

    private BarPanel panel = null!;

    public AnimatedButton notesToggle { get; private set; } = null!;
    public AnimatedButton drawToggle { get; private set; } = null!;

    private static AnnotateMode Mode => AnnotateMode.Required;

    private static bool PictureFillsScreen => AnnotateMode.IsOverFlatPicture && ToolBar.Current.isInFullScreenMode();

    public bool IsOpen() => panel.IsOpen();

    public void OpenAnnotateMenu() => panel.Open();

    public void CloseAnnotateMenu() => panel.Close();

    public void NotesButton()
    {
        AnatomySearchScreen.Required.Close();
        // Reported before the switch, because the state sent is the opposite of the present one
        // and Enter would already have changed it.
        ToolBar.Report("Notes", on: !Mode.IsOn);
        if (!Mode.IsOn) Mode.Enter();
        // Over a picture that fills the screen the button only folds the panel away and back.
        else if (PictureFillsScreen) panel.Toggle();
        else Mode.AskThenLeave();
    }

    public void AddNoteButton() => Choose("Notes: Add", Mode.AddNote);

    /// <summary>
    /// Passes no report, because ToggleDrawing makes its own.
    /// </summary>
    public void DrawButton() => Choose(null, Mode.ToggleDrawing);

    public void SaveNoteButton() => Choose("Notes: Save", Mode.SaveNote);

    protected override void Wake()
    {
        var bar = UIBarManager.Required;
        var notes = new BarTool("bar_notes", "note", NotesButton)
        {
            IsUsable = () => BarRules.Notes,
            IsOn = () => Mode.IsOn,
            Pulses = () => Mode.IsOn && !IsOpen(),
        };
        notesToggle = bar.Add(TabletSlot.Notes, notes);
        panel = bar.AddPanel("Annotate Area", notes, goBack: Mode.AskThenLeave);
        panel.AddRow(new("add_note", "plus", AddNoteButton));
        drawToggle = panel.AddRow(new("draw", "pencil", DrawButton) { IsOn = () => AnnotateMode.IsDrawing });
        panel.AddRow(new("save_note", "bookmark", SaveNoteButton));
        Mode.switched.Add(this, on =>
        {
            // Enter raises this signal, so NotesButton need not open the panel after entering.
            if (on) OpenAnnotateMenu();
            else CloseAnnotateMenu();
        });
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars + 1, Only = UniversalAppMaster.Tablet)]
    private static SceneObject Build() => new SceneObject("Annotate Menu").AsUi().Object.Add<AddTextboxArea>().Object;

    private void Choose(string? report, Action action)
    {
        if (report != null) PemrodAnalyticsWrapper.doEventHit("Notes", report);
        // Over a flat picture the panel is folded before the action runs, since adding or saving a
        // note makes the picture fill the screen. NotesButton can then bring the panel back.
        if (AnnotateMode.IsOverFlatPicture) CloseAnnotateMenu();
        action();
    }
}
