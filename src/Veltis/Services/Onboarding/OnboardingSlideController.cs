/*
 * Builds a slide's picture, title and bullets once, then lays them out anew whenever the screen's
 * shape changes. The constructor creates the parts without their final sizes, so UpdateDimensions
 * has to follow AddTo before the slide is shown. The screen reads the callback and moves
 * scrollArea; what a callback does is decided elsewhere.
 */
namespace Veltis.Services;

/// <summary>
/// One slide: a picture beside or above its title and bullets. It stands in the middle of the screen, and scrolls if it must.
/// </summary>
public sealed class OnboardingSlideController : UiComponent
{
    public const float WidestContent = 1920;

    /// <summary>
    /// Limits the words where no picture stands beside them, so that lines stay readable.
    /// </summary>
    private const float WidestColumn = 1040;

    private readonly string continueCallback;
    private readonly UiRect body, words;
    private readonly PemrodImageCS? plate;

    private OnboardingSlideController(UiRect root, OnboardSlide slide)
    {
        bool tablet = UniversalAppMaster.IsIPad();
        continueCallback = slide.continue_callback;
        scrollArea = root.AddList("Scroll Area").Stretch().Set(list => list.Elastic = false);
        body = scrollArea.Content!.AddChild("Body");
        // Found by the slide's id. Without a picture plate stays null, and the layout leaves its
        // room to the words.
        if (Sprite.Find(OnboardingManager.PictureFolder + slide.id) is { } picture)
        {
            plate = body.AddFill("Plate", "tile_plate").Rounded(Metrics.PanelRadius).Passive();
            plate.AddImage("Picture", picture).Stretch(Space.XS).Passive();
            plate.Outlined("tile_edge");
        }
        words = body.AddChild("Words").Column(tablet ? Space.XL : Space.M);
        AddWords(words, "Title", tablet ? TextStyle.Display : TextStyle.Heading with { Size = 42 }, slide.title);
        // The language is read while building, so a later change shows only when the topic is
        // opened again.
        foreach (var bullet in slide.bullets.Where(bullet => !bullet.onlyInEnglish || LocalizationManager.Required.currentLanguage == "en"))
            AddBullet(bullet, tablet);
    }

    public ScrollView scrollArea { get; }

    public static OnboardingSlideController AddTo(UiRect slidesArea, OnboardSlide slide, int index)
    {
        // Spans one parent's width from index on: slide 2 lies between 2 and 3 widths, which is
        // what ShowAt's offset counts on.
        var root = slidesArea.AddChild("OnboardSlide_" + slide.id).Stretch().Span(0, index, index + 1);
        return root.Object.Add(new OnboardingSlideController(root, slide));
    }

    public string GetContinueCallback() => continueCallback;

    public void UpdateDimensions(Edges insets)
    {
        bool tablet = UniversalAppMaster.IsIPad();
        float margin = tablet ? Space.XXL : Space.L, gap = tablet ? 1.5f * Space.XXL : Space.L;
        float width = ScalingManager.ScaledScreenWidth() - insets.Sum(0) - 2 * margin;
        // The bottom bar may just have changed its padding, so the layout must settle before
        // Rect.Height is read.
        UiCanvas.UpdateLayout();
        // The bottom inset is left out, as the bottom bar already includes it.
        float height = Rect.Height - insets.Top - 2 * margin;
        scrollArea.Content!.Column(0, new(insets.Left, insets.Top + margin, insets.Right, margin));
        // A short slide is centred in this height; a longer one outgrows it and scrolls.
        body.AtLeast(height: height).Row(gap, align: Align.Center);
        if (Screen.IsLandscape)
        {
            width = Math.Min(width, WidestContent);
            // At a width of 1920, a tablet's picture is 844.8 wide and a phone's 364.8, but no
            // more than the height.
            float side = Math.Min(height, width * (tablet ? 0.44f : 0.19f));
            plate?.Sized(side);
            words.Wide(plate == null ? Math.Min(width, WidestColumn) : width - side - gap);
            return;
        }
        width = Math.Min(width, WidestColumn);
        body.Column(gap, align: Align.Center).With((LinearGroup column) => column.ExpandWidth = false);
        // On a phone with width 1000 and height 1600, the picture is 1600 * 0.34 = 544 high.
        plate?.Sized(width, Math.Min(width, height * (tablet ? 0.42f : 0.34f)));
        words.Wide(width);
    }

    private static void AddWords(UiRect parent, string name, TextStyle style, string text) =>
        parent.AddComposedText(name, style, () => text).Label.Aligned(TextAnchor.UpperLeft);

    private void AddBullet(OnboardBullet bullet, bool tablet)
    {
        var row = words.AddChild("Bullet").Row(tablet ? Space.L : Space.M, align: Align.TopLeft);
        // Without an icon the disc stays but is clear, so the headings of all bullets line up.
        var disc = row.AddFill("Disc", bullet.icon == "" ? "clear" : "accent_soft").Sized(tablet ? 104 : 76).Rounded(Corners.Full)
            .Passive();
        if (Resources.Exists(OnboardingManager.IconFolder + bullet.icon))
            disc.AddIcon(OnboardingManager.IconFolder + bullet.icon, bullet.ignoreColor ? "white" : "accent", tablet ? 56 : 42);
        var column = row.AddChild("Words").Column(tablet ? Space.XS : 2).GrowWide();
        AddWords(column, "Heading", tablet ? TextStyle.Title with { Size = 37 } : TextStyle.Strong, bullet.subtitle);
        AddWords(column, "Text", TextStyle.Soft with { Size = tablet ? 32 : 26 }, bullet.text);
    }
}
