namespace Veltis.Ui;

/// <summary>
/// A list or grid of any length in which only the rows on screen exist: one that scrolls out is filled again for an item that
/// scrolls in. It sits on a list made by <see cref="Surfaces.AddList"/>, and all its rows have one height.
/// </summary>
/// <param name="makeRow">Adds an empty row to the rectangle that it is given.</param>
/// <param name="fillRow">Makes a row show the item with this index, whatever it showed before.</param>
public sealed class VirtualList<TRow>(float rowHeight, Func<UiRect, TRow> makeRow, Action<TRow, int> fillRow) : UiComponent
    where TRow : UiComponent
{
    private readonly Dictionary<int, TRow> rows = [];
    private readonly Stack<TRow> spare = [];

    public int Count { get; private set; }

    /// <summary>More than one makes a grid, filled line by line.</summary>
    public int Columns
    {
        get;
        set
        {
            field = Math.Max(1, value);
            if (Count > 0) Resize();
        }
    } = 1;

    /// <summary>The rows that exist now, by the index of their item.</summary>
    public IReadOnlyDictionary<int, TRow> Rows => rows;

    /// <summary>How many lines the view shows whole; at least one.</summary>
    public int LinesInView => Math.Max(1, (int)(Rect.Height / rowHeight));

    public ScrollView View => field ??= Get<ScrollView>() ?? throw new InvalidOperationException($"{Object.Name} is no list.");

    private UiRect Content => View.Content!;

    /// <summary>Shows so many new items, from the top.</summary>
    public void Show(int count)
    {
        Count = count;
        Content.Y = 0;
        View.StopMovement();
        Resize();
    }

    /// <summary>Scrolls as little as it takes to show an item whole.</summary>
    public void Reveal(int index)
    {
        float top = index / Columns * rowHeight;
        Content.Y = Math.Min(top, Math.Max(Content.Y, top + rowHeight - Rect.Height));
        View.StopMovement();
        Cover();
    }

    protected override void Wake() => View.ValueChanged.Add(this, _ => Cover());

    private void Resize()
    {
        Content.Tall((Count + Columns - 1) / Columns * rowHeight);
        Release(_ => true);
        UiCanvas.UpdateLayout();
        Cover();
    }

    private void Cover()
    {
        int first = Math.Max(0, (int)(Content.Y / rowHeight)) * Columns;
        int end = Math.Min(Count, (int)MathF.Ceiling((Content.Y + Rect.Height) / rowHeight) * Columns);
        Release(index => index < first || index >= end);
        for (int index = first; index < end; index++)
        {
            if (!rows.ContainsKey(index)) fillRow(rows[index] = Place(index), index);
        }
        foreach (var row in spare) row.Object.SetActive(false);

        // A list that shows all it has does not give when it is pulled.
        View.Elastic = Content.Height > Rect.Height;
    }

    /// <summary>From the last to the first, so that a list filled anew gets each row back in its place, with less to paint.</summary>
    private void Release(Func<int, bool> isDone)
    {
        foreach (int index in rows.Keys.Where(isDone).OrderDescending().ToArray())
        {
            spare.Push(rows[index]);
            rows.Remove(index);
        }
    }

    private TRow Place(int index)
    {
        var row = spare.TryPop(out var used) ? used : makeRow(Content).Floating().Dock(Align.Top, rowHeight);
        float column = index % Columns;
        row.Span(0, column / Columns, (column + 1) / Columns).Rect.Y = -(index / Columns) * rowHeight;
        row.Object.SetActive(true);
        return row;
    }
}
