/*
 * Turns text commands into camera poses and starts the move through DoAnimation. ReadNumbers and
 * ReadCenter parse the fields, and either logs and returns null on failure, which fails the
 * caller's pattern so that a running move goes on undisturbed. AnimateTo cuts the seconds to its
 * maximum, and zero or less jumps there at once.
 */
namespace Veltis.Body;

// Moves given as text, their fields separated by "|". A text that cannot be read is logged and moves nothing.
public sealed partial class CameraFunctions
{
    /// <summary>"x|y|z|yaw|pitch|zoom|seconds", or "yaw|pitch|zoom|seconds" around the present pivot.</summary>
    public void CameraMove(string inValue)
    {
        bool hasPivot = inValue.Split('|').Length == 7;
        // The last four numbers are the same in both forms. "0|1|0|90|10|2|1.5" gives pivot (0, 1,
        // 0), yaw 90, pitch 10, zoom 2 and 1.5 seconds.
        if (ReadNumbers(inValue, first: 0, count: hasPivot ? 7 : 4) is [.., var yaw, var pitch, var zoom, var seconds] numbers)
            DoAnimation(new(hasPivot ? new Vector3(numbers) : Orbit.PivotPosition, yaw, pitch, Orbit.ModifyDistanceForNewFieldOfView(zoom)),
                seconds);
    }

    /// <summary>"yaw change|pitch change|distance factor|seconds".</summary>
    public void CameraOrbit(string inValue)
    {
        // Changes count from the camera's present pose, even in mid-move, not from where that move
        // was going. A factor of 0.5 halves the distance.
        if (ReadNumbers(inValue, first: 0, count: 4) is [var yaw, var pitch, var factor, var seconds])
            DoAnimation(new(Orbit.PivotPosition, Orbit.X + yaw, Orbit.Y + pitch, Orbit.DistanceFromPivot * factor), seconds);
    }

    /// <summary>"structure id|distance factor|seconds".</summary>
    public void CameraPanTo(string inValue)
    {
        // Numbers start at field 1, after the id. They are read first, so a text with bad numbers
        // logs one error and its structure is not looked up.
        if (ReadNumbers(inValue, first: 1, count: 2) is [var factor, var seconds] && ReadCenter(inValue) is { } center)
            DoAnimation(Orbit.Pose with { Pivot = center, Distance = Orbit.DistanceFromPivot * factor }, seconds);
    }

    /// <summary>"structure id|seconds": looks at the structure from the front.</summary>
    public void CameraFocusTo(string inValue)
    {
        if (ReadNumbers(inValue, first: 1, count: 1) is [var seconds] && ReadCenter(inValue) is { } center)
            DoAnimation(new(center, 0, 0, Orbit.DistanceFromPivot), seconds);
    }

    private static float[]? ReadNumbers(string text, int first, int count)
    {
        string[] fields = text.Split('|');
        var numbers = new float[count];
        // Surplus fields are ignored, while too few, or one unreadable number, reject the whole
        // text.
        if (fields.Length >= first + count && Enumerable.Range(0, count).All(i => ScriptNumber.TryRead(fields[first + i], out numbers[i])))
            return numbers;

        Log.Error($"The camera command \"{text}\" needs {count} numbers.");
        return null;
    }

    private static Vector3? ReadCenter(string text)
    {
        string id = text.Split('|')[0];
        // A structure with empty bounds has no centre to look at and is rejected like an unknown
        // id. The centre is converted because poses hold their pivot in rig space.
        if (XMLFunctions.instance?.Find(id) is { } structure && VisibilityFunctions.BoundsOf(structure) is { IsEmpty: false } bounds)
            return Orbit.ToRigSpace(bounds.Center);

        Log.Error($"The camera command \"{text}\" names no structure.");
        return null;
    }
}
