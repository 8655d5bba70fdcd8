/*
 * Checks how structures are found by id, by picking colour and by group, in the body and in an
 * extra scene laid over it. The first two tests read the tables of the loaded body. The others
 * build an ExtraScene, give its objects the names and layers in question and call Register, which
 * makes them known to the index. Then they ask the index, the layers or the glass body for the
 * outcome.
 */
namespace Tests.Startup;

public sealed class ObjectIndexTests : ProgramTest
{
    private static XMLFunctions Index => XMLFunctions.Required;

    [Fact]
    public void EveryStructureHasAPickingColourOfItsOwnCountedInTheOrderOfTheTree()
    {
        var leaves = Leaves.ToArray();
        Assert.Equal(leaves, Selecting.SecretColorToStructure.Values);
        // The colours count in base 51 with steps of 5, red first, and the leaf at index 0 has the
        // number 1. Index 50 is number 51, which carries over to (0, 5, 0), and index 2600 is
        // number 2601 = 51 * 51, which carries over to (0, 0, 5).
        Assert.Same(leaves[0], Selecting.SecretColorToStructure[new(5, 0, 0)]);
        Assert.Same(leaves[50], Selecting.SecretColorToStructure[new(0, 5, 0)]);
        Assert.Same(leaves[2600], Selecting.SecretColorToStructure[new(0, 0, 5)]);
        // Each channel goes to the nearest multiple of 5, so a colour that was read back slightly
        // off still finds its structure.
        Assert.Equal(new(5, 250, 255), PickingColor.Quantise(new(7, 248, 255)));
    }

    [Fact]
    public void TheBodyHasEveryNameOfTheGroupingTables()
    {
        var (body, extra) = (GroupingTables.Body, GroupingTables.Extra);
        // Fills the systems' array, whose length is checked below.
        Visibility.establishSystemsArray();

        Assert.Equal((43, 14, 158),
            (Index.Body.ExceptionGroups.Count, Index.Body.ExceptionLists.Count, Index.Body.ExceptionLists.Sum(list => list.exceptions.Count)));
        Assert.Equal((14, 11), (SystemLoader.Required.DuplicateStructures.Count, Visibility.systemsArray.Length));
        Assert.Equal((33, 3), (extra.ExceptionGroups.Count, extra.ExceptionLists.Count));
        // Both sides are sorted, so only the names have to agree and not their order in the tree.
        Assert.Equal(body.SystemRoots.Order(), World.Find("component")!.Children.Select(system => system.Name).Order());
    }

    [Fact]
    public void AnExtraSceneIsFoundFirstAndLeavesNothingBehind()
    {
        var bodyTibia = Structure(TibiaLeft);
        int bodyRenderers = Main_QX.Required.AllRenderers.Length;
        var scene = new ExtraScene();
        scene.Group("Empty#~1");
        // This is deliberately an id that the body has too, to show which of the two is found.
        var tibia = scene.Leaf($"Tibia#~{TibiaLeft}");
        var lens = scene.Leaf("Lens#~2", tibia, new Look("Glass") { Color = Color.White.WithAlpha(0.4f) });
        scene.Leaf("Stand#~3").Layer = BodyLayers.Scenery;
        var jaw = scene.Group("Mandible#dummy~001088_coronal");
        scene.Leaf("Chin#~4", jaw);
        scene.Register();

        Assert.Same(tibia, Index.Find(TibiaLeft));
        // An object on the scenery layer gets no entry in the index, though its renderer still
        // counts among the four below.
        Assert.Null(Index.Find("3"));
        // The numbering goes on after the body's colours, so that a picked colour cannot mean a
        // structure of both.
        Assert.Equal(PickingColor.Numbered(Index.Body.ColorCount + 2), tibia.Get<Renderer>()!.PickColor);
        Assert.Same(lens, Selecting.ExtraSecretColorToStructure[PickingColor.Quantise(lens.Get<Renderer>()!.PickColor!.Value)]);
        Assert.Equal(["2"], Index.extraTransparentHash);
        Assert.Equal([jaw], Index.extraExceptionObjects);
        // The four are Tibia, Lens, Stand and Chin. The body's renderers are left out while the
        // extra scene is there.
        Assert.Equal(4, Main_QX.Required.AllRenderers.Length);
        Assert.Same(scene.Root, UtilityFunctions.findSystem(lens));

        Index.destroyExtraObjects();

        Assert.Same(bodyTibia, Index.Find(TibiaLeft));
        Assert.Equal(bodyRenderers, Main_QX.Required.AllRenderers.Length);
        Assert.Empty(Index.extraTransparentHash);
        Assert.Empty(Selecting.ExtraSecretColorToStructure);
    }

    [Fact]
    public void APlainIdFindsItsCopyOnlyWhileTheDentalSceneIsLoaded()
    {
        var scene = new ExtraScene();
        var tooth = scene.Leaf("Tooth#~9_dental");
        scene.Register();
        Assert.Null(Index.GetSceneObjectFromHash("9"));

        // The scene's name is set only after Register, so the suffix must be considered when an id
        // is looked up and not when the scene is taken in.
        guiMenu.Required.currExtraScene = "dental_anatomy";

        Assert.Same(tooth, Index.GetSceneObjectFromHash("9"));
        Assert.Equal("9", guiMenu.Required.ConvertSpecialIDToNormal("9_dental"));
    }

    [Fact]
    public void ATagDirectlyAfterTheSignGivesAnObjectAndAllBelowItToOneSex()
    {
        var scene = new ExtraScene();
        var group = scene.Group("Organs#Female dummy~1");
        SceneObject[] objects = [scene.Leaf("Part#~2", group), scene.Leaf("Vein#veinmale~3"), scene.Leaf("Half#dummy Female~4")];
        scene.Register();

        // Part has no tag and takes layer 11 from the group above it, and Vein gets 10 from its
        // own tag. In Half the word Female comes only after dummy, so it has no effect and the
        // layer stays 0.
        Assert.Equal([11, 10, 0], objects.Select(obj => obj.Layer));
    }

    [Fact]
    public void TheGlassBodyFollowsTheSexAndALaterFadeWins()
    {
        var scene = new ExtraScene();
        var (male, female) = (scene.Leaf("Male skin"), scene.Leaf("Female skin"));
        var glass = scene.Root.Add(new SceneParent { maleSkin = male, femaleSkin = female });
        Frames();
        Gender.setGender("male", skipGenderTimelineSwitch: true);
        Assert.Equal((true, false), (male.ActiveSelf, female.ActiveSelf));

        glass.StartAnimateGlassBodyOut();
        Seconds(0.5f);
        // Half a second takes the glass from 150 to about 75 of 255, so a whole fade lasts about a
        // second.
        Assert.Equal(75f / 255, male.Get<Renderer>()!.Tint.A, 0.02f);
        // The fade out is still running here. If it were not given up, it would end later and
        // leave the skin hidden in spite of this call.
        glass.StartAnimateGlassBodyIn(0.2f);
        Seconds(1.5f);
        Assert.Equal((true, 150f / 255), (male.ActiveSelf, male.Get<Renderer>()!.Tint.A));

        glass.StartAnimateGlassBodyOut();
        Seconds(1.2f);
        // The glass has faded out completely by now, and a change of sex must not bring the other
        // skin into view.
        Gender.setGender("female", skipGenderTimelineSwitch: true);
        Assert.Equal((false, false), (male.ActiveSelf, female.ActiveSelf));
    }
}
