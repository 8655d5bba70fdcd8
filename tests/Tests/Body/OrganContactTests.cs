using Authoring.Body.Geometry;

namespace Tests.Body;

public class OrganContactTests
{
    /// <summary>In millimetres: how wide a gap may be, and how deep one coarse mesh may sink into the other.</summary>
    private const float Slack = 2.5f;

    [Theory]
    [InlineData("Prostate", "Rectum")]
    [InlineData("Vagina", "Rectum")]
    [InlineData("Vagina", "484012")] // her urethra; his has the same label
    [InlineData("Spleen", "Kidney, L")]
    [InlineData("Spleen", "Diaphragm")]
    [InlineData("Tail of pancreas", "Spleen")]
    [InlineData("Lung, R", "Diaphragm")]
    [InlineData("Lung, L", "Diaphragm")]
    [InlineData("Lung, R", "Rib 04, R")]
    [InlineData("Lung, L", "Rib 04, L")]
    [InlineData("Lingula of lung, L", "Pericardium")]
    [InlineData("Pericardium", "Diaphragm")]
    [InlineData("Ventricular myocardium, diaphragmatic wall, R", "Pericardium")]
    [InlineData("Liver, segment VI", "Kidney, R")]
    [InlineData("Fossa ovalis", "Interatrial septum")]
    [InlineData("Temporal pole, L", "Sphenoid")]
    [InlineData("Splenic flexure of the colon", "Spleen")]
    [InlineData("Fornix, L", "Corpus callosum")]
    [InlineData("^Hypothalamus, L", "Thalamus, L")]
    public void NeighboursTouchWithoutEnteringEachOther(string one, string other)
    {
        var tree = new RayTree(ShapedBody.Of(other));
        float nearest = ShapedBody.Of(one).Points.Min(point => tree.Nearest(point.Position, 2 * Slack)?.Height ?? float.PositiveInfinity);
        Assert.InRange(nearest, -Slack, Slack);
    }

    [Fact]
    public void TheMembranousUrethraHasRoomBetweenProstateAndBulb()
    {
        var bulb = new RayTree(ShapedBody.Of("Corpus spongiosum of penis"));
        float gap = ShapedBody.Of("Prostate").Points.Min(point => bulb.Nearest(point.Position, 20)?.Height ?? float.PositiveInfinity);
        Assert.InRange(gap, 10, 15);
    }
}
