namespace Veltis.Selection;

public sealed partial class SelectionFunctions
{
    public Dictionary<Vector3, SceneObject> SecretColorToStructure => XMLFunctions.Required.Body.ByColor;
    public Dictionary<Vector3, SceneObject> ExtraSecretColorToStructure => XMLFunctions.Required.Extra.ByColor;

    /// <summary>What the latest pick found.</summary>
    public Vector3 CurrentSecretColor { get; set; }

    /// <summary>What the pick before it found; a double tap compares the two.</summary>
    public Vector3 PreviousSecretColor { get; set; }

    /// <summary>Set by such a view for as long as it is open.</summary>
    public IPaintedView? PaintedView { get; set; }

    /// <summary>Picks at a screen point. Over the UI nothing is picked, the colours stay, and the answer is false.</summary>
    public bool IsMouseOverObject(Vector2 position)
    {
        if (UIDetection.InputOverUI) return false;
        Camera camera = ObjectInspectionCamera.Required.MainCamera;
        position = Vector2.Clamp(position, Vector2.One, Screen.Size - Vector2.One);
        PreviousSecretColor = CurrentSecretColor;
        CurrentSecretColor = PaintedView == null ? PickingColor.Quantise(camera.Pick(position)) : PickingColor.None;
        PaintedView?.SaveSelectionColor(camera.Pick(position, PickMode.Map));
        return true;
    }

    /// <summary>The structure that the latest pick found.</summary>
    public SceneObject? GetSelectedObject() =>
        ExtraSecretColorToStructure.GetValueOrDefault(CurrentSecretColor) ?? SecretColorToStructure.GetValueOrDefault(CurrentSecretColor)
        ?? XMLFunctions.Required.Markers.ByColor.GetValueOrDefault(CurrentSecretColor);

    public bool IsBodyPartBeingSelected() => GetSelectedObject() != null;
}
