namespace Authoring.Myology;

/// <summary>Gathers from an action all that decides how one of its soft parts is bent.</summary>
internal static class Rigging
{
    /// <summary>In millimetres: bones that never come this near to the modelled muscle's box are not in its way.</summary>
    private const float Neighbourhood = 25;

    /// <summary>In millimetres: what goes along may bend, so a longer stroke on it does not move as one.</summary>
    private const float LongestPiece = 30;

    public static Rig Of(Specimen body, ActionPlan plan, SoftPart part)
    {
        Mesh[] meshes = Array.ConvertAll(part.Leaves, body.FineMeshOf);
        Bounds box = meshes.Aggregate(Bounds.Empty, (all, mesh) => all.Including(mesh.Bounds))
            .Grown(Neighbourhood * WorldFrame.UnitsPerMillimetre);
        var bones = plan.Bones.Where(leaf => body.MeshOf(leaf).Bounds.Overlaps(box)).ToLookup(plan.SegmentOf);
        Attachment[] ends = [.. part.Muscles.SelectMany(muscle => muscle.Attachments(body, part.Side, ActionPlan.Sex))];
        Dab[][] strokes = [.. ends.Concat(Further(Muscle.Sling))
            .SelectMany(attachment => attachment.Strokes).Where(stroke => !part.Leaves.Contains(stroke[0].Leaf))
            .SelectMany(stroke => CompanionOf(plan, stroke) == null ? [stroke] : Pieces(stroke))];
        IEnumerable<Attachment> Further(string setting) => part.Muscles.SelectMany(muscle => muscle.Block.Lines(setting))
            .Select(line => Attachment.Read(line, body, part.Side, ActionPlan.Sex));
        bool IsBone(string leaf) => body.RowOf(leaf)["tissue"] is not ("tendon" or "ligament");
        Dab[][] carried = Array.FindAll(strokes, stroke => CompanionOf(plan, stroke) != null);
        Segment[] held = [.. strokes.Except(carried).Where(stroke => IsBone(stroke[0].Leaf))
            .Select(stroke => plan.SegmentOf(stroke[0].Leaf)).Distinct()];
        Segment[] grips = [.. part.Leaves.Select(plan.SegmentOf).Where(segment => segment.Joint?.Within > 0)];
        List<Segment> segments = [.. bones.Select(group => group.Key).Union(held).Union(grips)];
        Hold HoldOf(Dab[] stroke) => new(stroke, Array.IndexOf(carried, stroke) is var number and >= 0 ? segments.Count + number
            : IsBone(stroke[0].Leaf) ? segments.IndexOf(plan.SegmentOf(stroke[0].Leaf))
            : null);

        bool IsPadded(string bone) => plan.SoftParts.Any(other => other != part && other.Muscles.Any(muscle =>
            muscle.Attachments(body, other.Side, ActionPlan.Sex).Any(end => !end.IsInsertion && end.Leaves.Contains(bone))));

        Course? course = part.Muscles.FirstOrDefault()?.Course;
        HashSet<Segment> guides = course is null or Course.Sheet ? [.. segments] : Spanned(plan, held);
        return new Rig(meshes, course,
            [
                .. segments.Select(segment => new Frame([.. bones[segment].Select(body.MeshOf)], guides.Contains(segment),
                    grips.Contains(segment) ? new Vector4(segment.Joint!.About, segment.Joint.Within) : null)),
                .. carried.Select(_ => new Frame([], Guides: false, Grip: null)),
            ],
            [
                .. strokes.Select(stroke =>
                    HoldOf(stroke) with { Swivels = ends.Any(end => !end.IsInsertion && end.Strokes.Contains(stroke)) }),
                .. Further(Muscle.Fascia).SelectMany(fascia => fascia.Strokes).Select(stroke => HoldOf(stroke) with { Slides = true, Sinks = !IsPadded(stroke[0].Leaf) }),
            ],
            [.. Way(plan, segments).Zip(WaysOf(body, plan, carried),
                (posture, places) => posture with { Frames = [.. posture.Frames, .. places] })]);
    }

    private static IEnumerable<Dab[]> Pieces(Dab[] stroke)
    {
        int count = (int)MathF.Ceiling(Vector3.Distance(stroke[0].Place, stroke[^1].Place) / LongestPiece);
        return count < 2 ? [stroke] : stroke.Chunk((stroke.Length + count - 1) / count);
    }

    private static SoftPart? CompanionOf(ActionPlan plan, Dab[] stroke) =>
        Array.Find(plan.SoftParts, other => other.Muscles.Length == 0 && other.Leaves.Contains(stroke[0].Leaf));

    /// <summary>
    /// What only goes along, such as a costal cartilage, is no segment, so each stroke on it has a frame that moves as it does there.
    /// </summary>
    private static IEnumerable<Placement[]> WaysOf(Specimen body, ActionPlan plan, Dab[][] carried)
    {
        var companions = Array.ConvertAll(carried, stroke =>
        {
            Rig rig = Of(body, plan, CompanionOf(plan, stroke)!);
            var (hide, obstacles) = (new Hide(rig.Meshes), new Obstacles(rig.Frames));
            var lattice = new Lattice(hide, rig.Course);
            Vector3 middle = stroke[stroke.Length / 2].Place;
            int node = lattice.Nodes.Index().MinBy(each => Vector3.DistanceSquared(each.Item.Place, middle)).Index;
            return (rig.Way, Moorings: new Moorings(rig, hide, lattice, obstacles), Node: node);
        });
        for (int step = 0; ; step++)
            yield return Array.ConvertAll(companions, each => each.Moorings.In(each.Way[step])[each.Node]);
    }

    /// <summary>
    /// The segments from each attachment up to where their chains meet. A muscle does not cling to others that it lies near.
    /// </summary>
    private static HashSet<Segment> Spanned(ActionPlan plan, Segment[] held)
    {
        IEnumerable<Segment> Chain(Segment segment) => segment.Joint is null ? [segment] : Chain(plan.ParentOf(segment)).Prepend(segment);
        Segment[] shared = [.. held.Select(Chain).Aggregate((one, other) => one.Intersect(other))];
        return [.. held.SelectMany(Chain).Except(shared.Skip(1))];
    }

    /// <summary>From the modelled posture to the nearer end of the action, and on to the other.</summary>
    private static IEnumerable<Posture> Way(ActionPlan plan, List<Segment> segments)
    {
        bool backward = plan.Departure(1) < plan.Departure(0);
        float start = backward ? 1 : 0, farthest = plan.Departure(1 - start);
        Posture At(float share, float reached, int? pose) => new([.. segments.Select(segment => plan.PlaceOf(segment, share, reached))],
            share * reached, plan.Departure(share) * reached / farthest, pose);

        int approach = plan.StepsTo(start);
        for (int step = 1; step < approach; step++)
            yield return At(start, (float)step / approach, null);
        for (int step = 0; step <= plan.Steps; step++)
        {
            int pose = backward ? plan.Steps - step : step;
            yield return At((float)pose / plan.Steps, 1, pose);
        }
    }
}
