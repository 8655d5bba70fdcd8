/*
 * Checks how posted input events become the state that code sees frame by frame. Events queue in
 * Inputs, and a frame may leave some of them for the next, so that a quick press and release are
 * not lost. Record makes this visible by posting a batch and sampling once per frame.
 */
namespace Tests.Engine.Input;

public class InputsTests : WorldTest
{
    [Fact]
    public void AKeyThatGoesDownAndUpBetweenFramesGivesOneFrameOfEach()
    {
        var seen = Record(3, () => (Inputs.WentDown(Key.H), Inputs.IsHeld(Key.H), Inputs.WentUp(Key.H)), new KeyEvent(Key.H, true), new KeyEvent(Key.H, false));
        Assert.Equal([(true, true, false), (false, false, true), (false, false, false)], seen);
    }

    [Fact]
    public void WhatIsHeldWithAKeyCountsForItThoughItIsLetGoFirst()
    {
        Send(new KeyEvent(Key.LeftControl, true));
        // Control goes up before F does, yet the frame in which F goes down still reports Control.
        var seen = Record(
            2,
            () => (Inputs.WentDown(Key.F), Inputs.Modifiers),
            new KeyEvent(Key.F, true),
            new KeyEvent(Key.LeftControl, false),
            new KeyEvent(Key.F, false));
        Assert.Equal([(true, KeyModifiers.Control), (false, KeyModifiers.None)], seen);
    }

    [Fact]
    public void AQuickDragIsPressedWhereItBeganAndReleasedWhereItEnded()
    {
        Send(new MouseMoveEvent(new(0, 0)));
        // The press waits for the second frame and is seen at 100; the release is seen at 130, and
        // the move to 500 is left over after the three sampled frames.
        var seen = Record(
            3,
            () => (Inputs.MousePosition.X, Inputs.MouseDelta.X, Inputs.IsHeld(MouseButton.Left)),
            new MouseMoveEvent(new(100, 0)),
            new MouseButtonEvent(MouseButton.Left, true),
            new MouseMoveEvent(new(130, 0)),
            new MouseButtonEvent(MouseButton.Left, false),
            new MouseMoveEvent(new(500, 0)));
        Assert.Equal([(100, 100, false), (100, 0, true), (130, 30, false)], seen);
    }

    [Fact]
    public void TouchesKeepTheirOrderAndALiftedOneStaysForOneFrame()
    {
        // Ids are handed out from 0 and not taken from the events. The two moves of the second
        // touch add up to 2 + 3 = 5, and the new touch in the third frame reuses the freed id 0
        // but joins at the end.
        var seen = Record(
            4,
            () => string.Join(' ', Inputs.Touches.Select(touch => $"{touch.Id}:{touch.Phase}:{touch.Delta.X}")),
            new TouchEvent(70, TouchPhase.Began, new(10, 0)),
            new TouchEvent(90, TouchPhase.Began, new(50, 0)),
            new TouchEvent(90, TouchPhase.Moved, new(52, 0)),
            new TouchEvent(90, TouchPhase.Moved, new(55, 0)),
            new TouchEvent(70, TouchPhase.Ended, new(10, 0)),
            new TouchEvent(70, TouchPhase.Began, new(20, 0)));
        Assert.Equal(["0:Began:0 1:Began:0", "0:Ended:0 1:Moved:5", "1:Stationary:0 0:Began:0", "1:Stationary:0 0:Stationary:0"], seen);
    }

    [Fact]
    public void AFocusedFieldTakesAllKeysButEscapeAndTheReleaseOfWhatWasHeld()
    {
        Send(new KeyEvent(Key.Left, true));
        Inputs.TextFocus = true;
        Send(new KeyEvent(Key.Left, false), new KeyEvent(Key.LeftShift, true), new KeyEvent(Key.H, true), new TextEvent("H"), new KeyEvent(Key.Escape, true));

        Assert.False(Inputs.IsHeld(Key.H));
        Assert.True(Inputs.WentUp(Key.Left) && Inputs.WentDown(Key.Escape));
        // H is recorded twice, as a key with Shift and as text; the entry before these is passed
        // over.
        Assert.Equal([new(Key.H, KeyModifiers.Shift), new(Text: "H")], Inputs.Typed.Skip(1).Take(2));
    }

    [Fact]
    public void LosingTheFocusLetsGoOfEverything()
    {
        Send(new KeyEvent(Key.Up, true), new TouchEvent(1, TouchPhase.Began, default), new MouseButtonEvent(MouseButton.Right, true));
        Send(new FocusLostEvent());

        Assert.True(Inputs.WentUp(Key.Up) && Inputs.WentUp(MouseButton.Right));
        Assert.Equal(TouchPhase.Canceled, Assert.Single(Inputs.Touches).Phase);
    }

    /// <summary>
    /// Posts all events before the first frame runs. The collection expression enumerates at once,
    /// so the frames have run when this returns.
    /// </summary>
    private static T[] Record<T>(int frames, Func<T> look, params InputEvent[] events)
    {
        Array.ForEach(events, Inputs.Post);
        return [.. Enumerable.Range(0, frames).Select(_ =>
        {
            Frames();
            return look();
        })];
    }
}
