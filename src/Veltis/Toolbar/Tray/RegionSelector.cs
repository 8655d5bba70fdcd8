/*
 * Keeps the chosen region and shows its caption and icon, then has the systems tray refresh its
 * buttons. On the tablet a press toggles the region tray; on the phone two arrows step around the
 * list. Both forms share SelectRegion, the one place that changes the region.
 */
namespace Veltis.Toolbar;

/// <summary>The region that the system buttons show and act on. Choosing one changes nothing in the picture.</summary>
public class RegionSelector(UITextCS title, Image selectedRegionIcon) : Singleton<RegionSelector>
{
    protected const string First = SystemAndRegionManager.FullBody;

    /// <summary>
    /// Both builders draw First as well, so caption and icon match this value before anything is
    /// selected.
    /// </summary>
    private string selectedRegion = First;

    /// <summary>
    /// The order is the one in which the phone's arrows step. Each id is also part of a text ID and
    /// a sprite path: "thorax" gives "region_thorax" and "universal_assets/sprites/regions/thorax".
    /// </summary>
    public static IReadOnlyList<string> Regions { get; } =
        [First, "headneck", "thorax", "abdomen", "back", "shoulder_r", "shoulder_l", "pelvis", "leg_r", "leg_l"];

    public static string TextOf(string region) => "region_" + region;

    public static string IconOf(string region) => "universal_assets/sprites/regions/" + region;

    /// <summary>The tablet's form: a button that brings out the list of regions.</summary>
    public static void AddTo(UiComponent parent)
    {
        var button = parent.AddPlainButton("region", () => RegionTray.Required.Toggle()).Row(0, (0, Space.XS)).Tall(128);
        var icon = button.AddIcon(IconOf(First), "ink", 96);
        var title = button.AddText(TextOf(First), TextStyle.Strong with { Size = 27 }).Filling().ShrinksTo(TypeScale.Caption - 2);
        button.AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
        button.Object.Add(new RegionSelector(title.Get<UITextCS>()!, icon));
    }

    public string GetRegion() => selectedRegion;

    public void SelectRegion(string newRegion)
    {
        if (newRegion == selectedRegion) return;
        // Set before the tray's refresh below, so that GetRegion already answers with the new
        // region during it.
        selectedRegion = newRegion;
        selectedRegionIcon.Sprite = Icons.Get(IconOf(newRegion));
        title.upTextID = title.downTextID = TextOf(newRegion);
        title.SetText(down: false);
        SystemsTray.Required.UpdateButtons();
    }

    public virtual void Reset() => RegionTray.Required.Reset();
}

/// <summary>The phone has no room for a list, so two arrows step through the regions.</summary>
public sealed class RegionSelectorIPhone(UITextCS title, Image icon) : RegionSelector(title, icon)
{
    private const float ArrowWidth = 64;

    public static void AddWithArrows(UiComponent parent)
    {
        var row = parent.AddChild("region").Row().Tall(112);
        AddArrow(row, "chevron_left", selector => selector.PreviousRegion());
        var middle = row.AddChild("Chosen").Prefer(0).GrowWide().Column(align: Align.Center)
            .With((LinearGroup column) => column.ExpandWidth = false);
        var icon = middle.AddIcon(IconOf(First), "ink", 56);
        var title = middle.AddText(TextOf(First), TextStyle.Strong with { Size = 21 }).Centered().ShrinksTo(17);
        AddArrow(row, "chevron_right", selector => selector.NextRegion());
        row.Object.Add(new RegionSelectorIPhone(title.Get<UITextCS>()!, icon));
    }

    /// <summary>
    /// Counts the regions before the chosen one: "thorax" gives 2. An id missing from the list
    /// would give the full count, 10, and not -1.
    /// </summary>
    public int GetRegionIndex() => Regions.TakeWhile(region => region != GetRegion()).Count();

    public void NextRegion() => StepBy(1);

    /// <summary>
    /// Nine steps forward equal one back in a list of ten, and the remainder stays positive: from
    /// 0, (0 + 9) % 10 gives 9, "leg_l".
    /// </summary>
    public void PreviousRegion() => StepBy(Regions.Count - 1);

    public override void Reset() => SelectRegion(First);

    /// <summary>
    /// The selector is looked up at the press, because the arrows are built before it exists. The
    /// cast holds only while the phone's form is the current one.
    /// </summary>
    private static void AddArrow(UiRect row, string icon, Action<RegionSelectorIPhone> step) =>
        row.AddIconButton(icon, () => step((RegionSelectorIPhone)Required)).Sized(ArrowWidth, Metrics.Touch + Space.M);

    private void StepBy(int steps)
    {
        string region = Regions[(GetRegionIndex() + steps) % Regions.Count];
        PemrodAnalyticsWrapper.doEventHit(SystemButton.HitCategory, "Region Button (iPhone)", region);
        SelectRegion(region);
    }
}
