/*
 * Goes through the landmark views of three managers, on two devices, and compares the structure's
 * outline with the free room on the screen. A view is judged once for its size as it opens, then
 * at six turns for staying inside. Misfits are gathered as text and asserted together, so that one
 * run names them for all three managers.
 */
using Tests.Guided;

namespace Tests.Modes;

/// <summary>Turns the structure of every landmark view, and looks whether it stays in the room that the info box leaves.</summary>
public class LandmarkRoomTests() : ProgramTest(start: false)
{
    private static readonly Vector2[] Turns = [default, new(90, 0), new(-90, 0), new(0, 90), new(45, 45), new(90, 90)];

    [Theory]
    [InlineData("IPAD", 1280, 800)]
    [InlineData("IPHONE", 390, 844)]
    public void TurnedAnyWayAStructureStaysInThePicture(string device, int width, int height)
    {
        // Device and size are set before Start, which is why the base class is told not to start
        // by itself.
        Host.Options = new() { Device = device };
        Screen.Set(width, height);
        Start();
        Seconds(2);
        string[] faults =
            [.. FaultsOf(LandmarkManager.Required), .. FaultsOf(GenericLandmarkManager.Required), .. FaultsOf(DentalDetailsManager.Required)];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    private static IEnumerable<string> FaultsOf<TSelf, TView>(LandmarkViews<TSelf, TView> views)
        where TSelf : LandmarkViews<TSelf, TView>
        where TView : LandmarkViewJSON
    {
        Assert.NotEmpty(views.allViews);
        var orbit = ObjectInspectionCamera.Required;
        foreach (string id in views.allViews.Keys.ToList())
        {
            views.Launch(id, -1);
            // The flag does not tell which view has finished, so the id is checked with it.
            Until(() => views.landmarkViewID == id && views.finishedAssigningTextures);
            Seconds(1.5f);
            CameraPose pose = orbit.Pose;
            Rect first = Outline(views.isolatedObject!);
            // Fitting one of the two rooms is enough, here and for the turns.
            if (!Array.Exists([false, true], below => Fills(ShippedTourTests.FreeRoom(below), first)))
                yield return $"{id} opens small, from {first.Min} to {first.Max}";
            foreach (Vector2 turn in Turns)
            {
                // A turn is added to the opening pose, not to the turn before: from X = 10, the
                // turns by 90 and -90 give 100 and -80.
                orbit.UpdateCamera(pose with { X = pose.X + turn.X, Y = pose.Y + turn.Y });
                Rect outline = Outline(views.isolatedObject!);
                if (!Array.Exists([false, true], below => Holds(ShippedTourTests.FreeRoom(below), outline)))
                    yield return $"{id}, turned by {turn}, reaches from {outline.Min} to {outline.Max}";
            }
        }
    }

    /// <summary>Half of the width or height, so that landmarks can be tapped.</summary>
    private static bool Fills(Rect room, Rect outline) => outline.Width > room.Width / 2 || outline.Height > room.Height / 2;

    /// <summary>
    /// Two opposite corners suffice, as both areas are upright rectangles.
    /// </summary>
    private static bool Holds(Rect room, Rect outline) => room.Contains(outline.Min) && room.Contains(outline.Max);
}
