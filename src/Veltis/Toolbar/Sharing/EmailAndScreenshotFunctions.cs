/*
 * Runs each picture through one path: TakeScreenshot starts CaptureAndWrite, which hides the bars,
 * captures, writes on a worker thread and then calls the follow-up given by the caller. Saving
 * follows up with an alert, mailing with a second task that opens the draft. Both tasks are kept
 * in running, from which IsBusy is read, so a request made meanwhile is dropped.
 */
using System.Globalization;

namespace Veltis.Toolbar;

/// <summary>Takes the picture without the bars, and puts it into the user's pictures or into a message. One at a time.</summary>
public sealed class EmailAndScreenshotFunctions : Singleton<EmailAndScreenshotFunctions>
{
    private const float MailScale = 0.7f;

    private TaskHandle? running;

    public bool IsBusy => running is { IsRunning: true };

    public static Picture ResizeTexture(Picture tex, int width, int height) => tex.Scaled(width, height);

    public static EmailData GenerateEmailData()
    {
        // A stop that shows the user's own readings goes out as a picture only.
        bool isPrivate = ContentModes.Has(ModeTraits.ShowsHealthData);
        // An empty link also replaces the stored one and selects the body text for a picture
        // alone, without an anchor.
        string link = isPrivate || !ShareArea.HasLink ? "" : guiMenu.Required.GenerateShareLink();
        Preferences.SetString("_shareLink", link);
        if (link != "") Log.Message("TEST NEW SHARE LINK : " + link);
        string opening = link == ""
            ? LocalizationManager.Text("veltis_share_email_body_image_only_2020")
            : LocalizationManager.Text("veltis_share_email_body_2020_android") + EmailData.Anchor(link);
        return new(LocalizationManager.Text("veltis_title_2020"),
            opening + LocalizationManager.Text("veltis_share_email_link_2020_android"));
    }

    public void SaveScreenshotToDevice()
    {
        Log.Message("EmailAndScreenshotFunctions - SaveScreenshotToDevice 1");
        string folder = Host.Desktop.PicturesFolder;
        // Dots stand in for colons, which Windows does not allow in file names: 14:07:09 becomes
        // 14.07.09. The quotes keep the letters of the words from being read as format codes.
        string name = DateTime.Now.ToString("'Screen Shot 'yyyy-MM-dd HH.mm.ss", CultureInfo.InvariantCulture);
        TakeScreenshot(folder, picture => SafeFile.WriteNew(folder, name, ".png", picture.EncodePng()), SaveComplete);
    }

    public void OpenEmailComposer()
    {
        // The text is made before the capture and on the calling thread; the write function, which
        // runs on a worker, only uses the finished data.
        var (data, folder) = (GenerateEmailData(), Host.UserFolder);
        TakeScreenshot(
            folder,
            picture => data.WriteDraft(folder, ResizeTexture(picture, ScaledForMail(picture.Width), ScaledForMail(picture.Height))),
            draft =>
            {
                Log.Message("Email:\n" + data.Describe(folder));
                // Takes the place of the handle of the capture that is just ending, so IsBusy also
                // covers the wait for the mail program.
                running = StartTask(HandToMailProgram(draft));
            });
    }

    private static void EmailComposerFinished(string status)
    {
        Log.Message("EmailAndScreenshotFunctions - EmailComposerFinished: " + status);
        Log.Message("EMAIL FINISHED!");
    }

    /// <summary>
    /// A side of 1000 becomes 700. The lower bound of 1 keeps a picture from being scaled to
    /// nothing.
    /// </summary>
    private static int ScaledForMail(int side) => Math.Max(1, (int)MathF.Round(side * MailScale));

    private static void SaveComplete(string path)
    {
        Log.Message("EmailAndScreenshotFunctions - SaveComplete");
        SlidingAlertManager.Required.ScreenshotSavedAlert(path);
    }

    private static void SaveFailed(Exception fault, string folder)
    {
        Log.Warning($"EmailAndScreenshotFunctions - Saving image failed - error: {fault.Message}");
        Tell("picture_not_saved", DiskTrouble.Reason(fault, folder));
    }

    private static void Tell(string titleTextID, string message) =>
        DialogManager.showAlertWithTitleMessageAndButtons(LocalizationManager.Text(titleTextID), message, [LocalizationManager.Text("ok")]);

    private static IEnumerator<Wait> HandToMailProgram(string draft)
    {
        var opened = Host.Desktop.OpenFile(draft);
        yield return Wait.For(opened);
        EmailComposerFinished(opened.Result ? "opened" : "no mail program");
        // The draft's path is part of the message, so the user can still find the file and open it
        // by hand.
        if (!opened.Result) Tell("email", $"{LocalizationManager.Text("no_mail_program")}\n{draft}");
    }

    /// <param name="write">Runs beside the main thread, and answers with the file that it wrote.</param>
    private void TakeScreenshot(string folder, Func<Picture, string> write, Action<string> written)
    {
        if (!IsBusy) running = StartTask(CaptureAndWrite(folder, write, written));
    }

    private static IEnumerator<Wait> CaptureAndWrite(string folder, Func<Picture, string> write, Action<string> written)
    {
        Picture picture;
        // The block ends right after the capture, so the bars do not stay away while the file is
        // written.
        using (ToolBar.Current.HideForCapture())
        {
            // Capturing at the end of the frame lets a frame without the bars be drawn first.
            yield return Wait.EndOfFrame;
            picture = Graphics.Capture();
        }

        var writing = Task.Run(() => write(picture));
        using (BusySign.Show()) yield return Wait.For(writing);
        // A task wraps what its work threw, so the real fault is the inner exception. Only disk
        // faults become a dialog.
        if (writing.Exception?.InnerException is { } fault && SafeFile.IsDiskFault(fault)) SaveFailed(fault, folder);
        else written(writing.GetAwaiter().GetResult());
    }
}
