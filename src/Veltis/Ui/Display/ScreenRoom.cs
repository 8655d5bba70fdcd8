namespace Veltis.Ui;

public enum ScreenEdge { Left, Top, Right, Bottom }

/// <summary>
/// Knows how much of each edge of the screen is taken, in UI units, by notches and by the bars that have reserved it. Whatever must
/// keep clear of them asks here.
/// </summary>
public static class ScreenRoom
{
    private static readonly List<(UiRect Bar, ScreenEdge Edge)> bars = [];
    private static readonly List<UiRect> cards = [];
    private static Edges announced;

    static ScreenRoom()
    {
        World.PointerStage.Add(NoticeChanges);
        World.OnReset(() =>
        {
            bars.Clear();
            cards.Clear();
            announced = default;
            Changed.Clear();
        });
    }

    /// <summary>Raised in the frame after <see cref="Taken"/> has changed.</summary>
    public static Signal Changed { get; } = new();

    public static Edges Taken
    {
        get
        {
            var notches = SetCanvasBounds.instance?.GetScaledSafeAreaOffsets() ?? default;
            return new(
                notches.Left + BarsAt(ScreenEdge.Left), notches.Top + BarsAt(ScreenEdge.Top),
                notches.Right + BarsAt(ScreenEdge.Right), notches.Bottom + BarsAt(ScreenEdge.Bottom));
        }
    }

    /// <summary>What is left between the top and the bottom.</summary>
    public static float Height => ScalingManager.ScaledScreenHeight() - Taken.Top - Taken.Bottom;

    /// <summary>The same in the column at the right end, which bars at the bottom that end before it leave free.</summary>
    public static float HeightRightOf(float left)
    {
        float height = Height;
        foreach (var (bar, reserved) in bars)
        {
            if (reserved == ScreenEdge.Bottom && bar.IsRunning && bar.ScreenArea.Max.X / ScalingManager.ScaleFactor() <= left) height += bar.Height;
        }
        return height;
    }

    /// <summary>
    /// The bar, which stands inside the notches, takes its own thickness for as long as it is active. A second call moves it.
    /// </summary>
    public static void Reserve(UiRect bar, ScreenEdge edge)
    {
        Release(bar);
        bars.Add((bar, edge));
    }

    public static void Release(UiRect bar) => bars.RemoveAll(entry => entry.Bar == bar || !entry.Bar.Alive());

    /// <summary>The card lies over the model and takes no edge. What comes for a moment looks for a place beside it.</summary>
    public static void Float(UiRect card) => cards.Add(card);

    /// <summary>Where no card reaches into a level strip of the screen, at its widest, between the left and the right bars.</summary>
    public static (float Left, float Right) WidestGap(float bottom, float top)
    {
        float left = Taken.Left, end = ScalingManager.ScaledScreenWidth() - Taken.Right;
        (float Left, float Right) widest = (left, left);
        while (left < end)
        {
            var (from, to) = NextCard(left, end, bottom, top);
            if (from - left > widest.Right - widest.Left) widest = (left, from);
            left = to;
        }
        return widest;
    }

    /// <summary>The thickness of all bars at an edge, which stand one on the other.</summary>
    public static float BarsAt(ScreenEdge edge)
    {
        float thickness = 0;
        foreach (var (bar, reserved) in bars)
        {
            if (reserved == edge && bar.IsRunning) thickness += edge is ScreenEdge.Top or ScreenEdge.Bottom ? bar.Height : bar.Width;
        }
        return thickness;
    }

    /// <summary>The first card in the strip that reaches beyond a place; at the end, when there is none.</summary>
    private static (float From, float To) NextCard(float left, float end, float bottom, float top)
    {
        float scale = ScalingManager.ScaleFactor();
        (float From, float To) next = (end, end);
        foreach (var card in cards)
        {
            if (!card.Alive() || !card.IsRunning) continue;
            Vector2 min = card.ScreenArea.Min / scale, max = card.ScreenArea.Max / scale;
            if (min.Y < top && max.Y > bottom && max.X > left && min.X < next.From) next = (min.X, max.X);
        }
        return next;
    }

    private static void NoticeChanges()
    {
        if (Taken == announced) return;
        announced = Taken;
        Changed.Raise();
    }
}
