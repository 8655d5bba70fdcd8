/*
 * Puts the sharing tools on whichever bar exists and handles their presses. Wake decides once: on
 * the tablet it creates panel, on the phone panel stays null and the tools go into the bar's Share
 * set. The other methods tell the two apart by that field. The email and save buttons pass the
 * work to EmailAndScreenshotFunctions, which Build places on the same object.
 */
namespace Veltis.Toolbar;

/// <summary>The ways out for a picture: on the tablet a panel above the share button, on the phone a set of the bar.</summary>
public sealed class ShareArea : Singleton<ShareArea>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Share Area";

    /// <summary>
    /// While this is null, IsOpen answers false, and Open and Close do nothing.
    /// </summary>
    private BarPanel? panel;

    /// <summary>What the tablet shares: content that a link leads back to.</summary>
    internal static bool HasLink => ContentModes.First<ILinkedMode>() != null;

    private static bool MayShare => !ContentModes.Has(ModeTraits.NoSharing);

    public bool IsOpen() => panel?.IsOpen() ?? false;

    public void Open() => panel?.Open();

    public void Close() => panel?.Close();

    public void ShareButton()
    {
        // On the tablet only the opening press is reported. On the phone IsOpen is false
        // throughout, so each press is.
        if (!IsOpen()) ToolBar.Report("Share");
        if (panel != null) panel.Toggle();
        else BottomBarIPhone.Required.AnimateToState(BarState.Share);
    }

    public void EmailButton()
    {
        // Comes first, so a refused press is not counted and leaves the panel open.
        if (PopupManager.Required.RefusesInAR()) return;
        PemrodAnalyticsWrapper.doEventHit("Share", "Share: Email");
        Close();
        EmailAndScreenshotFunctions.Required.OpenEmailComposer();
    }

    public void SaveToPhotosButton()
    {
        PemrodAnalyticsWrapper.doEventHit("Share", "Share: Save to Photos");
        if (panel == null) Log.Message("BottomBarIPhone - SaveToPhotosButton");
        Close();
        EmailAndScreenshotFunctions.Required.SaveScreenshotToDevice();
    }

    /// <summary>
    /// The bar must exist by now: if no tablet bar is found, the phone's is taken for granted.
    /// </summary>
    protected override void Wake()
    {
        var share = new BarTool("share", "share", ShareButton) { IsUsable = () => MayShare };
        BarTool email = new("email", "mail", EmailButton), photos = new("save_to_photos", "picture", SaveToPhotosButton);
        if (UIBarManager.instance is { } bar)
        {
            // Where there is nothing to link to, the one thing that is left stands on the bar itself.
            share = share with { IsOffered = () => HasLink, IsOn = IsOpen };
            bar.Add(TabletSlot.Share, share);
            // Shares the slot with the share button under the opposite condition, so one of the
            // two is offered at a time. The with expression makes a copy, and the panel's row
            // below keeps the first text.
            bar.Add(TabletSlot.Share, photos with { TextID = "save_picture", IsOffered = () => !HasLink, IsUsable = () => BarRules.Notes });
            panel = bar.AddPanel("Share Area", share);
            panel.openChanged.Add(this, open => Log.Message(open ? "ShareArea - Open" : "ShareArea - Close"));
            panel.AddRow(email);
            panel.AddRow(photos);
            return;
        }
        BottomBarIPhone.Required.Add(BarState.Annotate, 4, share);
        // Slots begin at 1 because the bar's constructor has put the back button in slot 0.
        BottomBarIPhone.Required.Add(BarState.Share, 1, email with { TextID = "phone_email" });
        BottomBarIPhone.Required.Add(BarState.Share, 2, photos with { TextID = "phone_picture" });
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars + 1)]
    private static SceneObject Build() =>
        new SceneObject("Sharing").AsUi().Object.Add<EmailAndScreenshotFunctions>().Object.Add<ShareArea>().Object;
}
