namespace Veltis.Menu;

/// <summary>
/// Shows one container: its heading, its tiles, and a button that shows more or less of them. A tile is made when it first comes near
/// the view. Positions count downward from the top of the screen's scrolling content.
/// </summary>
public class AssetContainerElement : UiComponent
{
    private const float FooterHeight = 104, expandTime = 1;

    private static readonly (float Top, float Bottom, float Own) OutOfView = (float.MinValue, float.MinValue, 0);

    private readonly Dictionary<int, AssetContainerContentElement> tiles = [];
    private (int First, int End) shown;
    private (float Top, float Bottom, float Own) lastPass;
    private Label? count;
    private bool expanded, forceExpanded, currentlyExpanding;
    private float targetSize;

    public AssetContainer container { get; private set; } = null!;
    public AssetViewScreen screen { get; private set; } = null!;

    /// <summary>The tiles that have been made so far.</summary>
    public IReadOnlyCollection<AssetContainerContentElement> contents => tiles.Values;

    /// <summary>A row that holds the heading at its left; what is added to it goes to the right end.</summary>
    public UiRect topArea { get; private set; } = null!;

    public AnimatedButton expandButton { get; private set; } = null!;
    public AnimatedButton showLessButton { get; private set; } = null!;

    public float HeaderHeight => HidesHeading || container.titleID == "" ? Space.M
        : UniversalAppMaster.IsIPad() ? 120 : UniversalAppMaster.IsSidewaysPhone() ? 76 : 96;

    protected UiRect contentParent { get; private set; } = null!;
    protected float drawWidth { get; private set; }

    /// <summary>What the tiles hang below.</summary>
    protected virtual UiRect TileParent => contentParent;

    /// <summary>For a page that already says what its tiles are.</summary>
    protected virtual bool HidesHeading => false;

    protected virtual string ShowMoreTextID => "show_more";

    private int MaxToShow => container.GetMaxToShow(expanded || currentlyExpanding, drawWidth);

    public bool IsExpanded() => expanded;

    /// <summary>The height that it has now.</summary>
    public virtual float GetSize() => Rect.Height;

    public void StartExpanded() => (expanded, forceExpanded) = (true, false);

    /// <summary>For the only group on its screen, which has no button.</summary>
    public void ForceExpand() => expanded = forceExpanded = true;

    public virtual void UpdateSize()
    {
        var margin = screen.Margin;
        drawWidth = ScalingManager.ScaledScreenWidth() - margin.Sum(0);
        bool folds = !forceExpanded && container.GetMaxToShow(false, drawWidth) < container.contents.Count;
        expanded &= folds || forceExpanded;
        expandButton.Object.SetActive(folds && !expanded);
        showLessButton.Object.SetActive(folds && expanded);

        float footer = folds ? FooterHeight : 0, inset = AssetContainerContentElement.Inset;
        topArea.Object.SetActive(!HidesHeading);
        topArea.Dock(Align.Top, HeaderHeight, new(margin.Left + inset, 0, margin.Right + inset, 0));
        contentParent.Stretch(new(margin.Left, HeaderHeight, margin.Right, footer));
        targetSize = HeaderHeight + container.GetTotalHeight(expanded, drawWidth) + footer;
        if (!currentlyExpanding) this.Tall(targetSize);
        foreach (var (index, tile) in tiles) Place(tile, index);
    }

    /// <summary>Shows the tiles that are near the view, which reaches from the top to the bottom position, and hides the others.</summary>
    public virtual void UpdateDisplay(float topPos, float bottomPos, float currPos, bool animate)
    {
        lastPass = (topPos, bottomPos, currPos);
        const float reach = AssetContainerContentElement.Reach;
        float start = currPos + HeaderHeight + container.topPadding;
        bool near = container.WithinBounds(topPos - reach, bottomPos + reach, currPos, GetSize());
        var (first, end) = near ? TilesBetween(topPos - reach - start, bottomPos + reach - start) : default;
        (first, end) = (Math.Max(0, first), Math.Min(MaxToShow, end));
        if (shown == (first, end)) return;

        for (int index = shown.First; index < shown.End; index++)
        {
            if (index < first || index >= end) tiles[index].Disable();
        }
        shown = (first, end);
        for (int index = first; index < end; index++) (tiles.GetValueOrDefault(index) ?? MakeTile(index)).Show();
    }

    public virtual void ExpandButton()
    {
        if (currentlyExpanding || forceExpanded) return;
        expanded = !expanded;
        if (!expanded) StartTask(Collapse());
        screen.UpdateSize();
        screen.UpdateRememberedState();
        PemrodAnalyticsWrapper.doEventHit(AssetViewScreen.HitCategory, expanded ? "Show More" : "Show Less");
    }

    internal void Initialize(AssetViewScreen owner, AssetContainer shownContainer)
    {
        (screen, container, shownContainer.element) = (owner, shownContainer, this);
        Build();
        LocalizationManager.Required.languageChangeEvent.Add(this, () =>
        {
            foreach (var tile in contents) tile.LanguageChange();
        });
    }

    /// <summary>Takes over another container of the same kind and heading, after its tiles have left.</summary>
    internal virtual void Refill(AssetContainer next)
    {
        (container, next.element, shown, lastPass) = (next, this, default, OutOfView);
        tiles.Clear();
        ShowCount();
    }

    protected virtual void Build()
    {
        topArea = this.AddChild("Top Area").Row(Space.S, new(0, UniversalAppMaster.IsIPad() ? Space.M : Space.S, 0, Space.XS / 2));
        if (container.titleID != "")
        {
            var style = UniversalAppMaster.IsIPad() ? TextStyle.Title with { Size = 40 } : TextStyle.Title;
            // A long heading takes two lines on a phone.
            topArea.AddText(container.titleID, style).Aligned(TextAnchor.MiddleLeft).ShrinksTo(TypeScale.Caption - 2).Tall(76);
            count = topArea.AddWords("Count", TextStyle.Soft).OneLine();
            ShowCount();
            topArea.AddFill("Rule", "line").Passive().Tall(Metrics.Hairline).GrowWide();
        }
        contentParent = this.AddChild("Tiles").Masked();
        expandButton = AddFooterButton(ShowMoreTextID, "chevron_down");
        showLessButton = AddFooterButton("show_less", "chevron_up");
    }

    /// <summary>The first tile that reaches between two heights below the first row's top, and the one after the last.</summary>
    protected virtual (int First, int End) TilesBetween(float top, float bottom)
    {
        float row = container.GetIndividualHeight(drawWidth);
        int perRow = container.GetMaxPerRow(drawWidth);
        return ((int)MathF.Floor(top / row) * perRow, ((int)MathF.Floor(bottom / row) + 1) * perRow);
    }

    /// <summary>Its top left corner, counted rightward and downward.</summary>
    protected virtual Vector2 CornerOf(int index)
    {
        int perRow = container.GetMaxPerRow(drawWidth);
        return new(index % perRow * drawWidth / perRow, container.topPadding + index / perRow * container.GetIndividualHeight(drawWidth));
    }

    /// <summary>A tile has been made and bound, and is about to be filled.</summary>
    protected virtual void TileMade(AssetContainerContentElement tile) { }

    protected void RepeatPass() => UpdateDisplay(lastPass.Top, lastPass.Bottom, lastPass.Own, animate: false);

    private void ShowCount()
    {
        if (count == null) return;
        count.Text = $"{container.contents.Count}";
        count.AtLeast(count.PreferredWidth);
    }

    private AnimatedButton AddFooterButton(string textID, string icon) =>
        this.AddButton(textID, ExpandButton, ButtonStyle.Link, icon).At(Align.Bottom, 0, Space.XS).FitWidth();

    private AssetContainerContentElement MakeTile(int index)
    {
        var tile = tiles[index] = TakeOverTile(index) ?? NewTile(container.contents[index]);
        Place(tile, index);
        TileMade(tile);
        return tile;
    }

    private AssetContainerContentElement NewTile(AssetContainerContent content)
    {
        var tile = TileParent.AddChild("Tile").Floating().Object.Add(container.NewTile());
        (tile.screen, tile.ShowsBadge) = (screen, !container.IsOfOneKind);
        tile.Make();
        content.DoneLoading();
        tile.SetContent(content);
        return tile;
    }

    /// <summary>The tile brings its own content along, to which its button is tied.</summary>
    private AssetContainerContentElement? TakeOverTile(int index)
    {
        if (screen.Spare?.Take(container, container.contents[index]) is not { content: { } content } tile) return null;
        tile.Object.SetParent(TileParent.Object, keepWorld: false);
        string number = container.contents[index].numberStr;
        container.contents[index] = content;
        if (content.numberStr == number) return tile;
        content.numberStr = number;
        tile.ForceTextUpdate();
        return tile;
    }

    private void Place(AssetContainerContentElement tile, int index)
    {
        var corner = CornerOf(index);
        tile.At(Align.TopLeft, corner.X, -corner.Y).Rect.SizeDelta = container.GetTileSize(drawWidth);
    }

    /// <summary>The page moves along, so that the button stays under the pointer for as long as there is page above it.</summary>
    private IEnumerator<Wait> Collapse()
    {
        currentlyExpanding = true;
        screen.DisableScrolling();
        yield return Wait.NextFrame;
        float begin = GetSize(), scrolled = screen.Scrolled;
        for (float elapsed = 0; elapsed < expandTime;)
        {
            elapsed += Clock.Delta;
            float left = 1 - Math.Min(1, elapsed / expandTime), height = float.Lerp(targetSize, begin, left * left);
            this.Tall(height);
            screen.Scrolled = Math.Max(Math.Min(scrolled, lastPass.Own), scrolled - (begin - height));
            yield return Wait.NextFrame;
        }
        currentlyExpanding = false;
        screen.EnableScrolling();
        screen.UpdateSize();
    }
}
