namespace Veltis.Modes;

/// <summary>The tile of a whole cross section, whose id is the text id of its name, or of one of its slices.</summary>
[TileKind(CrossSectionManager.AssetType)]
public sealed class CrossSectionContent(string s, string i) : AssetContainerContent(s, i)
{
    public string? sliceID => system == CrossSectionManager.Whole ? null : id;

    /// <summary>Looked up each time: a change of language replaces the records.</summary>
    public CrossSectionObject? xsectionObject => sliceID != null ? Manager.FindSlice(sliceID)
        : Manager.crossSections.FindIndex(section => section.name == id) is >= 0 and var index ? new(Manager.crossSections[index], index)
        : null;

    /// <summary>The tile has a number of its own.</summary>
    public override string Title => xsectionObject?.crossSection.slices.Find(slice => slice.id == sliceID)?.Unnumbered
        ?? LocalizationManager.Text(id);

    public override Sprite? Thumbnail => Sprite.Find("universal_assets/thumbs/xsection/" + id);

    public override TileBadge Badge => TileBadge.Slice;

    private static CrossSectionManager Manager => CrossSectionManager.Required;

    public override void OnClick()
    {
        if (xsectionObject is not { } wanted) return;
        PemrodAnalyticsWrapper.doEventHit("Cross Sections via Menu", wanted.crossSection.id, sliceID == null ? null : Title);
        ReportSearchHit("Search: Cross sections");
        Manager.DoCrossSectionStuff(wanted);
    }
}

/// <summary>The tile of a unit's slice.</summary>
[TileKind(VeltisCrossSectionSlice.Type)]
public sealed class VeltisCrossSectionContent(string s, string i, ContentfulContent? d) : AssetContainerContent(s, i, d)
{
    public override TileBadge Badge => TileBadge.Slice;

    public override void OnClick()
    {
        if (data is not VeltisCrossSectionSlice slice) return;
        ReportSearchHit("Search: Cross sections");
        VeltisCrossSectionManager.Required.LoadCrossSectionSlice(slice,
            () => PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Cross Section: " + slice.Id, slice.Title));
    }

    [LibraryPage(Order = 50)]
    private static MenuState Page() => new("crossSection", "xsections")
    {
        Icon = TileBadge.Slice.Icon,
        ContentType = VeltisCrossSectionSlice.Type,
    };
}
