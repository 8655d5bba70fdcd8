namespace Engine.Canvas;

/// <summary>Finds the objects that handle an event and calls their components.</summary>
internal static class PointerRouting
{
    /// <summary>The nearest object, from this one upwards, with an enabled handler that passes the test.</summary>
    public static UiRect? Nearest<T>(UiRect? rect, PointerEvent pointer, Func<T, PointerEvent, bool>? test = null)
    {
        for (; rect.Alive(); rect = rect.Parent)
        {
            var components = rect.Object.Components;
            for (int i = 0; i < components.Length; i++)
                if (components[i] is T handler && components[i].IsRunning && test?.Invoke(handler, pointer) != false) return rect;
        }
        return null;
    }

    /// <summary>
    /// Calls every enabled handler of an object. Events that end something (<paramref name="evenHidden"/>) also reach
    /// an object that was hidden meanwhile, or it would stay hovered or dragged for ever.
    /// </summary>
    public static void Send<T>(UiRect? rect, PointerEvent pointer, Action<T, PointerEvent> call, bool evenHidden = false)
    {
        if (!rect.Alive()) return;
        var components = rect.Object.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is T handler && (evenHidden ? components[i].Enabled : components[i].IsRunning)) call(handler, pointer);
    }
}
