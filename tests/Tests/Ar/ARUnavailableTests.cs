/*
 * Checks the mode without entering a pretended room: it can't be switched on, yet placements in
 * scripts are parsed, saved and dropped again. The constructor starts the program for each test,
 * and Open runs a script and waits for its view to settle.
 */
using Tests.Toolbar;

namespace Tests.Ar;

/// <summary>As the program ships: no platform offers a camera yet, but placements are already read and kept.</summary>
public sealed class ARUnavailableTests : BarTest
{
    private const string Placing = "{0||arconfig|0|1.5|2|0|0|0|0.01}", View = "{0|1|c|0|0|0|0|0|40}{0||e|~000755}";

    public ARUnavailableTests() => StartOn();

    private static ARModeController Mode => ARModeController.Required;

    [Fact]
    public void AsShippedNothingOfItIsSeenAndNothingSwitchesItOn()
    {
        int mask = ObjectInspectionCamera.Required.MainCamera.CullingMask;
        Tap(TibiaLeft);
        Mode.ChangeARMode(true);
        Seconds(1);
        Assert.False(Shows("AR Mode") || Shows("Reposition") || ContentModes.Has(ModeTraits.Augmented));
        Assert.Equal((0, mask), (ARButtonsControl.Required.Data.CurrentHeight, ObjectInspectionCamera.Required.MainCamera.CullingMask));
    }

    [Fact]
    public void APlacementOutlastsSavingAndAChangeOfSexButNotTheNextView()
    {
        Open(View + Placing);
        guiMenu.Required.genderButton();
        Seconds(1.5f);
        // Saved before the plain view opens, because that view drops the placement; opening the
        // saved script has to bring it back unchanged.
        string saved = TimelineLinkFunctions.GenerateRestingTimeline();
        Open(View);
        Assert.DoesNotContain(TimelineLinkFunctions.Capture(), action => action.Command == TimelineCommand.ArConfig);

        Open(saved);
        Assert.Equal(Placing, Mode.GetLastConfigString());
        Assert.Equal(0.01f, Mode.GetTargetConfig().GetScale().X);
    }

    /// <summary>
    /// Six values, eight values or one that is no number leave nothing behind. With ten, the first
    /// seven are kept and the rest, even an x, are ignored as no shadow is asked for. The small
    /// scale is written back without an exponent.
    /// </summary>
    [Theory]
    [InlineData("1|2|3|4|5|6", "")]
    [InlineData("1|2|3|4|5|6|7|8", "")]
    [InlineData("1|2|x|4|5|6|7", "")]
    [InlineData("1|2|3|4|5|6|0.00001|8|9|x", "{0||arconfig|1|2|3|4|5|6|0.00001}")]
    public void ValuesAreTakenWholeOrNotAtAll(string values, string kept)
    {
        Mode.UpdateConfigValues(values, addShadow: false);
        Assert.Equal(kept, Mode.GetLastConfigString());
    }

    [Fact]
    public void TheListOfSessionsMakesOnlyTheRowsInViewAndEachAddressOnce()
    {
        var screen = Templates.Instantiate(ARSharedSessionSearchScreen.Path, ARButton.Required.Object)!.Get<ARSharedSessionSearchScreen>()!;
        screen.Open();
        // Halving the index gives each of 50 names twice, so 100 entries have to shrink to 50
        // results.
        screen.PopulateResults(Enumerable.Range(0, 100).Select(i => $"device {i / 2}"));
        Seconds(0.6f);
        Assert.Equal(50, screen.Results.Count);
        Assert.True(Shows("device 1") && screen.Results.Rows.Count < 20);
    }

    private static void Open(string script)
    {
        guiMenu.Required.ConvertAndRunCustomView(new("View", script, 0, "", ""));
        Seconds(1.5f);
    }
}
