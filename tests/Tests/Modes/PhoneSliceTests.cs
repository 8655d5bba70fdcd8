namespace Tests.Modes;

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
        if (!viewer.viewerOpen) Click("Picture");
        Seconds(1);

        Click("Superior mesenteric artery#~440384-xs_kidneys_pancreas");
        AssertSlabIsFree();
        var middle = viewer.Object.Child("CollapsablePanel")!.AsUi().ScreenArea.Center;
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

    private static void AssertSlabIsFree()
    {
        Seconds(1.5f);
        var slab = Outline(Structure("xs_kidneys_pancreas"));
        Assert.True(slab.Height > 80);
        Assert.All(((string[])["Info Box", "CollapsablePanel"]).Select(UiFinder.Find),
            card => Assert.False(card?.Rect.ScreenArea.Overlaps(slab.Grown(-4)) ?? false));
    }
}
