namespace Tests.Search;

/// <summary>Whoever opens a structure from the menu's search also sees where it lies.</summary>
public class VantageTests : ProgramTest
{
    private const string HemiazygosVein = "440527", InferiorVenaCava = "000405", AcetabularLabrum = "400379", Ilium = "301818",
        SesamoidOfBigToe = "400450", DiscT5T6 = "400131", VertebraT6 = "400120", Stapes = "450258",
        NasalBone = "400016", Maxilla = "400011", LipsAndLids = "310064", Face = "020330_001";

    [Theory]
    [InlineData(HemiazygosVein, InferiorVenaCava, true)] // a vessel as a whole, and not only the piece that covers
    [InlineData(AcetabularLabrum, Ilium, false)] // the bone that it lies on stays
    [InlineData(NasalBone, Maxilla, false)] // nor does a neighbour that only overlaps its edge fade
    [InlineData(DiscT5T6, VertebraT6, false)] // without which the spine has a gap
    [InlineData(LipsAndLids, Face, false)] // which an eyelash over a lid would take along
    public void WhatCoversItFadesWithoutLeavingStumps(string id, string other, bool fades)
    {
        Open(id);

        Assert.All(LeavesOf(other), leaf => Assert.Equal(fades, Looks.IsFaded(leaf)));
    }

    [Fact]
    public void WhatLiesUnderTheFootIsSeenFromBelow()
    {
        Open(SesamoidOfBigToe);

        Assert.True(CameraFunctions.Required.Destination.Y < -30);
    }

    [Fact]
    public void EvenTheSmallestBoneIsBroughtNearEnoughToBeSeen()
    {
        Open(Stapes);

        Assert.True(Outline(Structure(Stapes)).Width > Screen.Height / 25);
    }

    private static void Open(string id)
    {
        new StructureContent("", id).OnClick();
        Seconds(1.5f);
    }
}
