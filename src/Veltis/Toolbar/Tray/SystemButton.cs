/*
 * Ties one system's tile to the model through state objects. A finger going down or up swaps the
 * state for its pressed or normal twin, and a click lets the current state switch the system in
 * the selected region and move the button on. UpdateState goes the other way and picks the state
 * from the model, which is needed whenever visibility or region has changed elsewhere.
 */
namespace Veltis.Toolbar;

/// <summary>Shows whether a system is on, off or partly on in the chosen region, and switches it there.</summary>
public class SystemButton : SystemTile, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
{
    public const string HitCategory = "Systems tray";

    public SystemButton(UiRect cell, string system) : base(system)
    {
        bool phone = UniversalAppMaster.IsIPhone();
        overlayImage = cell.AddBox("Tile", Color.Clear).Stretch(phone ? 3 : 5).Rounded(Metrics.Radius);
        var content = cell.AddChild("Content").Stretch((Space.XS, 0)).Column(phone ? 0 : Space.XS, align: Align.Center)
            .With((LinearGroup column) => column.ExpandWidth = false);
        // Sprite and colour stay empty here: Wake loads the sprite for the current gender, and the
        // states supply the colours.
        mainImage = content.AddIcon(null, null, phone ? Metrics.Icon - 4 : Metrics.LargeIcon);
        caption = content.AddText("tray_" + system, new(phone ? 20 : TypeScale.Caption, ColorID: null))
            .OneLine(TextAnchor.MiddleCenter).ShrinksTo(phone ? 17 : 19).Passive();
        float badge = phone ? 22 : 28, inset = phone ? 9 : 14;
        partialImage = cell.AddIcon("fade", null, badge).At(Align.TopRight, -inset, -inset);
    }

    /// <summary>The half-filled mark of a system that is partly on.</summary>
    public Image partialImage { get; }

    public Label caption { get; }

    private static SystemAndRegionManager Index => SystemAndRegionManager.Required;

    /// <summary>
    /// The cast holds because FirstState, StateOfModel and Twin produce nothing but
    /// SystemButtonState objects; a new state must derive from it too.
    /// </summary>
    private SystemButtonState State => (SystemButtonState)CurrentState!;

    /// <summary>
    /// False while a finger rests on a system that is on, since the pressed twin is another type.
    /// </summary>
    public bool IsFullyOn() => CurrentState is SystemButtonOnNormalState;

    public void GoToOnState() => ChangeState(new SystemButtonOnNormalState(this));

    public void GoToOffState() => ChangeState(new SystemButtonOffNormalState(this));

    public override void ButtonPressed()
    {
        string region = RegionSelector.Required.GetRegion();
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Systems tray: " + system, "Region: " + region);
        State.ButtonPressed(region);
    }

    /// <summary>
    /// Not to be confused with the inherited overload that takes a gender, which only reloads the
    /// icon.
    /// </summary>
    public void UpdateState() => ChangeState(StateOfModel(RegionSelector.Required.GetRegion()), simultaneous: true);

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
        // A finger that went down elsewhere and slides in has no effect; one that began here and
        // returns shows the pressed look again.
        if (fingerDown) ChangeState(State.Twin(pressed: true));
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        if (fingerDown) ChangeState(State.Twin(pressed: false));
    }

    protected override SystemTileState FirstState() => new SystemButtonOffNormalState(this);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Without this, a tile hidden in mid-press could look pressed when a pointer next enters
        // it.
        fingerDown = false;
    }

    private SystemButtonState StateOfModel(string region)
    {
        // Asked before the status, so a region without this system gives a button that takes no
        // clicks.
        if (Index.DoesRegionIgnoreSystem(region, system)) return new SystemButtonDisabledState(this);
        // Partly on counts as off when only objects shared with other systems are showing, so the
        // next click turns the system on.
        return Index.GetSystemStatus(system, region) switch
        {
            SystemAndRegionManager.On => new SystemButtonOnNormalState(this),
            SystemAndRegionManager.PartlyOn when !Index.ShowsOnlySharedObjects(system, region) =>
                new SystemButtonPartiallyOnNormalState(this),
            _ => new SystemButtonOffNormalState(this),
        };
    }
}

public sealed class GenderedSystemButton(UiRect cell, string system) : SystemButton(cell, system)
{
    /// <summary>
    /// Makes Wake subscribe to gender changes; the other buttons load their icon there once.
    /// </summary>
    protected override bool FollowsSex => true;
}
