/*
 * Shows the promoted programs, one tile to a line, and opens their links. Opening fills the screen
 * with the shipped list at once, then a task waits for the list from the web and puts that in its
 * place if it holds anything. The container wraps each program in a content object, which passes
 * it to its tile through Describe. A click on the tile and one on its store button lead to
 * different links, and both are reported under "Store".
 */
namespace Veltis.Services;

/// <summary>Lists the maker's other programs.</summary>
public sealed class StoreScreen : AssetViewScreen
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Store Screen";

    private readonly UiRect topArea, nothingToShow;

    private StoreScreen(UiRect root) : base(root)
    {
        topArea = head.AddFill("Top Area", "panel").Rect;
        head.AddDivider();
        topArea.AddText("veltis_title_2020", TextStyle.Title).Filling();
        topArea.AddButton("done", CancelButton, ButtonStyle.Link);
        nothingToShow = resultsArea.AddText("store_unreachable", TextStyle.Soft).Centered().Stretch(Space.XL).Hidden().Rect;
    }

    /// <summary>
    /// Set by Build, so Required throws until the template has been built.
    /// </summary>
    public static StoreScreen? instance { get => field.Alive() ? field : null; private set; }

    public static StoreScreen Required => instance ?? throw new InvalidOperationException("There is no store screen yet.");

    public bool IsStoreOpen => IsUp;

    protected override string BackButtonID => "store_screen";
    protected override string ScreenName => "Store";

    public static void Report(string action, string? label = null) => PemrodAnalyticsWrapper.doEventHit("Store", action, label);

    public void CancelButton()
    {
        AnimateOut();
        Report("Cancel");
    }

    public override void UpdateFromRotation()
    {
        const float side = AssetContainerContentElement.Inset;
        topArea.Row(Space.M, new(Margin.Left + side, Insets.Top + side, Margin.Right, side));
        base.UpdateFromRotation();
    }

    protected override void Opening()
    {
        base.Opening();
        // An earlier opening may have left the message up; it stays hidden until the attempt to
        // load from the web is over.
        nothingToShow.Object.SetActive(false);
        SetWithContents(StoreManager.GetStoreContainers());
        StartTask(ShowListFromWeb());
    }

    protected override void GoBack() => CancelButton();

    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 12)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Store Screen").AsUi().Stretch().Hidden();
        return (instance = root.Object.Add(new StoreScreen(root))).Object;
    }

    private IEnumerator<Wait> ShowListFromWeb()
    {
        var loading = StoreManager.LoadOtherAppDataFromWeb();
        yield return Wait.For(loading);
        // The web list replaces the shipped one and is not added to it. Null or an empty list
        // leaves the shipped tiles standing, so the message appears only when neither source gave
        // any.
        if (loading.Result is { data.Count: > 0 } list) SetWithContents(StoreManager.ContainersOf(list.data));
        nothingToShow.Object.SetActive(elements.Count == 0);
    }
}

/// <summary>One program to a line; the lines are as tall as the longest description needs.</summary>
public sealed class StoreAssetContainer(List<OtherAppData> apps)
    : AssetContainer([.. apps.Select(app => new StoreOtherAppContent(app))], "more_apps")
{
    public override AssetContainerContentElement NewTile() => new StoreOtherAppContentElement();

    /// <summary>
    /// Max throws on an empty list, so there must be at least one program, as
    /// StoreManager.ContainersOf sees to.
    /// </summary>
    public override Vector2 GetTileSize(float drawWidth) =>
        new(drawWidth, apps.Max(app => StoreOtherAppContentElement.HeightFor(app.description, drawWidth)));
}

public sealed class StoreOtherAppContent(OtherAppData app) : AssetContainerContent
{
    public override string Title => app.GetTitle();

    public override Sprite? Thumbnail => app.GetSprite();

    public override void OnClick()
    {
        Host.OpenAddress(app.buttonLink);
        StoreScreen.Report("Store: External link to " + app.buttonLink);
    }

    public override void UpdateText(SceneObject tileObject)
    {
        base.UpdateText(tileObject);
        tileObject.Get<StoreOtherAppContentElement>()!.Describe(app);
    }
}

public sealed class StoreOtherAppContentElement : AssetContainerContentElement
{
    private const float IconSide = 132, Padding = Space.M, TitleHeight = 48;
    private const int TextSize = 26;

    private Label descriptionText = null!;
    private AnimatedButton storeButton = null!;
    private OtherAppData? shown;

    public static float HeightFor(string description, float width)
    {
        // Repeats the widths laid out in Build, so change both together: the plate is inset on
        // both sides, and the three paddings lie left of the icon, between icon and words, and
        // right of the words.
        float textWidth = width - 2 * Inset - 3 * Padding - IconSide;
        var settings =
            new TextSettings { Font = LocalizationManager.Required.currFont, Size = TextSize, Width = textWidth, IsRichText = false };
        // The text's height is rounded up, so 80.4 counts as 81. Room for the store button is kept
        // even when Describe hides it, since one height serves all tiles.
        return Inset + 2 * Padding + TitleHeight + MathF.Ceiling(TextLayout.Of(description, settings).Height) + Space.S + Metrics.Touch;
    }

    /// <summary>
    /// Keeps the program for AppStoreButton, which relies on it being set. An empty store link
    /// hides the button.
    /// </summary>
    public void Describe(OtherAppData app)
    {
        (shown, descriptionText.Text) = (app, app.GetDescription());
        storeButton.Object.SetActive(app.appStoreLink != "");
    }

    public void AppStoreButton()
    {
        Host.OpenAddress(shown!.appStoreLink);
        StoreScreen.Report("Store: Affiliate link to " + shown.appStoreLink, shown.title);
    }

    protected override void Build()
    {
        plate = this.AddFill("Button", "panel").Stretch(new(Inset, 0, Inset, Inset)).Rounded(Metrics.Radius).Outlined();
        button = plate.Object.Add(new Button { Target = plate, Tints = StateTints.None });
        image = plate.AddImage("Picture").Sized(IconSide).At(Align.TopLeft, Padding, -Padding).Rounded(Metrics.PanelRadius).Passive();
        var words = plate.AddChild("Words").Stretch(new(2 * Padding + IconSide, Padding, Padding, Padding));
        title = words.AddWords("Title", TextStyle.Strong).Verbatim().OneLine().ShrinksTo(TypeScale.Caption - 4)
            .Dock(Align.Top, TitleHeight);
        descriptionText = words.AddWords("Description", TextStyle.Soft with { Size = TextSize }).Verbatim()
            .Stretch(new(0, TitleHeight, 0, Metrics.Touch));

        // Whoever promotes programs may ship their store's badge in each language.
        var badge = Sprite.Find("universal_assets/store/Android/play_store_badge_" + LocalizationManager.Required.getLanguage());
        // The badge is as high as Metrics.Touch and keeps its proportions: one of 300 by 100
        // becomes three times as wide as it is high. Without a badge for the current language, a
        // button with text takes its place.
        storeButton = badge == null
            ? words.AddButton("store_get", AppStoreButton).FitWidth()
            : words.AddPlainButton("store_get", AppStoreButton).Sized(Metrics.Touch * badge.Size.X / badge.Size.Y, Metrics.Touch);
        if (badge != null) storeButton.AddImage("Badge", badge).Stretch().Passive();
        storeButton.At(Align.BottomLeft);
    }
}
