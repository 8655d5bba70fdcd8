namespace Veltis.Body;

// How far back the camera stands to have the whole of a thing in view.
public sealed partial class CameraFunctions
{
    /// <summary>The size of body that the largest distance frames.</summary>
    private const float FramedSize = 6;

    /// <summary>What has more triangles from near, such as a whole system, is framed as it is from afar: the finer meshes would take long to read.</summary>
    private const int MostTrianglesToFrame = 100_000;

    /// <summary>How much of the view's height something flat takes from the distance that frames it.</summary>
    public static float FilledShare =>
        FramedSize / (2 * Orbit.DistanceMax * MathF.Tan(float.DegreesToRadians(ObjectInspectionCamera.Required.MainCamera.FieldOfView / 2)));

    /// <summary>The distance from which something flat that faces the camera fills the view with its larger side.</summary>
    public static float DistanceToFrame(Vector3 size) => Orbit.DistanceMax * MathF.Max(size.X, size.Y) / FramedSize;

    /// <summary>The pose from which a structure or group fills the view at these angles, with the branches that show only from near.</summary>
    public static CameraPose PoseToFrame(SceneObject structure, float yaw, float pitch)
    {
        Renderer[] parts = [.. structure.SelfAndDescendants().Select(obj => obj.Get<Renderer>()).OfType<Renderer>()];
        bool isNear = parts.Sum(part => part.NearTriangles) <= MostTrianglesToFrame;
        Mesh?[] meshes = Array.ConvertAll(parts, part => isNear && part.NearTriangles > 0 ? part.TakeNear() ?? part.Mesh : part.Mesh);
        Vector3 center = parts.Zip(meshes).Aggregate(VisibilityFunctions.BoundsOf(structure), (box, shown) =>
            shown.Second is { } mesh ? box.Including(mesh.Bounds.Transformed(shown.First.Object.WorldMatrix)) : box).Center;
        Matrix4x4 toEye = Matrix4x4.CreateTranslation(-center) * ToEye(yaw, pitch);
        float distance = 0;
        foreach ((Renderer part, Mesh? mesh) in parts.Zip(meshes))
        {
            Matrix4x4 matrix = part.Object.WorldMatrix * toEye;
            foreach (PackedVertex vertex in mesh is null ? [] : mesh.Vertices)
                distance = MathF.Max(distance, DistanceToSee(Vector3.Transform(vertex.Position, matrix)));
        }
        return new(Orbit.ToRigSpace(center), yaw, pitch, distance);
    }

    /// <summary>How wide and how high a structure looks from a pose.</summary>
    public static Vector3 SizeFrom(CameraPose pose, SceneObject structure) =>
        VisibilityFunctions.BoundsOf(structure).Transformed(ToEye(pose.X, pose.Y)).Size;

    private static CameraPose PoseToFrame(Bounds box, float yaw, float pitch)
    {
        Vector3 reach = Bounds.Around(default, box.Size).Transformed(ToEye(yaw, pitch)).Max;
        return new(Orbit.ToRigSpace(box.Center), yaw, pitch, DistanceToSee(reach with { Z = -reach.Z }));
    }

    private static Matrix4x4 ToEye(float yaw, float pitch) =>
        Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Orbit.Object.Parent!.Rotation * Angles.FromEuler(pitch, yaw, 0)));

    /// <summary>
    /// How far from the pivot the camera must be to see a place beside it. What reaches toward the eye looms larger,
    /// and a tip that points at the eye must not touch it.
    /// </summary>
    private static float DistanceToSee(Vector3 place)
    {
        const float clearOfTip = 1.25f;
        float narrowness = MathF.Max(1, (float)Screen.Height / Screen.Width);
        float distance = DistanceToFrame(2 * Vector3.Abs(place) * new Vector3(narrowness, 1, 1)) - place.Z;
        return MathF.Max(distance, -clearOfTip * place.Z);
    }
}
