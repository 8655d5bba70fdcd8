/*
 * Checks where the info box stands sideways and how taps, drags, hiding and reserved bars move it.
 * The constructor selects the left tibia, so each test starts with the box open. Positions are
 * read from the positioner's rectangle: 0 is open, three quarters of the width is put aside, and
 * the full width is out of sight. Drag leaves the pointer down, so a test has to call Release to
 * finish the gesture.
 */
namespace Tests.Infobox;

public class InfoBoxPositionerTests : InfoBoxTest
{
    public InfoBoxPositionerTests() => Describe(TibiaLeft);

    private static float X => Positioner.Rect.X;
    private static float Width => Positioner.Rect.Width;

    [Fact]
    public void TheBoxLeavesUnchangedWhenNothingIsSelected()
    {
        float height = Card.Rect.Height;

        Tap(null);
        Frames(10);
        // After ten frames the box is still on its way out, which is when a changed height or text
        // would be seen.
        Assert.InRange(X, 1, Width - 1);
        Assert.Equal((height, "Tibia (shinbone), L"), (Card.Rect.Height, Names.primaryText.Text));

        Settle();
        Assert.Equal(Width, X);
    }

    [Fact]
    public void ATapOnTheHeaderPutsTheBoxAsideAndFetchesItBack()
    {
        Use("TopHeader");
        Assert.Equal(0.75f * Width, X);

        Tap(FibulaLeft);
        Settle();
        // A new selection does not fetch back a box that was put aside.
        Assert.Equal(0.75f * Width, X);

        Use("TopHeader");
        Assert.Equal(0, X);
    }

    /// <summary>
    /// A pixel counts 1.92 units here, so 100 across gives 192, while 600 would give 1152 and stops
    /// at 528. A drag of 25 falls back to 0, a mostly upward one leaves the box in place, and one
    /// to the left cannot pass 0.
    /// </summary>
    [Theory]
    [InlineData("TopHeader", 100, 0, 192)]
    [InlineData("Definition Text", 100, 20, 192)]
    [InlineData("Hide", 100, 0, 192)]
    [InlineData("Hide", 25, 0, 0)]
    [InlineData("Definition Text", 10, 100, 0)]
    [InlineData("TopHeader", -100, 0, 0)]
    [InlineData("TopHeader", 600, 0, 528)]
    public void TheBoxFollowsSidewaysDragsWithinItsRange(string grabbed, float across, float up, float expected)
    {
        Drag(grabbed, new(across, up));
        Release();
        Settle();

        Assert.Equal(expected, X, 0.5f);
        // A drag that began on Hide must not count as a press of it.
        Assert.True(Looks.IsShown(Structure(TibiaLeft)));

        Describe(null);
        Describe(FibulaLeft);
        // The dragged place outlasts a deselection and a new selection, until Open resets it.
        Assert.Equal(expected, X, 0.5f);
        Positioner.Open();
        Settle();
        Assert.Equal(0, X);
    }

    [Fact]
    public void ASecondFingerEndsTheDrag()
    {
        Vector2 from = UiFinder.Find("TopHeader")!.Value.Center, body = new(200, 200);
        // Offsets count from where each finger began, not from its last event; the second finger
        // moves the opposite way.
        void Fingers(TouchPhase phase, float across, TouchPhase? second = null)
        {
            Send(new TouchEvent(1, phase, from + new Vector2(across, 0)));
            if (second is { } other) Send(new TouchEvent(2, other, body - new Vector2(across, 0)));
        }

        Fingers(TouchPhase.Began, 0);
        Fingers(TouchPhase.Moved, 50);
        float dragged = X;
        Assert.InRange(dragged, 1, 200);
        Fingers(TouchPhase.Moved, 50, TouchPhase.Began);
        Fingers(TouchPhase.Moved, 200, TouchPhase.Moved);
        Fingers(TouchPhase.Moved, 250, TouchPhase.Ended);
        Fingers(TouchPhase.Moved, 260);
        Fingers(TouchPhase.Ended, 260);
        Settle();
        // The box stays where it was when the second finger came down, even after that finger
        // lifts and the first moves on.
        Assert.Equal(dragged, X);
    }

    [Fact]
    public void ADragThatEndsOffScreenStillLetsTheBoxComeBackWithinReach()
    {
        Drag("TopHeader", new(50, 0));
        // The selection goes while the finger is still down, so the release happens with the box
        // on its way out.
        Describe(null);
        Release();

        Describe(TibiaLeft);

        Assert.Equal(0.75f * Width, X);
    }

    [Fact]
    public void AHiddenBoxStaysAwayUntilItIsUnhidden()
    {
        Positioner.HideBox(force: true);
        Assert.Equal(Width, X);

        Describe(FibulaLeft);
        // Neither a selection nor this call overrides the hiding, yet the new structure is
        // remembered for UnhideBox.
        Positioner.MakeAlwaysAvailable();
        Settle();
        Assert.Equal(Width, X);

        Positioner.UnhideBox();
        Settle();
        Assert.Equal((0, "Fibula (calf bone), L"), (X, Names.primaryText.Text));
    }

    [Fact]
    public void TheBoxLeavesTheBarsFree()
    {
        Screen.Set(900, 720);
        Settle();

        ScreenRoom.Reserve(Positioner.Rect.Parent!.AddChild("Bar").Dock(Align.Top, 100), ScreenEdge.Top);
        Settle();

        Assert.Equal(1536 - MenuBar.Height - 100, Positioner.Rect.Y);
        // The height also gives up the tool bar and a margin above and below, beyond what the top
        // bars take.
        Assert.Equal(1536 - MenuBar.Height - 100 - ToolBar.Current.rect.Height - 2 * InfoBoxRoom.Margin, Card.MaxHeight);
    }

    private static void Drag(string grabbed, Vector2 by)
    {
        var from = UiFinder.Find(grabbed)!.Value.Center;
        PressAndMove(from, from + by, steps: 5);
    }
}
