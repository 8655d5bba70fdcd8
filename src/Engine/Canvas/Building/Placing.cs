namespace Engine.Canvas;

/// <summary>The words that say where something stands and how large it is. Each returns what it was given, so they chain.</summary>
public static class Placing
{
    /// <summary>Fills the parent, less an inset.</summary>
    public static T Stretch<T>(this T ui, Edges inset = default) where T : UiComponent
    {
        (ui.Rect.AnchorMin, ui.Rect.AnchorMax) = (Vector2.Zero, Vector2.One);
        ui.Rect.SetOffsets(new(inset.Left, inset.Bottom), new(-inset.Right, -inset.Top));
        return ui;
    }

    /// <summary>Puts anchors and pivot on one of the parent's nine places, and moves by x (right) and y (up) from there.</summary>
    public static T At<T>(this T ui, Align place, float x = 0, float y = 0) where T : UiComponent
    {
        ui.Rect.AnchorMin = ui.Rect.AnchorMax = ui.Rect.Pivot = place.ToAnchor();
        ui.Rect.AnchoredPosition = new(x, y);
        return ui;
    }

    /// <summary>A strip along the parent's Top, Bottom, Left or Right edge.</summary>
    public static T Dock<T>(this T ui, Align edge, float thickness, Edges inset = default) where T : UiComponent
    {
        int across = edge is Align.Left or Align.Right ? 0 : 1;
        var rect = ui.Rect;
        rect.Pivot = edge.ToAnchor();
        rect.Stretch(inset).Span(across, rect.Pivot[across], rect.Pivot[across]);
        rect.SizeDelta = rect.SizeDelta.WithElement(across, thickness);
        return ui;
    }

    /// <summary>Sets the two anchors of one axis.</summary>
    public static T Span<T>(this T ui, int axis, float from, float to) where T : UiComponent
    {
        ui.Rect.AnchorMin = ui.Rect.AnchorMin.WithElement(axis, from);
        ui.Rect.AnchorMax = ui.Rect.AnchorMax.WithElement(axis, to);
        return ui;
    }

    public static T Pivoted<T>(this T ui, Align pivot) where T : UiComponent
    {
        ui.Rect.Pivot = pivot.ToAnchor();
        return ui;
    }

    /// <summary>A fixed size, inside a group or outside.</summary>
    public static T Sized<T>(this T ui, float width, float height) where T : UiComponent => ui.Wide(width).Tall(height);

    public static T Sized<T>(this T ui, float side) where T : UiComponent => ui.Sized(side, side);

    public static T Wide<T>(this T ui, float width) where T : UiComponent
    {
        var element = ui.Element();
        (ui.Rect.Width, element.MinWidth, element.PreferredWidth, element.FlexibleWidth) = (width, width, width, 0);
        return ui;
    }

    public static T Tall<T>(this T ui, float height) where T : UiComponent
    {
        var element = ui.Element();
        (ui.Rect.Height, element.MinHeight, element.PreferredHeight, element.FlexibleHeight) = (height, height, height, 0);
        return ui;
    }

    /// <summary>The size asked of the group, which may give less; the one to use for a size that is animated.</summary>
    public static T Prefer<T>(this T ui, float? width = null, float? height = null) where T : UiComponent
    {
        var element = ui.Element();
        (element.PreferredWidth, element.PreferredHeight) = (width ?? element.PreferredWidth, height ?? element.PreferredHeight);
        return ui;
    }

    public static T AtLeast<T>(this T ui, float? width = null, float? height = null) where T : UiComponent
    {
        var element = ui.Element();
        (element.MinWidth, element.MinHeight) = (width ?? element.MinWidth, height ?? element.MinHeight);
        return ui;
    }

    /// <summary>Takes a share of the width that the others in the group leave, whatever its own content asks for.</summary>
    public static T GrowWide<T>(this T ui, float share = 1) where T : UiComponent
    {
        ui.Prefer(width: 0).Element().FlexibleWidth = share;
        return ui;
    }

    public static T GrowTall<T>(this T ui, float share = 1) where T : UiComponent
    {
        ui.Prefer(height: 0).Element().FlexibleHeight = share;
        return ui;
    }

    /// <summary>Stays out of the parent's group and keeps to its own anchors.</summary>
    public static T Floating<T>(this T ui) where T : UiComponent
    {
        ui.Element().IgnoreLayout = true;
        return ui;
    }

    /// <summary>As wide as its content. Inside a group this is not needed.</summary>
    public static T FitWidth<T>(this T ui) where T : UiComponent => ui.With((SizeFitter fitter) => fitter.Horizontal = FitMode.Preferred);

    public static T FitHeight<T>(this T ui) where T : UiComponent => ui.With((SizeFitter fitter) => fitter.Vertical = FitMode.Preferred);

    public static T KeepAspect<T>(this T ui, float ratio, AspectMode mode = AspectMode.FitInParent) where T : UiComponent =>
        ui.With((AspectFitter fitter) => (fitter.Ratio, fitter.Mode) = (ratio, mode));

    /// <summary>Lines the children up from left to right, each at its own height.</summary>
    public static T Row<T>(this T ui, float spacing = 0, Edges padding = default, Align align = Align.Left) where T : UiComponent =>
        ui.With((LinearGroup group) =>
            (group.Vertical, group.ExpandWidth, group.Spacing, group.Padding, group.Alignment) = (false, false, spacing, padding, align));

    /// <summary>Stacks the children from the top down; those without a fixed width fill the column.</summary>
    public static T Column<T>(this T ui, float spacing = 0, Edges padding = default, Align align = Align.TopLeft) where T : UiComponent =>
        ui.With((LinearGroup group) =>
            (group.Vertical, group.ExpandWidth, group.Spacing, group.Padding, group.Alignment) = (true, true, spacing, padding, align));

    /// <summary>Equal cells; with 0 columns, as many as fit.</summary>
    public static T Grid<T>(this T ui, float cellWidth, float cellHeight, float spacing = 0, Edges padding = default, int columns = 0)
        where T : UiComponent =>
        ui.With((GridGroup grid) =>
            (grid.CellSize, grid.Spacing, grid.Padding, grid.Columns) = (new(cellWidth, cellHeight), new(spacing), padding, columns));

    public static LayoutElement Element(this UiComponent ui) => ui.Object.GetOrAdd<LayoutElement>();
}
