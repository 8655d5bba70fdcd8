namespace Tests;

/// <summary>A world with an empty canvas of one pixel a unit, and a mouse to work it with.</summary>
public abstract class CanvasTest : WorldTest
{
    protected CanvasTest() => Canvas = new SceneObject("Canvas").Add<UiCanvas>();

    protected UiCanvas Canvas { get; }

    protected static void MoveTo(float x, float y) => Send(new MouseMoveEvent(new(x, y)));

    protected static void PressAt(float x, float y) => Send(new MouseMoveEvent(new(x, y)), new MouseButtonEvent(MouseButton.Left, true));

    protected static void Click(UiComponent target) => Click(target.Rect.ScreenArea.Center);

    protected static void AssertArea(float x, float y, float width, float height, UiComponent actual)
    {
        var area = actual.Rect.ScreenArea;
        Assert.Equal([x, y, width, height], new[] { area.X, area.Y, area.Width, area.Height }.Select(value => MathF.Round(value, 2) + 0));
    }

    /// <summary>A white box placed in screen pixels.</summary>
    protected Box Block(string name, float x, float y, float width, float height, UiComponent? parent = null) =>
        (parent ?? Canvas).AddBox(name, Color.White).At(Align.BottomLeft, x, y).Sized(width, height);
}
