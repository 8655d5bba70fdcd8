using System.Collections.Concurrent;
using System.Text;
using Authoring.Lessons;
using Authoring.Views;

namespace Authoring.Myology;

/// <summary>
/// The actions of content/actions: their entries, the tables of their moving bones and the point caches of their muscles.
/// </summary>
public sealed class MuscleActionEntries() : LessonEntries(ActionPlan.Source)
{
    private const string Bucket = "bucket_musculoskeletal_muscles";
    private const string Models = "muscle_features/ActionAnimations/", Caches = "muscle_features/PointCaches/";

    /// <summary>Bones get more keys than muscles get poses: they are cheap, and a hand swings wide.</summary>
    private const int KeysInStep = 4;

    /// <summary>The share of a thumbnail that the muscles take with all that they move.</summary>
    private const float InThumbnail = 0.9f;

    /// <summary>In world units: so far round its attachments a muscle's flesh may reach.</summary>
    private const float Flesh = 0.12f;

    public override IEnumerable<string> Inputs => base.Inputs.Append(Muscle.Source);

    protected override int Rank => 60;

    public override bool Needs(IBuildStep other) => other is BodyStep;

    public override bool TakesLong => true;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        if (blocks.Count == 0)
            return [];
        BuildContext build = lessons.Build;
        var body = new Specimen(build, lessons.Views.Body);
        var (joints, muscles) = (Joint.ReadAll(build), Muscle.ReadAll(build));
        ActionPlan[] plans = [.. Block.Unique(blocks).Select(block => new ActionPlan(block, body, joints, muscles))];

        BuildCache cache = build.Cache("actions", typeof(Rehearsal));
        var bent = new ConcurrentDictionary<SoftPart, byte[]>();
        build.InParallel("Moving", [.. plans.SelectMany(plan => plan.SoftParts.Select(part => (plan, part)))], each =>
        {
            Rig rig = Rigging.Of(body, each.plan, each.part);
            bent[each.part] = Rehearsal.Run(rig, cache);
        });
        cache.Sweep();

        var (actions, listings) = (new List<Entry>(), new List<Entry>());
        foreach (ActionPlan plan in plans)
        {
            byte[] points = [.. plan.SoftParts.SelectMany(part => bent[part])];
            string model = Model(body, plan);
            build.Write($"{Caches}{plan.Block.Key}.bin", points);
            build.Write($"{Models}{plan.Block.Key}.tsv", model);
            actions.Add(EntryOf(body, plan, lessons, actions.Count + 1, StepStamp.Hash([.. points, .. Encoding.UTF8.GetBytes(model + MarkOf(plan, lessons.Views.Body))])));
            listings.AddRange([Buckets.Listing(Bucket, actions[^1]), .. lessons.Buckets.FurtherListings(plan.Block, actions[^1])]);
        }
        Entry list = Entries.Named("muscleActionList", Entries.AppName + "_muscle_action_list").With("muscleActions", actions.Links());
        return [.. actions, .. listings, list];
    }

    private static Entry EntryOf(Specimen body, ActionPlan plan, LessonContext lessons, int number, string shapes)
    {
        (Block block, Vector2 from) = (plan.Block, ViewReader.From(plan.Block));
        string[] moving = [.. plan.Bones.Where(leaf => plan.SegmentOf(leaf).Joint != null)];
        string[] framed = block.Lines("frame").Any()
            ? [.. body.Around(block.Lines("frame"), plan.Side, ActionPlan.Sex).Union(moving)]
            : plan.Bones;
        Vector3[] sweep = [.. Enumerable.Range(0, 5).Select(quarter => quarter / 4f)
            .SelectMany(share => PointsOf(body, plan, framed, share).Concat(Attachments(body, plan, share)))];
        string camera = Lens.Frame([.. sweep, .. Turned(sweep, from.X)], from, default,
            StagedView.OnFreeStage * ViewReader.Zoom(block), out Vector2 stage);

        // In the user's room the model stands on its lowest point, as large as life.
        Bounds all = PointsOf(body, plan, plan.Bones, 0).Aggregate(Bounds.Empty, (box, point) => box.Including(point));
        Vector3 eye = all.Center - Vector3.UnitZ * all.Size.Length(), foot = all.Center with { Y = all.Min.Y };
        string placing = $"{{0||arconfig|{Text(eye, '|')}|{Text(foot, '|')}|{0.001f / WorldFrame.UnitsPerMillimetre:0.###}}}";

        Entry entry = Titled(lessons.EntryOf(block, "muscleAction", ActionPlan.IdOf(block.Key)), block, "name");
        Vector3[] pictured = [.. Attachments(body, plan, Photo.ActionShare), .. PointsOf(body, plan, moving, Photo.ActionShare)];
        string picture = Lens.Frame(pictured, from, default, new Vector2(InThumbnail));
        var photo = new Photo("", Photo.ActionScene + entry.Id, "", Photo.ThumbnailSide, Photo.ThumbnailSide, picture, shapes);
        lessons.Photos.Add(photo with { Path = $"Contentful/muscleActions/thumbnails/{entry.Id}.png" });
        lessons.Photos.Add(photo with { Path = $"universal_assets/thumbs/action/action_{number}.png" });
        lessons.Assets.Add(Entries.Asset(entry.Id + ".png"));

        IEnumerable<string> working = plan.SoftParts.SelectMany(part => part.Muscles)
            .SelectMany(muscle => body.Named(muscle.Block.Lines("is"), "", "")).Distinct();
        return entry.With("category", lessons.Buckets.CategoryOf(block)).With("thumbnail", lessons.Assets[^1].Link)
            .With("fbxFileName", block.Key).With("pointCache", block.Key).With("timeline", camera + placing)
            .With("dropShadowScaleX", MathF.Round(all.Size.X, 2)).With("dropShadowScaleY", MathF.Round(all.Size.Z, 2))
            .With("associatedStructures", Entries.StructureLinks(working)).With("customData", StageData(stage));
    }

    /// <summary>
    /// Where the points are nearest to the camera and farthest from it when a user turns the model: a hand or foot that comes nearer
    /// must not slip under a toolbar.
    /// </summary>
    private static IEnumerable<Vector3> Turned(Vector3[] points, float yaw)
    {
        Vector3 middle = points.Aggregate(Bounds.Empty, (box, point) => box.Including(point)).Center;
        Vector3 away = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(0, -yaw, 0));
        return from point in points
               let axis = middle with { Y = point.Y }
               let reach = away * Vector3.Distance(point, axis)
               from end in new[] { axis - reach, axis + reach }
               select end;
    }

    private static string MarkOf(ActionPlan plan, Cast body) => body.MarkOf(plan.Bones.Concat(plan.SoftParts.SelectMany(part => part.Leaves)));

    private static IEnumerable<Vector3> PointsOf(Specimen body, ActionPlan plan, string[] leaves, float share) =>
        from leaf in leaves
        let place = plan.PlaceOf(plan.SegmentOf(leaf), share)
        from point in body.SurfaceOf(leaf).Points
        select WorldFrame.ToWorld(place.Of(point.Position));

    /// <summary>The places of the muscles' ends, with the room that they need.</summary>
    private static IEnumerable<Vector3> Attachments(Specimen body, ActionPlan plan, float share) =>
        from part in plan.SoftParts
        from muscle in part.Muscles
        from attachment in muscle.Attachments(body, part.Side, ActionPlan.Sex)
        from dab in attachment.Dabs
        let place = WorldFrame.ToWorld(plan.PlaceOf(plan.SegmentOf(dab.Leaf), share).Of(dab.Place))
        from way in new[] { Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ }
        from point in new[] { place - Flesh * way, place + Flesh * way }
        select point;

    /// <summary>A row for each segment with its keys, "turn,move" parted by "|", then one for each leaf.</summary>
    private static string Model(Specimen body, ActionPlan plan)
    {
        List<Segment> segments = [.. plan.Bones.Select(plan.SegmentOf).Distinct()];
        string Leaf(string id, string parent)
        {
            // Without its tag, which would hide the man's hip while the woman is chosen.
            TableRow row = body.RowOf(id);
            return string.Join('\t', id, parent, $"{row["label"].TrimStart('^')}#~{id}", row["tissue"], row["label"], "", "");
        }
        return string.Join('\n', [
            "id\tparent\tname\ttissue\tlabel\tpivot\tkeys",
            .. segments.Select((segment, i) => $"segment{i}\t\tSegment {i}\t\t\t{Track(plan, segment)}"),
            .. plan.Bones.Select(id => Leaf(id, $"segment{segments.IndexOf(plan.SegmentOf(id))}")),
            .. plan.SoftParts.SelectMany(part => part.Leaves).Select(id => Leaf(id, "")),
        ]);
    }

    private static string Track(ActionPlan plan, Segment segment)
    {
        if (segment.Joint is null)
            return "\t";
        Vector3 pivot = Specimen.OnSide(segment.Joint.About, segment.IsRight ? Specimen.Right : Specimen.Left);
        int last = plan.Steps * KeysInStep;
        IEnumerable<string> keys = Enumerable.Range(0, last + 1).Select(key => plan.PlaceOf(segment, (float)key / last)).Select(place =>
        {
            // The world is a mirror image of the tables' frame, so a turn runs the other way in it.
            Vector3 move = WorldFrame.Turn(place.Of(pivot) - pivot) * WorldFrame.UnitsPerMillimetre;
            return $"{Text(-WorldFrame.Turn(place.Degrees), ',')},{Text(move, ',')}";
        });
        return $"{Text(WorldFrame.ToWorld(pivot), ',')}\t{string.Join('|', keys)}";
    }

    private static string Text(Vector3 vector, char between) => $"{vector.X:0.####}{between}{vector.Y:0.####}{between}{vector.Z:0.####}";
}
