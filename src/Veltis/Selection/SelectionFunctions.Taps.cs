namespace Veltis.Selection;

public sealed partial class SelectionFunctions
{
    private bool m_usingMultiSelectKeybinding;
    private TaskHandle? delayedSelect;
    private long frameOfDoubleTap = -1;

    /// <summary>A tap adds to the selection instead of replacing it.</summary>
    public bool MultiSelect { get => ForceMultiSelect || m_usingMultiSelectKeybinding; set => m_usingMultiSelectKeybinding = value; }

    /// <summary>The tool bars' switch for <see cref="MultiSelect"/>.</summary>
    public bool ForceMultiSelect { get; set; }

    public bool TransparentSelect { get; set; }

    /// <summary>A tap means something else just now, such as where to put the body in the room.</summary>
    public bool IgnoresTaps { get; set; }

    /// <summary>A tap takes the group that the structure lies in.</summary>
    public bool ParentSelect { get; set; }

    /// <summary>Raised for every tap on the model with the muscle pin that it hit, else with null. A pin is never selected here.</summary>
    public Signal<SceneObject?> pinTapped { get; } = new();

    public void MultiSelectHandler(bool didStart)
    {
        // A release always counts, or a key let go inside one of these views would stay held for good.
        if (!didStart || !ContentModes.Has(ModeTraits.NoMultiSelect | ModeTraits.NoMultiSelectKey)) MultiSelect = didStart;
    }

    public void TransparentSelectHandler(bool didStart) => TransparentSelect = didStart;

    public void ParentSelectHandler(bool didStart) => ParentSelect = didStart;

    public void ClickHandler(Vector2 clickPos)
    {
        if (frameOfDoubleTap == Clock.Frame || !PickForTap(clickPos)) return;

        // This may be the first half of a double tap, which must not let the structure go.
        if (GetSelectedObject() is { } picked && listed.Contains(picked)) delayedSelect = StartTask(WaitThenSelect(picked));
        else SelectEvent();
    }

    public void DoubleClickHandler(Vector2 doubleClickPos)
    {
        if (!PickForTap(doubleClickPos)) return;
        frameOfDoubleTap = Clock.Frame;
        if (CurrentSecretColor != PreviousSecretColor) SelectEvent();
        else if (GetSelectedObject() is { } picked) CameraFunctions.Required.CenterOnStructure(picked);
    }

    /// <summary>Acts on what the latest pick found.</summary>
    public void SelectEvent(bool fromLandmarkInSearch = false)
    {
        if (PaintedView != null) PaintedView.PerformSelect(fromLandmarkInSearch);
        else Tap(GetSelectedObject());
    }

    protected override void Wake()
    {
        noOthersFound.Add(this, () => SlidingAlertManager.instance?.SelectOthersNoResultsAlert());
        Controls.OnMultiSelect.Add(this, MultiSelectHandler);
        Controls.OnTransparentSelect.Add(this, TransparentSelectHandler);
        Controls.OnParentSelect.Add(this, ParentSelectHandler);
        Controls.OnClick.Add(this, ClickHandler);
        Controls.OnDoubleClick.Add(this, DoubleClickHandler);
    }

    private static bool IsPin(SceneObject obj) => obj.Name.Contains("PinOrigin") || obj.Name.Contains("PinInsertion");

    /// <summary>The structure that a piece belongs to: one parent up for each "^" in front of its name.</summary>
    private static SceneObject WholeOf(SceneObject piece) =>
        piece.Name.TakeWhile(letter => letter == '^').Aggregate(piece, (obj, _) => obj.Parent ?? obj);

    /// <summary>What only carries structures, such as a slice or the moving limb of an action, has no record.</summary>
    private static bool IsGroup(SceneObject parent) => StructureManager.structureList.ContainsKey(guiMenu.Required.RecordIDOf(parent.Name));

    private bool PickForTap(Vector2 position)
    {
        if (IgnoresTaps || !Main_QX.SafeToHandleInput() || !IsMouseOverObject(position)) return false;
        delayedSelect?.Stop();
        return true;
    }

    private IEnumerator<Wait> WaitThenSelect(SceneObject picked)
    {
        var keysAtClick = (m_usingMultiSelectKeybinding, ParentSelect);
        for (float elapsed = 0; elapsed < ControlValues.MouseDoubleClickWait; elapsed += Clock.SmoothDelta) yield return Wait.NextFrame;

        // A view or an undo may have come in between.
        if (!listed.Contains(picked)) yield break;

        // The keys count as they were held at the click, not as they are by now.
        var keysNow = (m_usingMultiSelectKeybinding, ParentSelect);
        (m_usingMultiSelectKeybinding, ParentSelect) = keysAtClick;
        Tap(picked);
        (m_usingMultiSelectKeybinding, ParentSelect) = keysNow;
    }

    private void Tap(SceneObject? picked)
    {
        var pin = picked != null && IsPin(picked) ? picked : null;
        pinTapped.Raise(pin);
        if (pin != null) return;
        if (picked != null) TapStructure(picked);
        else if (!MultiSelect) TapNothing();
    }

    private void TapNothing()
    {
        bool hadSelection = selected.Count > 0;
        StartOver("");
        if (hadSelection) Record(new(DeselectedAll: true));
    }

    private void TapStructure(SceneObject picked)
    {
        var (tools, whole) = (Main_QX.Required, WholeOf(picked));
        string id = UtilityFunctions.getID(picked);
        string faded = tools.MultiFadeMode ? id : "", hidden = tools.MultiHideMode && !tools.MultiFadeMode ? id : "";
        if (faded != "") VisibilityFunctions.Required.transparentObjectByID(faded);
        if (hidden != "")
        {
            VisibilityFunctions.Required.hideObjectByID(hidden);
            hidden = VisibilityFunctions.Required.WithFittings(hidden, hides: true);
        }

        SelectionChange change;
        if (ParentSelect && whole == picked && IsGroup(picked.Parent!)) change = ToggleGroup(picked.Parent!);
        else if (!Looks.IsSelected(picked) || tools.MultiHideMode) change = Take(whole, whole == picked ? "" : BubbledUpObject);
        else change = LetGo(whole);
        Record(change, faded, hidden);
    }

    private SelectionChange ToggleGroup(SceneObject group)
    {
        string id = UtilityFunctions.getID(group);
        bool replaces = selected.Count > 0 && !MultiSelect;
        return selectParent(group) ? new(Deselected: id) : new(Selected: id, DeselectedAll: replaces);
    }

    private SelectionChange Take(SceneObject obj, string origin)
    {
        bool replaces = selected.Count > 0 && !MultiSelect;
        if (replaces) StartOver(DoNotUpdateContentBox);
        selectObject(obj, origin);
        return new(Selected: UtilityFunctions.getID(obj), DeselectedAll: replaces);
    }

    private SelectionChange LetGo(SceneObject obj)
    {
        if (MultiSelect) deselectObject(obj);
        else StartOver("");
        return MultiSelect ? new(Deselected: UtilityFunctions.getID(obj)) : new(DeselectedAll: true);
    }

    private static void Record(SelectionChange change, string faded = "", string hidden = "")
    {
        HistoryManager.Required.RecordEvent(change.Selected, change.Deselected, faded, "", "", hidden, change.DeselectedAll);
    }

    /// <summary>Ids are joined by "|".</summary>
    private sealed record SelectionChange(string Selected = "", string Deselected = "", bool DeselectedAll = false);
}
