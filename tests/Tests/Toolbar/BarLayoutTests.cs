/*
 * Checks that the bar, the tray and the history area fit screens of different shapes and devices,
 * leave the body in view and cost no memory at rest. Each test chooses the screen before the
 * program starts, then opens what it wants to measure. EveryLook is a lazy walk: it brings the
 * controls into one state, yields the bar and moves on only when asked, so each state must be
 * examined before the next is requested.
 */
namespace Tests.Toolbar;

public sealed class BarLayoutTests : BarTest
{
    [Theory, MemberData(nameof(LayoutWalk.Screens), MemberType = typeof(LayoutWalk))]
    public void EveryCaptionFits(string screen)
    {
        StartOn(screen);
        new PretendMode { Traits = ModeTraits.MultiSelectOnPhone }.Enter();
        Assert.Empty(LayoutWalk.FaultsOfEach(EveryLook));
    }

    [Theory]
    [InlineData(1280, 720, UniversalAppMaster.Tablet, 0)]
    [InlineData(1920, 1080, UniversalAppMaster.Tablet, 0)]
    [InlineData(2560, 1080, UniversalAppMaster.Tablet, 0)]
    [InlineData(768, 1024, UniversalAppMaster.Tablet, 20)]
    [InlineData(390, 844, UniversalAppMaster.Phone, 0)]
    [InlineData(390, 844, UniversalAppMaster.Phone, 34)]
    [InlineData(375, 667, UniversalAppMaster.Phone, 0)]
    [InlineData(844, 390, UniversalAppMaster.Phone, 21)]
    public void NeitherBarNorTrayHidesHeadOrFeet(int width, int height, string device, int notch)
    {
        // The last inset is given only on an upright screen: a notch of 34 makes it 47.6, while
        // 844 by 390 with 21 gets 0.
        Screen.Set(width, height, insets: new(0, notch, 0, height > width ? 1.4f * notch : 0));
        Host.Options = Host.Options with { Device = device };
        Start();
        Use("systems");

        var camera = ObjectInspectionCamera.Required.MainCamera;
        // Picks the bones whose middle is more than 2.7 above or below the origin, the outermost
        // ones at head and feet, and projects two opposite corners of each box. The query runs
        // anew for each assertion.
        var ends = from region in (string[])["headneck", "leg_l", "leg_r"]
                   from bone in SystemAndRegionManager.Required.GetObjects("skeletal", region)
                   let box = VisibilityFunctions.BoundsOf(bone)
                   where Math.Abs(box.Center.Y) > 2.7f
                   from corner in (Vector3[])[box.Min, box.Max with { Z = box.Min.Z }]
                   select camera.WorldToScreen(corner).AsVector2();
        // Without this the next check would pass for nothing if no bone lay beyond the limit.
        Assert.NotEmpty(ends);
        // The room taken at the top is kept in units of the bar, so it is converted to pixels
        // before it is compared.
        Assert.DoesNotContain(ends, point =>
            !Screen.SafeArea.Contains(point) || Bar.rect.ScreenArea.Contains(point) || Tray.Rect.ScreenArea.Contains(point)
            || point.Y > Screen.Height - ScreenRoom.Taken.Top * Bar.PixelsPerUnit);
        // The tray is made smaller by one on its sides, so edges that merely touch do not count as
        // an overlap.
        Assert.False(Tray.Rect.ScreenArea.Grown(-1).Overlaps(Bar.rect.ScreenArea));
    }

    [Theory]
    [InlineData("laptop")]
    [InlineData("small phone")]
    public void AnOpenTrayAllocatesNothingWhileNothingHappens(string screen)
    {
        StartOn(screen);
        // The tray is opened before the measurement, so only the quiet frames after it are
        // counted.
        Use("systems");
        AllocatesNothing(() => Frames(30));
    }

    private static IEnumerable<UiComponent> EveryLook()
    {
        Tray.Open();
        RegionTray.instance?.Open();
        HistoryArea.instance?.Open();
        Seconds(0.5f);
        foreach (string region in RegionSelector.Regions)
        {
            RegionSelector.Required.SelectRegion(region);
            yield return Bar;
        }
        // The sets below belong to the phone's bar; without one the walk ends after the regions.
        if (BottomBarIPhone.instance is not { } phone) yield break;
        foreach (var set in (BarState[])[BarState.Tools, BarState.Annotate, BarState.Share, BarState.More, BarState.History, BarState.Main])
        {
            phone.AnimateToState(set);
            // Gives the change of set time to finish, so that the captions are measured at rest.
            Seconds(0.8f);
            yield return Bar;
        }
    }
}
