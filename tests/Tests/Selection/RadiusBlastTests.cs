using Tests.Guided;
using Tests.Timeline;

namespace Tests.Selection;

public class RadiusBlastTests : ProgramTest
{
    private const string Esophagus = "001248", Trachea = "001379", Stomach = "001259", Aorta = "000347", Sternocleidomastoid = "400627",
        Clavicle = "400230";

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
    [InlineData(FemurFemale, "301807", Stomach)] // its neighbours outright, here the ligaments of the knee
    [InlineData("400140", "400139", Stomach)] // the rest of its group
    [InlineData(Esophagus, Trachea, "484006")] // the first level that has something near
    [InlineData(Sternocleidomastoid, Clavicle, Trachea)] // a muscle on its bones
    [InlineData("310008", "310023", Clavicle)] // skin within the rest of the skin, here that of the back
    [InlineData("310080", "310017", Clavicle)] // and a nail too
    [InlineData("001160", "001191", "450001")] // a part of the skeleton within the whole of it
    [InlineData("001363", "001160", "450001")] // a whole system, too
    [InlineData("488004", "450001", Stomach)] // a gland in the organ that it lies in
    [InlineData("488015", "001555", Stomach)] // or on
    [InlineData("465096", Stomach, "450001")] // lymph nodes at the organ that they drain
    [InlineData("440238", "450001", Stomach)] // an artery at the organ that it supplies
    [InlineData("000066", "440419", "450001")] // a vessel with those in which it goes on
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

    /// <summary>Of whatever the menu's search can open, in both sexes.</summary>
    [Theory]
    [InlineData(GenderController.Female)]
    [InlineData(GenderController.Male)]
    public void NothingIsOpenedFloatingInTheAir(string sex)
    {
        const int FewestNeighbours = 2;
        Gender.setGender(sex);
        Seconds(1);
        SceneObject[] seen = [.. Leaves.Where(leaf => !Gender.IsObjectsGenderMismatchedWithCurrentGender(UtilityFunctions.getID(leaf)))];
        List<string> floating = [];
        foreach (string id in StructureManager.GetAllStructureIDs())
        {
            if (StructureManager.structureList[id].fields.scene != "" || RadiusBlaster.ParentSearchException(id)) continue;
            if (Gender.SexToShow(id) is var own && own != "" && own != sex) continue;
            guiMenu.Required.CompleteStructuresViewStuff(id, frame: _ => { });
            SceneObject structure = Structure(id);
            SceneObject[] around = Array.FindAll(seen, leaf => Looks.IsVisible(leaf) && !leaf.IsWithin(structure));
            bool tellsWhere = around.Any(leaf => RadiusBlaster.IsSkin(leaf) || leaf.Get<Renderer>()!.Look.Name == "bone");
            if (around.Length < FewestNeighbours || !tellsWhere) floating.Add($"{id} {structure.Name}: {around.Length}");
        }
        Assert.True(floating.Count == 0, string.Join('\n', floating));
    }

    /// <summary>One structure in so many, of all kinds: each costs as much as a user's click.</summary>
    [Theory]
    [InlineData(GenderController.Female)]
    [InlineData(GenderController.Male)]
    public void WhatTheMenuOpensIsInSightAndUncovered(string sex)
    {
        const int OneIn = 10;
        const float LeastUncovered = 0.3f;
        Gender.setGender(sex);
        Seconds(1);
        CameraFunctions.Required.defaultDuration = 0;
        List<string> faults = [];
        foreach (string id in StructureManager.GetAllStructureIDs().Where((_, index) => index % OneIn == 0))
        {
            if (StructureManager.structureList[id].fields.scene != "" || (Gender.SexToShow(id) is var own && own != "" && own != sex)) continue;
            new StructureContent("", id).OnClick();
            Rect room = ShippedTourTests.FreeRoom(below: false);
            var opened = AuthoredSubject.Selected();
            string name = StructureManager.GetStructureName(id) ?? id;
            if (!room.Contains(opened.Outline.Center)) faults.Add($"{id} {name} is out of sight");
            if (opened.Uncovered < LeastUncovered) faults.Add($"{id} {name}: only {opened.Uncovered:P0} can be seen");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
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
