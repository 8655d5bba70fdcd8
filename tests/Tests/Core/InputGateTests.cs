/*
 * Checks that input stays shut while some component still holds a reason to close it, and that a
 * reason belongs to the component that gave it.
 */
namespace Tests.Core;

public sealed class InputGateTests : WorldTest
{
    [Fact]
    public void ItOpensWhenTheLastReasonIsGoneAndNobodyTakesBackAnothers()
    {
        Component menu = new PretendMode().Enter(), saver = new PretendMode().Enter();
        InputGate.Close(menu, "open");
        InputGate.Close(menu, "open");
        InputGate.Close(menu, "typing", InputKinds.Keyboard);
        InputGate.Close(saver, "open");

        InputGate.Open(menu, "open");
        Assert.False(Controls.AreControlsEnabled());

        // Removing a component drops its reasons, which leaves the menu's keyboard reason alone.
        saver.RemoveNow();
        Assert.Equal((true, false), (Controls.AreControlsEnabled(), Controls.IsKeyboardEnabled()));
        Assert.Equal(["typing"], InputGate.Reasons);
    }
}
