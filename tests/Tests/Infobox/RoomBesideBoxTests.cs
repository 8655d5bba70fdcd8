/*
 * Checks that the body and the box share the width of the screen, and that the picture moves just
 * when it should. Each test starts the program for a device and size through StartOn, taps or
 * centres a structure, waits, and compares outlines on the screen before and after. Sides measures
 * all that is visible, Outline a single structure. Several tests ask for exactly equal outlines,
 * so the waits must be long enough for the camera to come to rest.
 */
using Tests.Guided;

namespace Tests.Infobox;

/// <summary>Where the box stands on the body and leaves room beside it.</summary>
public class RoomBesideBoxTests() : InfoBoxTest(start: false)
{
    [Theory]
    [InlineData("IPAD", 820, 1180)]
    [InlineData("IPHONE", 844, 390)]
    public void AViewStaysWholeWhenSomethingInItIsTapped(string device, int width, int height)
    {
        StartOn(device, width, height);
        AndroidShareLinkHandler.Required.handleSharedLinkReceived("qxpath://open?i=qv_heart_from_the_front");
        Seconds(2);
        var (left, right) = Sides();
        Assert.InRange(left, 0, right);

        // The tap goes to a structure that is visible in the view, so the box opens beside a
        // picture that has to make room.
        Tap(UtilityFunctions.getID(Leaves.First(leaf => Looks.IsVisible(leaf) && leaf.Name.StartsWith("Right atrium"))));
        Seconds(1);
        Rect room = ShippedTourTests.FreeRoom(below: false);
        var (leftBeside, rightBeside) = Sides();
        Assert.True(leftBeside >= room.X && rightBeside <= room.Max.X, $"{leftBeside} to {rightBeside} in {room}");

        Tap(null);
        Seconds(1);
        // Once the selection is gone the view returns to exactly the place it had before.
        Assert.Equal((left, right), Sides());
    }

    [Theory]
    [InlineData("IPAD", 820, 1180)]
    [InlineData("IPHONE", 844, 390)]
    public void CloseToTheBodyWhatIsTappedStaysInThePicture(string device, int width, int height)
    {
        StartOn(device, width, height);
        var (orbit, tibia) = (ObjectInspectionCamera.Required, Structure(TibiaRight));
        // The camera turns round a point 0.15 to the side of the bone from a distance of 1.2, so
        // the bone is near but not in the middle.
        Vector3 beside = VisibilityFunctions.BoundsOf(tibia).Center + new Vector3(0.15f, 0, 0);
        orbit.UpdateCamera(orbit.Pose with { Pivot = orbit.ToRigSpace(beside), Distance = 1.2f });
        Frames();
        Vector2 place = Outline(tibia).Center;
        InfoBox.Required.StartTask(TapIn(place));
        Seconds(1);
        Assert.True(InfoBoxPositioner.Required.IsInSight);
        // Sideways the bone may shift by no more than a pixel while the box opens; its height on
        // the screen is not compared.
        Assert.Equal(place.X, Outline(tibia).Center.X, 1f);
    }

    [Theory]
    [InlineData("IPAD", 820, 1180)]
    [InlineData("IPHONE", 844, 390)]
    [InlineData("IPAD", 1280, 800)]
    public void WhatADoubleTapBringsCloseFitsBesideTheBox(string device, int width, int height)
    {
        const string frontalBone = "400002";
        StartOn(device, width, height);
        Tap(frontalBone);
        CameraFunctions.Required.CenterOnStructure(Structure(frontalBone));
        // Camera and box both move after the centring, and the outline counts once they have
        // stopped.
        Seconds(3);
        Rect bone = Outline(Structure(frontalBone)), room = ShippedTourTests.FreeRoom(below: false);
        Assert.True(bone.X >= room.X && bone.Max.X <= room.Max.X, $"{bone} in {room}");
    }

    [Theory]
    [InlineData("IPAD", 820, 1180)]
    [InlineData("IPHONE", 844, 390)]
    [InlineData("IPHONE", 390, 844)]
    public void WhoeverDissectsFindsTheNextLayerUnderTheFinger(string device, int width, int height)
    {
        StartOn(device, width, height);
        Rect before = Outline(Structure(FibulaLeft));
        Main_QX.Required.MultiHideMode = true;
        Seconds(1);
        Rect ready = Outline(Structure(FibulaLeft));
        // The picture moves as soon as the mode is switched on. That is what lets the first tap
        // open the box below without shifting anything under the finger.
        Assert.NotEqual(before, ready);

        Tap(TibiaLeft);
        Seconds(1);
        Assert.True(InfoBoxPositioner.Required.IsInSight);
        Assert.Equal(ready, Outline(Structure(FibulaLeft)));

        Selecting.deselectAll();
        Main_QX.Required.MultiHideMode = false;
        Seconds(1);
        // Leaving the mode with nothing selected takes the picture back to where it began.
        Assert.Equal(before, Outline(Structure(FibulaLeft)));
    }

    [Theory]
    [InlineData("IPAD", 1440, 900)]
    [InlineData("IPHONE", 844, 390)]
    [InlineData("IPHONE", 390, 844)]
    public void WhereverTheStripOfABoxThatIsAsideIsPressedTheBoxComesBack(string device, int width, int height)
    {
        StartOn(device, width, height);
        if (device == "IPHONE" && width > height) Screen.Set(width, height, insets: new(47, 21, 47, 0));
        Seconds(1);
        Describe(TibiaLeft);
        // Fractions of the strip that still shows: across from the card's left edge to the
        // screen's right edge, up from its bottom to its top. With the card at 1200 on a screen
        // 1440 wide, 0.2 gives 1248.
        foreach (var (across, up) in ((float, float)[])[(0.2f, 0.1f), (0.8f, 0.3f), (0.2f, 0.5f), (0.9f, 0.7f), (0.5f, 0.95f)])
        {
            // The press at the end of the last round brought the box back, so each round puts it
            // aside again.
            Use("TopHeader");
            Assert.True(Positioner.IsAside);
            var card = Card.Rect.ScreenArea;
            Click(new Vector2(float.Lerp(card.Min.X, Screen.Width, across), float.Lerp(card.Min.Y, card.Max.Y, up)));
            Settle();
            // The press is used up by the return: it opens no names, and the structure stays
            // selected and shown.
            Assert.Equal((false, false, "Tibia (shinbone), L"), (Positioner.IsAside, Names.IsOpen(), Names.primaryText.Text));
            Assert.True(Looks.IsShown(Structure(TibiaLeft)));
        }
    }

    [Theory]
    [InlineData("IPAD", 820, 1180)]
    [InlineData("IPHONE", 390, 844)]
    [InlineData("IPAD", 1280, 800)]
    public void CloseToSomethingTheBodyStaysWhereItIsDissectedEvenWhenTheBoxGoes(string device, int width, int height)
    {
        StartOn(device, width, height);
        DissectClose();
        Rect ready = Outline(Structure(FibulaLeft));
        Tap(null);
        Seconds(1);
        Assert.False(InfoBoxPositioner.Required.IsInSight);
        // Close up, the picture keeps its place while the mode lasts, even though the box has
        // left.
        Assert.Equal(ready, Outline(Structure(FibulaLeft)));
    }

    [Fact]
    public void AfterSomethingWasDissectedCloseTheNextBoxPushesNothingAway()
    {
        StartOn("IPAD", 1280, 800);
        DissectClose();
        Tap(null);
        Seconds(1);
        Main_QX.Required.MultiHideMode = false;
        Seconds(1);
        // Measured after both the box and the mode have gone, so the next box is the only thing
        // that could move the picture.
        Rect alone = Outline(Structure(FibulaLeft));
        Tap(TibiaRight);
        Seconds(1);
        Assert.Equal(alone, Outline(Structure(FibulaLeft)));
    }

    /// <summary>
    /// Centres first and switches the mode on two seconds later, so that the mode begins with the
    /// camera already close.
    /// </summary>
    private static void DissectClose()
    {
        Tap(TibiaLeft);
        CameraFunctions.Required.CenterOnStructure(Structure(TibiaLeft));
        Seconds(2);
        Main_QX.Required.MultiHideMode = true;
        Seconds(1);
    }

    /// <summary>The box learns of the place in the very frame in which the structure is selected.</summary>
    private static IEnumerator<Wait> TapIn(Vector2 place)
    {
        yield return Wait.NextFrame;
        // The click brings the place and the selection brings the structure, so the click is
        // raised first.
        Controls.OnClick.Raise(place);
        Tap(TibiaRight);
    }

    private static void StartOn(string device, int width, int height)
    {
        // Device and screen size must be set before Start, because the program is started for
        // them.
        Host.Options = new() { Device = device };
        Screen.Set(width, height);
        Start();
        Seconds(1);
    }

    /// <summary>How far to the left and to the right anything is shown.</summary>
    private static (float Left, float Right) Sides()
    {
        // Needs at least one visible leaf, as Min and Max throw on an empty sequence.
        Rect[] shown = [.. Leaves.Where(Looks.IsVisible).Select(Outline)];
        return (shown.Min(area => area.X), shown.Max(area => area.Max.X));
    }
}
