namespace Veltis.Ui;

/// <summary>A screen that is one long list. It sits on a list made by <see cref="Surfaces.AddList"/>.</summary>
/// <param name="delta">From the top of one element to the top of the next.</param>
public abstract class ScrollViewUIScreen<TElement>(float delta) : UiComponent where TElement : UiComponent
{
    private VirtualList<TElement> Elements => field ??= Object.Add(new VirtualList<TElement>(delta, MakeElement, Fill));

    /// <summary>Shows so many entries, from the top.</summary>
    public void Reset(int count) => Elements.Show(count);

    public void RefreshAllElements()
    {
        foreach (var (index, element) in Elements.Rows) RefreshElement(index, element);
    }

    protected abstract TElement MakeElement(UiRect content);

    /// <summary>Makes an element show this entry, whatever it showed before.</summary>
    protected abstract void RefreshElement(int contentIndex, TElement element);

    private void Fill(TElement element, int index) => RefreshElement(index, element);
}
