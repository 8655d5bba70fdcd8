using static Veltis.Timeline.TimelineLinkFunctions;

namespace Tests.Timeline;

public sealed class OlderLinkTests : WorldTest
{
    private const string Script = "{0||e|~000755}";

    /// <summary>
    /// Liver is written as G, which reads back as no scene, and jaw closing gives the same AcQAn as
    /// an empty action, so both are lost on the way back.
    /// </summary>
    [Theory]
    [InlineData("auditory_apparatus", "", "AAcQAn", "auditory_apparatus", NoAction)]
    [InlineData("bone", "action_hip_flexion", "NAcHI_flexionAn", "bone", "action_hip_flexion")]
    [InlineData("tooth_premolar", "action_foot_eversion", "YAcFO_eversionAn", "tooth_premolar", "action_foot_eversion")]
    [InlineData("liver", "action_jaw_closing", "GAcQAn", "", NoAction)]
    public void SceneAndActionComeBackWhereTheyHaveACode(string scene, string action, string codes, string sceneRead, string actionRead)
    {
        Assert.Equal(codes, encodeCurrentScene(scene) + encodeCurrentViewAction(action));
        string link = $"qxpath://0{codes}{encode("Y" + Script)}";
        var read = ReadOlderLink(link)!;
        Assert.Equal(("0", sceneRead, actionRead, "male"), (read.Version, read.Scene, read.Action, read.Gender));
        Assert.Equal($"skeletal 3: {read.View}\n", guiMenu.MakeQuickviewString("skeletal", 3, link));
    }

    [Theory]
    [InlineData("qxpath://0G", "X" + Script, true)]
    [InlineData("qxpath://0Z", "X" + Script, false)]
    [InlineData("qxpath://0G", Script, false)]
    [InlineData("qxpath://0G", "X{0||e|~000755", false)]
    [InlineData("0G", "X" + Script, false)]
    public void OnlyAWholeLinkIsValid(string head, string packed, bool isValid) =>
        Assert.Equal(isValid, checkValidity(head + encode(packed)));

    /// <summary>
    /// Runs are counted as overlapping threes: 102 letters hold 100 of them and list nothing, 103
    /// hold 101 and are listed.
    /// </summary>
    [Theory, InlineData(0, ""), InlineData(102, ""), InlineData(103, "\naaa has value 101")]
    public void RunsThatComeMoreThanAHundredTimesAreListed(int length, string listed)
    {
        analyze(new string('a', length));
        Assert.Equal(listed, Log.Recent.Last().Text);
    }
}
