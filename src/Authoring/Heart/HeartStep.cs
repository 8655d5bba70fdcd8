/*
 * Builds the files of the beating heart in one pass of Run. Leaves that are modelled like the
 * body's are shaped in parallel, then shaded together, and after that all leaves are posed in
 * parallel at their key frames. The meshes and poses are shipped along with a motion table that
 * says when each pose is due, and ShipSignals adds what follows from the beat alone or from the
 * conduction and arrow tables. Results are gathered in the order of the leaves, whichever thread
 * finishes first.
 */
using System.Collections.Concurrent;
using Engine.Audio;

namespace Authoring.Heart;

/// <summary>
/// Ships the beating heart as a close-up with the motion of one beat, and beside it "_impulse" (the pictures of the conduction wave),
/// "_arrows" (when each is hidden), "_ecg" and the heart sounds.
/// </summary>
public sealed class HeartStep(Lazy<SculptTable> bodyWorks, string contentFolder) : CloseUpStep(Scene, bodyWorks, contentFolder)
{
    public const string Scene = "beating_heart";

    internal const string Source = $"{Folder}/{Scene}";

    private const string Shipped = $"Models/{Scene}";
    private const int EcgSamplesInFrame = 2;

    /// <summary>
    /// In degrees: the side of the body from which all four valves are seen, and the tilt that points the apex to the right.
    /// </summary>
    private const float Yaw = 42, Pitch = 24, Tilt = 11;

    private static readonly Vector3 Middle = new(22, -122, 1240);

    /// <summary>
    /// These five names must match those that HeartModel reads, or a change to a table would not
    /// count as a change of input.
    /// </summary>
    public override IEnumerable<string> Inputs =>
        [.. base.Inputs, .. ((string[])["phases", "valves", "blood", "arrows", "conduction"]).Select(table => $"{Source}/{table}.tsv")];

    public override void Run(BuildContext build)
    {
        BodyTables tables = ReadTables(build.Content(Source));
        var heart = new HeartModel(tables, table => build.ReadTable($"{Source}/{table}.tsv"));
        BodyPart[] leaves = [.. tables.Parts.Where(part => part.IsLeaf)];
        BuildCache cache = build.Cache("shapes", Shaper.Makers);
        var shapes = new ConcurrentDictionary<BodyPart, Shape>();
        build.InParallel("Shaping the heart", Array.FindAll(leaves, leaf => heart.IsModelled(leaf.Id)), leaf =>
        {
            ShapeRecipe recipe = ShapeRecipe.Of(leaf, tables, cache);
            shapes[leaf] = Shape.Cached(cache, leaf, recipe.ToString(), recipe.Build);
        });

        // Shading takes all the shapes at once, so the shaping above has to be complete.
        var shading = new Shading([.. leaves.Where(shapes.ContainsKey).Select(leaf => shapes[leaf])], tables.Works, build.Cache("shapes", Shading.Makers));
        var posed = new ConcurrentDictionary<BodyPart, (List<int> Frames, (Mesh, Vertex[][]) Shapes)>();
        // A leaf without an entry in shapes is one that IsModelled turned down, and the heart's
        // own tables give it its form.
        build.InParallel("Posing the heart", leaves, leaf =>
            posed[leaf] = Posed(leaf.Id, shapes.TryGetValue(leaf, out Shape? shape) ? heart.Of(shading.Of(shape)) : heart.Of(leaf)));

        Ship(build, tables, [], [.. leaves.Select(leaf => posed[leaf].Shapes)]);
        // The pose number is the place in the leaf's list of key frames, not the frame itself. The
        // time is in seconds: frame 42 of 84 falls at 0.46875.
        build.Write($"{Shipped}_motion.tsv", Rows(MotionTable.Columns, leaves.SelectMany(leaf => posed[leaf].Frames.Select((frame, pose) =>
            $"{leaf.Id}\t{frame * Heartbeat.Seconds / Heartbeat.Frames}\t0,0,0\t0,0,0\t0,0,0\t{pose}\t0"))));
        ShipLooks(build);
        ShipSignals(build, heart);
    }

    private static string Rows(string head, IEnumerable<string> rows) => string.Join('\n', rows.Prepend(head));

    private static void ShipSignals(BuildContext build, HeartModel heart)
    {
        build.Write($"{Shipped}_impulse.png", heart.Conduction.Pictures().EncodePng());
        build.Write($"{Shipped}_arrows.tsv", Rows("id\tfrom\tto",
            heart.Arrows.Select(arrow => $"{arrow.Key}\t{arrow.Value.Hidden.From}\t{arrow.Value.Hidden.To}")));
        // Two samples a frame make 168 rows, the curve being read between frames as well: sample 3
        // is frame 1.5. The last is frame 83.5, since frame 84 already belongs to the next beat.
        build.Write($"{Shipped}_ecg.tsv", Rows("millivolts", Enumerable.Range(0, Heartbeat.Frames * EcgSamplesInFrame)
            .Select(sample => $"{heart.Beat.Ecg[(float)sample / EcgSamplesInFrame]:0.000}")));
        build.Write($"{HeartSounds.Folder}/supported_bpms.txt", string.Join('|', HeartSounds.Rates));
        foreach (int rate in HeartSounds.Rates)
            build.Write($"{HeartSounds.Folder}/heart_beat_{rate}.wav", Wave.Encode(HeartSounds.Of(heart.Beat, rate)));
    }

    /// <summary>
    /// The mesh itself is pose 0, taken at frame 0, and the later key frames become the poses after
    /// it. Skip(1) therefore relies on the list of key frames beginning with 0.
    /// </summary>
    private static (List<int> Frames, (Mesh, Vertex[][]) Shapes) Posed(string id, MovingLeaf leaf)
    {
        List<int> frames = leaf.KeyFrames();
        return (frames, (WorldFrame.ToMesh(id, TurnedToFront(leaf.At(0)), leaf.Uv),
            [.. frames.Skip(1).Select(frame => WorldFrame.ToPose(TurnedToFront(leaf.At(frame))))]));
    }

    /// <summary>
    /// Changes the surface it is given and returns that same one, so the caller must not need the
    /// unturned surface afterwards. The turn about the vertical axis is applied first, then pitch
    /// and tilt. Positions turn about Middle, which stays in place; normals and fibres are
    /// directions and turn without that offset.
    /// </summary>
    private static Surface TurnedToFront(Surface surface)
    {
        Matrix4x4 turn = Numbers.Turn(new(0, 0, -Yaw)) * Numbers.Turn(new(Pitch, -Tilt, 0));
        foreach (ref SurfacePoint point in surface.PointSpan)
        {
            point.Position = Middle + Vector3.Transform(point.Position - Middle, turn);
            point.Normal = Vector3.Transform(point.Normal, turn);
            point.Fibre = Vector3.Transform(point.Fibre, turn);
        }
        return surface;
    }
}
