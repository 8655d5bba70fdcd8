/*
 * Fills two states of the phone's bottom bar with note tools and keeps the bar and AnnotateMode in
 * step. Either side may move first: a change of bar state enters or leaves the mode, and a switch
 * of the mode moves the bar. Wake wires both directions around one shared flag, which stops them
 * from answering each other.
 */
namespace Veltis.Annotation;

/// <summary>The phone's set of buttons for notes. The mode is on while the bar shows this set, or the one for sharing.</summary>
public sealed class AnnotateButtons : Singleton<AnnotateButtons>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/iPhoneCanvas/Annotate Buttons";

    private static AnnotateMode Mode => AnnotateMode.Required;
    private static BottomBarIPhone Bar => BottomBarIPhone.Required;

    public void AnnotateButton()
    {
        ToolBar.Report("Annotate");
        Bar.AnimateToState(BarState.Annotate);
    }

    public void AnnotateBackButton() => Mode.AskThenLeave();

    public void AddNoteButton()
    {
        ToolBar.Report("Add Note");
        Mode.AddNote();
    }

    public void DrawButton() => Mode.ToggleDrawing();

    public void SaveNoteButton()
    {
        ToolBar.Report("Favorite (saving a Notecard)");
        Mode.SaveNote();
    }

    protected override void Wake()
    {
        Bar.Add(BarState.Tools, 2, new("bar_notes", "note", AnnotateButton) { IsUsable = () => BarRules.Notes });
        Bar.Add(BarState.Annotate, 1, new("phone_note", "plus", AddNoteButton));
        Bar.Add(BarState.Annotate, 2, new("draw", "pencil", DrawButton) { IsOn = () => AnnotateMode.IsDrawing });
        Bar.Add(BarState.Annotate, 3, new("keep_note", "bookmark", SaveNoteButton));
        Bar.BackActions[BarState.Annotate] = AnnotateBackButton;

        bool isShown = false;
        Bar.stateChanging.Add(this, (_, to) =>
        {
            // Set before Enter or Leave, as both raise switched, whose handler compares against
            // it. Between Annotate and Share it stays true, and Enter returns at once when the
            // mode is on.
            isShown = to is BarState.Annotate or BarState.Share;
            if (isShown) Mode.Enter();
            else Mode.Leave(replay: false);
        });
        Mode.switched.Add(this, on =>
        {
            // After the back button, Leave raises false while isShown is still true, so the bar
            // goes to Tools; the Leave which that causes finds the mode off and does nothing.
            if (on != isShown) Bar.AnimateToState(on ? BarState.Annotate : BarState.Tools);
        });
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars + 1, Only = UniversalAppMaster.Phone)]
    private static SceneObject Build() => new SceneObject("Annotate Buttons").AsUi().Object.Add<AnnotateButtons>().Object;
}
