/*
 * Checks which colour and sprite a toggle look gives its image, and how a change runs along a
 * chain of looks.
 */
namespace Tests.Ui;

public class ToggleCSTests : CanvasTest
{
    private ToggleCS Look(string name) =>
        Canvas.AddFill(name, "panel").Object.Add(new ToggleCS { upColorID = "ink", downColorID = "accent" });

    [Fact]
    public void Followers_change_their_colour_even_when_the_first_does_not()
    {
        // The looks form a chain in which only the first is set. It keeps the "panel" it was made
        // with, while the change still passes through the second to the third.
        ToggleCS first = Look("First"), second = Look("Second"), third = Look("Third");
        (first.childToggle, second.childToggle) = (second, third);
        first.setState(true, false, ignoreBoxColorChange: true);
        Frames();
        Assert.Equal(["panel", "accent", "accent"], new[] { first, second, third }.Select(look => look.Get<PemrodImageCS>()!.colorID));
    }

    /// <summary>
    /// With a down sprite alone the image keeps the up colour "ink"; with both asked for it also
    /// takes the down colour "accent".
    /// </summary>
    [Theory]
    [InlineData(false, "ink")]
    [InlineData(true, "accent")]
    public void A_sprite_replaces_the_change_of_colour_unless_both_are_asked_for(bool both, string colorID)
    {
        var look = Look("Look").Set(it => (it.downSprite, it.changeColorAndSprite) = (Icons.Get("pause"), both));
        Frames();
        look.ToggleState();
        var image = look.Get<PemrodImageCS>()!;
        Assert.Equal(("pause", colorID), (image.Sprite!.Name, image.colorID));
    }
}
