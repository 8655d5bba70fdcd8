/*
 * Turns one key press into a caret move, an edit, a copy or a change of focus. Obey runs inside
 * Change, which afterwards refreshes the view and raises the signals, so nothing here does that.
 * Caret moves from Destination are tried first, then the commands that also work in a read-only
 * field, and Edit comes last.
 */
namespace Engine.Canvas.Text;

public sealed partial class InputField
{
    private static readonly bool IsMac = OperatingSystem.IsMacOS();

    // Going up and down through a short line must not lose the column.
    private float? columnToKeep, previousColumn;

    private void Obey(Key key, KeyModifiers modifiers)
    {
        bool shift = modifiers.HasFlag(KeyModifiers.Shift);
        bool byWord = modifiers.HasFlag(IsMac ? KeyModifiers.Alt : KeyModifiers.Control);

        // Control with Alt is how Windows reports the key that types "@" and "€".
        bool command = (modifiers & ~KeyModifiers.Shift) == (IsMac ? KeyModifiers.Command : KeyModifiers.Control);

        if (Destination(key, shift, byWord, command) is { } place) editor.MoveTo(place, shift);
        else if (key == Key.A && command) editor.Select(0, Text.Length);
        else if (key is Key.C or Key.Insert && command) Copy();
        else if (key == Key.Tab) PassFocus(shift ? -1 : 1);
        else if (key == Key.Escape) Deactivate();
        else if (key is Key.Enter or Key.KeypadEnter && !IsMultiLine) Submit();
        else if (!IsReadOnly) Edit(key, shift, byWord, command);
    }

    private void Edit(Key key, bool shift, bool byWord, bool command)
    {
        switch (key)
        {
            // Shift with Delete cuts only a selection; without one it falls through to the plain
            // Delete below, so this case must stand first.
            case Key.X when command:
            case Key.Delete when shift && editor.HasSelection:
                Copy();
                editor.DeleteTo(Caret);
                break;
            case Key.V when command:
            case Key.Insert when shift:
                // Only breaks at the end are trimmed here: "abc\n" goes in as "abc".
                editor.Insert(IsMultiLine ? Host.Desktop.Clipboard : Host.Desktop.Clipboard.TrimEnd('\r', '\n'));
                break;
            case Key.Z when command && !shift: editor.Undo(); break;
            case Key.Z or Key.Y when command: editor.Redo(); break;
            case Key.Backspace: editor.DeleteTo(editor.PlaceBeside(-1, byWord)); break;
            case Key.Delete: editor.DeleteTo(editor.PlaceBeside(1, byWord)); break;
            // Reached only with many lines, since Obey submits a field of one line.
            case Key.Enter or Key.KeypadEnter: editor.Insert("\n"); break;
        }
    }

    /// <summary>Where a key takes the caret; none for keys that do not move it.</summary>
    private int? Destination(Key key, bool shift, bool byWord, bool command)
    {
        // Command with Left or Right goes to the edge of the line, with Up or Down to the edge of
        // the text, so the flag survives only for those two.
        if (IsMac && command)
        {
            command = key is Key.Up or Key.Down;
            key = key switch { Key.Left or Key.Up => Key.Home, Key.Right or Key.Down => Key.End, _ => key };
        }

        // Keys are obeyed only while nothing is being composed, so places in the shown layout are
        // also places in Text.
        var layout = TextLabel.Layout;
        int line = layout.LineOf(Caret);
        // A plain arrow leaves a selection at its near end instead of stepping beyond it.
        bool collapses = editor.HasSelection && !shift && !byWord;
        return key switch
        {
            Key.Left => collapses ? editor.SelectionStart : editor.PlaceBeside(-1, byWord),
            Key.Right => collapses ? editor.SelectionEnd : editor.PlaceBeside(1, byWord),
            Key.Home => command ? 0 : layout.Lines[line].Start,
            Key.End => command ? Text.Length : layout.LastCaretPlace(line),
            Key.Up => PlaceOnLine(layout, line, -1),
            Key.Down => PlaceOnLine(layout, line, 1),
            Key.PageUp => PlaceOnLine(layout, line, -view.LinesInView),
            Key.PageDown => PlaceOnLine(layout, line, view.LinesInView),
            _ => null,
        };
    }

    private int PlaceOnLine(TextLayout layout, int line, int linesDown)
    {
        columnToKeep = previousColumn ?? layout.OffsetIn(layout.Lines[line], Caret);
        int target = line + linesDown;
        return target < 0 ? 0 : target >= layout.Lines.Count ? Text.Length : layout.CaretPlaceAt(target, columnToKeep.Value);
    }

    private void Copy()
    {
        if (editor.HasSelection) Host.Desktop.Clipboard = editor.Selection;
    }

    private void Submit()
    {
        // Listeners run while the field still has the focus; if one takes it away, Deactivate does
        // nothing.
        Submitted.Raise(Text);
        Deactivate();
    }

    private void PassFocus(int direction)
    {
        if (Object.GetInParents<IFocusScope>() is { } scope) scope.MoveFocus(direction);
        else Neighbour(direction).Activate();
    }

    /// <summary>The next or the previous of the fields that the user can reach now: none behind a popup, none off the screen.</summary>
    private InputField Neighbour(int direction)
    {
        var fields = (Rect.Canvas?.Object ?? Object).GetAllInChildren<InputField>().FindAll(other => other == this
            || (other.AcceptsInput && UiPointers.HitTest(other.Rect.ScreenArea.Center)?.Object.IsWithin(other.Object) == true));
        // The list always holds this field, so it is never empty. Adding the count keeps the index
        // from going negative: back from the first of 3 gives (0 - 1 + 3) % 3 = 2.
        return fields[(fields.IndexOf(this) + direction + fields.Count) % fields.Count];
    }
}
