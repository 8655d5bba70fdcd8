/*
 * Checks that the script GenerateTimeline writes for a picture brings that picture back when it is
 * played. Two tests use chosen scripts and structures; the third wanders at random from a seed,
 * under several cultures, and compares picture, eye and text after each return.
 */
using System.Globalization;

namespace Tests.Timeline;

public sealed class CaptureTests : TimelineTest
{
    [Theory]
    [InlineData("{0||e|~000755}{0||t|~001160}{0||s|~000925}{0||s|~000923}")]
    [InlineData("{0||e|~001160}{0||s|~001160}")]
    [InlineData("{0||e|~301849}")]
    [InlineData("{0||e|~488004}")]
    public void WholeGroupsAreWrittenOnceAndTheOtherSexNotAtAll(string actions)
    {
        Player.initTimeline(Front + actions);
        Assert.Equal("{0|1|c|0|0|0|0|0|57}" + actions, TimelineLinkFunctions.GenerateTimeline());
    }

    [Fact]
    public void AHeartWithOneVentricleOpenedComesBackOpened()
    {
        const string heart = "000651", ventricleWall = "440001";
        Player.initTimeline($"{{0||e|~{heart}}}");
        // The script can no longer describe the heart by its group alone; the one hidden wall has
        // to survive the replay.
        Visibility.hideObjectByID(ventricleWall);
        string[] picture = OnScreen();
        Player.initTimeline(TimelineLinkFunctions.GenerateTimeline());
        AssertOnScreen(picture, "played back");
    }

    [Theory]
    [InlineData(1, "en-US")]
    [InlineData(2, "de-DE")]
    [InlineData(3, "fr-FR")]
    [InlineData(4, "sv-SE")]
    [InlineData(5, "tr-TR")]
    [InlineData(6, "ar-SA")]
    public void WhateverTheUserReachesComesBackAsTheSamePictureAndTheSameText(int seed, string language)
    {
        CultureInfo former = CultureInfo.CurrentCulture;
        // Cultures write numbers differently, de-DE with a decimal comma for example, and the
        // script must not follow them. The former culture is restored even when a round fails.
        CultureInfo.CurrentCulture = new(language);
        try
        {
            var random = new Random(seed);
            Commands.showAll();
            for (int round = 0; round < 25; round++)
                WanderAndComeBack(random);
        }
        finally
        {
            CultureInfo.CurrentCulture = former;
        }
    }

    private static void WanderAndComeBack(Random random)
    {
        float Any(float most) => (random.NextSingle() * 2 - 1) * most;
        // Joining the lazy sequence is what carries out the four deeds, so they are done before
        // the camera is placed and the picture taken.
        string deeds = string.Join(", ", Enumerable.Range(0, 4).Select(_ => DoSomething(random)));
        Orbit.UpdateCamera(Any(14), new(Any(2), Any(4), Any(1)), Any(360), Any(360));
        var (picture, eye, text) = (OnScreen(), Orbit.Object.Position, TimelineLinkFunctions.GenerateTimeline());

        // Another view is played in between, so that the comparison cannot succeed just because
        // nothing had changed.
        Player.initTimeline(Front + "{0||e|~001583}{0||s|~001583}");
        Open(text);
        Until(() => !CameraFunctions.Required.animating);

        AssertOnScreen(picture, deeds);
        // The eye may be off by 0.02, but the script captured again must be equal to the letter.
        Assert.Equal(0, Vector3.Distance(eye, Orbit.Object.Position), 0.02);
        Assert.Equal(text, TimelineLinkFunctions.GenerateTimeline());
    }
}
