/*
 * Builds a note and fits it to its words. A template method calls Build, which makes the ground
 * and hands it to the constructor, and that adds the two fields, the handles and the leader line.
 * Covers over the fields pass presses and drags on to the note's pointer methods, and clicks to
 * the field. A change of text marks the notes as modified and runs ResizeHeaderArea, which relies
 * on limits that KeepInSight has set before.
 */
namespace Veltis.Annotation;

public sealed partial class Textbox
{
    public const string Path = "universal_assets/prefabs/TextboxPrefab", PhonePath = Path + "IPhone";

    private const float Margin = Space.M, GripSize = 56, HeaderHeight = 76, WidestShare = 0.6f;

    private readonly UiRect handles;

    /// <summary>
    /// Runs before the component is attached to its object, so it works through ground and not
    /// through its own Rect. The body is set first because AddField adds to it.
    /// </summary>
    private Textbox(PemrodImageCS ground, int fontSize)
    {
        body = ground;
        titleArea = AddField("Title", "note_title", fontSize, ActivateTitleBox).Dock(Align.Top, HeaderHeight, new(0, 0, GripSize, 0));
        titleArea.TextLabel.Get<UITextCS>()!.useSemiBold = true;
        // textArea is still null here and gets its value below; the lambda reads it only when a
        // title is submitted.
        titleArea.Submitted.Add(_ => textArea!.Select());
        ground.AddFill("Rule", "line").Passive().Dock(Align.Top, Metrics.Hairline, new(Space.S, HeaderHeight, Space.S, 0));
        textArea = AddField("Body", "note_body", fontSize, ActivateTextBox).Stretch(new(0, HeaderHeight, 0, 0));
        textArea.IsMultiLine = true;

        // Added after the fields, so that the buttons lie over them. The leader line's tab goes in
        // here too, and one fade hides it all.
        handles = ground.AddChild("Handles").Stretch();
        handles.AddIconButton("close", Delete).Sized(HeaderHeight - Space.XS).At(Align.TopRight, -Space.XS / 2, -Space.XS / 2);
        var grip = handles.AddChild("Grip").Sized(GripSize).At(Align.BottomRight).Blocking();
        grip.AddIcon("grip", "ink_soft", Metrics.SmallIcon);
        grip.Object.Add(new DragHandle { Pressed = () => isGripped = true, Moved = DragGrip, Released = _ => isGripped = false });
        leaderLine = ground.Object.Add(new TextboxLeaderline(ground.Rect, handles));
    }

    /// <summary>A picture shows what the user wrote, and nothing that only serves to work the note.</summary>
    public void PrepareForCapture(bool captures)
    {
        handles.Faded(captures ? 0 : 1);
        foreach (var field in (InputField[])[titleArea, textArea])
        {
            field.Deactivate();
            field.Placeholder.Faded(captures ? 0 : 1);
        }
    }

    /// <summary>Lets the note grow with its words, since a picture of it cannot be scrolled.</summary>
    public void ResizeHeaderArea()
    {
        float titleWidth = titleArea.TextLabel.PreferredWidth + titleArea.Padding.Sum(0) + GripSize + Space.XS;
        float room = ScalingManager.ScaledScreenWidth() - minXPoint - maxXPoint;
        // The present width is the lower bound, so the note only grows, and widest is never below
        // it, since Math.Clamp throws when its bounds are crossed. On a tablet with width 460 and
        // room 1000, widest is 600: a title of 700 gives 600, one of 300 leaves 460.
        float widest = Math.Max(Rect.Width, UniversalAppMaster.IsIPhone() ? room : WidestShare * room);
        Rect.Width = Math.Clamp(titleWidth, Rect.Width, widest);
        float tallest = Math.Max(Rect.Height, ScalingManager.ScaledScreenHeight() - minYPoint - maxYPoint);
        Rect.Height = Math.Clamp(HeaderHeight + textArea.Measure(1).Preferred, Rect.Height, tallest);
        KeepInSight();
    }

    [Template(Path)]
    private static SceneObject BuildForTablet() => Build(new(460, 320), TypeScale.Body);

    [Template(PhonePath)]
    private static SceneObject BuildForPhone() => Build(new(440, LocalizationManager.Required.currentLanguage == "ja" ? 340 : 250), 24);

    private static SceneObject Build(Vector2 size, int fontSize)
    {
        var ground = new SceneObject("Note").AsUi().Object.Add<PemrodImageCS>().Rounded(Metrics.Radius).Outlined("note_ink", 3).Raised(4);
        // Y is the top edge counted from the bottom of the layer, so growth goes right and down:
        // at (20, 680) with size (460, 320) the note reaches from 680 down to 360.
        ground.At(Align.BottomLeft).Pivoted(Align.TopLeft).Rect.SizeDelta = size;
        ground.colorID = "bg_trans";
        return ground.Object.Add(new Textbox(ground, fontSize)).Object;
    }

    // Until a field is typed in, a cover lies on it: a drag there moves the note, and only a click reaches the text.
    private InputField AddField(string name, string placeholderTextID, int fontSize, Action<PointerEvent> activate)
    {
        var field = body.AddInputField<PemrodTextCS>(name, fontSize);
        field.Padding = new(Space.M, Space.S, Space.M, Space.S);
        ((PemrodTextCS)field.TextLabel.Localized(null)).colorID = "ink";
        ((PemrodTextCS)field.Placeholder.Localized(placeholderTextID)).colorID = "ink_soft";
        var cover = field.AddChild("Cover").Stretch().Blocking().Object.Add(new FieldCover(this, activate));
        // Escape goes one step back: were the field to take it as well, it would go two.
        field.Intercepts = key => key == Key.Escape;
        var stopTyping = new BackStep("note_" + name, field.Deactivate);
        // Typing takes the cover away and holds the back step; losing focus undoes both.
        field.FocusChanged.Add(focused =>
        {
            cover.Object.SetActive(!focused);
            stopTyping.Hold(focused);
        });
        field.DraftChanged.Add(_ =>
        {
            OnTextChange();
            ResizeHeaderArea();
        });
        return field;
    }

    private sealed class FieldCover(Textbox note, Action<PointerEvent> activate)
        : UiComponent, IPointerDown, IPointerUp, IPointerClick, IDragHandler
    {
        public void OnPointerDown(PointerEvent pointer) => note.OnPointerDown(pointer);

        public void OnPointerUp(PointerEvent pointer) => note.OnPointerUp(pointer);

        public void OnPointerClick(PointerEvent pointer) => activate(pointer);

        public void OnBeginDrag(PointerEvent pointer)
        {
            // Without this, letting go after a drag could count as a click and start typing.
            pointer.MayClick = false;
            note.OnBeginDrag(pointer);
        }

        public void OnDrag(PointerEvent pointer) => note.OnDrag(pointer);

        public void OnEndDrag(PointerEvent pointer) => note.OnEndDrag(pointer);
    }
}
