namespace Veltis.Toolbar;

/// <summary>
/// What the bars of both layouts share. It sits on a rectangle as large as the screen, below which hangs all that comes and goes with
/// the bar. Features add their tools from a canvas part whose order is above <see cref="CanvasOrder.Bars"/>.
/// </summary>
public abstract partial class ToolBar : UiComponent
{
    protected const string HitCategory = "Anatomy screen Buttons";
    protected const float SlideSeconds = 0.25f;

    private const string GroundID = "bg_trans";

    private const string Body = "view", CloseUps = "microanatomy";

    /// <summary>Of what is no mode; a mode names its own.</summary>
    private static readonly Dictionary<string, string> ExitScreens = new()
    {
        [Body] = "Anatomy View",
        [CloseUps] = "Microanatomy View",
        ["favorites"] = "Favorites View",
    };

    private static ToolBar? current;

    private readonly List<BarButton> buttons = [];
    private readonly BackStep leaveTapTool;
    private string? exitMode;

    protected ToolBar(UiRect root)
    {
        SystemsTray.AddTo(root);
        background = root.AddFill("Bar", GroundID).At(Align.BottomLeft);
        edgeLine = background.AddFill("Edge", "bottom_separator").Passive().Rect;
        slots = background.AddChild("Buttons");
        showBars = AddShowBarsButton(root);
        slide = new(this, () => away, share => Place(away = share));
        leaveFullScreen = new("hide_menu_button", () => SetFullScreen(false));
        leaveTapTool = new("tap_tool", EndTapTools);
    }

    /// <summary>The bar of the layout in use.</summary>
    public static ToolBar Current => current.Alive() ? current : throw new InvalidOperationException("There is no tool bar yet.");

    public PemrodImageCS background { get; }

    /// <summary>The bar itself, which reaches under the notches.</summary>
    public UiRect rect => background.Rect;

    /// <summary>Other bars, whose buttons the Tab key reaches after this one's.</summary>
    public List<SceneObject> Companions { get; } = [];

    public List<Drawer> Drawers { get; } = [];

    internal CanvasKeys Keys { get; private set; } = null!;

    /// <summary>The part of the bar inside the notches.</summary>
    protected UiRect slots { get; }

    protected UiRect edgeLine { get; }

    protected static SelectionFunctions Selecting => SelectionFunctions.Required;
    protected static Main_QX Model => Main_QX.Required;
    protected static SystemsTray Tray => SystemsTray.Required;

    public static void Report(string action, string? label = null) => PemrodAnalyticsWrapper.doEventHit(HitCategory, action, label);

    public static void Report(string action, bool on) => Report(action, PemrodAnalyticsWrapper.OnOrOff(on));

    public void SwitchBackground(string newBGColor) => Theme.Current = newBGColor;

    /// <summary>Gives the bar alone the ground of another theme, until the theme changes.</summary>
    public void UpdateBackgroundColor(string newBGColor) => background.colorID = ColorManager.GetBackgroundColorID(newBGColor);

    /// <summary>Holds until the modes change or other content opens.</summary>
    public void SetExitMode(string val) => exitMode = val;

    /// <summary>Unless one was set, that of the content which is open.</summary>
    public string GetExitMode() => exitMode
        ?? (ContentModes.Naming.FirstOrDefault(mode => mode.ScreenName != null) is { } open ? open.ExitMode ?? Body
            : guiMenu.Required.currExtraScene != "" ? CloseUps
            : Body);

    public void ActivateExitMode()
    {
        string name = GetExitMode();
        var mode = ContentModes.All.FirstOrDefault(each => each.ExitMode == name);
        if ((mode?.ScreenName ?? ExitScreens.GetValueOrDefault(name)) is not { } screen) return;
        if (mode?.Rank == ModeRank.Movement) ReturnToMovement();
        AssetStoreAnalytics.changeScreen(screen);
    }

    /// <summary>Clears the screen for a linked item. Notes that are not saved stay, for the launcher to ask about.</summary>
    public void EnterSpotlight()
    {
        if (ContentModes.Active.Any(mode => mode.HasUnsavedWork)) return;
        ContentModes.Leave(ModeTraits.Annotates);
        AnatomySearchScreen.instance?.Close();
        SetFullScreen(false, bringsInfoBox: false);
        Tray.Deactivate();
        MakeWayForContent();
    }

    /// <summary>Comes by itself in every frame.</summary>
    public virtual void UpdateButtonAvailability()
    {
        if (Model.MultiHideMode && !BarRules.Dissect) EndTapTools();
        if (ContentModes.Has(ModeTraits.NoMultiSelect)) Selecting.ForceMultiSelect = false;
        leaveTapTool.Hold(Model.MultiHideMode || Selecting.ForceMultiSelect);
        foreach (var button in buttons) button.Follow();
    }

    /// <summary>Has a button follow its tool from now on.</summary>
    internal BarButton Bind(BarTool tool, AnimatedButton button)
    {
        (button.usesDownState, button.waitToGoToDownState) = (tool.IsOn != null, true);
        buttons.Add(new(tool, button));
        return buttons[^1];
    }

    /// <summary>Its picture marks the present one of the two. Were that one the caption, a press on "Female" would bring the man.</summary>
    internal static BarTool SexTool(Action press) => new("sex", "sex_female", press)
    {
        IsUsable = () => BarRules.Sex,
        IconNow = () => GenderController.Required.IsGenderMale() ? "sex_male" : "sex_female",
    };

    protected static BarTool SystemsTool(Action press) =>
        new("systems", "layers", press) { IsUsable = () => BarRules.Systems, IsOn = () => Tray.IsOpen() };

    protected static BarTool SearchTool(Action press) => new("search", "search", press) { IsUsable = () => BarRules.Search };

    protected static BarTool DissectTool(Action press) =>
        new("dissect", "scalpel", press) { IsUsable = () => BarRules.Dissect, IsOn = () => Model.MultiHideMode };

    protected static BarTool MultiSelectTool(Action press) => new("multi_select", "multi_select", press)
    {
        IsUsable = () => BarRules.MultiSelect,
        IsOn = () => Selecting.ForceMultiSelect && !Model.MultiHideMode,
    };

    protected static void SwitchSex(string hitCategory)
    {
        var sex = GenderController.Required;
        if (sex.IsButtonTimerActive()) return;
        sex.StartButtonTimer();
        PemrodAnalyticsWrapper.doEventHit(hitCategory, "Gender Toggle", sex.IsGenderMale() ? "To Female" : "To Male");
        guiMenu.Required.genderButton();
        HistoryManager.Required.RecordGenderSwap();
    }

    /// <summary>A tap selects one structure again.</summary>
    protected static void EndTapTools() => Selecting.ForceMultiSelect = Model.MultiHideMode = Model.MultiFadeMode = false;

    protected virtual void MakeWayForContent() => EndTapTools();

    /// <summary>Comes before the screen of a moving model is reported again.</summary>
    protected virtual void ReturnToMovement() => HistoryManager.Required.HaltHistory(true);

    /// <summary>Gives the bar its size and its buttons their places.</summary>
    protected abstract void LayOut(Edges insets);

    protected override void Wake() => current = this;

    protected override void Begin()
    {
        UpdateFromRotation();
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        SetCanvasBounds.Required.onSafeAreaChanged.Add(this, UpdateFromRotation);
        Theme.Changed.Add(this, _ => background.colorID = GroundID);
        HistoryManager.Required.historyChanged.Add(this, UpdateButtonAvailability);
        ContentLauncher.Required.Opening.Add(this, MakeWayForContent);
        ContentLauncher.Required.Opening.Add(this, () => exitMode = null);
        ContentModes.Changed.Add(this, () => exitMode = null);
        ContentLauncher.Required.Opened.Add(this, ReleaseInfoBox);
        Drawers.Add(new(Tray.IsOpen, Tray));
        if (RegionTray.instance is { } regions) Drawers.Add(new(regions.IsOpen, regions) { IsList = true });
        Object.Add<BodyClearance>();
        Keys = Object.Add<CanvasKeys>();
        Object.Add<FullScreenKey>();
    }

    protected override void LateStep() => UpdateButtonAvailability();

    private void UpdateFromRotation()
    {
        var insets = SetCanvasBounds.Required.GetScaledSafeAreaOffsets();
        LayOut(insets);
        PlaceShowBarsButton(insets);
        Place(away);
        Tray.UpdateFromRotation();
    }
}
