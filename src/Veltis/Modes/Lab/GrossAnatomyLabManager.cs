namespace Veltis.Modes;

/// <summary>The body on the dissection table. Any script that turns the camera's rig brings it on.</summary>
[MainScenePart]
public sealed class GrossAnatomyLabManager : Singleton<GrossAnatomyLabManager>, IInfoBoxSource
{
    private bool isFacingUpToStart;

    public bool IsOn { get; private set; }

    public ModeRank Rank => ModeRank.Setting;
    public ModeTraits Traits => ModeTraits.LiesOnTable;
    public InfoBoxTraits BoxTraits => InfoBoxTraits.HasControls;
    public string Title => LocalizationManager.Text("gross_anatomy_lab");

    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    public bool IsModeOn() => IsOn;

    /// <summary>The info box stays for the two buttons.</summary>
    public bool IsControlAllowed() => IsOn;

    public bool IsFacingUpToStart() => isFacingUpToStart;

    /// <summary>During a flip it tells where the body is turning to.</summary>
    public bool isFaceUp() => Orbit.IsLabTableFaceUp;

    public void EnterGrossAnatomyLabMode(TimelineScript script)
    {
        Log.Message("EnterGrossAnatomyLab");
        IsOn = true;
        UpdateVisibility();
        isFacingUpToStart =
            script.Any(action => action.Command == TimelineCommand.Rotate && action.Vector == ObjectInspectionCamera.LabFaceUp);
        Face(isFacingUpToStart, atOnce: true);
    }

    /// <summary>The camera stays as it is turned; the script that comes next sets it.</summary>
    public void ExitGrossAnatomyLabMode()
    {
        IsOn = false;
        // A flip that went on would turn the camera in whatever is shown next.
        TableObject.instance?.Place(isFaceUp());
        UpdateVisibility();
    }

    public void Flip(bool skipAnimation) => Face(!isFaceUp(), skipAnimation);

    /// <summary>In the user's room the body lies on the floor.</summary>
    public void UpdateVisibility() => TableObject.instance?.Object.SetActive(IsOn && !ARModeController.IsARModeOn());

    public void Leave(bool replay) => ExitGrossAnatomyLabMode();

    protected override void Wake() => ContentModes.Register(this);

    protected override void Begin()
    {
        TimelineManagerFunctions.Required.onLabScript.Add(this, EnterGrossAnatomyLabMode);
        // Not all content plays a script: behind a film the body would go on lying, on no table.
        ContentLauncher.Required.Opening.Add(this, Orbit.ResetParentRotation);
    }

    private void Face(bool up, bool atOnce)
    {
        Orbit.IsLabTableFaceUp = up;
        if (atOnce)
        {
            TableObject.Required.Place(up);
            Orbit.SetParentRotation(Orbit.LabFacing);
        }
        else TableObject.Required.Flip(this, up, Orbit.LabFacing);
        GrossAnatomyLabControl.instance?.UpdateButtons();
    }
}
