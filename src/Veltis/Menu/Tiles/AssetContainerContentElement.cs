namespace Veltis.Menu;

/// <summary>A tile on the screen: a picture over its title. It is active, and holds its picture, only while it is near the view.</summary>
public class AssetContainerContentElement : UiComponent
{
    /// <summary>How far beyond the view's edges a tile counts as near.</summary>
    public const float Reach = 300;

    /// <summary>What lies between a tile's edge and its picture; the rest of its height is the title's.</summary>
    public const float Inset = 14, CaptionHeight = 116;

    private const float FadeSeconds = 0.2f;
    private const int TitleSize = 26, LeastTitleSize = 21;

    private readonly Tween fade;
    private Func<Picture?>? loadPicture;
    private bool lacksPicture, m_initialized;
    private UiComponent? badge, blank;

    public AssetContainerContentElement() => fade = new(this, () => image.Alpha, alpha => image.Alpha = alpha);

    public AssetContainerContent? content { get; private set; }
    public AssetViewScreen screen { get; internal set; } = null!;
    public Button button { get; protected set; } = null!;
    public Image image { get; protected set; } = null!;
    public Label title { get; protected set; } = null!;

    /// <summary>Off in a list whose tiles are all of one kind.</summary>
    public bool ShowsBadge { get; internal set; } = true;

    /// <summary>The card that holds the picture; marks and small buttons go on it.</summary>
    public PemrodImageCS plate { get; protected set; } = null!;

    public virtual void SetContent(AssetContainerContent tileContent) => (content, tileContent.myElement) = (tileContent, this);

    /// <summary>It has come near the view. The first time, its content fills it.</summary>
    public void Show()
    {
        Object.SetActive(true);
        if (m_initialized) return;
        m_initialized = true;
        ForceDisplayUpdate();
    }

    public virtual void Disable() => Object.SetActive(false);

    /// <summary>The picture is asked for each time the tile comes near, and let go when it is far. Null leaves the plain card.</summary>
    public void ShowPicture(Func<Picture?>? load) => (loadPicture, lacksPicture) = (load, load != null);

    public void ShowPicture(Sprite? sprite) => ShowPicture(sprite == null ? null : () => TilePictures.Of(sprite));

    public void ShowBadge(TileBadge? kind)
    {
        badge?.Object.DestroyNow();
        badge = null;
        if (kind == null) return;
        badge = plate.AddFill("Badge", "tile_badge").Passive().Rounded(Corners.Full).At(Align.BottomLeft, 10, 10).Tall(42)
            .Row(Space.XS, new(12, 0, Space.S, 0)).FitWidth();
        badge.AddIcon(kind.Icon, "on_fill", 26);
        badge.AddText(kind.TextID, new(21, FontWeight.SemiBold, "on_fill")).OneLine();
    }

    public void ForceTextUpdate() => content?.UpdateText(Object);

    public void ForceDisplayUpdate() => content?.UpdateDisplay(Object);

    /// <summary>The texts follow once the tile is in view and the lists of the new language are there.</summary>
    public virtual void LanguageChange() => content?.MarkExpired();

    public virtual bool ContentNeedsUpdate() => content?.NeedsUpdate() ?? false;

    public virtual void DoDelayedUpdate()
    {
        ForceTextUpdate();
        content?.MarkUpToDate();
    }

    internal void Make() => Build();

    protected virtual void Build()
    {
        var ground = this.AddBox("Button", Color.Clear).Stretch().Rounded(Metrics.Radius);
        button = ground.Object.Add(new Button { Target = ground, Tints = StateTints.None });
        plate = ground.AddFill("Plate", "tile_plate").Stretch(new(Inset, Inset, Inset, CaptionHeight)).Rounded(Metrics.Radius - 4)
            .Passive();
        blank = plate.Outlined("tile_edge").AddIcon("picture", "tile_blank", Metrics.LargeIcon);
        image = plate.AddChild<PemrodImageCS>("Picture").Stretch().Rounded(plate.Radius).Outlined("tile_edge").Passive()
            .Set(it => (it.Fit, it.FillsWhenEmpty) = (ImageFit.Cover, false));
        title = ground.AddWords("Title", TextStyle.Body with { Size = TitleSize }).Verbatim().ShrinksTo(LeastTitleSize)
            .Dock(Align.Bottom, CaptionHeight - Space.XS - 2, new(Inset + 2, 0, Inset, 0)).Set(it => it.Overflow = TextOverflow.Ellipsis);
    }

    protected override void LateStep()
    {
        if (ContentNeedsUpdate() && ViewLoader.Required.doneLoading) DoDelayedUpdate();
        if (!lacksPicture || !TilePictures.TakeTurn(screen.IsScrolling)) return;
        lacksPicture = false;
        image.Picture = loadPicture?.Invoke();
        ShowCard(true);
        fade.Jump(0);
        fade.To(1, FadeSeconds, () => ShowCard(image.Picture == null));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (loadPicture == null) return;
        (image.Picture, lacksPicture) = (null, true);
        ShowCard(true);
    }

    /// <summary>Not below a picture that covers it: without a graphics card, every layer slows the scrolling.</summary>
    private void ShowCard(bool shown)
    {
        if (blank != null) blank.Enabled = plate.Enabled = shown;
    }
}

/// <summary>Spreads the decoding of pictures over the frames, so that a new row does not stop a scrolling page.</summary>
internal static class TilePictures
{
    private const int PerFrame = 2, PerScrollingFrame = 1;

    // A sprite finds its picture again for as long as the collector has left it, which spares a search most of its decoding.
    private static readonly Dictionary<string, Sprite> known = [];
    private static double frame = -1;
    private static int turns;

    static TilePictures() => World.OnReset(() =>
    {
        known.Clear();
        frame = -1;
    });

    public static bool TakeTurn(bool scrolling)
    {
        if (frame != Clock.Time) (frame, turns) = (Clock.Time, 0);
        return ++turns <= (scrolling ? PerScrollingFrame : PerFrame);
    }

    public static Picture? Of(Sprite sprite)
    {
        if (!Resources.Exists(sprite.Path)) return sprite.Picture;
        known.TryAdd(sprite.Path, sprite);
        return known[sprite.Path].Picture;
    }
}
