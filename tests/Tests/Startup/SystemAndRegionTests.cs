/*
 * These tests switch body systems on and off, over the whole body or in one region, and check what
 * is visible and what status is reported. A status of 1 means on, -1 means off, and 0 stands for a
 * mixture or for something the body does not have. The rest checks which icon belongs to a system,
 * a combination of systems or a close-up scene.
 */
namespace Tests.Startup;

public sealed class SystemAndRegionTests : ProgramTest
{
    /// <summary>
    /// Two tests loop over this list, so a system that is missing from it is covered by neither.
    /// </summary>
    private static readonly string[] SystemKeys =
        ["skeletal", "ligaments", "arteries", "veins", "respiratory", "nervous", "muscular",
         "digestive", "urogenital", "lymphatic", "endocrine", "integumentary"];

    private static SystemAndRegionManager Systems => SystemAndRegionManager.Required;

    [Theory]
    [InlineData("female")]
    [InlineData("male")]
    public void EverySystemSwitchesFullyOnAndOffAndHasAnIcon(string sex)
    {
        Gender.setGender(sex);
        Visibility.hideAllSystems();
        foreach (string system in SystemKeys)
        {
            Systems.TurnSystemOn(system, "full_body");
            // The name of the system stands on both sides so that a failure tells which one it
            // was.
            Assert.Equal((system, 1), (system, Systems.GetSystemStatus(system, "full_body")));
            Systems.TurnSystemOff(system, "full_body");
            Assert.Equal((system, -1), (system, Systems.GetSystemStatus(system, "full_body")));
            Assert.NotNull(Systems.GetSpriteForSystem(system, sex));
        }
        // Each system was switched on and off again from an empty screen, so a leaf that is still
        // visible was brought by a system that did not take it away.
        Assert.DoesNotContain(Leaves, Looks.IsVisible);
    }

    [Fact]
    public void ARegionSwitchesAloneInOneStepOfTheHistory()
    {
        Systems.TurnSystemOff("skeletal", "leg_l");

        Assert.Equal((true, false), (Looks.IsHidden(Structure(TibiaLeft)), Looks.IsHidden(Structure(TibiaRight))));
        // With the left leg off and the head still on, the whole body is neither on nor off and
        // reports 0.
        Assert.Equal([-1, 1, 0], new[] { "leg_l", "headneck", "full_body" }.Select(region => Systems.GetSystemStatus("skeletal", region)));

        // One Undo has to bring the full status back, which shows that the switch took a single
        // step.
        HistoryManager.Required.Undo();
        Frames(2);
        Assert.Equal(1, Systems.GetSystemStatus("skeletal", "full_body"));
    }

    /// <summary>Some muscles and organs always show whole: a share of one in a region would bring the rest from outside it.</summary>
    [Fact]
    public void ASystemSwitchedOnInARegionBringsNothingFromElsewhere()
    {
        // The full body is left out because nothing lies outside it.
        foreach (string region in RegionSelector.Regions.Except([SystemAndRegionManager.FullBody]))
        {
            foreach (string system in SystemKeys)
            {
                // Without this, leaves from the previous pair would count as coming from
                // elsewhere.
                Visibility.hideAllSystems();
                Systems.TurnSystemOn(system, region);
                // What is visible, less what the system holds in this region, should be nothing.
                // The names are joined so that a failure lists the strays.
                var elsewhere = Leaves.Where(Looks.IsVisible).Except(Systems.GetObjects(system, region)).Select(leaf => leaf.Name);
                Assert.Equal((system, region, ""), (system, region, string.Join(", ", elsewhere)));
            }
        }
    }

    [Fact]
    public void TheHeartStaysWhileEitherKindOfVesselShowsInTheThorax()
    {
        var atrium = Structure("000705");
        Systems.TurnSystemOn("arteries", "full_body");
        Systems.TurnSystemOn("veins", "full_body");

        // The veins are still on and keep the atrium shown. It goes when they are switched off
        // too.
        Systems.TurnSystemOff("arteries", "full_body");
        Assert.True(Looks.IsShown(atrium));
        Systems.TurnSystemOff("veins", "full_body");
        Assert.True(Looks.IsHidden(atrium));
    }

    [Fact]
    public void WhatTheBodyLacksIsEmptyAndNotApplicable()
    {
        // Switching on an unknown system is accepted without effect, and its status is the same 0
        // that a mixture gives.
        Systems.TurnSystemOn("plumbing", "thorax");

        Assert.Equal(0, Systems.GetSystemStatus("plumbing", "thorax"));
        Assert.True(Systems.DoesRegionIgnoreSystem("leg_l", "respiratory"));
        Assert.False(Systems.DoesRegionIgnoreSystem("thorax", "respiratory"));
        Assert.Equal(["integumentary"], Systems.GetSystemsForObject(Structure("020329_001")));
    }

    /// <summary>
    /// A text may name several systems joined by bars. Arteries with veins share one icon, veins
    /// alone have another, and the urogenital icon depends on the sex that is passed.
    /// </summary>
    [Theory]
    [InlineData("skeletal|ligaments", "skeletal")]
    [InlineData("arteries|veins", "circulatory")]
    [InlineData("veins", "veins_content_search")]
    [InlineData("urogenital|endocrine", "urogenital_male")]
    public void ASystemTextGivesItsIcon(string system, string icon) => Assert.Equal(icon, Systems.GetSpriteForSystem(system, "male")?.Name);

    [Fact]
    public void EveryCloseUpHasAnIconAndAJawCountsAsBone()
    {
        Assert.All(Models.CloseUps, scene => Assert.NotNull(Sprite.Load(SystemIcons.ForCloseUp(scene))));
        // A scene without an icon gives null and does not throw.
        Assert.Equal(("skeletal", null), (Systems.GetSpriteForScene("dental_arches")?.Name, Systems.GetSpriteForScene("nowhere")));
    }
}
