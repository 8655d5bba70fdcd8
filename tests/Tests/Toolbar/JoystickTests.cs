/*
 * Drives the on-screen stick, its arrows and its zoom slider and checks how the inspection camera
 * answers. The constructor starts with the stick off and turns it on through its preference; the
 * tests then compare camera values across a fixed number of frames.
 */
namespace Tests.Toolbar;

public sealed class JoystickTests : BarTest
{
    public JoystickTests()
    {
        StartOn();
        Assert.False(Stick.Enabled);
        Preferences.SetInt(Joystick.PreferenceKey, 1);
        Frames(2);
    }

    private static Joystick Stick => Joystick.Required;
    private static ObjectInspectionCamera Orbit => ObjectInspectionCamera.Required;

    [Fact]
    public void TheKnobSetsARateThatItsReachLimits()
    {
        var knob = UiFinder.Find("Knob")!.Value.Center;
        Send(new MouseMoveEvent(knob), new MouseButtonEvent(MouseButton.Left, true), new MouseMoveEvent(knob + new Vector2(300, 0)));
        float yaw = Orbit.X;
        Frames(10);
        // Ten frames at 10 * maxDistance * 0.5 / 10 come to half of maxDistance per unit of time
        // counted here, so the 300 that the pointer moved plays no part beyond the knob's reach.
        Assert.Equal(10 * Joystick.maxDistance * 0.5f / 10, Orbit.X - yaw, 0.2f);

        Release();
        yaw = Orbit.X;
        Frames(10);
        Assert.Equal((yaw, knob), (Orbit.X, UiFinder.Find("Knob")!.Value.Center));
    }

    [Fact]
    public void OppositeArrowsCancelAndNotesEndAHeldOne()
    {
        Stick.ArrowPressed("right");
        Send(new TouchEvent(1, TouchPhase.Began, UiFinder.Find("Pan left")!.Value.Center));
        var pivot = Orbit.PivotPosition;
        Frames(5);
        Assert.Equal(pivot, Orbit.PivotPosition);
        Stick.ArrowReleased("right");
        Frames(5);
        Assert.True(Orbit.PivotPosition.X > pivot.X);

        // The touch on "Pan left" is still down, so a pivot that stays put after the mode has left
        // shows that entering it ended the hold.
        var notes = new PretendMode { Traits = ModeTraits.Annotates }.Enter();
        Frames();
        Assert.False(Stick.Enabled);
        pivot = Orbit.PivotPosition;
        notes.Leave(replay: false);
        Frames(5);
        Assert.Equal((true, pivot), (Stick.Enabled, Orbit.PivotPosition));
    }

    [Fact]
    public void TheSliderAndTheCameraFollowEachOther()
    {
        Stick.zoomSlider.Value = 1;
        Assert.Equal(-Orbit.MaxDistancePastPivot, Orbit.DistanceFromPivot, 0.001f);
        Orbit.UpdateCamera(Orbit.MaxDistanceFromPivot);
        Assert.Equal(0, Stick.zoomSlider.Value, 0.001f);
    }
}
