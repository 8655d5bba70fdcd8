/*
 * Checks the slice views on phone-sized screens, held upright and sideways. Each test sets the
 * screen, starts the program, opens a slice and makes sure that the picture is open before it
 * touches anything. One test goes through text, picture and info and calls AssertSlabIsFree after
 * each change; the other taps a grid of places and compares the selection with what the slice
 * image has there.
 */
namespace Tests.Modes;

/// <summary>
/// The program is not started by the base class, because Screen.Set has to come before Start.
/// </summary>
public sealed class PhoneSliceTests() : ProgramTest(start: false)
{
    [Theory]
    [InlineData(390, 844, 0, 34, 0, 47)]
    [InlineData(844, 390, 47, 21, 47, 0)]
    public void TheSlabStandsFreeBesideThePictureOrATextNeverBehindThem(int width, int height, int left, int bottom, int right, int top)
    {
        Screen.Set(width, height, insets: new(left, bottom, right, top));
        Start();
        VeltisCrossSectionManager.Required.OpenSlice("xs_kidneys_pancreas");
        Seconds(2);
        var viewer = CrossSectionSliceViewer.Required;
        // The viewer may already be open, and a click on the button would then close it.
        if (!viewer.viewerOpen) Click("Picture");
        Seconds(1);

        Click("Superior mesenteric artery#~440384-xs_kidneys_pancreas");
        AssertSlabIsFree();
        var middle = viewer.Object.Child("CollapsablePanel")!.AsUi().ScreenArea.Center;
        // Tries to drag the panel away from its place; the slab must be free afterwards all the
        // same.
        PressAndMove(middle, middle + new Vector2(300, 100));
        Release();
        AssertSlabIsFree();
        Click("Definition");
        AssertSlabIsFree();
        Assert.False(viewer.viewerOpen);
        Click("Picture");
        AssertSlabIsFree();
        Assert.True(viewer.viewerOpen);
        Click("Info");
        AssertSlabIsFree();
        Assert.NotNull(UiFinder.Find("About this view"));
    }

    /// <summary>As a share of the picture: so near a border, a pixel more or less decides.</summary>
    private const float Border = 0.008f;

    [Theory]
    [InlineData(390, 844)]
    [InlineData(844, 390)]
    public void BesideThePinsAFingerFindsWhatLiesUnderIt(int width, int height)
    {
        Screen.Set(width, height);
        Start();
        VeltisCrossSectionManager.Required.OpenSlice("xs_four_chambers");
        Seconds(2);
        var viewer = CrossSectionSliceViewer.Required;
        if (!viewer.viewerOpen) Click("Picture");
        Seconds(1);

        var picture = UiFinder.Find("Slice/Picture")!.Value.Rect.ScreenArea;
        var pins = SliceImage.Load(viewer.lastImage)!.Pins.Where(pin => pin.IsMain).ToArray();
        int met = 0;
        for (float x = 0.1f; x < 0.9f; x += 0.08f)
            for (float y = 0.2f; y < 0.8f; y += 0.08f)
            {
                Vector2 place = picture.Min + new Vector2(x, y) * picture.Size;
                // Looks up the place and four neighbours, each 0.008 of the picture away. Only if
                // all five give the same structure is the place clear of borders.
                string?[] around = [.. new[] { Vector2.Zero, new(Border, 0), new(-Border, 0), new(0, Border), new(0, -Border) }
                    .Select(way => SliceStack.Required.StructureAt(viewer.lastImage, new Vector2(x, y) + way)).Distinct()];
                // Leaves out places with no structure or more than one, and those within 16 of a
                // main pin, where the tap could go to the pin.
                if (around is not [{ } id] || pins.Min(pin => Vector2.Distance(picture.Min + pin.Place * picture.Size, place)) < 16) continue;
                Send(new TouchEvent(1, TouchPhase.Began, place), new TouchEvent(1, TouchPhase.Ended, place));
                Seconds(0.7f);
                Assert.Equal(id, UtilityFunctions.getID(Selecting.LastSelectedObject));
                met++;
            }
        // The lower bound fails the test if nearly all places were skipped.
        Assert.InRange(met, 10, 100);
    }

    private static void AssertSlabIsFree()
    {
        Seconds(1.5f);
        var slab = Outline(Structure("xs_kidneys_pancreas"));
        Assert.True(slab.Height > 80);
        // The slab's outline is drawn in by 4, so merely touching a card is allowed. A card that
        // is not on the screen passes.
        Assert.All(((string[])["Info Box", "CollapsablePanel"]).Select(UiFinder.Find),
            card => Assert.False(card?.Rect.ScreenArea.Overlaps(slab.Grown(-4)) ?? false));
    }
}
