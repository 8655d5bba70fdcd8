namespace Veltis.Selection;

/// <summary>The one way to change or ask about the look of a structure. Groups have none: commands leave them alone.</summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed class BodyHighlightManager : Singleton<BodyHighlightManager>
{
    private int m_rotationCount, m_panCount;
    private bool suppressingSelections;

    public Color selectionColor { get; set; } = Color.FromBytes(0, 224, 255);

    /// <summary>The alpha of a faded structure, also of those that are faded already.</summary>
    public float fadeValue
    {
        get;
        set
        {
            field = value;
            foreach (var renderer in Main_QX.Required.AllRenderers)
            {
                if (Of(renderer.Object) is { } look && look.IsFaded()) look.ForceUpdate();
            }
        }
    } = 0.5f;

    /// <summary>Seconds for a change in which the alpha rises.</summary>
    public float fadeInSpeed { get; set; } = 0.5f;

    /// <summary>Seconds for a change in which the alpha falls or stays.</summary>
    public float fadeOutSpeed { get; set; } = 0.2f;

    public float suppressSpeed { get; set; } = 0.3f;

    /// <summary>How much of the selection's colour is left while the body is being moved.</summary>
    public float suppressValue { get; set; } = 0.5f;

    /// <summary>Gives an appearance to the structures of the scene that was indexed last.</summary>
    public void AttachBACs(string modelType)
    {
        foreach (var obj in Main_QX.Required.AllRenderers.Select(renderer => renderer.Object).Where(obj => Of(obj) == null))
        {
            if (UtilityFunctions.findSystem(obj)!.Name.Contains("Integumentary")) obj.Add<SkinAppearanceController>();
            else if (obj.Name.Contains('#')) obj.Add<BodyAppearanceController>();
            Of(obj)?.SetModelType(modelType);
        }
    }

    public void SelectObject(SceneObject obj, bool force = false) => Of(obj)?.SelectObject(force);

    public void DeselectObject(SceneObject obj, bool force = false) => Of(obj)?.DeselectObject(force);

    public void SuppressObjectSelection(SceneObject obj, bool force = false) => Of(obj)?.SuppressObjectSelection(force);

    public void RestoreObjectSelection(SceneObject obj, bool force = false) => Of(obj)?.RestoreObjectSelection(force);

    public void ShowObject(SceneObject obj, bool force = false) => SetAlphaState(obj, BodyAppearanceAlphaState.Shown, force);

    public void FadeObject(SceneObject obj, bool force = false) => SetAlphaState(obj, BodyAppearanceAlphaState.Faded, force);

    public void HideObject(SceneObject obj, bool force = false) => SetAlphaState(obj, BodyAppearanceAlphaState.Hidden, force);

    public void SetAlphaState(SceneObject obj, BodyAppearanceAlphaState state, bool force = false) => Of(obj)?.SetAlphaState(state, force);

    /// <summary>What has no appearance of its own counts as shown.</summary>
    public BodyAppearanceAlphaState AlphaState(SceneObject obj) => Of(obj)?.alphaState ?? BodyAppearanceAlphaState.Shown;

    /// <summary>Shown or faded.</summary>
    public bool IsVisible(SceneObject obj) => !IsHidden(obj);

    public bool IsShown(SceneObject obj) => AlphaState(obj) == BodyAppearanceAlphaState.Shown;

    public bool IsFaded(SceneObject obj) => AlphaState(obj) == BodyAppearanceAlphaState.Faded;

    public bool IsHidden(SceneObject obj) => AlphaState(obj) == BodyAppearanceAlphaState.Hidden;

    public bool IsSelected(SceneObject obj) => Of(obj)?.IsSelected() ?? false;

    public void ResetShader(SceneObject obj) => Of(obj)?.ResetShader();

    /// <summary>Makes the selection paler, so that its shape can be read while the body moves.</summary>
    public void SuppressSelectedObjectColors()
    {
        if (suppressingSelections) return;
        suppressingSelections = true;
        foreach (var obj in SelectionFunctions.Required.SelectedObjects) SuppressObjectSelection(obj);
    }

    public void RestoreSelectedObjectColors()
    {
        if (!suppressingSelections) return;
        suppressingSelections = false;
        foreach (var obj in SelectionFunctions.Required.SelectedObjects) RestoreObjectSelection(obj);
    }

    public void RotateStartHandler() => StartGesture(ref m_rotationCount);

    public void PanStartHandler() => StartGesture(ref m_panCount);

    public void RotateEndHandler() => EndGesture(ref m_rotationCount);

    public void PanEndHandler() => EndGesture(ref m_panCount);

    protected override void Wake()
    {
        Controls.OnRotateStart.Add(this, RotateStartHandler);
        Controls.OnRotateEnd.Add(this, RotateEndHandler);
        Controls.OnPanStart.Add(this, PanStartHandler);
        Controls.OnPanEnd.Add(this, PanEndHandler);
    }

    // The selection can outlive the extra scene that it was made in.
    private static BodyAppearanceController? Of(SceneObject obj) => obj.Alive() ? obj.Get<BodyAppearanceController>() : null;

    private void StartGesture(ref int count)
    {
        if (m_rotationCount + m_panCount == 0 && Main_QX.SafeToHandleInput()) SuppressSelectedObjectColors();
        count++;
    }

    // Whether or not input is safe by now: nothing else would bring the highlight back.
    private void EndGesture(ref int count)
    {
        count = Math.Max(0, count - 1);
        if (m_rotationCount + m_panCount == 0) RestoreSelectedObjectColors();
    }
}
