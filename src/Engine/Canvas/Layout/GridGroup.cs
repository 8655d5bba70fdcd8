/*
 * Derives rows, measured height and each child's place from a column count. Measuring the height
 * reads the rectangle's width, so widths must be settled before heights. Arrange takes the columns
 * from size.X on both axes, which keeps the two passes in agreement.
 */
namespace Engine.Canvas;

/// <summary>Puts its children into equal cells, row by row from the top left.</summary>
public sealed class GridGroup : LayoutGroup
{
    public Vector2 CellSize { get; set => SetLayout(ref field, value); } = new(100);
    public Vector2 Spacing { get; set => SetLayout(ref field, value); }

    /// <summary>0 takes as many as fit.</summary>
    public int Columns { get; set => SetLayout(ref field, value); }

    /// <summary>Widens the cells until a row fills the width.</summary>
    public bool StretchCells { get; set => SetLayout(ref field, value); }

    public override LayoutSize Measure(int axis)
    {
        int count = Members().Count;
        if (axis == 1)
        {
            float height = Span(1, Rows(count, ColumnsIn(Rect.Width)), CellSize.Y);
            return new(height, height);
        }
        // Without fixed columns the preferred block is nearly square: 10 children ask for 4
        // columns.
        int wanted = Columns > 0 ? Columns : (int)MathF.Ceiling(MathF.Sqrt(count));
        return new(Span(0, Math.Max(1, Columns), CellSize.X), Span(0, wanted, CellSize.X));
    }

    internal override void Arrange(int axis, Vector2 size)
    {
        var members = Members();
        int columns = ColumnsIn(size.X);
        // A span of cells with width 0 is padding plus gaps; the columns share what is left.
        float cell = axis == 0 && StretchCells ? (size.X - Span(0, columns, 0)) / columns : CellSize[axis];
        int used = axis == 1 ? Rows(members.Count, columns) : StretchCells ? columns : Math.Min(columns, members.Count);
        float start = Padding.Lead(axis) + (size[axis] - Span(axis, used, cell)) * Alignment.Lead(axis);
        for (int i = 0; i < members.Count; i++)
            members[i].Place(axis, start + (axis == 0 ? i % columns : i / columns) * (cell + Spacing[axis]), cell);
    }

    private static int Rows(int count, int columns) => (count + columns - 1) / columns;

    /// <summary>
    /// The extra spacing makes up for the gap that the last cell lacks: width 320, cells 100,
    /// spacing 10 and no padding give 330.01 / 110, so 3. The 0.01 absorbs rounding, and at least 1
    /// keeps the divisions by this count valid.
    /// </summary>
    private int ColumnsIn(float width) => Columns > 0
        ? Columns
        : Math.Max(1, (int)((width - Padding.Sum(0) + Spacing.X + 0.01f) / Math.Max(1, CellSize.X + Spacing.X)));

    private float Span(int axis, int cells, float cell) => Padding.Sum(axis) + cells * cell + Math.Max(0, cells - 1) * Spacing[axis];
}
