/*
 * Checks that the skin is divided where anatomy would have it, by asking which piece lies nearest
 * to known places. Each place is looked up in ShapedBody.Shapes, once for each sex, so both bodies
 * have to agree on the region. The shapes come from the content build's cache and are loaded once
 * for all cases.
 */
using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

public class SkinRegionTests
{
    /// <summary>Places on either side of each border, in the frame of the body's tables.</summary>
    [Theory]
    [InlineData("0,-15,1457", "neck", "the nape below the hair")]
    [InlineData("60,-60,1465", "neck", "behind the jaw")]
    [InlineData("60,-125,1450", "face|head", "the angle of the jaw")]
    [InlineData("70,-105,1362", "neck", "above the clavicle")]
    [InlineData("70,-140,1330", "chest", "below the clavicle")]
    [InlineData("149,-122,1215", "chest", "in the armpit")]
    [InlineData("147,-138,1240", "chest", "the fold before the armpit")]
    [InlineData("200,-110,1270", "shoulder and arm", "the deltoid")]
    [InlineData("100,-185,900", "abdomen", "above the groin")]
    [InlineData("40,-205,860", "abdomen", "above the groin")]
    [InlineData("100,-185,820", "thigh", "below the groin")]
    [InlineData("150,-90,965", "abdomen", "above the iliac crest")]
    [InlineData("155,-60,880", "buttock", "the hip")]
    [InlineData("120,0,820", "buttock", "its outer part")]
    [InlineData("80,20,770", "buttock", "above its fold")]
    [InlineData("80,-10,705", "thigh", "below that fold")]
    [InlineData("5,10,890", "back", "the sacrum")]
    public void TheSkinGoesByTheRegionThatItCovers(string place, string region, string where)
    {
        Vector3 point = Numbers.Triple(place);
        foreach (string sex in (string[])["male", "female"])
        {
            // Open surfaces of one sex are the candidates, and the nearest is found by its closest
            // corner. Squared distances give the same order as true ones.
            Shape nearest = ShapedBody.Shapes.Where(shape => shape.IsOpen && shape.Part.Sex == sex)
                .MinBy(shape => shape.Surface.Points.Min(vertex => Vector3.DistanceSquared(vertex.Position, point)))!;
            // "Male (skin) thigh, R" gives "thigh, R". Comparing the start ignores the side, and
            // "face|head" accepts either.
            string name = nearest.Part.Label.Split("(skin) ")[1];
            Assert.True(region.Split('|').Any(name.StartsWith), $"{where}: {name}");
        }
    }
}
