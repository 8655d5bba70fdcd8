namespace Veltis.Infobox;

/// <summary>The control of a section, as the info box sees it. Colours follow the theme by themselves.</summary>
public interface IInfoBoxSection
{
    InfoBoxSectionData Data { get; }

    /// <summary>The height that the section takes in its current state.</summary>
    float GetDesiredHeight();

    void UpdateFromSelectionChange();

    /// <summary>The mode has changed; with <paramref name="force"/> nothing is animated.</summary>
    void DetermineActiveState(bool force);

    /// <summary>The texts and structure records of another language have been loaded.</summary>
    void LanguageChange();
}

/// <summary>A section that builds its widgets when it wakes, and by default answers every change by reading the selection anew.</summary>
public abstract class InfoBoxSection<T> : SingleStateMachine<T>, IInfoBoxSection where T : InfoBoxSection<T>
{
    /// <summary>Between the edge of the box and its words.</summary>
    protected const float TextInset = Space.L;

    public InfoBoxSectionData Data => field ??= Object.GetOrAdd<InfoBoxSectionData>();

    protected static SceneObject? Selected => InfoBoxModes.Selected;

    public abstract float GetDesiredHeight();

    public abstract void UpdateFromSelectionChange();

    public virtual void DetermineActiveState(bool force) => UpdateFromSelectionChange();

    public virtual void LanguageChange() => UpdateFromSelectionChange();

    protected abstract void Build();

    protected sealed override void Wake()
    {
        base.Wake();
        Build();
    }
}
