/*
 * Asks for a heart rate or for access to health data, and shows the options, hints and notices of
 * augmented reality. Each opener passes a Popup record to Open. Bottom and upper buttons answer
 * through PopupWindow.Give, which closes the window unless the Ending is LeftToAction. Pictures in
 * a display row bypass Give, so an action on one must close the window itself.
 */
using System.Globalization;

namespace Veltis.Ui;

public sealed partial class PopupManager
{
    private const string AdjustModelIgnoredKey = "adjustModelPopupIgnored";

    /// <summary>Asks for a heart rate. After "set_bpm" or "allow_access" the popup stays until the receiver closes it.</summary>
    public void OpenUpdateHealthDataPopup(Action<PopupOptionSelected>? callback, bool healthStoreAvailable = false)
    {
        const int Lowest = Constants.MIN_MANUAL_BPM_VALUE, Highest = Constants.MAX_MANUAL_BPM_VALUE;

        static void DropComplaint(PopupWindow window) => SlidingAlertManager.instance?.DestroyAlert(SlidingAlertManager.ValidNumberAlertID);

        // Without a callback there is no receiver to close the popup later, so it closes here.
        void Answer(PopupWindow window, PopupOptionSelected option)
        {
            DropComplaint(window);
            if (callback == null) window.Close();
            else callback(option);
        }

        void SetRate(PopupWindow window)
        {
            // Both limits are allowed. Empty text, or a number too big for an int, fails the parse
            // and gets the same complaint as a rate out of range.
            if (int.TryParse(window.Typed, CultureInfo.InvariantCulture, out int rate) && rate is >= Lowest and <= Highest)
            {
                // Hands on the text as typed, not the parsed number.
                Answer(window, new("set_bpm", window.Typed));
                return;
            }
            // The window is still open, because this answer's Ending is LeftToAction, so the user
            // can type again at once.
            window.Card.initialInputField!.Text = "";
            window.Card.initialInputField.Activate();
            SlidingAlertManager.instance?.DisplayEnterAValidNumberAlert();
        }

        var access = new PopupAnswer("access_health_data", window => Answer(window, new("allow_access")));
        // Back is not set, so the back button acts like a tap beside the card: the popup closes
        // and the callback hears nothing. Only the cancel button answers "cancel".
        Open(new(PopupID.AccessOrEnterHealthData, "my_heart_rate")
        {
            BackStackID = "access_or_enter_health_data",
            Elements = card =>
            {
                card.AddTextElement("health_app_access_popup_body_1", TextAnchor.UpperLeft);
                card.AddInputFieldElementLocalized(
                    () => string.Format(CultureInfo.InvariantCulture, Text("enter_bpm_popup_placeholder"), Lowest, Highest),
                    InputContentType.Integer);
            },
            Buttons =
            [
                new("cancel", window => Answer(window, new("cancel"))),
                new("set_bpm", SetRate) { Highlighted = true, Ending = PopupEnding.LeftToAction },
            ],
            UpperButton = healthStoreAvailable ? access with { Ending = PopupEnding.LeftToAction } : null,
            Backdrop = new("cancel", DropComplaint),
        });
    }

    /// <summary>
    /// Only "ok" stores the preference; a tap beside the card or the back button closes the popup
    /// without touching it.
    /// </summary>
    public void OpenAllowHealthDataAccessPopup() => Open(new(PopupID.AllowHealthDataAccess, "allow_health_data_access_title")
    {
        BackStackID = "allow_health_data_access",
        Buttons = [new("ok", _ => Preferences.SetInt(Constants.HasSeenAllowHealthDataAccessPopup, 1)) { Highlighted = true }],
    });

    /// <param name="closed">Runs however the popup ends.</param>
    public void OpenARSettingsPopupWindow(Action exit, Action reposition, Action closed)
    {
        // Looks the window up when the picture is tapped, and runs the action once that window has
        // gone.
        Action Choice(Action action) => () => CloseWindowWithCallback(PopupID.ARSettings, action);
        void Exit()
        {
            PemrodAnalyticsWrapper.doEventHit("AR Options menu", "Exit AR button");
            exit();
        }

        Open(new(PopupID.ARSettings, "augmented_reality_options")
        {
            Elements = card => card.AddDisplayButtonRow(showLine: false,
                new("augmented_reality", "ar_button_white_android", Choice(Exit), Highlighted: true),
                new("reposition", "ar_reposition_button", Choice(reposition))),
            Buttons = [PopupAnswer.Dismiss],
        });
        // Find succeeds because Open has just listed the window, or had found one with this id; in
        // that case the handler joins those of the older window.
        Find(PopupID.ARSettings)!.Gone.Add(closed);
    }

    /// <summary>A tap beside it does not close it: the user is waving the device about.</summary>
    public void OpenARPlaneDetectionPopupWindow() => Open(new(PopupID.ARPlaneDetection, "having_trouble")
    {
        BodyTextID = "ar_plane_detection_description",
        Buttons = [new("ok") { Highlighted = true }],
        Backdrop = null,
        BackdropColorID = "white_zero",
    });

    public void OpenARAdjustModelPopupWindow()
    {
        // Only "dont_show_again" stores the 1 that stops the hint here; "ok" just closes it.
        if (Preferences.GetInt(AdjustModelIgnoredKey) != 0) return;
        Open(new(PopupID.ARAdjustModel, "adjust_the_model")
        {
            Elements = card => card.AddDisplayButtonRow(
                showLine: false, new("rotate", "finger_rotate"), new("scale", "finger_zoom"), new("reposition", "finger_pan")),
            Buttons = [new("dont_show_again", _ => Preferences.SetInt(AdjustModelIgnoredKey, 1)), new("ok") { Highlighted = true }],
        });
    }

    /// <summary>True in augmented reality, and then the user is told so.</summary>
    public bool RefusesInAR()
    {
        // The result is true even when the notice was already open and Open did nothing, so it
        // tells the caller to stop, not that a window appeared.
        bool refuses = ContentModes.Has(ModeTraits.Augmented);
        if (refuses) OpenARDisabledFeaturePopupWindow();
        return refuses;
    }

    public void OpenARDisabledFeaturePopupWindow() => OpenNotice(PopupID.ARDisabledFeature, "augmented_reality", "disabled_feature_ar");

    public void OpenARCameraRequiredPopupWindow() =>
        OpenNotice(PopupID.ARCameraRequired, "ar_camera_required_title", "ar_camera_required_text_android");

    public void OpenARIncompatiblePopupWindow() => OpenNotice(PopupID.ARIncompatible, "augmented_reality", "augmented_reality_disabled");
}
