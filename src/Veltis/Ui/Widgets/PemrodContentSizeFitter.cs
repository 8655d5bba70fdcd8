namespace Veltis.Ui;

/// <summary>Fits its content, but keeps a margin to the screen's width, along both axes.</summary>
public sealed class PemrodContentSizeFitter : SizeFitter
{
    public float defaultSpaceFromEdgeOfScreen = 40;

    /// <summary>The phone's tool bar, which in landscape runs along a side and narrows the screen.</summary>
    public static UiRect? PhoneBar { get; set; }

    public float spaceFromEdgeOfScreen { get; private set; } = 40;

    public void SetExtraSpaceFromEdgeOfScreen(float val) => spaceFromEdgeOfScreen = val + defaultSpaceFromEdgeOfScreen;

    public void UpdateFromRotation() => Rect.MarkLayoutDirty();

    protected override void Wake() => Screen.Changed.Add(this, UpdateFromRotation);

    protected override float Limit(int axis, float wanted)
    {
        SetExtraSpaceFromEdgeOfScreen(Screen.IsLandscape && PhoneBar.Alive() ? Math.Min(PhoneBar.Width, PhoneBar.Height) : 0);
        return Math.Min(wanted, ScalingManager.ScaledScreenWidth() - spaceFromEdgeOfScreen);
    }
}
