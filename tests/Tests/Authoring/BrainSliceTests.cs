using Authoring;
using Authoring.Body;
using Authoring.Sections;
using Authoring.Texts;
using Authoring.Views;
using Tests.Body;

namespace Tests.Authoring;

/// <summary>The shipped slices of the head, cut once more from the body as the build left it.</summary>
public sealed class BrainSliceTests
{
    private const string Insula = "Insular lobe";

    /// <summary>In pixels: who touches it no more than this is no neighbour.</summary>
    private const int Corner = 10;

    private static readonly string[] Opercula =
    [
        "Pars orbitalis", "Pars triangularis", "Pars opercularis", "Orbital frontal gyri", "Precentral gyrus", "Postcentral gyrus",
        "Supramarginal gyrus", "Superior temporal gyrus", "Temporal pole",
    ];

    private static readonly Lazy<(BodyToCut Man, TissueTable Tissues, List<Block> Blocks)> Body = new(() =>
    {
        var build = FinishedBody.Build;
        var tissues = new TissueTable(build.ReadTable("sections/matter.tsv"), build.ReadTable("sections/tissues.tsv"));
        var model = new FinishedModel(build);
        var cast = new Cast(model, Array.Empty<string>().ToLookup(id => id));
        return (new BodyToCut(model, cast, tissues, new Lumens(build), "male"), tissues, Block.Read(build.Files("sections", "*.txt")));
    });

    [Theory]
    [InlineData("head_axial")]
    [InlineData("head_axial_2")]
    [InlineData("head_axial_3")]
    [InlineData("head_axial_4")]
    public void TheInsulaLiesInTheLateralSulcusBehindItsOpercula(string key)
    {
        SectionMap map = Cut(key);
        string LabelAt(int pixel) => map.Owner[pixel]?.Cut.Leaf is { Tissue: "brain" } leaf ? leaf.Label : "";
        foreach (string side in (string[])["L", "R"])
        {
            bool[] insula = Masks.Each(pixel => LabelAt(pixel) == $"{Insula}, {side}");
            bool[] around = Masks.Dilated(insula, map.Pixels(1));
            string[] neighbours = [.. Masks.Where(pixel => around[pixel] && !insula[pixel]).CountBy(LabelAt)
                .Where(count => count.Value > Corner).Select(count => count.Key)];
            Assert.Contains(neighbours, label => Opercula.Any(label.StartsWith));
            Assert.All(neighbours.Where(label => label != "" && !label.StartsWith("Cerebrum segment")), label => Assert.Contains(Opercula, label.StartsWith));
        }
    }

    /// <summary>
    /// Furrows may part the core of a gyrus from the rest, but no lobe. Below the corpus callosum each hemisphere has its own, and only the
    /// optic tracts lead from one to the other.
    /// </summary>
    [Theory]
    [InlineData("head_axial", 1)]
    [InlineData("head_axial_2", 1)]
    [InlineData("head_axial_3", 1)]
    [InlineData("head_axial_4", 2)]
    public void TheWhiteMatterOfBothHemispheresHangsTogether(string key, int pieces)
    {
        SectionMap map = Cut(key);
        Matter[] core = [map.Table["white"], map.Table["deep_grey"]];
        float squareCentimetre = map.Pixels(10) * map.Pixels(10);
        bool[] own = Masks.Each(pixel => core.Contains(map.Matter[pixel]) && map.Owner[pixel]?.Cut.Leaf.Label.StartsWith("Optic") != true);
        Assert.Equal(pieces, Masks.Pieces(own).Count(piece => piece.Count > 1.5f * squareCentimetre));
    }

    /// <summary>Also where the plane closes the cistern off from the rest of the fluid.</summary>
    [Fact]
    public void CortexLinesTheCisternBesideTheMidbrain()
    {
        SectionMap map = Cut("head_axial_4");
        bool[] fluid = Masks.Each(pixel => map.Owner[pixel]?.Cut.Leaf.Tissue != "brain");
        foreach (List<int> cistern in Masks.Pieces(fluid).Where(piece => piece.Count > map.Pixels(5) * map.Pixels(5)))
        {
            bool[] around = Masks.Dilated(Masks.Of(cistern), map.Pixels(1));
            Assert.DoesNotContain(Masks.Where(pixel => around[pixel]),
                pixel => map.Owner[pixel]?.Rule.IsCerebrum == true && map.Matter[pixel] == map.Table["white"]);
        }
    }

    [Fact]
    public void NoFluidLiesBetweenThePutamenAndTheWhiteMatter()
    {
        SectionMap map = Cut("head_axial");
        bool[] around = Masks.Dilated(Masks.Each(pixel => map.Owner[pixel]?.Cut.Leaf.Label.StartsWith("Putamen") == true), map.Pixels(3));
        Assert.DoesNotContain(Masks.Where(pixel => around[pixel]), pixel => map.Matter[pixel] == map.Table["csf"]);
    }

    /// <summary>Behind the nose, the palate, the tongue and the epiglottis, and in the larynx.</summary>
    [Fact]
    public void TheThroatIsFullOfAir()
    {
        SectionMap map = Cut("head_sagittal");
        Vector2[] places = [new(-116, 1488), new(-103, 1466), new(-106, 1450), new(-107, 1435), new(-117, 1418)];
        Assert.All(places, place => Assert.Equal("air", InMidline(map, place.X, place.Y)));
    }

    /// <summary>From the midbrain through the aqueduct, the tectum and the cistern to the vermis.</summary>
    [Fact]
    public void TheTectumLiesBetweenAqueductAndCistern()
    {
        SectionMap map = Cut("head_sagittal");
        bool[] isFluid = [.. Enumerable.Range(0, 150).Select(step => InMidline(map, -85 + step / 5f, 1536) == "csf")];
        Assert.Equal([false, true, false, true, false], isFluid.Where((fluid, step) => step == 0 || fluid != isFluid[step - 1]));
    }

    private static string InMidline(SectionMap map, float back, float height) =>
        map.Matter[Masks.PixelAt(map.Plane.ToPixels(WorldFrame.ToWorld(new Vector3(0, back, height))).AsVector2())].Name;

    private static SectionMap Cut(string key)
    {
        (BodyToCut man, TissueTable tissues, List<Block> blocks) = Body.Value;
        Block block = blocks.Single(each => each.Key == key);
        if (block.Kind == "level") block = block.Inheriting(blocks.Single(each => each.Key == "head"), SectionRecipe.Shared);
        SectionPlane plane = SectionRecipe.Read(key, block, man).Plane;
        return new SectionMap(plane, man.CutBy(plane), tissues, default);
    }
}
