/*
 * Tests the stack of callbacks behind the back button. Open pushes entries that write their id to
 * a list when run, and whose two conditions follow the sliding field, which stands for a popup in
 * motion. Tests pop by hand or press Escape, and run frames in between because the stack sweeps
 * finished entries there.
 */
namespace Tests.Ui;

public class BackButtonTests : WorldTest
{
    private readonly List<string> closed = [];
    private bool sliding;

    private static AndroidBackButtonStack Stack => AndroidBackButtonStack.Instance;

    private void Open(params string[] ids)
    {
        // The lambdas read sliding when they are called, so changing the field also affects
        // entries already on the stack.
        foreach (string id in ids) Stack.PushCallback(id, () => closed.Add(id), () => !sliding, () => !sliding);
        Frames();
    }

    [Fact]
    public void Presses_during_a_slide_close_nothing_more()
    {
        Stack.onStackEmpty.Add(() => closed.Add("quit"));
        Open("menu");
        sliding = true;
        Open("popup");
        Stack.Pop();
        Assert.Empty(closed);

        sliding = false;
        Frames();
        sliding = true;
        for (int press = 0; press < 6; press++)
        {
            sliding = press < 2;
            Stack.Pop();
            Frames();
        }
        // Six presses have four effects: each entry closes once, and the emptied stack calls
        // onStackEmpty for each press that is left.
        Assert.Equal(["popup", "menu", "quit", "quit"], closed);
    }

    [Fact]
    public void An_entry_that_was_popped_blocks_its_id_until_the_sweep_unless_armed_again()
    {
        Open("menu", "panel");
        Stack.Pop("menu", true);
        Stack.Pop("panel", false);
        Open("panel");
        Assert.Equal(["menu"], Stack.IDs);

        Stack.Pop();
        Stack.ResetCallbackExecution("menu");
        Frames();
        Stack.Pop();
        // "menu" was pushed once but runs twice, because it was reset before the sweep.
        Assert.Equal(["menu", "menu"], closed);
    }

    [Fact]
    public void Escape_is_the_back_button_even_while_the_scene_takes_no_input()
    {
        new SceneObject("Controls").Add<Controls>();
        Open("popup");
        Controls.DisableControls(new PretendMode().Enter());
        Press(Key.Escape);
        Assert.Equal(["popup"], closed);
    }

    /// <summary>
    /// The match itself is closed too: "b" takes c and b and leaves a. An id that is not found
    /// empties the stack.
    /// </summary>
    [Theory]
    [InlineData("b", "c b", "a")]
    [InlineData("absent", "c b a", "")]
    public void Popping_until_a_match_drops_what_lies_above(string id, string closes, string left)
    {
        Open("a", "b", "c");
        Stack.ForcePopUntilMatch(id, invokeCallback: true);
        Frames();
        Assert.Equal((closes, left), (string.Join(' ', closed), string.Join(' ', Stack.IDs)));
    }
}
