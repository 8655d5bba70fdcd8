namespace Veltis.Ui;

/// <summary>Watches how much of the screen's edges notches and system bars cover.</summary>
[Order(WakeOrder.Scaling), MainScenePart]
public sealed class SetCanvasBounds : Singleton<SetCanvasBounds>
{
    private Edges? applied;

    public Signal onSafeAreaChanged { get; } = new();

    public Rect GetSafeArea() => Screen.SafeArea;

    /// <summary>In pixels.</summary>
    public Edges GetCurrentSafeAreaOffsets()
    {
        UpdateValues();
        return applied!.Value;
    }

    /// <summary>In UI units, as are the four sides below.</summary>
    public Edges GetScaledSafeAreaOffsets()
    {
        var (left, top, right, bottom) = GetCurrentSafeAreaOffsets();
        float factor = ScalingManager.ScaleFactor();
        return new(left / factor, top / factor, right / factor, bottom / factor);
    }

    public float Top() => GetScaledSafeAreaOffsets().Top;

    public float Bottom() => GetScaledSafeAreaOffsets().Bottom;

    public float Left() => GetScaledSafeAreaOffsets().Left;

    public float Right() => GetScaledSafeAreaOffsets().Right;

    public void UpdateValues()
    {
        Edges insets = new(Left: Screen.Insets.X, Bottom: Screen.Insets.Y, Right: Screen.Insets.Z, Top: Screen.Insets.W);
        if (insets != applied) ApplySafeArea(insets);
    }

    protected override void LateStep() => UpdateValues();

    private void ApplySafeArea(Edges insets)
    {
        applied = insets;
        var last = OrientationManager.instance?.LastScreenOrientation ?? ScreenOrientation.Unknown;
        Log.Message(
            FormattableString.Invariant(
                $"SAFE AREA CHANGED\nSAFE AREAS:\nX: {insets.Left}\nY: {insets.Bottom}\nW: {insets.Right}\nH: {insets.Top}")
            + $"\nSCREEN ORIENTATION: {OrientationManager.Current}\nLAST SCREEN ORIENTATION: {last}");
        onSafeAreaChanged.Raise();
    }
}
