/*
 * Follows the tour and turns the user's answers into readings. Each starting stop sets the kind of
 * rate and takes either the reading it brings or the saved one. A press of the heart-rate button
 * opens a popup, whose answer leads to Take for a typed rate or to Request for the store. Both
 * wait for the icon's animation and end in UpdateBasedOnHealthDataResults, which saves and shows
 * the reading and turns the dial of an active heart panel.
 */
namespace Veltis.Media;

// From the stop that asks for a rate, through the heart-rate button and its popup, to the dial.
public sealed partial class HealthDataManager
{
    private HealthIcon icon = null!;

    private static MainButtonsControl Buttons => MainButtonsControl.Required;

    public void HealthDataPopupOptionSelectionCallback(PopupOptionSelected? option)
    {
        // The stop may have changed while the popup was leaving.
        var type = CurrentHealthDataType;
        void WhenPopupHasGone(Action action) => PopupManager.Required.CloseWindowWithCallback(PopupID.AccessOrEnterHealthData, () =>
        {
            // Kinds are compared, not stops: an answer meant for a resting rate is dropped at a
            // workout stop, but another stop that asks for a resting rate still takes it.
            if (type == CurrentHealthDataType && type != HealthDataType.None) action();
        });

        // The popup closes only once the authorization has been answered. A refusal closes it too,
        // and Request then returns without asking.
        if (option?.id == "allow_access") HealthAppIntegrationManager.Authorize(authorized => WhenPopupHasGone(() => Request(authorized)));
        else if (option?.id == "set_bpm") WhenPopupHasGone(() => Take(BPMDial.WholeNumber(option.inputFieldValue ?? "")));
    }

    public void HealthDataRequestCallback(HealthDataResults results) =>
        icon.CompleteLoadingAnimation(results.success, () => UpdateBasedOnHealthDataResults(results));

    public void UpdateBasedOnHealthDataResults(HealthDataResults results)
    {
        // The reading has to be stored first, because ShowOwnHeartRate reads it back from this
        // manager.
        UpdateBasedOnResults(results);
        if (!results.success) return;
        if (BeatingHeartController.instance is { IsActive: true } panel && panel.ShowOwnHeartRate()) panel.ExpandBPMDial();
        Buttons.ShowInfoText();
    }

    protected override void Begin()
    {
        icon = Object.Add(new HealthIcon(Buttons.heartRateButton));
        Buttons.heartRatePressed.Add(this, () =>
        {
            SlidingAlertManager.instance?.RemoveNoValidHealthDataAlert();
            PopupManager.Required.OpenUpdateHealthDataPopup(HealthDataPopupOptionSelectionCallback,
                HealthAppIntegrationManager.IsAvailable());
        });
        foreach (var tab in (AnimatedButton[])[Buttons.infoButton, Buttons.definitionsButton, Buttons.diseasesButton])
            tab.button.Clicked.Add(this, UpdateFromSelectionChange);
        DefinitionsAndDiseasesControl.Required.TakingRoom.Add(this, UpdateFromSelectionChange);
        ModelTourManager.Required.StopStarting.Add(this, Follow);
        ModelTourManager.Required.Closed.Add(this, () => Follow(null));
    }

    private void Follow(ModelTourStop? stop)
    {
        // Setting the same kind again keeps the readings, so without this line the reading of one
        // stop would still show at the next stop of that kind.
        ClearCustomData();
        CurrentHealthDataType = HealthDataTypes.GetIdentifier(stop?.HealthDataType);
        bool asks = CurrentHealthDataType != HealthDataType.None;
        if (!asks) Clear();
        else if (stop!.HealthData is { } stored) UpdateHeartDataWithCustomData(stored);
        else LoadSavedData();
        icon.SetInteractability(!UsingCustomData);
        // SetState ends a running animation and then reflects the button anew, so the
        // interactability set above takes effect even if one was playing.
        icon.SetState(HasHeartRateForCurrentType);
        DefinitionsAndDiseasesControl.Required.AboutThisViewButton.SetLabButtonState(asks);
    }

    private void Take(int bpm)
    {
        var results = new HealthDataResults { success = true, heartRate = bpm, dataType = CurrentHealthDataType };
        // A typed rate of 0 or less is dropped, and the old reading stays.
        if (bpm > 0) icon.PlayDataFoundAnimationWithCallback(() => UpdateBasedOnHealthDataResults(results));
    }

    private void Request(bool authorized)
    {
        if (!authorized) return;
        var store = HealthAppIntegrationManager.Instance;
        (string kind, Action<HealthAppIntegrationManager.HealthDataRequestCallback> ask) request = CurrentHealthDataType switch
        {
            HealthDataType.RestingHeartRate => ("resting ", store.GetRestingHeartRate),
            HealthDataType.WorkoutHeartRate => ("workout ", store.GetAverageWorkoutHeartRate),
            _ => ("", store.GetHeartRate),
        };
        Log.Message($"Requesting {request.kind}heart rate!");
        // The ring starts before the question, so that even an answer that comes at once finds it
        // running.
        icon.PlayLoadingAnimation();
        request.ask(HealthDataRequestCallback);
    }
}
