/*
 * Checks that a camera on a turned, scaled rig converts points both ways between world and screen.
 */
namespace Tests.Engine.Rendering;

public class CameraProjectionTests : WorldTest
{
    [Fact]
    public void ScreenPointsAndWorldPointsConvertThroughTheViewRectangle()
    {
        // Looking along +x from a scaled rig, its right is -z.
        var rig = new SceneObject("Rig") { Euler = new Vector3(0, 90, 0), LocalScale = new Vector3(2) };
        Camera camera = new SceneObject("Eye", rig) { LocalPosition = new Vector3(0, 0, -2) }
            .Add(new Camera { FieldOfView = 90, ViewRect = new Rect(0.5f, 0, 0.5f, 1) });
        // The eye stands at (-4, 0, 0), so the point is 4 ahead, 2 up and 1 right. At 90 degrees
        // the half-height of 400 spans 4 units there, which gives 200 up and 100 right of the
        // view's centre at (960, 400).
        Vector3 world = new(0, 2, -1), screen = new(960 + 100, 400 + 200, 4);

        Assert.InRange(Vector3.Distance(screen, camera.WorldToScreen(world)), 0, 0.01f);
        Assert.InRange(Vector3.Distance(world, camera.ScreenToWorld(screen)), 0, 0.0001f);
        Assert.True(camera.WorldToScreen(new Vector3(-9, 0, 0)).Z < 0);

        camera.LensShift = new Vector2(-0.5f, 0);
        Assert.InRange(Vector3.Distance(world, camera.ScreenToWorld(screen with { X = screen.X - 160 })), 0, 0.0001f);
    }
}
