/*
 * Shows the popups, dialogs and alerts of PopupSamples, either gathered in a layout or as they
 * come up on a stage. Each example creates the stage first, waits a tenth of a second and then
 * runs the openers, which need the managers on that stage. Sheet and Alerts move each window or
 * banner into their own layout right after opening it, while the manager still has it as its
 * latest.
 */
namespace Gallery.Ui;

/// <summary>Popups side by side, and as they stand on a phone.</summary>
internal static class PopupExamples
{
    private const int Columns = 4;

    /// <summary>
    /// Takes the first 11 popups, up to "health notice"; the black sheet skips these and shows the
    /// remaining 8.
    /// </summary>
    [Example("popups-white", Width = 1780, Height = 800)]
    private static IEnumerator<Wait> White() => Sheet(Theme.White, "en", PopupSamples.AllPopups.Values.Take(11));

    [Example("popups-black", Width = 1780, Height = 800)]
    private static IEnumerator<Wait> Black() => Sheet(Theme.Black, "de", PopupSamples.AllPopups.Values.Skip(11));

    [Example("popups-phone", Width = 390, Height = 844)]
    private static IEnumerator<Wait> Phone()
    {
        PopupSamples.Stage(Theme.Grey, "fr", phone: true);
        yield return Wait.Seconds(0.1f);
        PopupSamples.AllPopups["heart rate"]();
        PopupSamples.AllAlerts["no number"]();
    }

    [Example("popups-phone-landscape", Width = 844, Height = 390)]
    private static IEnumerator<Wait> ScrolledByKeyboard()
    {
        PopupSamples.Stage(Theme.Black, "ja", phone: true);
        yield return Wait.Seconds(0.1f);
        PopupSamples.AllPopups["newsletter"]();
        // Gives the popup time to open before the key is pressed.
        yield return Wait.Seconds(1);
        Inputs.Post(new KeyEvent(Key.Tab, true));
    }

    [Example("popups-dialog")]
    private static IEnumerator<Wait> DialogOverPopup()
    {
        PopupSamples.Stage(language: "zh-Hans");
        yield return Wait.Seconds(0.1f);
        PopupSamples.AllPopups["newsletter"]();
        PopupSamples.AllDialogs["question"]();
        PopupSamples.AllAlerts["screenshot"]();
    }

    [Example("alerts", Width = 900)]
    private static IEnumerator<Wait> Alerts()
    {
        var sheet = PopupSamples.Stage().AddChild("Sheet").Stretch().Column(Space.XS, Space.S, Align.TopRight);
        sheet.With((LinearGroup column) => column.ExpandWidth = false);
        yield return Wait.Seconds(0.1f);
        StructureManager.Initialize();
        foreach (var show in PopupSamples.AllAlerts.Values)
        {
            show();
            // Taken out of its alert, a banner stays.
            SlidingAlertManager.Required.currentAlert!.Object.Child("Banner")!.SetParent(sheet.Object);
        }
    }

    private static IEnumerator<Wait> Sheet(string theme, string language, IEnumerable<Action> openers)
    {
        var stage = PopupSamples.Stage(theme, language);
        yield return Wait.Seconds(0.1f);
        // The cast keeps the fraction for rounding up: 11 popups in 4 columns give 2.75 and so 3
        // rows, 8 give 2.
        float rowHeight = stage.Height / MathF.Ceiling(openers.Count() / (float)Columns);
        var sheet = stage.AddChild("Sheet").Stretch().Grid(stage.Width / Columns, rowHeight, columns: Columns);
        foreach (var open in openers)
        {
            open();
            // Right after open, the most recent window is the one just opened, so it is moved
            // before the next opener runs.
            PopupManager.Required.MostRecentActiveWindow()!.Object.SetParent(sheet.AddChild("Cell").Object);
        }
    }
}
