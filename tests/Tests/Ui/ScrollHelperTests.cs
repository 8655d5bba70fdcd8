/*
 * Covers two helpers of scrolling lists: one that hands a sideways drag from a vertical list to
 * another view, and a list screen that refills the elements it shows. Both run on a real canvas
 * with posted mouse input or stepped frames.
 */
namespace Tests.Ui;

public sealed class ScrollHelperTests : CanvasTest
{
    /// <summary>
    /// The larger distance decides, and a tie of 120 to 120 stays with the list.
    /// </summary>
    [Theory]
    [InlineData(-120, 10, true)]
    [InlineData(-10, 120, false)]
    [InlineData(-120, 120, false)]
    public void ADragAcrossAListGoesToTheOtherView(float across, float up, bool isHandedOver)
    {
        var pager = Canvas.AddList("Pager").At(Align.TopRight).Sized(100).Set(view => (view.Horizontal, view.Vertical) = (true, false));
        var list = Canvas.AddList("List").At(Align.BottomLeft).Sized(300);
        list.Content!.AddChild("Long").Tall(2000);
        list.Object.Add(new SecondScrollRect { OtherScrollRect = pager });
        Frames();

        // The point lies in the 300-unit list at the bottom left, far from the pager at the top
        // right, so the pager can only start dragging through the handover.
        PressAt(200, 100);
        MoveTo(200 + across, 100 + up);
        Assert.Equal((isHandedOver, !isHandedOver), (pager.IsDragging, list.IsDragging));
        Release();
        Assert.Equal((false, true), (pager.IsDragging, list.Enabled));
    }

    [Fact]
    public void AListScreenFillsItsElementsAgainWhereItStands()
    {
        var screen = Canvas.AddList("List").At(Align.BottomLeft).Sized(300, 150).Object.Add(new Numbers());
        screen.Reset(1000);
        // Set after Reset, so a row filled earlier would show a bare number until it is filled
        // again. The view is 150 high and rows are 100, hence two texts.
        screen.Prefix = "no. ";
        screen.RefreshAllElements();
        Frames();
        Assert.Equal(["no. 0", "no. 1"], UiFinder.VisibleTexts().Order());
    }

    private sealed class Numbers() : ScrollViewUIScreen<Label>(100)
    {
        public string Prefix { get; set; } = "";

        protected override Label MakeElement(UiRect content) => content.AddChild("Row").Object.Add<Label>();

        protected override void RefreshElement(int contentIndex, Label element) => element.Text = Prefix + contentIndex;
    }
}
