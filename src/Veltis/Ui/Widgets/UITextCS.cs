namespace Veltis.Ui;

/// <summary>Sits beside a label and keeps its text, font and colour in step with the language and with an up or down state.</summary>
public sealed class UITextCS : Component
{
    /// <summary>False leaves the label's text to its owner.</summary>
    public bool changeText = true;

    public string? upTextID, downTextID;

    /// <summary>The label takes the up or the down colour of its state.</summary>
    public bool changeColor;

    public Color upColor = Color.White, downColor = Color.Black;

    /// <summary>Looks for single languages. While there is no list, size, spacing and rotation are left to the label's owner.</summary>
    public List<LocalizedTextData>? localizedData;

    /// <summary>Markers in the text that stand for the program's version and for the start and end of bold type.</summary>
    public string versionString = "", boldStartString = "", boldEndString = "";

    public bool useSemiBold, useBold, useItalic;

    /// <summary>Sets the language's font even while <see cref="changeText"/> is off.</summary>
    public bool forceLanguage = true;

    private Label? txt;
    private bool didStartup, isDown;
    private float defaultFontSize, defaultRotation, defaultLineSpacing;
    private Color defaultColor;

    public string? UpColorID { get; set => upColor = ColorManager.GetColor(field = value); }
    public string? DownColorID { get; set => downColor = ColorManager.GetColor(field = value); }

    public bool IsDown() => isDown;

    /// <summary>Takes the label's present look as its default, and starts following the language.</summary>
    public void Initalize()
    {
        txt = Get<Label>() ?? throw new InvalidOperationException($"{Object.Name} has no label for its localized text.");
        (defaultFontSize, defaultLineSpacing) = (txt.FontSize, txt.LineSpacing);
        (defaultColor, defaultRotation) = (txt.Color, txt.Rect.Rotation);
        FollowLanguage();
    }

    public void InitWithLanguage()
    {
        UpdateData();
        if (didStartup || LocalizationManager.instance is not { } manager) return;
        didStartup = true;
        manager.languageChangeEvent.Add(this, LanguageChange);
    }

    public void LoadFont()
    {
        if (!(changeText || forceLanguage) || LocalizationManager.instance is not { } manager) return;
        txt?.Font = useBold ? manager.currBoldFont
            : useSemiBold ? manager.currSemiBoldFont
            : useItalic ? manager.currItalicFont
            : manager.currFont;
    }

    /// <summary>Applies font and looks of the current language anew, and shows the up text.</summary>
    public void UpdateData()
    {
        LoadFont();
        if (txt != null && localizedData != null && LocalizationManager.instance is { } manager)
        {
            var global = manager.globalLocalizedTextData.Find(data => data.languageString == manager.currentLanguage);
            var own = localizedData.Find(data => data.languageString == manager.currentLanguage && FitsDevice(data));
            (txt.FontSize, txt.LineSpacing, txt.Rect.Rotation) = (defaultFontSize, defaultLineSpacing, own?.rotation ?? defaultRotation);
            Apply(global, txt);
            Apply(own, txt);
        }
        UpdateTextWithLocalizedID(upTextID);
    }

    public void UpdateTextWithLocalizedID(string? id)
    {
        if (string.IsNullOrEmpty(id) || !changeText) return;
        string text = LocalizationManager.Text(id);
        if (versionString != "") text = text.Replace(versionString, AssetStoreAnalytics.appVersion);
        if (boldStartString != "") text = text.Replace(boldStartString, "<b>");
        if (boldEndString != "") text = text.Replace(boldEndString, "</b>");
        txt?.Text = text;
    }

    public void LanguageChange()
    {
        UpdateData();
        SetText(isDown, ignoreColorChange: true);
    }

    /// <summary>Shows the text of a state. An id that is null leaves the text as it is; an empty one empties it.</summary>
    public void SetText(bool down, bool ignoreColorChange = false)
    {
        isDown = down;
        string? id = down ? downTextID : upTextID;
        if (id == "" && changeText) ClearText();
        else UpdateTextWithLocalizedID(id);
        if (!ignoreColorChange) UpdateTextColor();
    }

    /// <summary>Shows the text of this id or, when it is no id, the string itself.</summary>
    public void SetText(string text) => txt?.Text = LocalizationManager.instance?.uiTextHash.Find(text) ?? text;

    public void ClearText() => txt?.Text = "";

    public void UpdateColorBasedOnID(string colorID)
    {
        if (txt is PemrodTextCS themed) themed.colorID = colorID;
        else txt?.Color = ColorManager.GetColor(colorID);
    }

    public void UpdateTextColor() => UpdateTextColor(Color.White);

    /// <summary>Gives the label the colour of its state under the tint of the control that it stands on.</summary>
    public void UpdateTextColor(Color buttonColor) => txt?.Color = StateColor() * buttonColor;

    protected override void Wake()
    {
        if (txt == null) Initalize();
    }

    protected override void Begin()
    {
        if (!didStartup) FollowLanguage();
    }

    protected override void OnEnabled() => LoadFont();

    private void FollowLanguage()
    {
        if (LocalizationManager.instance is not { } manager) return;
        if (manager.uiReady) CatchUp();
        else manager.uiReadyEvent.Add(this, CatchUp);
    }

    // The state may have been set while there were no texts to show for it.
    private void CatchUp()
    {
        InitWithLanguage();
        if (isDown) SetText(isDown, ignoreColorChange: true);
    }

    private Color StateColor()
    {
        if (txt is not PemrodTextCS themed) return !changeColor ? defaultColor : isDown ? downColor : upColor;

        // A themed label's default is its palette id: the colour it had at the start may belong to another theme.
        if (changeColor) themed.colorID = isDown ? DownColorID : UpColorID;
        return changeColor || themed.colorID != null ? ColorManager.GetColor(themed.colorID) : defaultColor;
    }

    private static bool FitsDevice(LocalizedTextData data) =>
        data.iPhoneOnly == data.iPadOnly || data.iPhoneOnly == UniversalAppMaster.IsIPhone();

    private static void Apply(LocalizedTextData? data, Label label)
    {
        if (data?.font is { } font) label.Font = font;
        if (data?.fontSize > 0) label.FontSize = data.fontSize;
        if (data?.lineSpacing > 0) label.LineSpacing = data.lineSpacing;
    }
}
