namespace Engine.Canvas;

/// <summary>What the layout remembers of one rectangle between passes.</summary>
internal struct LayoutState()
{
    public bool Dirty = true;
    public bool AwaitsHeight;
    public Vector2 ArrangedSize;
    public LayoutSize? Width, Height;

    public void Invalidate()
    {
        Dirty = true;
        Width = Height = null;
    }
}

/// <summary>Widths first, then heights, top down, entering only the branches in which something changed.</summary>
internal static class LayoutPass
{
    // A fitter can change what its parent has already used; nested fitters settle in a few rounds.
    private const int MostRounds = 6;

    public static void Run(UiRect root)
    {
        for (int round = 0; round < MostRounds && root.Layout.Dirty; round++)
        {
            var parentSize = root.Parent?.Size ?? default;
            Arrange(root, 0, parentSize);
            Arrange(root, 1, parentSize);
            DisplayList.Invalidate();
        }
    }

    public static LayoutSize Measure(UiRect rect, int axis)
    {
        ref var known = ref axis == 0 ? ref rect.Layout.Width : ref rect.Layout.Height;
        return known ??= Ask(rect, axis);
    }

    private static void Arrange(UiRect rect, int axis, Vector2 parentSize)
    {
        ref var state = ref rect.Layout;
        bool resized = rect.SizeWithin(parentSize)[axis] != state.ArrangedSize[axis];
        if (axis == 0)
        {
            if (!state.Dirty && !resized) return;
            (state.Dirty, state.Height) = (false, null);
        }
        else if (!state.AwaitsHeight && !resized) return;
        state.AwaitsHeight = axis == 0;

        var components = rect.Object.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is ILayoutFitter fitter && components[i].Enabled) fitter.Fit(axis);
        var size = rect.SizeWithin(parentSize);
        state.ArrangedSize[axis] = size[axis];
        for (int i = 0; i < components.Length; i++)
            if (components[i] is LayoutGroup { Enabled: true } group) group.Arrange(axis, size);

        var children = rect.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i].Object.ActiveSelf) Arrange(children[i], axis, size);
    }

    private static LayoutSize Ask(UiRect rect, int axis)
    {
        Vote min = new(), preferred = new(), flexible = new();
        var components = rect.Object.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutSize source || !components[i].Enabled) continue;
            var size = source.Measure(axis);
            min.Cast(size.Min, source.LayoutPriority);
            preferred.Cast(size.Preferred, source.LayoutPriority);
            flexible.Cast(size.Flexible, source.LayoutPriority);
        }
        // A height that is set by hand, as while a row folds up, must be able to go below what the content needs.
        if (preferred.Priority > min.Priority) min.Value = Math.Min(min.Value, preferred.Value);
        return new(min.Value, Math.Max(min.Value, preferred.Value), flexible.Value);
    }

    private struct Vote()
    {
        public float Value;
        public int Priority = int.MinValue;

        public void Cast(float value, int priority)
        {
            if (value < 0 || priority < Priority) return;
            Value = priority > Priority ? value : Math.Max(Value, value);
            Priority = priority;
        }
    }
}
