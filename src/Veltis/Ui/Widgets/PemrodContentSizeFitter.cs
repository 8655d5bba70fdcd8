namespace Veltis.Ui;

/// <summary>Fits its content, but keeps a margin to the screen's width, along both axes.</summary>
public sealed class PemrodContentSizeFitter : SizeFitter
{
    public float defaultSpaceFromEdgeOfScreen = 40;

    public float spaceFromEdgeOfScreen { get; private set; } = 40;

    /// <summary>Less than that for what stands in a gap.</summary>
    public float MostWidth
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            Rect.MarkLayoutDirty();
        }
    } = float.PositiveInfinity;

    public void SetExtraSpaceFromEdgeOfScreen(float val) => spaceFromEdgeOfScreen = val + defaultSpaceFromEdgeOfScreen;

    public void UpdateFromRotation() => Rect.MarkLayoutDirty();

    protected override void Wake() => Screen.Changed.Add(this, UpdateFromRotation);

    protected override float Limit(int axis, float wanted)
    {
        SetExtraSpaceFromEdgeOfScreen(ScreenRoom.BarsAt(ScreenEdge.Left) + ScreenRoom.BarsAt(ScreenEdge.Right));
        return Math.Min(wanted, Math.Min(MostWidth, ScalingManager.ScaledScreenWidth() - spaceFromEdgeOfScreen));
    }
}
