namespace Tests.Selection;

public class RadiusBlastTests : ProgramTest
{
    private const string Esophagus = "001248", Trachea = "001379", Stomach = "001259", Aorta = "000347", Carpals = "400236",
        Sternocleidomastoid = "400627", Clavicle = "400230", Eyeball = "450215", FrontalBone = "400002";

    [Fact]
    public void TheTablesAreWholeAndKeepToOneSideAndSex()
    {
        Assert.True(RadiusBlaster.radiusBlastDict.Count > 50 && RadiusBlaster.radiusBlastAutoOnDict.Count > 90);
        Assert.All(RadiusBlaster.radiusBlastDict.SelectMany(row => row).Concat(RadiusBlaster.radiusBlastAutoOnDict.Values),
            ids => Assert.NotEmpty(ids.Select(Structure).ToArray()));
        Assert.Equal(["000909", "000923", "000922", "000917", "301807", "301806", "301818"],
            RadiusBlaster.radiusBlastAutoOnDict[FemurFemale]);
    }

    [Theory]
    [InlineData(FemurFemale, TibiaLeft, TibiaRight)] // its neighbours outright
    [InlineData(Carpals, "400251", "000795")] // the rest of its group
    [InlineData(Esophagus, Trachea, Aorta)] // the first level that has something near
    [InlineData(Sternocleidomastoid, Clavicle, Carpals)] // the bones at its far ends
    [InlineData(Eyeball, FrontalBone, Clavicle)] // and those around what lies within its own kind
    [InlineData("310008", "310023", Clavicle)] // skin within the rest of the skin, here that of the back
    [InlineData("310080", "310017", Clavicle)] // and a nail too
    [InlineData("001160", "001161", "001191")] // too large for any
    public void AStructureOpenedByItselfComesWithItsSetting(string id, string shown, string hidden)
    {
        guiMenu.Required.DoStructureViewStuff(id);
        Seconds(1.5f);
        Visibility.hideAllSystems();
        HistoryManager.Required.GoToCurrentAction();

        Assert.Contains(LeavesOf(shown), Looks.IsVisible);
        Assert.DoesNotContain(LeavesOf(hidden), Looks.IsVisible);
        Assert.Empty(Complaints);
    }

    [Fact]
    public void EachBlastGoesALevelFurtherStaysNearAndCanBeUndone()
    {
        Assert.Equal("", RadiusBlaster.RadiusBlast(skipHistory: false));
        guiMenu.Required.DoStructureViewStuff(Esophagus);
        Seconds(1.5f);

        Assert.Contains(Aorta, RadiusBlaster.RadiusBlast(skipHistory: false).Split('|'));
        Seconds(0.5f);
        Press(Key.Z);
        Seconds(0.5f);
        Assert.False(Looks.IsVisible(Structure(Aorta)));

        RadiusBlaster.ResetRadiusBlast();
        int blasts = 0;
        while (RadiusBlaster.RadiusBlastOnObject(Structure(Esophagus), skipHistory: true) != "") Assert.True(++blasts < 8);
        Assert.False(RadiusBlaster.HasRadiusBlastAvailable(Structure(Esophagus)));
        Assert.DoesNotContain(LeavesOf(Stomach), Looks.IsVisible);
    }
}
