namespace Engine.Canvas;

/// <summary>The root of a tree of UI rectangles. It covers the window, in units of <see cref="ScaleFactor"/> pixels.</summary>
[Order(int.MinValue)]
public sealed class UiCanvas : UiComponent
{
    internal static readonly List<UiCanvas> Active = [];

    private Vector2 laidOutPixels;

    static UiCanvas()
    {
        World.PointerStage.Add(UiPointers.Process);
        World.LayoutStage.Add(UpdateLayout);
    }

    public float ScaleFactor { get; set => SetLayout(ref field, value > 0 ? value : field); } = 1;

    /// <summary>Off leaves the canvas out of the picture while its objects and tasks go on.</summary>
    public bool Draws { get; set => SetLook(ref field, value); } = true;

    /// <summary>Canvases of higher order cover those of lower order.</summary>
    public int SortOrder { get; set => SetLook(ref field, value); }

    public Vector2 Size => Screen.Size / ScaleFactor;

    /// <summary>A canvas inside another is an ordinary rectangle.</summary>
    internal bool IsRoot => Rect.Parent == null;

    /// <summary>Does all pending layout of every canvas now.</summary>
    public static void UpdateLayout()
    {
        for (int i = 0; i < Active.Count; i++)
        {
            var canvas = Active[i];
            canvas.SetLayout(ref canvas.laidOutPixels, Screen.Size);
            if (canvas.IsRoot) LayoutPass.Run(canvas.Rect);
        }
    }

    protected override void Wake() => Rect.OwnCanvas = this;

    protected override void OnEnabled()
    {
        Active.Add(this);
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        Active.Remove(this);
        base.OnDisabled();
    }
}
