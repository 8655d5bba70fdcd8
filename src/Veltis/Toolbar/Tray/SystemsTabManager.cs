/*
 * Shows or hides whole body systems with a column of switches. The index i links everything: entry
 * i of Systems gives the name, icon and root of switch i in toggles. A press changes the body, the
 * switch, the history and then notifies listeners, while Show works in reverse and sets the
 * switches from what is visible in the body.
 */
namespace Veltis.Toolbar;

/// <summary>
/// The plainer form of the tray: one switch for each whole system, and no regions. Neither layout puts it on its canvas, since both
/// have the tray.
/// </summary>
public sealed class SystemsTabManager : Singleton<SystemsTabManager>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Systems Tab";

    private const float ScreenShare = 0.125f;
    /// <summary>
    /// Position of "Reproductive" in Systems, counted from 0; it must be changed if the rows are
    /// reordered.
    /// </summary>
    private const int Reproductive = 7;

    /// <summary>
    /// Name goes to analytics, Icon picks the sprite, and Root holds the text from which getID
    /// takes the object's ID.
    /// </summary>
    private static readonly (string Name, string Icon, string Root)[] Systems =
    [
        ("Circulatory", "circulatory", "Circulatory (Cardiovascular) System#dummy~000001"),
        ("Digestive", "digestive", "Digestive System#dummyDigestive~001245"),
        ("Endocrine", "endocrine", "Endocrine System#dummy~001589"),
        ("Integumentary", "integumentary", "Integumentary System#dummy~001540"),
        ("Lymphatic", "lymphatic", "Lymphatic System#dummy~001583"),
        ("Muscular", "muscular", "Muscular System#dummy~1000276"),
        ("Nervous", "nervous", "Nervous System#dummy~001599"),
        ("Reproductive", "urogenital", "Reproductive System#dummy~001415"),
        ("Respiratory", "respiratory", "Respiratory System#dummy~001363"),
        ("Skeletal", "skeletal", "Skeletal System#dummy~000755"),
        ("Urinary", "kidney", "Urinary System#dummy~001547"),
    ];

    private readonly ToggleCS[] toggles;
    private bool inSplitScreen;

    private SystemsTabManager(UiComponent panel) => toggles = [.. Systems.Select((system, i) =>
    {
        var icon = panel.AddIconButton(IconOf(i), () => toggleSystem(i)).GrowWide().image!;
        // The button gives up its image, and the ToggleCS added to the icon brings its own pair of
        // colours.
        icon.Object.Parent!.Get<AnimatedButton>()!.image = null;
        return icon.Object.Add(new ToggleCS { upColorID = "systems_tab_up", downColorID = "accent" });
    })];

    /// <summary>A layout that sets either keeps the panel from coming back by itself after a split screen.</summary>
    public bool lockedVal { get; set; }

    public int hidingVal { get; set; }

    public bool IsLocked() => lockedVal;

    public bool isOpen() => Object.ActiveSelf;

    public string[] getSystemNames() => [.. Systems.Select(system => system.Root)];

    public void SystemsTabButton()
    {
        // Report comes after Show, so it gets the new state of the panel.
        Show(!isOpen());
        ToolBar.Report("Systems Tray", isOpen());
    }

    public void toggleSystem(int i)
    {
        PemrodAnalyticsWrapper.doEventHit(SystemButton.HitCategory, "Systems tray: " + Systems[i].Name);
        guiMenu.Required.IncrementRatePopup();
        string id = UtilityFunctions.getID(Systems[i].Root);
        // The switch decides, not the body: if it is on, the system is hidden even if only part of
        // it was visible.
        bool shows = !toggles[i].getState();
        // Showing takes the ID with the prefix "system|", hiding takes it bare.
        if (shows) VisibilityFunctions.Required.showObjectByID("system|" + id);
        else VisibilityFunctions.Required.hideObjectByID(id);
        enableTabForSystem(i, shows);
        HistoryManager.Required.RecordEvent(toShow: shows ? id : "", toHide: shows ? "" : id);
        // Raised last, when the body has already changed; SystemsTray listens and marks its own
        // buttons as stale.
        SystemAndRegionManager.Required.onSystemSwitched.Raise();
    }

    /// <summary>
    /// Sets only the switch and leaves the body as it is.
    /// </summary>
    public void enableTabForSystem(int i, bool newSetting) => toggles[i].setState(newSetting);

    public void enableTabsForAllSystems(bool newSetting) => Array.ForEach(toggles, toggle => toggle.setState(newSetting));

    public void SplitScreenToggle(bool val)
    {
        // Kept for HideFromFullscreen, which must not bring the panel back during a split screen.
        inSplitScreen = val;
        Show(!val && !lockedVal && hidingVal == 0);
    }

    /// <summary>
    /// The panel returns only if SystemsTray is open; lockedVal and hidingVal are not consulted
    /// here.
    /// </summary>
    public void HideFromFullscreen(bool shouldHide) => Show(!shouldHide && !inSplitScreen && SystemsTray.Required.IsOpen());

    /// <summary>
    /// The toggle sits on the icon's own object, so its Image is the icon.
    /// </summary>
    public void UpdateGender() => toggles[Reproductive].Get<Image>()!.Sprite = Icons.Get(IconOf(Reproductive));

    /// <summary>
    /// An eighth of the screen: 125 for a width of 1000.
    /// </summary>
    public void UpdateOrientation() => Object.AsUi().Width = ScreenShare * Screen.Width;

    protected override void Wake()
    {
        UpdateOrientation();
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateOrientation());
        GenderController.Required.genderChangeEvent.Add(this, _ => UpdateGender());
    }

    [Template(Path)]
    private static SceneObject Build()
    {
        var panel = new SceneObject("Systems Tab").Add<PemrodImageCS>().Set(ground => ground.colorID = "systems_bg")
            .At(Align.Left).Column().FitHeight().Hidden();
        return panel.Object.Add(new SystemsTabManager(panel)).Object;
    }

    private static string IconOf(int i) => SystemIcons.ForSystem(Systems[i].Icon, GenderController.Required.getGender());

    /// <summary>The switches are read from the body when the panel opens, and not again.</summary>
    private void Show(bool shown)
    {
        Object.SetActive(shown);
        if (!shown) return;
        foreach (var (i, system) in Systems.Index())
        {
            // One visible renderer is enough for on; a root that is not found gives off.
            var root = XMLFunctions.Required.Find(UtilityFunctions.getID(system.Root));
            enableTabForSystem(i, root != null && root.GetAllInChildren<Renderer>().Exists(leaf => leaf.Visible));
        }
    }
}
