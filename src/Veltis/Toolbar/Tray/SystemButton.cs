namespace Veltis.Toolbar;

/// <summary>Shows whether a system is on, off or partly on in the chosen region, and switches it there.</summary>
public class SystemButton : StateMachine, IThemed, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
{
    public const string HitCategory = "Systems tray";

    public string offColorID = "systems_tab_up", onColorID = "filter_icon_on";

    private bool fingerDown;

    public SystemButton(UiRect cell, string system)
    {
        bool phone = UniversalAppMaster.IsIPhone();
        (this.system, animation) = (system, new(this));
        overlayImage = cell.AddBox("Tile", Color.Clear).Stretch(phone ? 3 : 5).Rounded(Metrics.Radius);
        var content = cell.AddChild("Content").Stretch((Space.XS, 0)).Column(phone ? 0 : Space.XS, align: Align.Center)
            .With((LinearGroup column) => column.ExpandWidth = false);
        mainImage = content.AddIcon(null, null, phone ? Metrics.Icon - 4 : Metrics.LargeIcon);
        caption = content.AddText("tray_" + system, new(phone ? 20 : TypeScale.Caption, ColorID: null))
            .OneLine(TextAnchor.MiddleCenter).ShrinksTo(phone ? 17 : 19).Passive();
        float badge = phone ? 22 : 28, inset = phone ? 9 : 14;
        partialImage = cell.AddIcon("fade", null, badge).At(Align.TopRight, -inset, -inset);
    }

    public string system { get; }
    public Image mainImage { get; }

    /// <summary>The half-filled mark of a system that is partly on.</summary>
    public Image partialImage { get; }

    public Box overlayImage { get; }
    public Label caption { get; }
    public Clip animation { get; }

    public Button button => field ??= Object.GetOrAdd<Button>();

    private static SystemAndRegionManager Index => SystemAndRegionManager.Required;

    private SystemButtonState State => (SystemButtonState)CurrentState!;

    public bool IsFullyOn() => CurrentState is SystemButtonOnNormalState;

    public void GoToOnState() => ChangeState(new SystemButtonOnNormalState(this));

    public void GoToOffState() => ChangeState(new SystemButtonOffNormalState(this));

    public void ButtonPressed()
    {
        string region = RegionSelector.Required.GetRegion();
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Systems tray: " + system, "Region: " + region);
        State.ButtonPressed(region);
    }

    public void UpdateState() => ChangeState(StateOfModel(RegionSelector.Required.GetRegion()), simultaneous: true);

    public void UpdateState(string gender) => mainImage.Sprite = Index.GetSpriteForSystem(system, gender);

    public void ApplyTheme() => CurrentState?.ForceEnter();

    public void OnPointerDown(PointerEvent pointer)
    {
        fingerDown = true;
        ChangeState(State.Twin(pressed: true));
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        fingerDown = false;
        // No click follows a touch that was cancelled.
        ChangeState(State.Twin(pressed: false));
    }

    public void OnPointerEnter(PointerEvent pointer)
    {
        if (fingerDown) ChangeState(State.Twin(pressed: true));
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        if (fingerDown) ChangeState(State.Twin(pressed: false));
    }

    protected override void Wake()
    {
        (button.Tints, button.Target) = (StateTints.None, overlayImage);
        button.Clicked.Add(ButtonPressed);
        ForceState(new SystemButtonOffNormalState(this));
        UpdateState(GenderController.Required.getGender());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        fingerDown = false;
    }

    private SystemButtonState StateOfModel(string region)
    {
        if (Index.DoesRegionIgnoreSystem(region, system)) return new SystemButtonDisabledState(this);
        return Index.GetSystemStatus(system, region) switch
        {
            SystemAndRegionManager.On => new SystemButtonOnNormalState(this),
            SystemAndRegionManager.PartlyOn when !Index.ShowsOnlySharedObjects(system, region) =>
                new SystemButtonPartiallyOnNormalState(this),
            _ => new SystemButtonOffNormalState(this),
        };
    }
}

/// <summary>Its icon shows the organs of the sex on screen.</summary>
public sealed class GenderedSystemButton(UiRect cell, string system) : SystemButton(cell, system)
{
    protected override void Wake()
    {
        base.Wake();
        GenderController.Required.genderChangeEvent.Add(this, UpdateState);
    }
}
