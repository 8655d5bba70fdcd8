namespace Veltis.Search;

// The field keeps the keyboard for as long as the screen is open, and passes on the keys that mean the list.
public sealed partial class AnatomySearchScreen
{
    private int markedIndex;

    /// <summary>The hit that Enter chooses.</summary>
    public AnatomySearchResult? MarkedHit => currentResults.ElementAtOrDefault(markedIndex);

    protected override void LateStep()
    {
        if (IsClosing || !Inputs.WentUp(MouseButton.Left)) return;
        if (UiPointers.HitTest(Inputs.MousePosition)?.Object.IsWithin(Object) == true) inputField.Select();
    }

    private bool TakeKey(Key key)
    {
        switch (key)
        {
            case Key.Down: MoveMark(1); break;
            case Key.Up: MoveMark(-1); break;
            case Key.PageDown: MoveMark(list.LinesInView); break;
            case Key.PageUp: MoveMark(-list.LinesInView); break;

            // Who types a name and presses Enter wants to see it, also when it is hidden now.
            case Key.Enter or Key.KeypadEnter: MoveMark(0)?.ShowMe(); break;

            // Escape closes the screen through the back button's stack.
            default: return key is Key.Escape or Key.Tab;
        }
        return true;
    }

    /// <summary>Gives the marked row, which is then in view; null without hits.</summary>
    private AnatomySearchElement? MoveMark(int by)
    {
        CatchUpWithTyping();
        if (currentResults.Count == 0) return null;
        markedIndex = Math.Clamp(markedIndex + by, 0, currentResults.Count - 1);
        list.Reveal(markedIndex);
        foreach (var (index, row) in list.Rows) row.IsMarked = index == markedIndex;
        return list.Rows.GetValueOrDefault(markedIndex);
    }

    /// <summary>A key that follows a letter within a frame or two means the hits for that letter, not those still on show.</summary>
    private void CatchUpWithTyping()
    {
        if (pendingSearch is not { } search) return;
        search.Stop();
        FinishPerformSearch(AnatomySearch.Instance.PerformSearch(Query, filters: null, out var systems), systems);
    }
}
