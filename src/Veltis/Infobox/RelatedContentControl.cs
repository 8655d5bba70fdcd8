namespace Veltis.Infobox;

/// <summary>One thumbnail of the related content.</summary>
public sealed record RelatedItem(string Title, Func<Sprite?> Thumbnail, Action Open);

/// <summary>A strip of thumbnails that leads from the selected structure to the views that show it.</summary>
[InfoBoxPart("Related Content Thumbnails", Order = InfoBoxPartAttribute.Definitions + 51)]
public sealed class RelatedContentControl : FoldingSection<RelatedContentControl>
{
    private const float Slot = 138, Margin = 20, Gap = 12, CaptionHeight = 72;

    private ScrollView scrollRect = null!;
    private bool thumbnailsAreStale;
    private (SceneObject? Structure, int Items) offer;

    /// <summary>What the open detail view puts in front of the views, as a muscle's does its actions.</summary>
    public List<Func<IEnumerable<RelatedItem>>> DetailSources { get; } = [];

    public IReadOnlyList<RelatedItem> Items { get; private set; } = [];

    private static ViewLoader Views => ViewLoader.Required;

    private IEnumerable<RelatedItem> DetailItems => DetailSources.SelectMany(source => source());

    /// <summary>
    /// The views that link to a structure, then those of its groups that show it. In a close-up, the views of what it is a close-up
    /// of follow: they are the way back to the body.
    /// </summary>
    public static IEnumerable<QuickviewObject> ViewsOf(SceneObject structure)
    {
        string[] lineage = [.. UtilityFunctions.Lineage(structure).Where(obj => obj.Name.Contains('~'))
            .Select(obj => guiMenu.Required.RecordIDOf(obj.Name))];
        var views = ViewsOf(lineage);
        if (guiMenu.Required.currExtraScene is { Length: > 0 } scene)
        {
            // Whichever way led into it: a saved view, a tour or the search has none of these open.
            views = views.Concat(Views.viewsByID.Values.Where(view => view.scene == scene).OrderBy(view => view.id != Views.quickviewsID)
                .SelectMany(view => view.associatedStructures).Select(XMLFunctions.Required.objectIDHash.GetValueOrDefault)
                .OfType<SceneObject>()
                .SelectMany(original => ViewsOf([.. UtilityFunctions.Lineage(original).Select(obj => UtilityFunctions.getID(obj))]))
                .OrderBy(view => view.scene != ""));
        }
        return views.Where(view => view.id != Views.quickviewsID).DistinctBy(view => view.id);
    }

    public override void UpdateFromSelectionChange()
    {
        var before = offer;
        offer = default;
        // The box leaves the screen as it is.
        if (Selected == null && !InfoBoxModes.KeepBoxOnScreen) return;
        LoadThumbnails();
        offer = (Selected, Items.Count);
        // Notes and another language, too, are changes that the box is told of.
        if (offer != before || Items.Count == 0) Close(force: false);
    }

    /// <summary>The pictures are decoded only when the row opens.</summary>
    public void LoadThumbnails()
    {
        bool offersViews = Selected != null && !InfoBoxModes.Has(InfoBoxTraits.HidesNames) && !ContentModes.Has(ModeTraits.Annotates);
        Items =
        [
            .. DetailItems,
            .. (offersViews ? ViewsOf(Selected!) : [])
            .Select(view => new RelatedItem(view.Title, view.LoadThumbSprite, () => GoToQuickview(view))),
        ];
        thumbnailsAreStale = true;
        if (IsOn()) MakeThumbnails();
        RelatedContentButton.Required.Offer(Items.Count);
    }

    public void DestroyThumbnails()
    {
        thumbnailsAreStale = true;
        foreach (var old in scrollRect.Content!.Object.Children.ToArray()) old.Destroy();
    }

    public void OpenFromButton(bool force)
    {
        if (thumbnailsAreStale) MakeThumbnails();
        Open(force);
    }

    /// <summary>Opens by itself when the detail view has something to offer.</summary>
    public void EnterMuscleDetails(bool force)
    {
        LoadThumbnails();
        if (DetailItems.Any()) OpenFromButton(force);
        else Close(force);
    }

    public void ExitMuscleDetails(bool force) => Close(force);

    public void GoToQuickview(QuickviewObject view) => guiMenu.Required.DoQuickviewStuff(view.System, view,
        report: () => InfoBox.Report("Related Content Usage", "RC: Related quickviews"));

    // The views come after the structures' records, and say so themselves.
    public override void LanguageChange() { }

    protected override void Build()
    {
        Data.DesiredHeight = Slot - Gap + CaptionHeight + Space.S + Space.XS;
        scrollRect = this.AddList("Thumbnails", Gap, (Margin, 0), horizontal: true).Dock(Align.Top, Data.DesiredHeight);
        Views.onLoaded.Add(this, LoadThumbnails);
    }

    protected override void MoveTo(float height, bool force)
    {
        bool wasOn = IsOn();
        base.MoveTo(height, force);
        if (IsOn() == wasOn) return;
        RelatedContentButton.Required.Point(IsOn(), animate: !force);
        VisibilityButtonsControl.Required.Resize();
    }

    /// <param name="lineage">A structure's id, then those of its groups.</param>
    private static IEnumerable<QuickviewObject> ViewsOf(string[] lineage) =>
        from id in lineage.Where(StructureManager.structureList.ContainsKey)
        from entryID in StructureManager.GetStructuresRelatedViews(id)
        let view = Views.GetQuickviewObjectByContentfulEntryID(entryID)
        where view != null && (id == lineage[0] || view.scene != "" || lineage.Any(member => view.timeline.Contains($"|~{member}}}")))
        select view;

    private void MakeThumbnails()
    {
        DestroyThumbnails();
        thumbnailsAreStale = false;
        foreach (var item in Items)
        {
            var button = scrollRect.Content!.AddPlainButton(item.Title, item.Open).Sized(Slot - Gap, Slot - Gap + CaptionHeight + Space.XS);
            var ground = button.AddFill("Ground", "content_box_bg_special").Dock(Align.Top, Slot - Gap).Rounded(Metrics.SmallRadius)
                .Passive();
            ground.AddImage("Thumbnail", item.Thumbnail()).Stretch(4).Passive();
            button.AddWords("Title", new(TypeScale.Caption - 4, FontWeight.Regular, "ink"), item.Title)
                .Dock(Align.Bottom, CaptionHeight).Aligned(TextAnchor.UpperCenter).ShrinksTo(TypeScale.Caption - 9).Verbatim().Passive();
        }
        scrollRect.HorizontalPosition = 0;
    }
}
