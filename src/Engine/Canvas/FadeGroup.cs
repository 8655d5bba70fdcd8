namespace Engine.Canvas;

/// <summary>Fades or switches off an object together with all below it.</summary>
public sealed class FadeGroup : UiComponent
{
    public float Alpha { get; set => SetLook(ref field, Math.Clamp(value, 0, 1)); } = 1;

    /// <summary>Off lets the pointer through to whatever lies behind.</summary>
    public bool BlocksPointer { get; set => SetLook(ref field, value); } = true;

    /// <summary>Off makes every control below act as disabled.</summary>
    public bool Interactable
    {
        get;
        set
        {
            if (SetLook(ref field, value)) RefreshControls(Rect);
        }
    } = true;

    private static void RefreshControls(UiRect rect)
    {
        rect.Object.Get<Selectable>()?.RefreshState();
        for (int i = 0; i < rect.Children.Count; i++) RefreshControls(rect.Children[i]);
    }
}
