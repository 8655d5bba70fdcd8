/*
 * Builds lists such as quickviews, quizzes, interface texts and cross sections, for each language
 * and, for the first two, each system. FetchList gets a list by its id and then an index for each
 * level below it, and Inline swaps links for the records of that index; quickviews share one index
 * between their systems instead. The builders are handed to LoggedList together with the path of
 * their file. A link whose record is not in the index throws, so a list is not built with gaps.
 */
namespace ContentService.Downloads;

// Lists whose members, and their members in turn, are fetched by content type and put in place of their links.
public sealed partial class ContentfulDownloader
{
    private const string TitleField = "uiText";

    public static IReadOnlyList<string> QuickviewSystems { get; } =
    [
        "endocrine", "reproductive", "respiratory", "circulatory", "digestive", "urinary", "microanatomy", "lymphatic", "nervous",
        "regional", "cadaver", "skeletal", "muscular",
        "lab_pulmonary_circulation", "lab_eye_ear", "lab_respiratory", "lab_digestion", "lab_skull_bones", "lab_brain",
    ];

    public static IReadOnlyList<string> QuizSystems { get; } =
        ["digestive", "circulatory", "respiratory", "muscular", "nervous", "urinary", "reproductive", "skeletal"];

    /// <summary>
    /// For example, "lab_brain" gives "quarrow_quickviews_lab_brain"; the lab names go through the
    /// same pattern as the body systems.
    /// </summary>
    public static string QuickviewListID(string system) => $"quarrow_quickviews_{system}";

    public static string QuizListID(string system) => $"quarrow_quizzes_{system}";

    public Task<bool> DownloadQuickviewsButton() => DownloadAllQuickviewLists();

    public Task<bool> DownloadAllQuickviewLists() => ForAllLocales(DownloadAllQuickviewListsForLocale);

    public Task<bool> DownloadAllQuickviewListsForLocale(string locale) =>
        Attempt($"DownloadAllQuickviewListsForLocale: {locale}", async () =>
        {
            // Fetched once per language and shared by all 19 systems. The lists may hold the same
            // records, so a step that changed a quickview for one list would change it for the
            // others.
            var quickviews = await RequiredIndex("quickview", locale);
            return await Each(QuickviewSystems, system => DownloadQuickviewList(QuickviewListID(system), locale, system, quickviews));
        });

    public Task<bool> DownloadQuickviewList(
        string entryID, string locale, string systemName, IReadOnlyDictionary<string, Json> quickviewDict)
    {
        string file = $"quickviews_{systemName}_{locale}.txt";
        return LoggedList($"DownloadQuickviewList - {file}", $"quickviews/{file}", async () =>
        {
            Json list = await RequiredList("quickviewList", entryID, locale);
            Inline([list], "quickviews", quickviewDict);
            return await WithTitle(list, locale);
        });
    }

    /// <summary>
    /// Not to be confused with the overload that takes a flag, which fetches the quiz buckets of
    /// the units.
    /// </summary>
    public Task<bool> DownloadQuizzesButton() => DownloadAllQuizLists();

    public Task<bool> DownloadAllQuizLists() => ForAllLocales(DownloadAllQuizListsForLocale);

    public Task<bool> DownloadAllQuizListsForLocale(string locale) =>
        Each(QuizSystems, system => DownloadQuizList(QuizListID(system), locale, system));

    public Task<bool> DownloadQuizList(string entryID, string locale, string systemName) =>
        LoggedList($"DownloadQuizList - quizzes_{systemName}_{locale}.txt", $"quizzes/quizzes_{systemName}_{locale}.txt", async () =>
        {
            // Both indexes are fetched anew for each system, so the 8 systems make 16 index
            // fetches per language.
            Json list = await FetchList("quarrowSelectionQuizList", entryID, locale,
                ("quizzes", "quarrowSelectionQuiz"), ("questions", "quarrowSelectionQuizQuestion"));
            return await WithTitle(list, locale);
        });

    public Task<bool> DownloadUITextListButton() => DownloadUITextList();

    public Task<bool> DownloadUITextList() => ForAllLocales(DownloadUITextListForLocale);

    public Task<bool> DownloadUITextListForLocale(string locale) =>
        LoggedList($"DownloadUITextListForLocale: {locale}", $"uiText/uiText_{locale}.txt", async () =>
        {
            Json list = await FetchList("uiTextList", appName + "_uitext_list", locale, ("uiText", "uiText"));
            // The "sys" part can go only now, because FetchList matches links to texts by the id
            // inside it.
            foreach (Json text in list["fields"]["uiText"].Items)
                text.Remove("sys");
            return list;
        });

    public Task<bool> DownloadMuscleActionsButton() => DownloadAllMuscleActionsLists();

    public Task<bool> DownloadAllMuscleActionsLists() => ForAllLocales(DownloadAllMuscleActionsListsForLocale);

    /// <summary>
    /// The list id depends on appName, as for the interface texts, while cross sections and
    /// animation packs have fixed ids.
    /// </summary>
    public Task<bool> DownloadAllMuscleActionsListsForLocale(string locale) =>
        DownloadMuscleActionsList(appName + "_muscle_action_list", locale);

    public Task<bool> DownloadMuscleActionsList(string entryID, string locale) =>
        LoggedList($"DownloadMuscleActionsList - actions_{locale}.txt", $"muscle_actions/actions_{locale}.txt", () =>
            FetchList("muscleActionList", entryID, locale, ("muscleActions", "muscleAction")));

    public Task<bool> DownloadCrossSectionsButton() => DownloadCrossSectionList();

    public Task<bool> DownloadCrossSectionList() => ForAllLocales(DownloadCrossSectionListForLocale);

    /// <summary>
    /// The order of the levels matters: slices are linked by cross sections, so these must be named
    /// first.
    /// </summary>
    public Task<bool> DownloadCrossSectionListForLocale(string locale) =>
        LoggedList($"DownloadCrossSectionListForLocale: {locale}", $"crossSections/crossSections_{locale}.txt", () =>
            FetchList("crossSectionList", "quarrow_cross_section_list", locale,
                ("crossSections", "crossSection"), ("slices", "crossSectionSlice")));

    public Task<bool> DownloadAnimationPackListButton() => DownloadAnimationPackList();

    public Task<bool> DownloadAnimationPackList() => ForAllLocales(DownloadAnimationPackListForLocale);

    public Task<bool> DownloadAnimationPackListForLocale(string locale) =>
        LoggedList($"DownloadAnimationPackListForLocale: {locale}", $"animations/animations_{locale}.txt", () =>
            FetchList("animationPackList", "quarrow_animation_pack_list", locale, ("packs", "animationPack"), ("animations", "animation")));

    private static void Inline(IEnumerable<Json> owners, string field, IReadOnlyDictionary<string, Json> members)
    {
        // FieldsOf comes first and gives an owner without "fields" an empty object, so such an
        // owner ends with an empty list in the field rather than failing.
        foreach (Json owner in owners)
            FieldsOf(owner)[field] = ReplaceLinksInArray(owner, field, "", members);
    }

    /// <summary>Each level names the field that links it from the level above, and its content type.</summary>
    private async Task<Json> FetchList(string listType, string contentID, string locale, params (string Field, string ContentType)[] levels)
    {
        Json list = await RequiredList(listType, contentID, locale);
        IEnumerable<Json> owners = [list];
        // Works from the top down. For quizzes, the first pass puts quiz records into the list,
        // and the second fills "questions" in those same records. This relies on the list holding
        // the index's own objects, since the list is not touched again after the first pass.
        foreach ((string field, string contentType) in levels)
        {
            var members = await RequiredIndex(contentType, locale);
            Inline(owners, field, members);
            // The next owners are all members of the index, not just those that the list links, so
            // a broken link in an unlinked quiz also throws.
            owners = members.Values;
        }
        return list;
    }

    private async Task<Json> WithTitle(Json list, string locale)
    {
        // Link and target are the same field, so the title's link is overwritten with the id of
        // its text; a list without a title is returned unchanged.
        await LinkTextId(list, TitleField, TitleField, locale, Plain);
        return list;
    }
}
