namespace Veltis.Search;

/// <summary>The side from which a structure is best recognised among all that is shown, and what covers it from there.</summary>
internal sealed class Vantage
{
    /// <summary>Sides are compared from outside the body: close up, the camera may stand within what it should look past.</summary>
    private const float Outside = 12;

    /// <summary>
    /// A small structure is framed with so many units around it, as much as a newcomer needs to know a head or a hand again. Only a
    /// speck such as the stapes, which would be lost in that, is framed with so many times its size.
    /// </summary>
    private const float Surroundings = 0.4f, MostRoom = 12;

    /// <summary>
    /// Shares of the outline: so much may stay covered by bones, whose neighbours always overlap a little, and so much by all else. What
    /// covers less by itself is never worth fading.
    /// </summary>
    private const float ToleratedOfBone = 0.16f, Tolerated = 0.1f, Negligible = 0.004f;

    /// <summary>The camera does not turn for a small gain, and prefers the sides from which an atlas looks.</summary>
    private const float PresentSide = 1.3f;

    /// <summary>Through the other half of the body a structure would seem to lie in that.</summary>
    private const float FarSide = 0.6f, OffTheMiddle = 0.02f, Sideways = 0.3f;

    /// <summary>From the toes or the heel nobody knows a foot again.</summary>
    private const float AlongTheFoot = 0.5f, Ankles = -2.9f, Lengthwise = 0.85f;

    /// <summary>By its bones a newcomer sees where in the body something lies, so each that would fade counts for several covers.</summary>
    private const float WeightOfBone = 3.4f;

    /// <summary>A bone within this share of the way to the structure looks half as thick again as one beside that.</summary>
    private const float BeamsWithin = 0.7f;

    /// <summary>How far the picture reaches from the middle, against the distance.</summary>
    private const float PictureSlope = 0.4f;

    private static readonly (Vector2 Angles, float Liking)[] Sides =
    [
        (new(0, 0), 1.15f), (new(180, 0), 1), (new(90, 0), 1), (new(-90, 0), 1),
        (new(45, 10), 0.95f), (new(-45, 10), 0.95f), (new(135, 10), 0.75f), (new(-135, 10), 0.75f),
        (new(0, 55), 0.7f), (new(180, 55), 0.55f), (new(0, -55), 0.55f), (new(180, -55), 0.45f),
    ];

    private readonly Sight.Placed[] subject, others;
    private readonly Quaternion rotation;
    private readonly Sight fromOutside;

    private Vantage(Sight.Placed[] subject, Sight.Placed[] others, Vector3 center, Vector2 angles, Quaternion rig)
    {
        (this.subject, this.others, Center, Angles) = (subject, others, center, angles);
        rotation = rig * Engine.Scene.Angles.FromEuler(angles.Y, angles.X, 0);
        fromOutside = SightFrom(Outside);
    }

    public Vector3 Center { get; }

    /// <summary>Yaw and pitch of the orbit camera.</summary>
    public Vector2 Angles { get; }

    /// <summary>How large the outline is, against the number of layers that lie over it.</summary>
    private float Clearness => MathF.Sqrt(fromOutside.Area)
        / (1 + 1.5f * fromOutside.Covers.Sum(cover => IsBone(cover.Key) ? WeightOfBone * cover.Value : cover.Value))
        * (IsFromFarSide ? FarSide : 1) * (IsAlongTheFoot ? AlongTheFoot : 1);

    private Vector3 Ahead => Vector3.Transform(Vector3.UnitZ, rotation);

    private bool IsFromFarSide => MathF.Abs(Center.X) > OffTheMiddle && Ahead.X * MathF.Sign(Center.X) > Sideways;

    private bool IsAlongTheFoot => Center.Y < Ankles && MathF.Abs(Ahead.Z) > Lengthwise;

    /// <summary>Null when nothing of the structure is shown.</summary>
    public static Vantage? Of(SceneObject structure)
    {
        HashSet<SceneObject> own = [.. structure.SelfAndDescendants().Select(SystemLoader.Required.CopyInUse)];
        var isOwn = BodyState.Structures()
            .Where(part => !BodyState.IsOfOtherSex(part) && BodyHighlightManager.Required.IsVisible(part))
            .ToLookup(own.Contains, part => part.Get<Renderer>()!);
        Sight.Placed[] subject = [.. isOwn[true].Select(Sight.Placed.Of)];
        Sight.Placed[] others = [.. isOwn[false].Where(IsOpaque).Select(Sight.Placed.Of)];
        if (subject.Length == 0) return null;

        Vector3 center = isOwn[true].Aggregate(Bounds.Empty, (box, part) => box.Including(part.Bounds)).Center;
        Quaternion rig = ObjectInspectionCamera.Required.Object.Parent!.Rotation;
        var choices = Candidates().AsParallel().AsOrdered()
            .Select(side => (Vantage: new Vantage(subject, others, center, side.Angles, rig), side.Liking)).ToArray();
        return choices.MaxBy(choice => choice.Vantage.Clearness * choice.Liking).Vantage;
    }

    /// <summary>What the camera must frame, along its own axes.</summary>
    public Vector3 Size()
    {
        Matrix4x4 toEye = Matrix4x4.CreateTranslation(-Center) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
        Vector3 reach = default;
        foreach (Sight.Placed part in subject)
        {
            Matrix4x4 matrix = part.World * toEye;
            foreach (PackedVertex vertex in part.Mesh.Vertices)
                reach = Vector3.Max(reach, Vector3.Abs(Vector3.Transform(vertex.Position, matrix)));
        }

        // What is long toward the eye looms larger than its outline says.
        float across = 2 * MathF.Max(MathF.Max(reach.X, reach.Y), float.Epsilon);
        float framed = MathF.Max(across + reach.Z / 3, MathF.Min(across * MostRoom, Surroundings));
        return 2 * reach * (framed / across);
    }

    /// <summary>What must fade for a camera at this distance.</summary>
    public SceneObject[] CoversAt(float distance) => [.. ToFade(fromOutside).Union(ToFade(SightFrom(distance))).Union(Beams(distance))];

    private static bool IsBone(Renderer part) => part.Look.Kind == "bone";

    private static bool IsOpaque(Renderer part) => !part.Look.IsTranslucent && !BodyHighlightManager.Required.IsFaded(part.Object);

    /// <summary>The first is the present side.</summary>
    public static (Vector2 Angles, float Liking)[] Candidates()
    {
        CameraPose present = CameraFunctions.Required.Destination;

        // A body on the table is only seen from above. The yaw is the nearest of its kind, so that the camera goes the short way round.
        float lift = ContentModes.Has(ModeTraits.LiesOnTable) ? 45 : -90;
        return
        [
            (new(present.X, present.Y), PresentSide),
            .. Sides.Select(side => (
                new Vector2(Engine.Scene.Angles.Nearest(side.Angles.X, present.X), MathF.Max(side.Angles.Y, lift)), side.Liking)),
        ];
    }

    /// <summary>
    /// What covers the structure, with its companions: a row of teeth would have gaps, and a vessel seem to begin where it no longer covers.
    /// </summary>
    private SceneObject[] ToFade(Sight sight)
    {
        var covers = sight.Covers.OrderBy(cover => cover.Value).ToLookup(cover => IsBone(cover.Key));
        HashSet<SceneObject?> groups = [.. Beyond(ToleratedOfBone, covers[true]), .. Beyond(Tolerated, covers[false])];
        return [.. others.Select(other => other.Renderer).Where(other => groups.Contains(other.Object.Parent)
            && (other.Look.Kind is "artery" or "vein" || sight.Covers.GetValueOrDefault(other) >= Negligible)).Select(other => other.Object)];
    }

    /// <summary>The groups of those that together cover more than that, the smallest first.</summary>
    private static IEnumerable<SceneObject?> Beyond(float tolerated, IEnumerable<KeyValuePair<Renderer, float>> covers)
    {
        float left = 0;
        return covers.SkipWhile(cover => (left += cover.Value) < tolerated || cover.Value < Negligible)
            .Select(cover => cover.Key.Object.Parent);
    }

    /// <summary>Bones and ribs' cartilages beside the structure, but so near to the eye that they would cross the picture like beams.</summary>
    private IEnumerable<SceneObject> Beams(float distance)
    {
        Matrix4x4 toEye = Matrix4x4.CreateTranslation(Ahead * distance - Center) * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(rotation));
        return others.Where(other => RadiusBlaster.IsHard(other.Renderer) && IsBeam(other)).Select(other => other.Renderer.Object);

        bool IsBeam(Sight.Placed part)
        {
            Matrix4x4 matrix = part.World * toEye;
            if (part.Mesh.Bounds.Transformed(matrix) is var box && (box.Min.Z > BeamsWithin * distance || box.Max.Z < 0)) return false;
            foreach (PackedVertex vertex in part.Mesh.Vertices)
            {
                Vector3 place = Vector3.Transform(vertex.Position, matrix);
                if (place.Z > 0 && place.Z < BeamsWithin * distance && MathF.Max(MathF.Abs(place.X), MathF.Abs(place.Y)) < PictureSlope * place.Z)
                    return true;
            }
            return false;
        }
    }

    private Sight SightFrom(float distance) =>
        new(Center - Ahead * distance, rotation, subject, others);
}
