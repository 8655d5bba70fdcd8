/*
 * Carries a cross section of the body between three forms: a JSON entry, a slice object and a
 * library entry that keeps the slice as text. The loader parses an entry and adds the thumbnail.
 * Saving turns a slice back into JSON with the user's timeline in it, and opening rebuilds a slice
 * from that text and hands it to the cross section manager. The keys that the constructor reads
 * and GenerateJSON writes must stay the same, or a saved slice comes back without those values.
 */
namespace Veltis.Modes;

/// <summary>One slice of the body with its story, as the units list it.</summary>
public sealed class VeltisCrossSectionSlice : ContentfulContent
{
    public const string Type = "crossSectionVeltis", NoScene = "none";

    private VeltisCrossSectionSlice(Json entry) : base(entry)
    {
        var fields = entry["fields"];
        (ContentTypeID, PemrodAsset.type) = (Type, Type);
        (StoryText, Timeline, System, Scene) =
            (fields["storyText"].Text, fields["timeline"].Text, fields["system"].Text, fields["scene"].Text);
        (HasBreadcrumbTrail, HasGenderToggle) = (fields["breadcrumbEnabled"].Bool, fields["genderToggleEnabled"].Bool);
    }

    /// <summary>
    /// Can be set, unlike the other properties here, because UpdateContent replaces it.
    /// </summary>
    public string StoryText { get; private set; }
    public string Timeline { get; }
    public string System { get; }
    public string Scene { get; }
    public bool HasBreadcrumbTrail { get; }
    public bool HasGenderToggle { get; }

    /// <summary>It has no thumbnail yet.</summary>
    public static VeltisCrossSectionSlice GenerateFromJSON(Json sliceJSON) => new(sliceJSON);

    public override Json GenerateJSON()
    {
        var entry = base.GenerateJSON();
        var fields = entry["fields"];
        (fields["storyText"], fields["timeline"], fields["system"], fields["scene"]) = (StoryText, Timeline, System, Scene);
        (fields["breadcrumbEnabled"], fields["genderToggleEnabled"]) = (HasBreadcrumbTrail, HasGenderToggle);
        return entry;
    }

    /// <summary>
    /// Takes over the story, and whatever the base takes. Timeline, system, scene and the two
    /// switches stay as they were, so an update leaves a saved timeline alone. Null or another kind
    /// of content changes nothing.
    /// </summary>
    public override void UpdateContent(ContentfulContent? updatedSlice)
    {
        if (updatedSlice is not VeltisCrossSectionSlice newer) return;
        StoryText = newer.StoryText;
        base.UpdateContent(newer);
    }
}

[MainScenePart]
public sealed class VeltisCrossSectionLoader() : ContentLoader<VeltisCrossSectionSlice>(VeltisCrossSectionSlice.Type, searchOrder: 40)
{
    /// <summary>
    /// Hides the base property to give this loader's own type; the cast throws if the base holds a
    /// loader of another type.
    /// </summary>
    public static new VeltisCrossSectionLoader Required => (VeltisCrossSectionLoader)ContentLoader<VeltisCrossSectionSlice>.Required;

    public override VeltisCrossSectionSlice? ParseJSON(string json)
    {
        if (ParseEntry(json, "cross section slice") is not { } entry) return null;
        var slice = VeltisCrossSectionSlice.GenerateFromJSON(entry);
        slice.Thumbnail = FindThumbnail(entry, "Contentful/crossSections/thumbnails/", slice.Title, "cross section");
        return slice;
    }

    /// <summary>One that no longer ships stands for itself.</summary>
    public override VeltisCrossSectionSlice? GetUpdatedContent(VeltisCrossSectionSlice? content) =>
        base.GetUpdatedContent(content) ?? content;
}

/// <summary>A slice as the user had turned it.</summary>
[LibraryKind(".crossSection")]
public sealed class CrossSectionLibraryEntry : LibraryEntry
{
    public string crossSectionJSON = "";

    public CrossSectionLibraryEntry() { }

    /// <summary>
    /// The given timeline goes into the JSON in place of the slice's own, while slice.Timeline
    /// itself keeps its value.
    /// </summary>
    public CrossSectionLibraryEntry(string name, string p_timeline, VeltisCrossSectionSlice slice) : base(name)
    {
        var entry = slice.GenerateJSON();
        entry["fields"]["timeline"] = p_timeline;
        crossSectionJSON = entry.ToString();
    }

    public override TileBadge Badge => TileBadge.Slice;

    /// <summary>Null when the file holds no slice.</summary>
    public VeltisCrossSectionSlice? CreateCrossSectionSlice() =>
        Json.Parse(crossSectionJSON) is { } entry && entry["fields"]["id"].Exists ? VeltisCrossSectionSlice.GenerateFromJSON(entry) : null;

    public override bool Open(Action? report = null)
    {
        // Both checks come before the manager is called, so text without a slice, or a timeline
        // that can't be parsed, returns false and loads nothing.
        if (CreateCrossSectionSlice() is not { } slice || !TimelineScript.TryParse(slice.Timeline, out _)) return false;
        VeltisCrossSectionManager.Required.LoadCrossSectionSlice(slice, report);
        return true;
    }
}
