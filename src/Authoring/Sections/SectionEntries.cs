/*
 * Reads the blocks of the lesson text into scenes of one or more recipes, describes them as
 * entries and has the cutter ship their files. A block of kind "slice" becomes a scene of its own,
 * with two recipes if it shows both sexes; the other blocks are grouped into stacks with a recipe
 * for each level. Read builds the scenes first, then the entries, and cuts last, because the
 * photos of the stacks need the keys that cutting returns. The recipes themselves are the keys of
 * that dictionary, so the same objects must serve throughout.
 */
using System.Collections.Concurrent;
using Authoring.Lessons;
using Authoring.Views;

namespace Authoring.Sections;

/// <summary>The slices of the units and the cross sections: their entries, and all that is cut from the body for them.</summary>
public sealed class SectionEntries() : LessonEntries("sections")
{
    private const string Prefix = "xs_", Pelvis = "xs_pelvis", SliceForm = "title | story | search words?";
    private const string StackThumbnails = "universal_assets/thumbs/xsection/";

    protected override int Rank => 40;

    /// <summary>
    /// Lumens reads the sculpted works, so a change in them must count as a change of input here.
    /// </summary>
    public override IEnumerable<string> Inputs => base.Inputs.Append(Lumens.Works);

    /// <summary>
    /// The cutter hashes and cuts the body as shipped, so the body has to be there first.
    /// </summary>
    public override bool Needs(IBuildStep other) => other is BodyStep;

    public override bool TakesLong => true;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        // Leaves before a cutter is built, since building one already reads the tables and the
        // shipped body.
        if (blocks.Count == 0) return [];
        var cutter = new SectionCutter(lessons.Build, lessons.Views.Body);
        // ToList matters: a second pass over a lazy query would read new recipes. Their arrays of
        // pins compare by reference, so the lookup in keys could miss them.
        var slices = blocks.Where(block => block.Kind == "slice").Select(block => (Block: block, Scene: SceneOf(block, cutter))).ToList();
        var stacks = Block.Grouped(blocks.Where(block => block.Kind != "slice"), "stack", "level")
            .Select(stack => (Block: stack.Head, Levels: stack.Members, Scene: SceneOf(stack.Head, stack.Members, cutter))).ToList();
        // Both kinds of entries are spelled out in full before anything is cut, so a fault in the
        // texts shows before the slow work begins.
        List<Entry> entries = [.. slices.SelectMany(slice => SliceEntries(slice.Block, slice.Scene, lessons))];
        entries.AddRange(stacks.SelectMany(stack => StackEntries(stack.Block, stack.Levels, stack.Scene, lessons)));

        var keys = Cut([.. slices.Select(slice => slice.Scene), .. stacks.Select(stack => stack.Scene)], cutter, lessons.Build);
        // Only stacks are photographed; the cutter makes the thumbnails of single slices. The
        // joined keys give the photo a new hash as soon as one slice of its stack changes.
        lessons.Photos.AddRange(stacks.Select(stack => new Photo($"{StackThumbnails}{NameOf(stack.Block)}.png", stack.Scene.Name, "male",
            Photo.ThumbnailSide, Photo.ThumbnailSide, stack.Scene.Script(0.95f),
            BuildCache.Hash(string.Concat(stack.Scene.Slices.Select(slice => keys[slice]))))));
        return
        [
            .. entries,
            Entries.Named("crossSectionList", "quarrow_cross_section_list")
                .With("crossSections", entries.Where(entry => entry.ContentType == "crossSection").Links()),
            Entries.UiTextList(entries.Where(entry => entry.ContentType == "uiText")),
        ];
    }

    /// <summary>
    /// The id of the text that holds the stack's title, and also the file name of its thumbnail:
    /// the key "chest" gives "xs_name_chest".
    /// </summary>
    private static string NameOf(Block stack) => $"{Prefix}name_{stack.Key}";

    /// <summary>
    /// Ships all slices in parallel, as one flat list over all scenes, and answers the key of each.
    /// The dictionary is concurrent because the slices write to it while others are still being
    /// cut.
    /// </summary>
    private static ConcurrentDictionary<SectionRecipe, string> Cut(SectionScene[] scenes, SectionCutter cutter, BuildContext build)
    {
        var keys = new ConcurrentDictionary<SectionRecipe, string>();
        build.InParallel("Cutting sections", [.. scenes.SelectMany(scene => scene.Slices, (Scene, Slice) => (Scene, Slice))], each =>
        {
            // The first slice also ships the files of its scene, so that they are written once and
            // not for each slice.
            bool isFirst = each.Slice == each.Scene.Slices[0];
            if (isFirst) each.Scene.Ship(build);
            // In a stack each slice has a thumbnail under its own name. Otherwise only the first
            // recipe ships one, under the name of the scene that the asset entry uses; the second
            // sex gets null.
            string? thumbnail = each.Scene.IsStack ? $"{StackThumbnails}{each.Slice.Name}.jpg"
                : isFirst ? $"Contentful/crossSections/thumbnails/{each.Scene.Name}.jpg"
                : null;
            keys[each.Slice] = cutter.Ship(each.Slice, each.Scene.ToScene(each.Slice), thumbnail);
        });
        cutter.Sweep();
        return keys;
    }

    /// <summary>
    /// The woman comes first where both are shown, so her recipe gives the scene its camera and its
    /// thumbnail.
    /// </summary>
    private static SectionScene SceneOf(Block slice, SectionCutter cutter)
    {
        slice.Expect("slice", ["sex", .. Buckets.Settings, .. SectionRecipe.Settings]);
        string id = Prefix + slice.Key;
        bool hasBothSexes = slice.Choice("sex", "male", "both") == "both";
        if (hasBothSexes != id.Contains(Pelvis))
            throw slice.Fault("must say \"sex: both\" if, and only if, its key begins with \"pelvis\": the viewer goes by that");
        return new SectionScene(id, hasBothSexes
            ? [SectionRecipe.Read(id + "_female", slice, cutter.Woman), SectionRecipe.Read(id + "_male", slice, cutter.Man)]
            : [SectionRecipe.Read(id, slice, cutter.Man)], isStack: false);
    }

    /// <summary>
    /// The scene goes by the bare key of the stack, its slices by prefixed keys of the levels. An
    /// MRI stack therefore needs "axial" or "sagittal" in the key of every level, as
    /// SectionRecipe.Read checks their names and not the stack's.
    /// </summary>
    private static SectionScene SceneOf(Block stack, List<Block> levels, SectionCutter cutter)
    {
        stack.Expect("stack", ["in", .. SectionRecipe.Shared]);
        levels.ForEach(level => level.Expect("level", "through", "at", "arms", "pins"));
        return new SectionScene(stack.Key,
            [.. levels.Select(level => SectionRecipe.Read(Prefix + level.Key, level.Inheriting(stack, SectionRecipe.Shared), cutter.Man))],
            isStack: true);
    }

    /// <summary>Every picture is found by the kind of scan, which the search understands in each language.</summary>
    private static Json FoundAs(SectionRecipe slice, string words) => SearchWords($"{words},{(slice.Scan.IsMri ? "MRI" : "CT")}");

    private static IEnumerable<Entry> SliceEntries(Block block, SectionScene scene, LessonContext lessons)
    {
        Entry thumbnail = Entries.Asset(scene.Name + ".jpg");
        // Two recipes mean two sexes here, hence the toggle. Both are read from one block and
        // share its scan, so the first can speak for both in the search words.
        Entry slice = lessons.EntryOf(block, "crossSectionVeltis", scene.Name)
            .WithEach("title", language => block.Parts(language, SliceForm)[0])
            .WithEach("storyText", language => block.Parts(language, SliceForm)[1])
            .WithEach("associatedWords", language => FoundAs(scene.Slices[0], block.Parts(language, SliceForm)[2]))
            .With("category", lessons.Buckets.CategoryOf(block))
            .With("timeline", scene.Script())
            .With("scene", scene.Name)
            .With("breadcrumbEnabled", false)
            .With("genderToggleEnabled", scene.Slices.Length > 1)
            .With("thumbnail", thumbnail.Link);
        return [slice, thumbnail, .. lessons.Buckets.Listings(block, slice)];
    }

    /// <summary>
    /// Yields the title of each slice as it goes, but the stack only after the loop, when the list
    /// of slices that it links to is complete.
    /// </summary>
    private static IEnumerable<Entry> StackEntries(Block block, List<Block> levels, SectionScene scene, LessonContext lessons)
    {
        const string Form = "title | search words?";
        static Entry Text(string id, Func<Language, Json> words) => Entries.UiText(id).With("id", id).WithEach("text", words);
        var slices = new List<Entry>();
        // Levels and recipes run in step, since the scene made one recipe per level in this order.
        // Numbers count from one: the level at index 2 titled "Heart" is named "3. Heart".
        foreach ((int index, Block level) in levels.Index())
        {
            SectionRecipe recipe = scene.Slices[index];
            Json Name(Language language) => $"{index + 1}. {level.Parts(language, Form)[0]}";
            yield return Text(recipe.Name, Name);
            slices.Add(lessons.EntryOf(level, "crossSectionSlice", recipe.Name)
                .WithEach("name", Name)
                .WithEach("associatedWords", language => FoundAs(recipe, level.Parts(language, Form)[1]))
                .With("bottomTimeline", scene.Script(recipe, fromBelow: true))
                .With("topTimeline", scene.Script(recipe, fromBelow: false))
                .With("gender", "male")
                .With("sliceNumber", $"{index + 1}"));
        }

        // Its "name" is the id of a text, not the title itself; the entry made below carries the
        // words under that id.
        Entry stack = lessons.EntryOf(block, "crossSection", scene.Name + "_male")
            .With("name", NameOf(block))
            .WithEach("associatedWords", language => FoundAs(scene.Slices[0], block.Parts(language, Form)[1]))
            .With("timeline", scene.Script())
            .With("gender", "male")
            .With("axis", "x")
            .With("bottomFlipName", "Inferior")
            .With("topFlipName", "Superior")
            .With("slices", slices.Links());
        Entry name = Text(NameOf(block), language => block.Parts(language, Form)[0]);
        foreach (Entry entry in (Entry[])[stack, name, .. slices, .. lessons.Buckets.FurtherListings(block, stack)])
            yield return entry;
    }
}
