/*
 * Exports the names of all animations and brings the interface texts that show them into line. The
 * export collects one listing per language into a single JSON file. The evaluation reads the
 * published list of interface texts, then follows each unit through its buckets to their linked
 * entries, where MatchNameText copies differing names and answers which text belongs to the
 * animation. Texts absent from the list are counted and reported, not added to it.
 */
using ContentService.Downloads;

namespace ContentService.Tools.Uploads;

public sealed partial class ContentfulUploader
{
    /// <summary>
    /// English stands first, so an animation's record is normally created from the English listing,
    /// and the order in the output file follows that listing.
    /// </summary>
    private static readonly string[] AnimationLanguages = [English, "de", "fr", "it", "es", "ja", "zh-Hans"];
    private static readonly string[] AnimationUnits =
        ["respiratory", "renal", "cardiovascular", "nervous", "gastrointestinal", "musculoskeletal"];

    /// <summary>
    /// The Button methods pass the work through Run; the methods without that ending can be called
    /// from work that is already running.
    /// </summary>
    public Task DownloadAllAnimationNamesButton() => Run(DownloadAllAnimationNames);

    public Task DownloadAndEvaluateAnimationsButton() => Run(DownloadAndEvaluateAnimations);

    public Task DownloadAllAnimationNames() => Logged("DownloadAllAnimationTitles", async () =>
    {
        var animations = new OrderedDictionary<string, AnimationNames>();
        foreach (string language in AnimationLanguages)
        {
            const string Fields = "sys.id,fields.id,fields.name";
            // One listing that fails ends the method before anything is written, so
            // animations.json is not left with some languages missing.
            if (await GetAllEntriesOfType("animation", "", "", language, Fields, ListingDepth, ListingPage) is not { } listing)
                return;
            Say(listing.ToString());
            foreach (Json item in listing["items"].Items)
            {
                // The first listing that has the animation creates its record, and later ones only
                // add names to it. Without an English id the ID is "".
                animations.TryAdd(item.SysID(), new AnimationNames(item.SysID(), item.Listed("id", English) ?? "", []));
                // A language without a name gets no key at all, rather than an empty name.
                if (item.Listed("name", language) is { } name)
                    animations[item.SysID()].localeToName[language] = name;
            }
        }
        WriteOutput("animations.json",
            Json.Object(("animations", Json.Array(animations.Values.Select(names => names.ToJSON())))).ToString());
    });

    /// <summary>
    /// Copies each animation's name into the interface text that shows it, and counts those that the program's list lacks.
    /// </summary>
    public async Task DownloadAndEvaluateAnimations()
    {
        if (await FindPublished("uiTextList", "veltis_uitext_list") is not { } list)
            return;
        var listed = new HashSet<string>();
        // Add answers false for an id already in the set, so a repeated link is reported but
        // changes nothing.
        foreach (Json link in list["fields"]["uiText"].Items)
            if (!listed.Add(link.SysID()))
                Say("DUPLICATE. Should consider deleting");
        foreach (string unit in AnimationUnits)
            await DownloadAnimationsForUnit(ContentfulDownloader.UnitID(unit), unit, listed);
    }

    public Task DownloadAnimationsForUnit(string unitEntryID, string systemName, IReadOnlySet<string> listedTexts) =>
        Logged($"DownloadAnimationsForUnit - {systemName}", async () =>
        {
            int missing = 0;
            Json? unit = await FindPublished("contentBucket", unitEntryID);
            // A unit or bucket that cannot be read counts as empty, and the walk goes on with the
            // rest.
            foreach (Json bucket in unit?["fields"]["content"].Items ?? [])
                foreach (Json link in (await GetEntry(bucket.SysID()))?.Field("content").Items ?? [])
                {
                    // The order matters: MatchNameText also updates the text, so it must run for
                    // listed texts too, before they are passed over.
                    if (await MatchNameText(link.SysID()) is not { } text || listedTexts.Contains(text.EntryID))
                        continue;
                    if (!text.ContentID.Contains("veltis"))
                        Say("Odd ball : " + text.ContentID);
                    // Counts links, not distinct texts: an unlisted text reached by two links adds
                    // 2.
                    missing++;
                }
            Say($"add amount = {missing}");
        });

    private async Task<Json?> FindPublished(string contentType, string id)
    {
        // Null from the query passes through without a message here; an answer that holds no entry
        // is reported as an error. Callers get null for both.
        Json? found = await GetEntryByFieldID(contentType, "id", id, English, Plain);
        if (found is { Exists: false })
            Error("Couldn't find: " + id);
        return found is { Exists: true } ? found : null;
    }

    /// <summary>Answers the ids of the name text, if the entry is an animation that has one.</summary>
    private async Task<(string EntryID, string ContentID)?> MatchNameText(string entryID)
    {
        // Applied to both sides of the comparison, so a text that differs only in full-width
        // brackets around "br" is not saved again, and to what is written, which has the plain
        // brackets.
        static string Plainly(Json text) => text.Text.Replace("［br］", "[br]");

        Json? animation = await GetEntry(entryID);
        if (animation?["sys"]["contentType"] is { Exists: false })
            Skip("Could not resolve contentType of entry with ID: " + entryID);
        // Also covers an animation that could not be read, since null is not "animation" either.
        if (animation?["sys"]["contentType"].SysID() != "animation" || animation.Field("nameLink").SysID() is not { Length: > 0 } textID
            || await GetEntry(textID) is not { } text)
            return null;

        // A film without a name of its own is known only by its text, which copying would wipe in every language.
        bool isNamed = AnimationLanguages.Any(language => animation.Field("name", language).Text != "");
        // Counted as skipped, yet the method goes on and answers the ids, so the text of an
        // unnamed film is still checked against the list.
        if (!isNamed)
            Tally.Skipped++;
        string[] differing = Array.FindAll(AnimationLanguages, language =>
            isNamed && Plainly(animation.Field("name", language)) != Plainly(text.Field("text", language)));
        foreach (string language in differing)
            text.Set("text", language, Plainly(animation.Field("name", language)));
        // All languages go into one save, and an entry that already agrees is not saved.
        if (differing.Length > 0)
        {
            Say("Updating " + animation.ContentID());
            await SaveEntry(text);
        }
        return (textID, text.ContentID());
    }

    /// <summary>
    /// The dictionary is filled after the record is made, one language at a time.
    /// </summary>
    public sealed record AnimationNames(string sysID, string ID, OrderedDictionary<string, string> localeToName)
    {
        /// <summary>
        /// Gives the shape {"sys":{"id":…},"fields":{"id":…,"name":{"en":…}}}, with one key under
        /// "name" for each language found.
        /// </summary>
        public Json ToJSON() => Json.Object(
            ("sys", Json.Object(("id", sysID))),
            ("fields", Json.Object(("id", ID), ("name", Json.Object([.. localeToName.Select(name => (name.Key, (Json)name.Value))])))));
    }
}
