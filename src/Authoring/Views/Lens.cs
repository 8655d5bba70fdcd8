using System.Globalization;

namespace Authoring.Views;

/// <summary>The program's camera, as far as a script must know it. A test holds the two together.</summary>
internal static class Lens
{
    public static readonly Vector3 LabFaceUp = new(0, 90, 268), LabFaceDown = new(0, 270, 272);

    private const float FieldOfView = 35, NearestDistance = 0.1f, FarthestDistance = 12.5f, ZoomUnits = 57;

    /// <summary>
    /// The camera action from which the points just fit into <paramref name="room"/>, given in halves of the picture's height.
    /// </summary>
    public static string Frame(Vector3[] points, Vector2 from, Vector3 rig, Vector2 room) => Frame(points, from, rig, room, out _);

    /// <param name="taken">How much of the room the points take: all of it along one axis, and mostly less along the other.</param>
    public static string Frame(Vector3[] points, Vector2 from, Vector3 rig, Vector2 room, out Vector2 taken)
    {
        Quaternion toRig = Quaternion.Inverse(Angles.FromEuler(rig.X, rig.Y, rig.Z)), eye = Angles.FromEuler(from.Y, -from.X, 0);
        Vector3[] seen = Array.ConvertAll(points, point => Vector3.Transform(Vector3.Transform(point, toRig), Quaternion.Inverse(eye)));
        Vector2 slope = room * MathF.Tan(float.DegreesToRadians(FieldOfView / 2));

        // The sides of the view are pushed in until each touches a point. Where they meet is the camera's place, for each axis.
        Vector2 high = seen.Aggregate(Vector2.NegativeInfinity, (most, p) => Vector2.Max(most, p.AsVector2() - slope * p.Z));
        Vector2 low = seen.Aggregate(Vector2.PositiveInfinity, (least, p) => Vector2.Min(least, p.AsVector2() + slope * p.Z));
        Vector2 back = (high - low) / (2 * slope);
        var middle = new Vector3((high + low) / 2, (seen.Min(p => p.Z) + seen.Max(p => p.Z)) / 2);
        float distance = middle.Z + MathF.Max(back.X, back.Y);
        float zoom = (Math.Clamp(distance, NearestDistance, FarthestDistance) - NearestDistance) * ZoomUnits / FarthestDistance + 1;
        taken = seen.Aggregate(Vector2.Zero, (most, p) =>
            Vector2.Max(most, Vector2.Abs((p - middle).AsVector2()) / (p.Z - middle.Z + distance))) * room / slope;
        Vector3 pivot = Vector3.Transform(middle, eye);
        float[] numbers = [pivot.X, pivot.Y, pivot.Z, -from.X, from.Y, zoom];
        return $"{{0|1|c|{string.Join('|', numbers.Select(number => (MathF.Round(number, 3) + 0f).ToString("0.###", CultureInfo.InvariantCulture)))}}}";
    }
}
