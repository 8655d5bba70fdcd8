/*
 * Feeds key, text, composition and mouse events to a text field and checks its text, caret,
 * selection, clipboard and change reports. The constructor subscribes to the field's changes
 * before anything alters it and then gives it the focus, which typed input needs. Key sequences go
 * through Chord, which turns names into key events for the platform at hand. The caret is read as
 * an index from the field or as a screen rectangle from Desktop.TextCaret, which is null once the
 * focus has gone.
 */
namespace Tests.Engine.Canvas.Text;

public class InputFieldTests : WorldTest
{
    private readonly UiCanvas canvas;
    private readonly InputField field;
    private readonly List<string> changes = [];

    public InputFieldTests()
    {
        canvas = new SceneObject("Canvas").Add<UiCanvas>();
        field = canvas.AddInputField("Field", 20, Color.Black).Sized(300, 80);
        field.ValueChanged.Add(changes.Add);
        field.Select();
        Frames();
    }

    /// <summary>
    /// Assigning Text leaves the caret at the end, where each list of chords starts. In the case
    /// with three lines, Left goes to column 3, Up stops after the lone 0, and the second Up
    /// returns to column 3, so the column outlives a shorter line. A letter with its combining
    /// accent, or an emoji with its skin tone, is passed or deleted as one.
    /// </summary>
    [Theory]
    [InlineData("left femur", "Backspace Left", "left fem|u")]
    [InlineData("left femur", "Word+Left Word+Backspace", "|femur")]
    [InlineData("left femur", "Home Word+Right Word+Delete", "left|")]
    [InlineData("left femur", "Word+Shift+Left Left", "left |femur")]
    [InlineData("left femur", "Word+Shift+Left Command+X Home Command+V", "femur|left ")]
    [InlineData("left femur", "Command+A Command+C End Command+V", "left femurleft femur|")]
    [InlineData("left femur", "Command+A Delete Command+Z", "left femur|")]
    [InlineData("left femur", "Backspace Command+Z Command+Shift+Z", "left femu|")]
    [InlineData("a", "Right Delete Home Backspace Left", "|a")]
    [InlineData("ae\u0301👍🏽", "Backspace Left", "a|e\u0301")]
    [InlineData("大腿骨のあたま", "Word+Backspace", "大腿骨|")]
    [InlineData("0000\n0\n0000", "Left Up Up", "000|0\n0\n0000")]
    [InlineData("ab\ncd", "Home Left Home Shift+End Enter", "\n|\ncd")]
    public void KeysEdit(string text, string keys, string expected)
    {
        field.IsMultiLine = text.Contains('\n');
        field.Text = text;

        foreach (string chord in keys.Split(' ')) Chord(chord);

        Assert.Equal(expected, field.Text.Insert(field.Caret, "|"));
    }

    /// <summary>
    /// The tab and the line break inside the text each become one space, the full-width 2 becomes
    /// an ASCII digit, and a second minus or @ is dropped. With a limit of 3, the emoji would need
    /// two UTF-16 units after ab, so the paste ends there and c is left out too.
    /// </summary>
    [Theory]
    [InlineData(InputContentType.Standard, 0, "a\tb\r\nc\0\n", "a b c")]
    [InlineData(InputContentType.Standard, 3, "ab😀c", "ab")]
    [InlineData(InputContentType.Integer, 0, "-1a-２.3", "-123")]
    [InlineData(InputContentType.Email, 0, " a.b@c@d,e ", "a.b@cde")]
    public void PastedTextKeepsToTheFieldsRules(InputContentType type, int limit, string pasted, string expected)
    {
        (field.ContentType, field.CharacterLimit, Desktop.Clipboard) = (type, limit, pasted);

        Chord("Command+V");

        Assert.Equal(expected, field.Text);
    }

    [Fact]
    public void EveryChangeIsReportedOnce()
    {
        field.Text = "rib";
        field.Text = "rib";
        // The repeated Backspace deletes and reports again, while the second assignment of rib and
        // the Left key change no text and add no report.
        Send(new TextEvent("s"), new KeyEvent(Key.Backspace, true), new KeyEvent(Key.Backspace, true, IsRepeat: true));
        Press(Key.Left);

        Assert.Equal(["rib", "ribs", "rib", "ri"], changes);
    }

    [Fact]
    public void AReadOnlyFieldCanOnlyBeCopied()
    {
        (field.Text, field.IsReadOnly) = ("tibia", true);
        field.Activate();

        Send(new TextEvent("x"));
        foreach (string chord in new[] { "Command+C", "Command+X", "Backspace", "Command+V" }) Chord(chord);

        Assert.Equal(("tibia", "tibia"), (field.Text, Desktop.Clipboard));
    }

    [Fact]
    public void ComposedInputIsShownButCountsOnlyWhenFinished()
    {
        float start = Desktop.TextCaret!.Value.X;

        // While a composition is open, Backspace and Enter leave it and the focus alone. Text
        // stays empty though the label shows two characters, each 20 wide, which puts the caret 40
        // further on.
        Send(new CompositionEvent("ほね", 2));
        Press(Key.Backspace);
        Press(Key.Enter);
        Assert.Equal(("ほね", "", true), (field.TextLabel.Text, field.Text, field.HasFocus));
        Assert.False(field.Placeholder.Object.ActiveSelf);
        Assert.Equal(start + 40, Desktop.TextCaret!.Value.X, 0.5);

        Send(new TextEvent("骨"), new CompositionEvent("", 0), new CompositionEvent("の", 1));
        // Clicking elsewhere finishes the open composition, so its character joins the text before
        // the focus goes.
        Click(Vector2.One);
        Assert.Equal(["骨", "骨の"], changes);
        Assert.Null(Desktop.TextCaret);
    }

    [Fact]
    public void TheMouseSelects()
    {
        field.Text = "骨骨骨骨 left femur";
        Frames();
        Vector2 At(float x) => field.TextLabel.Rect.LocalToScreen(new(x, 40));

        // The four ideographs are 20 wide each, so 23 and 55 round to the boundaries at 20 and 60
        // and enclose the second and third.
        Send(new MouseMoveEvent(At(23)), new MouseButtonEvent(MouseButton.Left, true));
        Send(new MouseMoveEvent(At(55)), new MouseButtonEvent(MouseButton.Left, false));
        Assert.Equal("骨骨", field.Selection);

        Click(At(100));
        Click(At(100));
        Assert.Equal("left", field.Selection);
        Click(At(100));
        Assert.Equal(field.Text, field.Selection);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheCaretStaysInView(bool isMultiLine)
    {
        field.IsMultiLine = isMultiLine;
        Send(new TextEvent(string.Concat(Enumerable.Repeat("femur and tibia ", 20))));
        Assert.True(field.Rect.ScreenArea.Contains(Desktop.TextCaret!.Value.Center));

        field.Text = "femur";
        Frames();
        Assert.True(field.Rect.ScreenArea.Contains(field.TextLabel.Rect.ScreenArea.Min + Vector2.One));
    }

    [Theory]
    [InlineData("Enter")]
    [InlineData("Escape")]
    [InlineData("hidden")]
    [InlineData("destroyed")]
    [InlineData("disabled")]
    public void KeysReachTheSceneOnlyAfterTheFocusHasGone(string how)
    {
        Send(new KeyEvent(Key.W, true));
        Assert.False(Inputs.IsHeld(Key.W));

        if (how == "hidden") field.Object.SetActive(false);
        else if (how == "destroyed") field.Object.DestroyNow();
        else if (how == "disabled") field.Interactable = false;
        else Chord(how);

        Send(new KeyEvent(Key.S, true));
        Assert.True(Inputs.IsHeld(Key.S));
        Assert.Null(Desktop.TextCaret);
    }

    [Fact]
    public void TabGoesToTheNextFieldThatIsNotCovered()
    {
        canvas.AddInputField("Covered", 20, Color.Black).Sized(300, 80).At(Align.Top);
        canvas.AddBox("Cover", Color.White).Dock(Align.Top, 100);
        var next = canvas.AddInputField("Next", 20, Color.Black).Sized(300, 80).At(Align.Bottom);
        Frames();

        // Both events go in one batch, so the focus must have moved before the letter is handled.
        Send(new KeyEvent(Key.Tab, true), new TextEvent("a"));

        Assert.Equal(("", "a", true), (field.Text, next.Text, next.HasFocus));
    }

    [Fact]
    public void AFocusedFieldAtRestAllocatesNothing()
    {
        field.Text = "femur";
        // Lets the work for the new text finish, so that the measured stretch is pure rest.
        Seconds(2);

        AllocatesNothing(() => Seconds(2));
    }

    /// <summary>
    /// Presses the keys in written order and then releases them in that same order, so a modifier
    /// named first is down when the key after it arrives. Outside macOS, Word and Command both give
    /// the left Control key.
    /// </summary>
    private static void Chord(string chord)
    {
        var keys = chord.Split('+').Select(name => name switch
        {
            "Word" => OperatingSystem.IsMacOS() ? Key.LeftAlt : Key.LeftControl,
            "Command" => OperatingSystem.IsMacOS() ? Key.LeftCommand : Key.LeftControl,
            "Shift" => Key.LeftShift,
            _ => Enum.Parse<Key>(name),
        }).ToList();
        Send([.. keys.Select(key => new KeyEvent(key, true)), .. keys.Select(key => new KeyEvent(key, false))]);
    }
}
