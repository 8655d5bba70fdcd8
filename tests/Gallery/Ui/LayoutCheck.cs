namespace Gallery.Ui;

/// <summary>Looks at the texts below a UI object as a proofreader would.</summary>
public static class LayoutCheck
{
    // In pixels. Line boxes may touch, and boxes are snapped to the pixel grid.
    private const float Tolerance = 1;

    // The top and bottom of a line hold no ink.
    private const float AirInEm = 0.15f;

    /// <summary>
    /// Every shown text that is missing, cut off or shortened, runs off its ground or the safe area, is hidden by a mask that does
    /// not scroll, or overlaps another text or an icon below the same root. Call it while nothing slides.
    /// </summary>
    /// <param name="mayBeShortened">Picks the labels that are meant to end in "…" when they are too long.</param>
    public static List<string> Faults(UiComponent root, Func<Label, bool>? mayBeShortened = null)
    {
        UiCanvas.UpdateLayout();
        var shown = root.Object.GetAllInChildren<Graphic>().FindAll(IsShown);
        var labels = shown.OfType<Label>().Where(label => label.ShownText.Trim() != "").ToList();
        List<string> faults = [];
        foreach (var label in labels)
        {
            if (FaultOf(label, mayBeShortened?.Invoke(label) ?? false) is { } fault) faults.Add($"{Describe(label)} {fault}");
        }

        var marks = labels.SelectMany(label => Lines(label).Select(line => (Owner: (Graphic)label, Area: Unmasked(label, line))))
            .Concat(shown.Where(graphic => graphic is Image { Sprite: not null })
                .Select(icon => (Owner: icon, Area: Unmasked(icon, icon.Rect.ScreenArea)))).ToList();
        faults.AddRange(
            from first in marks.Index()
            where first.Item.Owner is Label
            from second in marks.Skip(first.Index + 1)
            where !first.Item.Owner.Object.IsWithin(second.Owner.Object) && first.Item.Area.Grown(-Tolerance).Overlaps(second.Area)
            select $"{Describe(first.Item.Owner)} overlaps {Describe(second.Owner)}");
        return [.. faults.Distinct()];
    }

    private static string? FaultOf(Label label, bool mayBeShortened)
    {
        if (label.ShownText.Contains(LocalizationManager.MissingText)) return "is a missing text";
        // What is typed scrolls inside its field.
        if (label.Object.GetInParents<InputField>()?.TextLabel == label) return null;
        if (label.IsCutOff && !mayBeShortened) return "is cut off";

        var ink = Lines(label).Aggregate((all, line) => all.Union(line));
        foreach (var holder in Ancestors(label))
        {
            var area = holder.ScreenArea;
            if (holder.Get<ScrollView>() is { } view) ink = ScrolledInto(area, ink, view);
            bool confines = holder.Get<Mask>() != null || holder.Get<Box>() is { Alpha: > 0 } and not Image { Sprite: not null };
            if (confines && !Holds(area, ink)) return $"runs out of {holder.Object.Name}";
        }
        return Holds(Screen.SafeArea, ink) ? null : "runs off the screen";
    }

    /// <summary>Along an axis that scrolls, whatever is out of view can be brought in.</summary>
    private static Rect ScrolledInto(Rect area, Rect ink, ScrollView view) => new(
        view.Horizontal ? area.X : ink.X, view.Vertical ? area.Y : ink.Y,
        view.Horizontal ? area.Width : ink.Width, view.Vertical ? area.Height : ink.Height);

    private static bool Holds(Rect outer, Rect inner) =>
        outer.Grown(Tolerance).Contains(inner.Min) && outer.Grown(Tolerance).Contains(inner.Max);

    private static bool IsShown(Graphic graphic) => graphic is { IsRunning: true, Alpha: > 0 }
        && Ancestors(graphic).Prepend(graphic.Rect).All(rect => rect.Get<FadeGroup>() is not { Enabled: true, Alpha: 0 });

    private static Rect Unmasked(Graphic graphic, Rect area) =>
        Ancestors(graphic).Where(rect => rect.Get<Mask>() != null).Aggregate(area, (left, mask) => left.Intersect(mask.ScreenArea));

    /// <summary>The ink of each line, in screen pixels.</summary>
    private static IEnumerable<Rect> Lines(Label label)
    {
        var (layout, size) = (label.Layout, label.Rect.Size);
        foreach (var line in layout.Lines)
        {
            Vector2 origin = layout.OriginOf(line, size), air = new(0, line.Size * AirInEm);
            var topLeft = new Vector2(origin.X, size.Y - origin.Y);
            var a = label.Rect.LocalToScreen(topLeft - air);
            var b = label.Rect.LocalToScreen(topLeft + new Vector2(line.Width, -line.Height) + air);
            yield return Rect.Between(Vector2.Min(a, b), Vector2.Max(a, b));
        }
    }

    private static IEnumerable<UiRect> Ancestors(Graphic graphic)
    {
        for (var rect = graphic.Rect.Parent; rect != null; rect = rect.Parent) yield return rect;
    }

    private static string Describe(Graphic graphic) =>
        graphic is Label label ? $"\"{label.ShownText}\"" : $"{graphic.Object.Parent?.Name}/{graphic.Object.Name}";
}
