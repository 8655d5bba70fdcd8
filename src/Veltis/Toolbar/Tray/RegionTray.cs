/*
 * Lets the user pick a body region from a column of toggle rows. A press passes the region to
 * RegionSelector, sets the toggles from what that then reports, and closes the list. Open and
 * closed are two states that differ only in the x to which they send the shared slide tween; the
 * tween's setter moves the frame and fades or hides the card.
 */
namespace Veltis.Toolbar;

/// <summary>The tablet's list of regions, which slides out from behind the systems tray.</summary>
public sealed class RegionTray : SingleStateMachine<RegionTray>
{
    private const float Width = 480;

    private readonly Dictionary<string, AnimatedButton> toggles = [];
    private readonly BackStep back;

    private RegionTray(UiRect frame)
    {
        back = new("region_tray", Close);
        var card = frame.AddPanel("Regions", "systems_bg").At(Align.TopRight).Wide(Width - Space.XS).Column(0, Space.XS).FitHeight();
        // At x = 240 of 480 the card is half faded; at 0 it is deactivated, not merely
        // transparent.
        slide = new(this, () => frame.X, x =>
        {
            frame.X = x;
            card.Faded(x / Width).Object.SetActive(x > 0);
        });
        foreach (string region in RegionSelector.Regions)
        {
            var row = card.AddRowButton(RegionSelector.TextOf(region), () => RegionButton(region), RegionSelector.IconOf(region));
            row.Toggling(staysOn: true).Row(Space.XS, (Space.XS, 0)).image!.Sized(Metrics.LargeIcon + Space.XS);
            toggles[region] = row;
        }
    }

    internal Tween slide { get; }

    public static void AddTo(UiRect tray)
    {
        var frame = tray.AddChild("Region Tray").At(Align.TopRight).Sized(Width, 0);
        frame.Object.Add(new RegionTray(frame));
    }

    public float GetOnPosition() => Width;

    public float GetOffPosition() => 0;

    public bool IsOpen() => CurrentState is RegionTrayOpenState;

    public void Toggle()
    {
        // Reported before the state changes, so an open list is logged as "Closed", which is what
        // it is about to become.
        PemrodAnalyticsWrapper.doEventHit(SystemButton.HitCategory, "Region Toggle (iPad)", IsOpen() ? "Closed" : "Opened");
        if (IsOpen()) Close();
        else Open();
    }

    public void Open()
    {
        UpdateToggles();
        ChangeState(new RegionTrayOpenState(this));
        back.Hold(true);
    }

    public void Close()
    {
        ChangeState(new RegionTrayClosedState(this));
        back.Hold(false);
    }

    public void RegionButton(string region)
    {
        PemrodAnalyticsWrapper.doEventHit(SystemButton.HitCategory, "Region Button", region);
        RegionButtonHelper(region);
    }

    /// <summary>
    /// Takes the path of a press without its analytics hit, so it also closes the list.
    /// </summary>
    public void Reset() => RegionButtonHelper(SystemAndRegionManager.FullBody);

    public void UpdateToggles()
    {
        foreach (var (region, toggle) in toggles)
        {
            // Compared by name: if the selected region has no row here, all rows go off.
            if (region == RegionSelector.Required.GetRegion()) toggle.TurnOn();
            else toggle.TurnOff();
        }
    }

    protected override void Wake()
    {
        base.Wake();
        // Jumps to x = 0 without a slide, which also deactivates the card.
        ForceState(new RegionTrayClosedState(this));
    }

    // The tray above may have gone before the slide had ended.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        CurrentState?.ForceEnter();
    }

    private void RegionButtonHelper(string region)
    {
        // The selection must come first, because UpdateToggles asks RegionSelector for the current
        // region.
        RegionSelector.Required.SelectRegion(region);
        UpdateToggles();
        Close();
    }
}

public abstract class RegionTrayState(RegionTray tray, float x) : State
{
    public override void BeginEnter()
    {
        base.BeginEnter();
        tray.slide.To(x, defaultAnimationSpeed, FinishEnter);
    }

    public override void ForceEnter() => tray.slide.Jump(x);
}

public sealed class RegionTrayClosedState(RegionTray tray) : RegionTrayState(tray, tray.GetOffPosition());

public sealed class RegionTrayOpenState(RegionTray tray) : RegionTrayState(tray, tray.GetOnPosition());
