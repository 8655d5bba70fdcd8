namespace Veltis.Content;

/// <summary>Owns the program's language: its UI texts, its fonts, and the change to another one.</summary>
[Order(-900), MainScenePart]
public sealed partial class LocalizationManager : Singleton<LocalizationManager>
{
    /// <summary>What a text reads as when its id is unknown.</summary>
    public const string MissingText = "NULL";

    private static readonly Dictionary<string, string> ReportedNames = new()
    {
        ["en"] = "English",
        ["de"] = "German",
        ["es"] = "Spanish",
        ["fr"] = "French",
        ["it"] = "Italian",
        ["ja"] = "Japanese",
        ["zh-Hans"] = "Chinese",
    };

    public const string ClosedCaptionsKey = "closedCaptions";

    private const string LanguageKey = "_qx_lang", RequestedLanguageKey = "_saved_lang";
    private const string UiTextPath = "Contentful/uiText/uiText_";

    public static IReadOnlyList<string> supportedLanguages { get; } = ["en", "de", "es", "fr", "it", "ja", "zh-Hans"];

    public TextTable uiTextHash { get; } = new(MissingText);
    public SystemTextTables quizHash { get; } = new();
    public SystemTextTables viewNameHash { get; } = new();
    public string currentLanguage { get; private set; } = "en";
    public bool uiReady { get; private set; }

    /// <summary>Raised once, when the first UI texts are loaded.</summary>
    public Signal uiReadyEvent { get; } = new();

    /// <summary>Raised first of the three events of a change: loaders of per-language data mark it as not loaded here.</summary>
    public Signal<string> languageChanging { get; } = new();

    public Signal languageChangeEvent { get; } = new();

    /// <summary>Raised last, with the new language code.</summary>
    public Signal<string> onLanguageChange { get; } = new();

    /// <summary>Whether films show subtitles. A change of language sets it anew: they are narrated in English.</summary>
    public static bool ClosedCaptions
    {
        get => Preferences.GetInt(ClosedCaptionsKey) == 1;
        set => Preferences.SetInt(ClosedCaptionsKey, value ? 1 : 0);
    }

    public Font currFont { get; private set; } = Font.Regular;
    public Font currBoldFont { get; private set; } = Font.Bold;
    public Font currSemiBoldFont { get; private set; } = Font.SemiBold;
    public Font currItalicFont { get; private set; } = Font.Italic;

    /// <summary>Applied by every localized text that has a list of overrides of its own, before those.</summary>
    public List<LocalizedTextData> globalLocalizedTextData { get; init; } = [];

    /// <summary>The text of an id, for callers that may run before there is a manager.</summary>
    public static string Text(string? textID) => instance?.GetTextForID(textID) ?? MissingText;

    public string getLanguage() => currentLanguage;

    public string GetTextForID(string? textID) => uiTextHash[textID];

    public bool Initialized() => uiReady;

    public bool UsingAsianLanguage() => currentLanguage is "zh-Hans" or "ja";

    public string GetWebLanguageCode() => currentLanguage switch { "en" => "en-us", "zh-Hans" => "zh-cn", _ => currentLanguage };

    public void SetQuizPrompt(string systemID, string itemID, string newText) => quizHash[systemID].Add(itemID, newText);

    public void SetViewName(string systemID, string itemID, string newText) => viewNameHash[systemID].Add(itemID, newText);

    public void ReadQuizText(string fileName) => ReadNames(fileName, quizHash);

    public void ReadViewNameText(string fileName) => ReadNames(fileName, viewNameHash);

    /// <summary>All listeners have been told by the time this returns.</summary>
    public void ChangeLanguage(string newLang)
    {
        if (newLang == currentLanguage) return;

        if (ReportedNames.TryGetValue(newLang, out string? name))
            PemrodAnalyticsWrapper.doEventHit("Settings", "Settings Language: " + name);
        Preferences.SetString(RequestedLanguageKey, newLang);
        currentLanguage = newLang;
        uiTextHash.Clear();
        viewNameHash.Clear();
        quizHash.Clear();
        LoadFont();
        readUIText(UiTextPath + newLang);
        ResetClosedCaptions();
        Preferences.SetString(LanguageKey, newLang);

        languageChanging.Raise(newLang);
        languageChangeEvent.Raise();
        onLanguageChange.Raise(newLang);
    }

    protected override void Wake()
    {
        Object.SurvivesLoads = true;
        checkCurrentLanguage();
    }

    protected override void Begin()
    {
        LoadFont();
        if (!Preferences.Has(ClosedCaptionsKey)) ResetClosedCaptions();
        readUIText(UiTextPath + currentLanguage);
        uiReadyEvent.Raise();
    }

    private void checkCurrentLanguage()
    {
        // A stored language that has no texts would turn every label into "NULL" at every start.
        string stored = Preferences.GetString(LanguageKey);
        bool keepsStored = Host.Options.Language == null && supportedLanguages.Contains(stored);
        currentLanguage = keepsStored ? stored : NearestTo(Host.SystemLanguage);
        if (supportedLanguages.Contains(stored) && currentLanguage != stored) ResetClosedCaptions();
        Preferences.SetString(LanguageKey, currentLanguage);
    }

    private static string NearestTo(string systemLanguage)
    {
        static string Primary(string tag) => tag.Split('-', '_', '.')[0].ToLowerInvariant();
        return supportedLanguages.FirstOrDefault(code => Primary(code) == Primary(systemLanguage), "en");
    }

    private void LoadFont()
    {
        var only = currentLanguage switch { "ja" => Font.Japanese, "zh-Hans" => Font.Chinese, _ => null };
        (currFont, currBoldFont) = (only ?? Font.Regular, only ?? Font.Bold);
        (currSemiBoldFont, currItalicFont) = (only ?? Font.SemiBold, only ?? Font.Italic);
        TextLayout.HanScript = only?.Script ?? FontScript.Chinese;
    }

    private void readUIText(string fileName)
    {
        var texts = TextsIn(fileName) ?? TextsIn(UiTextPath + "en");
        if (texts == null) Host.GiveUp($"Veltis cannot read its texts.\n\n{Constants.InstallAgain}");
        foreach (var entry in texts ?? [])
        {
            if (entry.fields is not ({ } id, { } text)) continue;

            // Content files hold no no-break spaces, and without them a French question mark can end up alone on its line.
            uiTextHash.Add(id, (currentLanguage == "fr" ? ModifyTextForFrench(text) : text).Replace("\\n", "\n"));
        }
        uiReady = true;
    }

    /// <summary>Null when the file is missing or damaged.</summary>
    private static UITextJSON[]? TextsIn(string fileName) =>
        Resources.LoadJson(fileName) is { } file && new UITextListJSON(file).fields.uiText is { Length: > 0 } texts ? texts : null;

    private static void ReadNames(string fileName, SystemTextTables tables)
    {
        foreach (var name in ViewNameCollection.Load(fileName)?.names ?? []) tables[name.system].Add(name.id, name.value);
    }

    /// <summary>The videos speak English, so everyone else gets subtitles.</summary>
    private void ResetClosedCaptions() => ClosedCaptions = currentLanguage != "en";
}
