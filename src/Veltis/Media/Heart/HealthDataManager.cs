/*
 * Holds the reading for the kind of heart rate in question and shows it as up to three texts in
 * the info box. A reading that came with the stop goes before the saved one, which lives in
 * Preferences under a key for its kind. A successful result passes through UpdateBasedOnResults,
 * which sets the kind, saves, loads back and shows it; a failed one changes no reading and brings
 * up an alert or a popup. The height follows from the texts, so SetVisibility refreshes them
 * before it moves the section.
 */
using System.Globalization;

namespace Veltis.Media;

/// <summary>The user's heart rate at a stop that asks for one: keeps the last of each kind, and shows it in the info box.</summary>
[InfoBoxPart("Health Data", Order = InfoBoxPartAttribute.MainButtons + 1)]
public sealed partial class HealthDataManager : InfoBoxSection<HealthDataManager>
{
    private const float Seconds = 0.25f;

    private HealthDataResults? m_customData, m_currentSavedData;
    private UiRect content = null!;

    public Label heartRateText { get; private set; } = null!;
    public Label additionalInformationText { get; private set; } = null!;
    public Label lastUpdatedText { get; private set; } = null!;

    public HealthDataType CurrentHealthDataType
    {
        get;
        set
        {
            // Both readings belong to a kind, so a change of kind drops them, and None drops them
            // even when it was None before.
            if (value == HealthDataType.None || value != field) (m_customData, m_currentSavedData) = (null, null);
            field = value;
        }
    }

    /// <summary>The reading that came with the stop is shown in place of the user's last.</summary>
    public bool UsingCustomData => m_customData != null;

    public HealthDataResults? CurrentHealthData => m_customData ?? m_currentSavedData;

    public bool HasHeartRateForCurrentType => GetCurrentHeartRateValue() > 0;

    public float PreferredHeight { get; private set; }

    public float CurrentHeight => Data.CurrentHeight;

    public static string? GetPlayerPrefBasedOnDataType(HealthDataType type) => type switch
    {
        HealthDataType.HeartRate => Constants.LastSavedHeartRateDataPlayerPref,
        HealthDataType.RestingHeartRate => Constants.LastSavedRestingHeartRateDataPlayerPref,
        HealthDataType.WorkoutHeartRate => Constants.LastSavedWorkoutDataPlayerPref,
        _ => null,
    };

    /// <summary>
    /// A stop's own reading gives its heartRate, even if that is 0, with no fall back to the saved
    /// one. A saved workout from 95 to 170 with a mean of 130 gives 170; without its range it gives
    /// 130, and no reading at all gives 0.
    /// </summary>
    public int GetCurrentHeartRateValue() => m_customData?.heartRate
        ?? (m_currentSavedData is { dataType: HealthDataType.WorkoutHeartRate, HasRange: true } workout
            ? workout.heartRateMax
            : m_currentSavedData?.heartRate ?? 0);

    public long GetCurrentLastUpdatedTime() => CurrentHealthData?.date ?? 0;

    public void ClearCustomData() => m_customData = null;

    public void UpdateHeartDataWithCustomData(HealthDataResults data) => m_customData = data;

    public void Clear()
    {
        // The kind goes first, as that drops both readings. SetVisibility then finds three empty
        // texts and a preferred height of 0.
        CurrentHealthDataType = HealthDataType.None;
        SetVisibility(isVisible: false, animate: false);
    }

    /// <param name="type">None stands for the current one.</param>
    public void LoadSavedData(HealthDataType type = HealthDataType.None) => m_currentSavedData =
        GetPlayerPrefBasedOnDataType(OrCurrent(type)) is { } key && Preferences.GetString(key) is { Length: > 0 } text ? new(text) : null;

    public void SaveHealthData(HealthDataResults? data)
    {
        if (data == null) return;
        // A reading without a date gets the present one. Now is local time and the subtraction
        // does not convert it, so UpdateLastUpdatedText can add the seconds back and show the same
        // local time.
        if (data.date <= 0) data.date = (long)(DateTime.Now - DateTime.UnixEpoch).TotalSeconds;
        // This writes to the caller's object. None becomes the current kind; if that is None as
        // well, there is no key and nothing is stored.
        data.dataType = OrCurrent(data.dataType);
        if (GetPlayerPrefBasedOnDataType(data.dataType) is { } key) Preferences.SetString(key, data.ToJSON());
    }

    public void UpdateBasedOnResults(HealthDataResults results)
    {
        if (results.success)
        {
            // The kind comes before the rest: its setter may drop the readings, and LoadSavedData
            // uses it to choose the key.
            CurrentHealthDataType = results.dataType;
            SaveHealthData(results);
            LoadSavedData();
            SetVisibility(isVisible: true, animate: true);
            ConfirmRate();
            return;
        }
        // A failure leaves the old reading in place, so the bar comes back under the heart if
        // there is still a rate.
        icon.SetState(HasHeartRateForCurrentType);
        bool knowsWhy = Preferences.GetInt(Constants.HasSeenAllowHealthDataAccessPopup) == 1;
        if (knowsWhy) SlidingAlertManager.instance?.DisplayNoValidHealthDataAlert();
        else PopupManager.Required.OpenAllowHealthDataAccessPopup();
    }

    public void UpdateDisplay()
    {
        UpdateMyHeartRateText();
        UpdateAdditionalInformationText();
        UpdateLastUpdatedText();
        // The layout is rebuilt before the height is read, or it would be that of the former
        // texts. With all three empty the height counts as 0, since the padding of the column
        // alone would leave a strip.
        Rect.RebuildLayout();
        PreferredHeight = heartRateText.Text + additionalInformationText.Text + lastUpdatedText.Text == "" ? 0 : content.Height;
    }

    public void SetVisibility(bool isVisible, bool animate)
    {
        UpdateDisplay();
        // On a low screen the dial has to do while the story is read.
        bool makesWay = InfoBoxRoom.IsLow && DefinitionsAndDiseasesControl.StoryNeedsRoom;
        float height = isVisible && !makesWay ? PreferredHeight : 0;
        // The target is compared, not the present height, so a second call for the same height
        // does not start the move again.
        if (height == Data.TargetHeight) return;
        Data.MoveTo(height, animate ? Seconds : 0);
        InfoBox.Required.UpdateSectionsWithLimitedVariableSpace();
    }

    /// <summary>
    /// The height it is moving to, so that the box can make room for the end of the move and not
    /// for a moment within it.
    /// </summary>
    public override float GetDesiredHeight() => Data.TargetHeight;

    // It belongs to the story, and makes way for a definition or the diseases.
    public override void UpdateFromSelectionChange()
    {
        // Without a kind the section stays closed, as Clear left it, whichever tab is chosen.
        if (CurrentHealthDataType != HealthDataType.None) SetVisibility(Buttons.infoButton.IsOn(), animate: true);
    }

    protected override void Build()
    {
        content = this.AddFill("Content", "health_data_icon_background").Dock(Align.Top, 0).Column(0, (TextInset, Space.S)).FitHeight()
            .Rect;
        heartRateText = content.AddWords("Heart Rate", TextStyle.Strong);
        additionalInformationText = content.AddWords("Additional Information", InfoBoxRoom.BodyText);
        lastUpdatedText = content.AddWords("Last Updated", TextStyle.Caption);
    }

    private void ConfirmRate()
    {
        if (SlidingAlertManager.instance is not { } alerts) return;
        alerts.DisplayBPMUpdateSuccessAlert(GetCurrentHeartRateValue());
        // Elsewhere the alert stays where it was shown. On a phone it is brought in again at its
        // own height short of InfoBoxRoom.Top: a top of 300 and an alert of 60 give 240.
        if (!UniversalAppMaster.IsIPhone() || alerts.currentAlert is not { } alert) return;
        // The heart, its panel and the rate in the info box are to be seen now; the box's title is not.
        float place = InfoBoxRoom.Top - alert.Rect.Height;
        alert.LetTapsThrough();
        if (Screen.IsLandscape) alert.InFromRightLand(place);
        else alert.InFromRightPort(place);
    }

    /// <summary>
    /// An empty text also switches its label off, so no blank line is left.
    /// </summary>
    private static void Show(Label label, string text) => label.Set(it => it.Text = text).Object.SetActive(text != "");

    private static string Text(string textID, object value) =>
        string.Format(CultureInfo.InvariantCulture, LocalizationManager.Text(textID), value);

    private HealthDataType OrCurrent(HealthDataType type) => type == HealthDataType.None ? CurrentHealthDataType : type;

    /// <summary>
    /// The text's name is put together from the kind: a workout rate looks up
    /// "my_workout_heart_rate_bpm".
    /// </summary>
    private void UpdateMyHeartRateText() => Show(heartRateText, HasHeartRateForCurrentType && CurrentHealthDataType != HealthDataType.None
        ? Text($"my_{HealthDataTypes.GetIdentifier(CurrentHealthDataType)}_bpm", GetCurrentHeartRateValue())
        : "");

    /// <summary>
    /// The range appears only for a workout with both ends other than 0; another kind shows nothing
    /// here even if its reading has them.
    /// </summary>
    private void UpdateAdditionalInformationText() => Show(additionalInformationText,
        CurrentHealthDataType == HealthDataType.WorkoutHeartRate && CurrentHealthData is { HasRange: true } data
        ? string.Join('\n', Text("maximum_heart_rate", data.heartRateMax), Text("minimum_heart_rate", data.heartRateMin),
            Text("average_heart_rate", data.heartRate))
        : "");

    // A damaged file may name a date that no calendar has.
    private void UpdateLastUpdatedText() => Show(lastUpdatedText,
        GetCurrentLastUpdatedTime() is > 0 and var date && date < (DateTime.MaxValue - DateTime.UnixEpoch).TotalSeconds
        ? Text("last_recorded", DateTime.UnixEpoch.AddSeconds(date).ToString("g", CultureInfo.CurrentCulture))
        : "");
}
