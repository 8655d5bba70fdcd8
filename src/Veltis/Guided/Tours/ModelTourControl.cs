namespace Veltis.Guided;

/// <summary>Steps through the stops of the tour that is open, one step for each flight of the camera.</summary>
[InfoBoxPart(Name, Order = InfoBoxPartAttribute.Header + 1, SizedByMode = true)]
public sealed class ModelTourControl : CarouselControl<ModelTourControl>
{
    public const string Name = "Model Tour Controls";

    private bool m_controlsAreDisabled;

    private static ModelTourManager Player => ModelTourManager.Required;

    public override void UpdateText() =>
        text.Text = Player.TotalTourStops < 0 ? "-/-" : $"{Player.CurrentTourStopNumber}/{Player.TotalTourStops}";

    public override void NextStepButton() => StepBy(1, "Model Tour: Next");

    public override void PreviousStepButton() => StepBy(-1, "Model Tour: Previous");

    public void EnableControls() => m_controlsAreDisabled = false;

    // Not on the camera's signal: a stop that cannot be shown has no flight, and one that is stopped never arrives.
    protected override void Step()
    {
        base.Step();
        if (m_controlsAreDisabled && !Player.IsChangingStops && !CameraFunctions.Required.animating) EnableControls();
    }

    private void StepBy(int direction, string action)
    {
        if (m_controlsAreDisabled) return;
        m_controlsAreDisabled = true;
        PemrodAnalyticsWrapper.doEventHit(Name, action);
        Player.Advance(direction);
        UpdateText();
    }
}

/// <param name="hasSteps">A tour of one stop has nothing to step through.</param>
public sealed class InfoBoxModelTourState(bool hasSteps = true) : InfoBoxLoadedContentState(hasSteps ? ModelTourControl.Name : null);
