/*
 * Checks the two ways of resizing on a picture of two by two pixels, black on the left and white
 * on the right.
 */
namespace Tests.Library;

public sealed class ThumbnailTests : WorldTest
{
    [Theory]
    [InlineData(4, "0.50 0.50 1.00 1.00", "0.00 0.50 1.00 1.00")]
    [InlineData(2, "0.50 1.00", "0.00 1.00")]
    [InlineData(1, "0.50", "0.00")]
    public void APictureIsResampledFromFourNeighboursAndStopsAtItsEdge(int width, string byMean, string byPlace)
    {
        var picture = new Picture(2, 2);
        (picture[0, 0], picture[0, 1], picture[1, 0], picture[1, 1]) = (Color.Black, Color.Black, Color.White, Color.White);
        string Row(Func<Picture, int, int, Picture> resize) =>
            string.Join(' ', Enumerable.Range(0, width).Select(x => resize(picture, width, 3)[x, 2].R.ToString("0.00")));
        Assert.Equal((byMean, byPlace), (Row(Thumbnails.ResizeScreenshotOne), Row(Thumbnails.ResizeScreenshotTwo)));
    }
}
