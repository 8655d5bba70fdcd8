/*
 * Loads the shipped actions, poses them with model.Show and measures the resulting vertices for
 * tears, sunken points, loose ends and muscles that change places. PointsOf reads the pose that
 * was shown last, so Show has to come before it. Lengths are taken after Specimen.ToTable, which
 * brings world points into the tables' millimetres. Surfaces of rigid bones are built once and
 * points are carried into the bone's own frame, whereas surfaces of bending muscles are rebuilt
 * for each pose by Bent.
 */
using Authoring;
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Myology;
using Authoring.Texts;
using Authoring.Views;
using Tests.Body;

namespace Tests.Modes;

/// <summary>Measures the actions as they are drawn, in the tables' millimetres, against the body from which they were made.</summary>
public class ShippedActionTests : WorldTest
{
    /// <summary>
    /// Deep is how far a point may sink into a bone, Reach how far IsIn looks for a surface, and
    /// Far the length of a ray. Cast gives back Far itself when it meets nothing, which the callers
    /// test for.
    /// </summary>
    private const float Deep = 2.5f, Reach = 8, Far = 40;

    /// <summary>Between the poses that ship, too.</summary>
    private static readonly float[] Shares = [0, 0.27f, 0.52f, 0.77f, 1];

    /// <summary>
    /// Lists the resources in the action folder, so a new action is tested without being named
    /// here.
    /// </summary>
    public static TheoryData<string> Actions => [.. Resources.Under(ActionModel.Folder).Select(path => path[ActionModel.Folder.Length..])];

    [Theory, MemberData(nameof(Actions))]
    public void NothingTearsOrPassesThroughABone(string action)
    {
        ActionModel model = ActionModel.Load(action, action, parent: null)!;
        Renderer[] leaves = [.. model.Object.GetAllInChildren<Renderer>()];
        // Joins the rigid leaves of each segment into one tree in the modelled pose. The tree
        // stays valid while the segment moves, because points are brought to it with ToLocalPoint.
        var bones = leaves.Where(leaf => leaf.Deformation == null).GroupBy(leaf => leaf.Object.Parent!).Select(segment =>
            (Frame: segment.Key, Tree: new RayTree(Surface.Join(segment.Select(leaf => Specimen.ToSurface(leaf.Mesh!)))))).ToArray();
        var faults = new List<string>();

        // Rigid leaves of Segment 0 serve only as obstacles; soft parts and the bones of other
        // segments are the ones tested.
        foreach (Renderer leaf in leaves.Where(leaf => leaf.Deformation != null || leaf.Object.Parent!.Name != "Segment 0"))
        {
            // A bone is not tested against its own segment, in which it would always be found.
            var others = Array.FindAll(bones, bone => bone.Frame != leaf.Object.Parent);
            Vector3[] rest = [.. leaf.Mesh!.Vertices.ToArray().Select(vertex => vertex.Position)];
            // Takes every third vertex, and of these only the ones that were not already more than
            // 0.5 mm inside a bone as modelled. What overlaps at rest is no fault of the movement.
            int[] clear =
                [.. Enumerable.Range(0, rest.Length).Where(i => i % 3 == 0 && others.All(bone => !IsIn(bone.Tree, rest[i], 0.5f)))];
            foreach (float share in Shares)
            {
                model.Show(share);
                Vector3[] now = PointsOf(leaf);
                int sunk = clear.Count(i => others.Any(bone => IsIn(bone.Tree, bone.Frame.ToLocalPoint(now[i]), Deep)));
                // Up to 3 % may sink: of 200 clear points, 7 are too many.
                if (sunk > 0.03f * clear.Length) faults.Add($"{leaf.Object.Name} at {share}: {100 * sunk / clear.Length} % lies in a bone");
                if (Torn(leaf.Mesh, rest,
                    now) is > 0 and var gap) faults.Add($"{leaf.Object.Name} at {share}: an edge is {gap:0} mm longer");
            }
        }
        Assert.Contains(leaves, leaf => leaf.Deformation != null);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>The tendon's end is the point of the modelled muscle that lies nearest to the given place.</summary>
    [Theory]
    [InlineData("elbow_flexion", "400863", "000795", 226, -85, 1003)]
    [InlineData("elbow_flexion", "400864", "000982", 138, -102, 1324)]
    [InlineData("supination", "400863", "000795", 226, -85, 1003)]
    [InlineData("knee_flexion", "401010", "000922", 115, -59, 351)]
    public void AWorkingMuscleStaysOnItsBoneAndGrowsShortAndThick(string action, string muscleID, string boneID, float x, float y, float z)
    {
        ActionModel model = ActionModel.Load(action, action, parent: null)!;
        (Renderer muscle, SceneObject bone) = (LeafOf(model, muscleID), LeafOf(model, boneID).Object);
        PackedVertex[] rest = muscle.Mesh!.Vertices.ToArray();
        // The vertex is chosen once, at rest, and followed by its index through the poses.
        int end = rest.Index().MinBy(point => Vector3.Distance(Specimen.ToTable(point.Item.Position), new(x, y, z))).Index;
        // Keeps the vertices with little Blend and sorts them by height, so that slices of the
        // array are slices across the muscle.
        int[] flesh =
            [.. rest.Index().Where(point => point.Item.Blend < 0.1f).Select(point => point.Index).OrderBy(i => rest[i].Position.Y)];

        (float Length, float Girth) Measure(float share)
        {
            model.Show(share);
            Vector3[] now = PointsOf(muscle);
            // Seen from the bone's own frame, the tendon's end must stay within 5 mm of where it
            // was modelled.
            Assert.InRange(Vector3.Distance(Specimen.ToTable(bone.ToLocalPoint(now[end])), Specimen.ToTable(rest[end].Position)), 0, 5);
            Vector3 Middle(int[] points) => points.Aggregate(Vector3.Zero, (sum, i) => sum + now[i]) / points.Length;
            // The axis runs from the middle of the 30 lowest points to that of the 30 highest, so
            // there must be well over 30 of them. Its length is the muscle's length.
            Vector3 way = Middle(flesh[^30..]) - Middle(flesh[..30]);
            // The middle fifth along the muscle: of 500 points, those from 200 to 299. Their mean
            // distance from the axis is the girth.
            int[] belly = flesh[(flesh.Length * 2 / 5)..(flesh.Length * 3 / 5)];
            return (way.Length(), belly.Average(i => (now[i] - Middle(belly)).Across(way.Unit()).Length()));
        }

        var (before, after) = (Measure(0), Measure(1));
        // Ratios are used because muscles differ in size: a muscle of 200 mm must end between 90
        // and 186 mm, and be at least 8 % thicker.
        Assert.InRange(after.Length / before.Length, 0.45f, 0.93f);
        Assert.InRange(after.Girth / before.Girth, 1.08f, 1.7f);
    }

    /// <summary>Where an origin leaves its bone, a gap shows beside it. Along its fibres a wide one may give way a little.</summary>
    [Fact]
    public void EveryOriginStaysOnItsBone()
    {
        var build = FinishedBody.Build;
        var body = new Specimen(build, new Cast(new FinishedModel(build), Array.Empty<string>().ToLookup(id => id)));
        var (joints, muscles) = (Joint.ReadAll(build), Muscle.ReadAll(build));
        // Goes through each action, soft part, muscle and pose. Only strokes that lie wholly on
        // bones of the plan are measured, since the others have no moving bone in the model to be
        // carried by. A gap counts when it has grown by more than 3 mm.
        string[] faults = [..
            from block in Block.Read(build.Files(ActionPlan.Source, "*.txt"))
            let plan = new ActionPlan(block, body, joints, muscles)
            let model = ActionModel.Load(block.Key, block.Key, parent: null)!
            from part in plan.SoftParts
            from muscle in part.Muscles
            let flesh = Array.ConvertAll(muscle.Flesh(body, part.Side), id => LeafOf(model, id))
            let origins = muscle.Attachments(body, part.Side, ActionPlan.Sex).Where(end => !end.IsInsertion)
                .SelectMany(end => end.Strokes).Where(stroke => stroke.All(dab => plan.Bones.Contains(dab.Leaf))).ToArray()
            from share in Shares
            from gap in GapsAt(model, share, flesh, origins)
            where gap > 3
            select $"{block.Key} at {share}: {muscle.Key} is {gap:0.0} mm off its origin"];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    /// <summary>Muscles that are bent apart do not feel one another, and the upper one dives into the lower.</summary>
    [Theory]
    [InlineData("knee_extension", "400997", "400999")]
    [InlineData("knee_extension", "400997", "401000")]
    [InlineData("knee_flexion", "401012", "401013")]
    [InlineData("hip_extension", "401012", "401013")]
    [InlineData("elbow_flexion", "400863", "400866")]
    [InlineData("elbow_flexion", "400887", "400866")]
    [InlineData("supination", "400893", "400863")]
    [InlineData("hip_adduction", "401007", "401005")]
    [InlineData("shoulder_extension", "400702", "400859")]
    [InlineData("hip_extension", "400982", "401012")]
    [InlineData("hip_extension", "400982", "401010")]
    [InlineData("hip_abduction", "400983", "400984")]
    public void AMuscleStaysOnTopOfTheOneThatItLiesOn(string action, string upperID, string lowerID)
    {
        ActionModel model = ActionModel.Load(action, action, parent: null)!;
        (Renderer upper, Renderer lower) = (LeafOf(model, upperID), LeafOf(model, lowerID));
        Surface rest = Specimen.ToSurface(upper.Mesh!), below = Specimen.ToSurface(lower.Mesh!);
        var modelled = new RayTree(below);
        SurfacePoint[] points = [.. rest.Points];
        // Picks the points that lie on the lower muscle at rest: it is within 14 mm, the point is
        // more than 0.3 mm outside it, and a ray going outwards from the point does not meet it
        // again. Points tucked under the lower muscle are left out.
        int[] open = [.. Enumerable.Range(0, points.Length).Where(i => modelled.Nearest(points[i].Position, 14)?.Height > 0.3f
            && modelled.Cast(points[i].Position + points[i].Normal.Unit() * 0.2f, points[i].Normal.Unit(), Far) == Far)];
        Assert.NotEmpty(open);

        Assert.All(Shares, share =>
        {
            model.Show(share);
            Vector3[] now = PointsOf(upper);
            // The lower muscle bends too, so its tree is only good for one pose.
            var tree = new RayTree(Bent(lower, below));
            Assert.InRange(open.Count(i => IsIn(tree, now[i], 1)) / (float)open.Length, 0, 0.05f);
        });
    }

    /// <summary>A narrow muscle can slip right through a flat one, and lies on its outer face then.</summary>
    [Fact]
    public void CoracobrachialisStaysBehindPectoralisMajor()
    {
        ActionModel model = ActionModel.Load("shoulder_flexion", "shoulder_flexion", parent: null)!;
        (Renderer upper, Renderer lower) = (LeafOf(model, "400798"), LeafOf(model, "400865"));
        Surface above = Specimen.ToSurface(upper.Mesh!), below = Specimen.ToSurface(lower.Mesh!);
        // Facets that have the lower muscle behind them and not before them: the outer face, as
        // modelled.
        int[] outer = [.. Facing(above, below, -1).Except(Facing(above, below, 1))];
        Assert.NotEmpty(outer);

        Assert.All(Shares, share =>
        {
            model.Show(share);
            // If the lower muscle slipped through, it would now be in front of those facets. Bent
            // keeps the order of the triangles, so the indices can be compared with those at rest.
            int[] covered = Facing(Bent(upper, above), Bent(lower, below), 1);
            Assert.InRange(outer.Intersect(covered).Count() / (float)outer.Length, 0, 0.05f);
        });
    }

    /// <summary>The vasti, which would fill the room between them, are not shown.</summary>
    [Fact]
    public void RectusFemorisComesNearerToTheLiftedThigh()
    {
        ActionModel model = ActionModel.Load("hip_flexion", "hip_flexion", parent: null)!;
        (Renderer muscle, Renderer femur) = (LeafOf(model, "400997"), LeafOf(model, "000854"));
        var bone = new RayTree(Specimen.ToSurface(femur.Mesh!));
        int[] flesh = [.. muscle.Mesh!.Vertices.ToArray().Index().Where(point => point.Item.Blend < 0.1f).Select(point => point.Index)];
        float HeightAt(float share)
        {
            model.Show(share);
            Vector3[] now = PointsOf(muscle);
            // The tree holds the femur as modelled, so each point is first taken into the femur's
            // frame. The result is the mean height of the flesh above the bone.
            return flesh.Average(i => bone.Nearest(Specimen.ToTable(femur.Object.ToLocalPoint(now[i])), 100)!.Value.Height);
        }

        float atRest = HeightAt(0);
        // Judged against the muscle's own height at rest: from 50 mm it would have to come down to
        // 40 or less.
        Assert.All([0.5f, 0.75f, 1], share => Assert.InRange(HeightAt(share), 0, 0.8f * atRest));
    }

    /// <summary>The arm is lifted above the process from which it arises.</summary>
    [Fact]
    public void CoracobrachialisDoesNotSagBelowItsOrigin()
    {
        Func<float, float> drop = DropBelowOrigin("shoulder_flexion", "400865", new(135, -101, 1321));
        // The muscle rises from its origin here, so hardly any of it may hang lower.
        Assert.InRange(drop(0.75f), 0, 6);
    }

    /// <summary>If it turned right at its origin, it would be crumpled into a knot beside the humerus.</summary>
    [Fact]
    public void BrachioradialisRunsDownToTheBentElbowBeforeItTurns()
    {
        Func<float, float> drop = DropBelowOrigin("elbow_flexion", "400887", new(224, -62, 1094));
        // The lower bound is the point of this test: some of the muscle must still reach at least
        // 26 mm below its origin when the elbow is bent.
        Assert.All([0.75f, 1], share => Assert.InRange(drop(share), 26, 60));
    }

    /// <summary>The cartilages are bent themselves, so nothing rigid carries what arises from them.</summary>
    [Fact]
    public void BreathingInTheDiaphragmStaysOnTheCostalArch()
    {
        ActionModel model = ActionModel.Load("inspiration", "inspiration", parent: null)!;
        Renderer[] leaves = [.. model.Object.GetAllInChildren<Renderer>()];
        Renderer[] arch = Array.FindAll(leaves, leaf => leaf.Object.Name.StartsWith("Costal cartilage", StringComparison.Ordinal));
        Renderer diaphragm = leaves.Single(leaf => leaf.Object.Name.StartsWith("Diaphragm", StringComparison.Ordinal));

        // Measures from each chosen point to the nearest cartilage vertex, both in the pose of the
        // given share.
        float[] GapsAt(float share, int[] points)
        {
            model.Show(share);
            Vector3[] now = PointsOf(diaphragm), cartilage = [.. arch.SelectMany(PointsOf)];
            return Array.ConvertAll(points, i =>
                cartilage.Min(point => Vector3.Distance(Specimen.ToTable(point), Specimen.ToTable(now[i]))));
        }

        int[] sample = [.. Enumerable.Range(0, diaphragm.Mesh!.Vertices.Length).Where(i => i % 4 == 0)];
        // The rim is what lies within 4 mm of the cartilages at the start. The same vertices are
        // measured again at the end, where their mean gap may be 5 mm.
        int[] rim = [.. sample.Zip(GapsAt(0, sample)).Where(point => point.Second < 4).Select(point => point.First)];
        Assert.NotEmpty(rim);
        Assert.InRange(GapsAt(1, rim).Average(), 0, 5);
    }

    [Fact]
    public void APointCacheThatIsCutOffIsRefused()
    {
        Mesh quad = Shapes.Quad();
        byte[] whole = PoseOf(quad);

        Assert.NotNull(PointCache.Decode(whole)!.Of(quad));
        // A mesh of the same name but another shape must be refused as well, so the name alone
        // does not make a match.
        Assert.Null(PointCache.Decode(whole)!.Of(Shapes.Sphere(name: quad.Name)));
        // Tries each shorter length from a single byte up, so a cut at any place is covered.
        Assert.All(Enumerable.Range(1, whole.Length - 1), length => Assert.Null(PointCache.Decode(whole[..length])));
    }

    /// <summary>By how much farther each stroke is from the muscle than it was modelled, in millimetres.</summary>
    private static float[] GapsAt(ActionModel model, float share, Renderer[] flesh, Dab[][] strokes)
    {
        model.Show(share);
        // Read from the meshes and not from the pose, so it is the same for each share.
        Vector3[] rest = [.. flesh.SelectMany(leaf => leaf.Mesh!.Vertices.ToArray()).Select(vertex => Specimen.ToTable(vertex.Position))];
        Vector3[] now = [.. flesh.SelectMany(PointsOf).Select(Specimen.ToTable)];
        // Takes the dab from the table into the world and then along with its bone, to where the
        // bone now carries it.
        Vector3 Carried(Dab dab) => Specimen.ToTable(LeafOf(model, dab.Leaf).Object.ToWorldPoint(WorldFrame.ToWorld(dab.Place)));
        float Gap(Vector3[] points, Vector3 place) => points.Min(point => Vector3.Distance(point, place));
        // Subtracts the gap that was there as modelled: 4.5 mm now and 1 mm at rest make 3.5. A
        // dab that the muscle has come closer to counts as negative and lowers the stroke's mean.
        return Array.ConvertAll(strokes, stroke => stroke.Average(dab => Gap(now, Carried(dab)) - Gap(rest, dab.Place)));
    }

    /// <summary>
    /// Throws if the action has no leaf with this mesh name, or more than one.
    /// </summary>
    private static Renderer LeafOf(ActionModel model, string id) =>
        model.Object.GetAllInChildren<Renderer>().Single(leaf => leaf.Mesh!.Name == id);

    /// <summary>By how much a muscle hangs below its origin in each pose.</summary>
    /// <param name="place">The point of the muscle that is closest to here at rest is its origin.</param>
    private static Func<float, float> DropBelowOrigin(string action, string id, Vector3 place)
    {
        ActionModel model = ActionModel.Load(action, action, parent: null)!;
        Renderer muscle = LeafOf(model, id);
        int origin = muscle.Mesh!.Vertices.ToArray().Index().MinBy(point => Vector3.Distance(Specimen.ToTable(point.Item.Position), place)).Index;
        // The origin is found once, and each call then poses the shared model anew.
        return share =>
        {
            model.Show(share);
            float[] heights = Array.ConvertAll(PointsOf(muscle), point => Specimen.ToTable(point).Z);
            // The origin is among the heights, so the drop is 0 when nothing hangs lower, and
            // never negative.
            return heights[origin] - heights.Min();
        };
    }

    /// <summary>
    /// Height is negative inside a surface. If Nearest finds nothing within Reach, the comparison
    /// with null is false and the point counts as outside.
    /// </summary>
    private static bool IsIn(RayTree bones, Vector3 world, float depth) => bones.Nearest(Specimen.ToTable(world), Reach)?.Height < -depth;

    /// <summary>The points that have the other surface before them, or behind them with a <paramref name="way"/> of -1.</summary>
    private static int[] Facing(Surface surface, Surface other, int way)
    {
        var tree = new RayTree(other);
        Vector3[] rays = Array.ConvertAll(surface.FacetNormals(), normal => normal * way);
        // The ray starts 0.2 mm off the facet, so that a surface touching it there is not met at
        // once.
        return [.. Enumerable.Range(0, rays.Length).Where(i => tree.Cast(surface.At(i) + rays[i] * 0.2f, rays[i], Far) < Far)];
    }

    /// <summary>
    /// Uses the triangles of the rest surface for the bent points, which relies on both having
    /// their vertices in the same order. The point normals are all UnitZ, so only positions and
    /// triangles mean anything in the result.
    /// </summary>
    private static Surface Bent(Renderer leaf, Surface rest)
    {
        var bent = new Surface();
        foreach (Vector3 point in PointsOf(leaf))
            bent.Add(new SurfacePoint(Specimen.ToTable(point), Vector3.UnitZ));
        bent.Triangles.AddRange(rest.Triangles);
        return bent;
    }

    /// <summary>
    /// ToArray makes a copy, so the deformation is written there and the mesh keeps its modelled
    /// shape. Rigid leaves have no deformation and move only through their object's transform.
    /// </summary>
    private static Vector3[] PointsOf(Renderer leaf)
    {
        PackedVertex[] vertices = leaf.Mesh!.Vertices.ToArray();
        leaf.Deformation?.Write(leaf.Pose, vertices);
        return Array.ConvertAll(vertices, vertex => leaf.Object.ToWorldPoint(vertex.Position));
    }

    /// <summary>The most by which an edge has grown beyond what a stretched muscle needs.</summary>
    private static float Torn(Mesh mesh, Vector3[] rest, Vector3[] now)
    {
        float worst = 0;
        // Each corner is paired with the next one of its triangle, and the third with the first:
        // index 5 goes with 3.
        for (int i = 0; i < mesh.Triangles.Length; i++)
        {
            (int a, int b) = (mesh.Triangles[i], mesh.Triangles[i % 3 == 2 ? i - 2 : i + 1]);
            float Length(Vector3[] points) => Vector3.Distance(Specimen.ToTable(points[a]), Specimen.ToTable(points[b]));
            // An edge of 4 mm may grow to 20. At 21 it counts as torn, with a growth of 17. If no
            // edge passes its limit the result stays 0, which the caller takes as whole.
            if (Length(now) > 2.5f * Length(rest) + 10) worst = MathF.Max(worst, Length(now) - Length(rest));
        }
        return worst;
    }
}
