/*
 * Shows the emblem, texts and version while the program loads, and removes itself afterwards.
 * Build lays out empty labels, Wake subscribes to the loader and to screen changes, and Begin
 * fills in the texts. When the loader has finished, BeginDestroy starts a task that waits for
 * MayGo and then destroys the object. Until then Step hides the safe area while a dialog is in
 * front, and the background stays.
 */
namespace Veltis.Startup;

/// <summary>Covers the program from its first frame until there is a body to show.</summary>
public sealed class LoadingScreen : Singleton<LoadingScreen>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/LoadingScreen";

    private const float IconSide = 208, RingStep = 230;

    public required Label title { get; init; }
    public required Label message1 { get; init; }
    public required Label message2 { get; init; }
    public required Label version { get; init; }

    /// <summary>Holds all but the background, and keeps it clear of notches and system bars.</summary>
    public required UiRect safeArea { get; init; }

    /// <summary>The screen stays while this is false, although the body is ready.</summary>
    public Func<bool> MayGo { get; set; } = () => SaveStateManager.instance?.IsLoaded() ?? true;

    public void BeginDestroy() => StartTask(WaitToDestroy());

    /// <summary>
    /// Without a SetCanvasBounds the offsets fall back to their default, and the area fills the
    /// whole screen.
    /// </summary>
    public void UpdateFromRotation() => safeArea.Stretch(SetCanvasBounds.instance?.GetScaledSafeAreaOffsets() ?? default);

    protected override void Wake()
    {
        InputGate.Close(this, "loading screen", InputKinds.Model);
        // Subscribed in Wake, ahead of the texts, because the end of loading is what starts the
        // removal.
        SystemLoader.instance?.onFinishedLoading.Add(this, BeginDestroy);
        Screen.Changed.Add(this, UpdateFromRotation);
    }

    protected override void Begin()
    {
        var texts = LocalizationManager.Required;
        // On a tablet the second and third message share a line; on a phone the third starts a new
        // one.
        string gap = UniversalAppMaster.IsIPad() ? " " : "\n";
        (title.Font, message1.Font, message2.Font, version.Font) = (texts.currSemiBoldFont, texts.currFont, texts.currFont, texts.currFont);
        title.Text = texts.GetTextForID("veltis_title_2020");
        message1.Text = texts.GetTextForID("loading_message1");
        message2.Text = texts.GetTextForID("loading_message2") + gap + texts.GetTextForID("loading_message3");
        version.Text = $"{texts.GetTextForID("version")} {AssetStoreAnalytics.appVersion} · {texts.GetTextForID("copyright")}\n"
                     + texts.GetTextForID("body_credits");
        // Screen.Changed reports only changes, so the first layout has to be asked for here.
        UpdateFromRotation();
    }

    // The question about the last session would half cover the emblem.
    protected override void Step() => safeArea.Object.SetActive(Modals.Front == null);

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build()
    {
        var screen = new SceneObject("LoadingScreen").AsUi().Stretch().InLayer(UiLayers.Loading);
        screen.AddBox("Background", ColorManager.GetColor("loading_top")).Stretch().GradientEnd = ColorManager.GetColor("loading_bottom");
        var safeArea = screen.AddChild("Safe Area").Stretch();

        var emblem = safeArea.AddChild("Emblem").At(Align.Center, 0, 150).Sized(IconSide);
        AddRings(emblem);
        emblem.AddImage("Icon", Sprite.Load(Constants.EmblemPath)).Stretch();

        // The text stays empty here, since Begin sets both the fonts and the words from
        // LocalizationManager.
        Label Line(UiRect parent, string name, float size, string colorID) =>
            parent.AddLabel(name, "", size, ColorManager.GetColor(colorID)).Centered();
        var heading = safeArea.AddChild("Heading").At(Align.Center, 0, 24).Pivoted(Align.Top).Wide(600).Column().FitHeight();
        var footer = safeArea.AddChild("Footer").Dock(Align.Bottom, 0).Column(Space.L, Space.L).FitHeight();
        return screen.Object.Add(new LoadingScreen
        {
            safeArea = safeArea,
            title = Line(heading, "Title", 96, "white"),
            message1 = Line(heading, "Message 1", TypeScale.Title, "loading_ink"),
            message2 = Line(footer, "Message 2", TypeScale.Body, "loading_ink"),
            version = Line(footer, "Version", TypeScale.Caption, "loading_ink_soft"),
        }).Object;
    }

    // Discs that carry the icon's circle outwards, each fainter than the one inside it.
    private static void AddRings(UiRect emblem)
    {
        // Counts down so that the largest disc is added first and the smaller ones lie over it.
        // Ring 4 is 208 + 2 * 230 * 4 + 230 = 2278 wide and ring 1 is 898; half the side as corner
        // radius makes each square a circle.
        for (int ring = 4; ring >= 1; ring--)
        {
            float side = IconSide + 2 * RingStep * ring + RingStep;
            emblem.AddBox("Ring", ColorManager.GetColor("loading_ring")).Sized(side).Rounded(side / 2);
        }
    }

    private IEnumerator<Wait> WaitToDestroy()
    {
        // The lambda reads MayGo anew at each check, so a condition set during the wait still
        // counts.
        yield return Wait.Until(() => MayGo());
        Object.Destroy();
    }
}
