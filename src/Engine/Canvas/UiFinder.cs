namespace Engine.Canvas;

/// <summary>A graphic that shows words.</summary>
public interface IShownText
{
    string ShownText { get; }
}

/// <summary>Finds what a person sees on the screen, for scripted journeys and tests.</summary>
public static class UiFinder
{
    /// <summary>
    /// The visible object that shows this text or has this name ("Parent/Child" narrows it down), and the middle of its visible part
    /// in screen pixels. What the pointer can reach wins over what is covered, a text over a name, and the front over the back.
    /// </summary>
    public static (UiRect Rect, Vector2 Center)? Find(string textOrName)
    {
        (UiRect, Vector2)? best = null;
        int bestScore = -1;
        foreach (var item in DisplayList.Current().Where(item => item.IsVisible).ToArray())
        {
            bool byText = item.Graphic is IShownText text && Plain(text.ShownText) == textOrName;
            var rect = byText ? item.Graphic.Rect : Named(item.Graphic.Rect, textOrName);
            if (rect == null) continue;
            var shown = rect.ScreenArea.Grown(0.5f).Intersect(item.Clip.Area);
            if (shown.IsEmpty) continue;
            int score = (IsReachable(rect, shown.Center) ? 2 : 0) + (byText ? 1 : 0);
            if (score >= bestScore) (best, bestScore) = ((rect, shown.Center), score);
        }
        return best;
    }

    /// <summary>Every text on the screen, from back to front.</summary>
    public static string[] VisibleTexts() =>
        [.. DisplayList.Current().Where(item => item.IsVisible).Select(item => item.Graphic).OfType<IShownText>()
            .Select(text => Plain(text.ShownText)).Where(text => text != "")];

    /// <summary>Everything that answers a press and is not covered, with the middle of its visible part, from back to front.</summary>
    public static (UiRect Rect, Vector2 Center)[] Controls() =>
    [
        .. (from item in DisplayList.Current().ToArray()
            where item.IsVisible && item.Graphic.BlocksPointer
            let control = (item.Graphic.Object.GetInParents<IPointerDown>() as UiComponent)?.Rect
            where control != null && control.Get<Selectable>() is not { AcceptsInput: false }
            let shown = item.Graphic.Rect.ScreenArea.Intersect(item.Clip.Area)
            where !shown.IsEmpty && IsWithin(UiPointers.HitTest(shown.Center), control)
            select (control, shown.Center)).DistinctBy(found => found.control),
    ];

    private static string Plain(string text) => text.Replace('\u00a0', ' ').Replace('\n', ' ').Trim();

    private static UiRect? Named(UiRect? rect, string path)
    {
        int slash = path.LastIndexOf('/');
        for (; rect != null; rect = rect.Parent)
        {
            string name = rect.Object.Name;
            if (name == path || slash > 0 && name == path[(slash + 1)..] && Named(rect.Parent, path[..slash]) != null) return rect;
        }
        return null;
    }

    private static bool IsReachable(UiRect rect, Vector2 point) =>
        UiPointers.HitTest(point) is not { } hit || IsWithin(hit, rect) || IsWithin(rect, hit);

    private static bool IsWithin(UiRect? rect, UiRect ancestor) => rect != null && (rect == ancestor || IsWithin(rect.Parent, ancestor));
}
