namespace Gallery.Beads;

/// <summary>
/// A made-up kind of content, a string of beads to step along. This folder is all of it, and nothing else knows of it: it shows how a
/// feature gets its mode, its section of the info box and its extra scene.
/// </summary>
[MainScenePart]
public sealed class BeadViewer : Singleton<BeadViewer>, IInfoBoxSource
{
    private const string Camera = "{0|0|c|0|0|0|0|0|40}";

    public bool IsOn { get; private set; }
    public int Bead { get; private set; }

    public ModeRank Rank => ModeRank.Story;
    public ModeTraits Traits => ModeTraits.OwnView | ModeTraits.NoHistory | ModeTraits.NoSaving;
    public string Title => $"Bead {Bead + 1} of {BeadScene.Count}";
    public VisibilityButtons? Buttons => VisibilityButtons.Fade | VisibilityButtons.Exit;
    public InfoBoxTraits BoxTraits => InfoBoxTraits.HasControls | InfoBoxTraits.NoTrail;

    public InfoBoxState NewState() => new BeadState();

    public void Open() => ContentLauncher.Required.Open(new(Start) { Scene = BeadScene.Name });

    public void StepBy(int beads)
    {
        Bead = (Bead + beads + BeadScene.Count) % BeadScene.Count;
        SelectionFunctions.Required.deselectAll();
        SelectionFunctions.Required.selectObjectByID(BeadScene.IdOf(Bead));
    }

    public void Leave(bool replay)
    {
        IsOn = false;
        HistoryManager.Required.HaltHistory(false);
        if (replay) HistoryManager.Required.GoToCurrentAction();
    }

    protected override void Wake() => ContentModes.Register(this);

    private void Start()
    {
        HistoryManager.Required.SaveCurrentActionTimelineForEasyLoad();
        HistoryManager.Required.HaltHistory(true);
        TimelineManagerFunctions.Required.initTimeline(Camera);
        (IsOn, Bead) = (true, 0);
        StepBy(0);
    }

    private sealed class BeadState() : InfoBoxState(BeadControls.Name);
}
