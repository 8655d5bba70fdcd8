namespace Veltis.Infobox;

/// <summary>A kind of view that shows a structure in detail, such as the landmarks of a bone.</summary>
public sealed record DetailView(Func<SceneObject, bool> ExistsFor, string Icon, Action<SceneObject> Enter, string? ReportedAs = null);

/// <summary>The row under the name: what can be learnt about the selection.</summary>
[InfoBoxPart("Main Buttons", Order = InfoBoxPartAttribute.MainButtons)]
public sealed class MainButtonsControl : InfoBoxSection<MainButtonsControl>
{
    /// <summary>Of the picture's height.</summary>
    private const float SpeckShare = 1 / 8f;

    // While a story is open: the tabs that were on before it.
    private AnimatedButton[]? readBefore;

    public AnimatedButton infoButton { get; private set; } = null!;
    public AnimatedButton heartRateButton { get; private set; } = null!;
    public AnimatedButton definitionsButton { get; private set; } = null!;
    public AnimatedButton diseasesButton { get; private set; } = null!;
    public AnimatedButton pronunciationButton { get; private set; } = null!;
    public AnimatedButton detailsButton { get; private set; } = null!;
    public AnimatedButton isolateButton { get; private set; } = null!;

    /// <summary>The first that exists for the selection is on offer. Without one there is no details button.</summary>
    public List<DetailView> DetailViews { get; } = [];

    public Signal heartRatePressed { get; } = new();

    private static DefinitionsAndDiseasesControl Area => DefinitionsAndDiseasesControl.Required;

    private AnimatedButton[] Tabs => [infoButton, definitionsButton, diseasesButton];

    private DetailView? DetailOnOffer =>
        Selected is { } selected && !InfoBoxModes.Has(InfoBoxTraits.PicksLandmarks | InfoBoxTraits.NoDetails)
            ? DetailViews.Find(view => view.ExistsFor(selected))
            : null;

    public bool IsOpen() => CurrentState is MainButtonsOnState;

    /// <summary>On a low screen the row makes way for a story while it offers nothing else.</summary>
    public override float GetDesiredHeight() => IsOpen() && !(InfoBoxRoom.IsLow && DefinitionsAndDiseasesControl.StoryNeedsRoom
        && !InfoBoxModes.HasSubject && !InfoBoxModes.Has(InfoBoxTraits.AsksHeartRate))
        ? Data.DesiredHeight
        : 0;

    internal void Resize()
    {
        if (Data.TargetHeight != GetDesiredHeight()) ((InfoBoxSectionState)CurrentState!).Resize();
    }

    public override void UpdateFromSelectionChange()
    {
        // In the standard view the row stays, so that the box leaves the screen as it is.
        bool isOn = InfoBoxModes.InStory || (InfoBoxModes.HasSubject && !InfoBoxModes.Has(InfoBoxTraits.HidesNames))
            || (guiMenu.Required.InStandardView() && !InfoBoxModes.KeepBoxOnScreen);
        ChangeState(isOn ? new MainButtonsOnState(this) : new MainButtonsOffState(this));
        UpdateButtons();
    }

    public void UpdateButtons()
    {
        bool inStory = InfoBoxModes.InStory, hasSelection = Selected != null;
        bool hasDiseases = !InfoBoxModes.Has(InfoBoxTraits.PicksLandmarks | InfoBoxTraits.NoDiseases)
            && (hasSelection ? guiMenu.Required.DoesNIHExist(Selected!) : !inStory && diseasesButton.IsActive());
        diseasesButton.Reflect(diseasesButton.IsOn(), hasDiseases);
        definitionsButton.Reflect(definitionsButton.IsOn(), hasSelection || !inStory);
        // Whoever lets go of the structure whose definition was open is back at the story.
        infoButton.Reflect(infoButton.IsOn() || !hasSelection, inStory);
        infoButton.Object.SetActive(inStory);
        pronunciationButton.Reflect(false, LocalizationManager.Required.currentLanguage == "en" && HasSound());
        UpdateIsolateButton();

        // It takes the room of two buttons that no story offers.
        bool asksHeartRate = InfoBoxModes.Has(InfoBoxTraits.AsksHeartRate);
        heartRateButton.Object.SetActive(asksHeartRate);
        isolateButton.Object.SetActive(!asksHeartRate);

        var detail = DetailOnOffer;
        detailsButton.Object.SetActive(detail != null && !asksHeartRate);
        if (detail == null) detailsButton.Disable();
        else
        {
            detailsButton.TurnOff();
            detailsButton.ShowIcon(detail.Icon);
        }
    }

    public void DefinitionsButton()
    {
        InfoBox.Report("Definition");
        Area.DefinitionsPressed();
        TurnOffTabs(except: definitionsButton);
    }

    public void DiseasesButton()
    {
        InfoBox.Report("Pathology");
        Area.DiseasesPressed();
        TurnOffTabs(except: diseasesButton);
    }

    public void UI_InfoButton()
    {
        InfoBox.Report("Info");
        ToggleInfoSection();
    }

    public void ToggleInfoSection()
    {
        Area.InfoPressed();
        TurnOffTabs(except: infoButton);
    }

    /// <summary>Turns to the story now, unless it is open already.</summary>
    public void ShowInfoText()
    {
        if (infoButton.IsOn()) return;
        TurnToStory();
        InfoBox.Required.UpdateAfterSelectionChange();
    }

    /// <summary>Folds away what is being read; of a story the line stays that unfolds it.</summary>
    public void PutTextAway()
    {
        Area.SetInfoHeaderToggleState(isExpanded: false);
        if (infoButton.IsOn()) return;
        TurnOffTabs(except: null);
        Area.UpdateFromSelectionChange();
    }

    public void UI_HeartRateButton()
    {
        InfoBox.Report("Heart Rate");
        heartRatePressed.Raise();
    }

    public void CleanUpButtonsFromCrossSection() => CloseStory();

    public void CleanUpButtonsFromModelTours() => CloseStory();

    /// <summary>
    /// Chooses the story, whichever tab the user was reading; it shows with the box's next update. On a phone it begins folded, or it would
    /// cover what it speaks of. From one stop to the next it stays as the user leaves it.
    /// </summary>
    public void OpenStory()
    {
        bool begins = readBefore == null;
        TurnToStory();
        Area.SetInfoHeaderToggleState(isExpanded: begins ? UniversalAppMaster.IsIPad() : Area.IsStoryRead);
    }

    /// <summary>A tab that the user has turned to since stays.</summary>
    public void CloseStory()
    {
        infoButton.TurnOff(force: true);
        if (!Tabs.Any(tab => tab.IsOn())) readBefore?.FirstOrDefault()?.TurnOn(force: true);
        readBefore = null;
    }

    private void TurnToStory()
    {
        readBefore ??= Array.FindAll(Tabs, tab => tab.IsOn());
        TurnOffTabs(except: infoButton, force: true);
        infoButton.Object.SetActive(true);
        infoButton.TurnOn(force: true);
    }

    public void PronunciationButton()
    {
        (InfoBoxModes.LandmarkView?.PronunciationHit ?? new EventHit(InfoBox.HitCategory, "Pronunciation")).send();
        var player = PronunciationManager.Required;
        if (InfoBoxModes.LandmarkView?.Landmark is { } landmark)
        {
            bool hasOwnSound = !string.IsNullOrEmpty(landmark.Pronunciation);
            player.playSound(hasOwnSound ? landmark.Pronunciation! : landmark.StructureID, pronunciationButton, idIsClipName: hasOwnSound);
        }
        else if (Selected != null) player.playSound(guiMenu.Required.TextIDOf(Selected.Name), pronunciationButton);
    }

    public void DetailsButton()
    {
        if (DetailOnOffer is not { } detail) return;
        if (detail.ReportedAs != null) InfoBox.Report(detail.ReportedAs);
        detail.Enter(Selected!);
    }

    /// <summary>A small structure that stood alone far away would be lost on an empty screen, so the camera comes close to it.</summary>
    public void IsolateButton()
    {
        bool comesClose = !IsolateStructureManager.IsIsolateModeOn() && SelectionIsSpeck();
        // Leaving leads back to where the camera is now.
        if (comesClose) HistoryManager.Required.SaveCurrentActionTimelineForEasyLoad();
        IsolateStructureManager.ToggleIsolateMode();
        if (comesClose) AnatomySearchElement.Zoom(Main_QX.Required.FullBody);
        UpdateIsolateButton();
    }

    protected override void Build()
    {
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_normal");
        infoButton = row.AddRowTool("info", "info", UI_InfoButton).Toggling();
        heartRateButton = row.AddRowTool("heart", "heart_pulse", UI_HeartRateButton).Reflecting().Hidden();
        definitionsButton = row.AddRowTool("book", "definition", DefinitionsButton).Toggling();
        diseasesButton = row.AddRowTool("stethoscope", "diseases", DiseasesButton).Toggling();
        pronunciationButton = row.AddRowTool("speaker", "pronunciation", PronunciationButton).Reflecting();
        detailsButton = row.AddRowTool("zoom_in", "details", DetailsButton);
        isolateButton = row.AddRowTool("isolate", "isolate", IsolateButton).Reflecting();
        ChooseFirstTab();
        ForceState(new MainButtonsOnState(this));
    }

    // Beside the body there is room to answer "what is this?" unasked; on a phone the answer would cover it.
    private void ChooseFirstTab()
    {
        if (UniversalAppMaster.IsIPad()) definitionsButton.TurnOn(force: true);
    }

    private static bool HasSound() => InfoBoxModes.InLandmarkView
        ? InfoBoxModes.LandmarkView?.Landmark is { } landmark
            && (!string.IsNullOrEmpty(landmark.Pronunciation) || PronunciationManager.doesSoundExistForObject(landmark.StructureID))
        : Selected != null && PronunciationManager.doesSoundExistForObject(Selected.Name);

    private static bool SelectionIsSpeck()
    {
        var size = SelectionFunctions.Required.SelectedObjects
            .Aggregate(Bounds.Empty, (box, structure) => box.Including(VisibilityFunctions.BoundsOf(structure))).Size;
        return CameraFunctions.DistanceToFrame(size) < SpeckShare * CameraFunctions.Required.Destination.Distance;
    }

    private void UpdateIsolateButton()
    {
        bool isolating = IsolateStructureManager.IsIsolateModeOn();
        isolateButton.Reflect(isolating, guiMenu.Required.InStandardView() && (isolating || Selected != null));
    }

    private void TurnOffTabs(AnimatedButton? except, bool force = false)
    {
        foreach (var tab in Tabs.Where(tab => tab != except && tab.IsActive())) tab.TurnOff(force);
    }
}

public sealed class MainButtonsOnState(MainButtonsControl owner) : InfoBoxSectionState(owner);

public sealed class MainButtonsOffState(MainButtonsControl owner) : InfoBoxSectionState(owner);
