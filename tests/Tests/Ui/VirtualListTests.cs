/*
 * Checks that a virtual list shows the right entries with few row objects, as one column and as a
 * grid. The constructor builds a view of 300 by 250 with rows of 100, each showing its index, and
 * `made` counts the rows created.
 */
namespace Tests.Ui;

public sealed class VirtualListTests : CanvasTest
{
    private readonly VirtualList<Label> list;
    private int made;

    public VirtualListTests()
    {
        var view = Canvas.AddList("List").At(Align.BottomLeft).Sized(300, 250);
        list = view.Object.Add(new VirtualList<Label>(100, MakeRow, (row, index) => row.Text = $"{index}"));
    }

    /// <summary>
    /// Parses each visible text as an index and sorts, because the order in which texts are found
    /// says nothing about their place.
    /// </summary>
    private static int[] Shown => [.. UiFinder.VisibleTexts().Select(int.Parse).Order()];

    [Fact]
    public void AFewRowsServeALongListWhereverItIsScrolledTo()
    {
        list.Show(10_000);
        Frames();
        Assert.Equal([0, 1, 2], Shown);

        // Position 0 is the bottom end. Three rows touch the 250 units here as at the top, so no
        // fourth is made.
        list.View.VerticalPosition = 0;
        Frames();
        Assert.Equal([9997, 9998, 9999], Shown);
        AssertArea(0, 0, 300, 100, list.Rows[9999]);

        // Puts the row at the top of the view, 250 - 100 = 150, without needing a frame.
        list.Reveal(500);
        AssertArea(0, 150, 300, 100, list.Rows[500]);

        list.Show(2);
        Frames();
        Assert.Equal([0, 1], Shown);
        Assert.Equal((3, false), (made, list.View.Elastic));
    }

    [Fact]
    public void AGridFillsLineByLineAndFollowsTheSizeOfItsView()
    {
        // Three columns of 100 and three visible lines show nine entries. Index 4 is second in the
        // second line: x = 100, y = 250 - 200 = 50. At a height of 600 all four lines fit.
        list.Show(11);
        list.Columns = 3;
        Frames();
        Assert.Equal(Enumerable.Range(0, 9), Shown);
        AssertArea(100, 50, 100, 100, list.Rows[4]);

        list.Tall(600);
        Frames();
        Assert.Equal(Enumerable.Range(0, 11), Shown);
    }

    private Label MakeRow(UiRect parent) => parent.AddLabel($"Row {made++}", "", 20, Color.Black);
}
