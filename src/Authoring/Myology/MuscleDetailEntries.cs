/*
 * Builds an entry with four camera scripts for each muscle and side, writes its pin tables and
 * links its structures to it. Read pairs the muscles with the actions that name them, then runs a
 * Maker for each muscle and side in parallel. Each result goes into a slot of its own, so the
 * order of the entries does not depend on which Maker ends first. A Maker uses one choice of
 * flesh, bones and viewing angle for its scripts, and leans the pins toward that same viewer.
 */
using Authoring.Lessons;
using Authoring.Records;
using Authoring.Views;

namespace Authoring.Myology;

/// <summary>The four views of every muscle in content/muscles, for each side, and its pins.</summary>
public sealed class MuscleDetailEntries() : LessonEntries(Muscle.Source)
{
    public override IEnumerable<string> Inputs => [.. base.Inputs, ActionPlan.Source, .. Structures.Inputs];

    public override bool Needs(IBuildStep other) => other is BodyStep;

    protected override IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons)
    {
        if (blocks.Count == 0)
            return [];
        var body = new Specimen(lessons.Build, lessons.Views.Body);
        var structures = new Structures(lessons.Build);
        // Read anew rather than made from the given blocks, because a muscle also needs the head
        // of its region, from which it inherits lines.
        List<Muscle> muscles = Muscle.ReadAll(lessons.Build);
        // A muscle that no action names gets an empty sequence from the lookup, not an exception.
        var actions = Block.Read(lessons.Build.Files(ActionPlan.Source, "*.txt"))
            .SelectMany(action => ActionPlan.MuscleKeys(action).Select(key => (Muscle: key, Action: action.Key)))
            .ToLookup(pair => pair.Muscle, pair => pair.Action);
        (Muscle Muscle, string Side)[] sides = [.. muscles.SelectMany(muscle => muscle.Sides.Select(side => (muscle, side)))];
        var entries = new Entry[sides.Length][];
        // The spread runs Make to its end here, so its files are written within the parallel step.
        lessons.Build.InParallel("Pinning", [.. sides.Index()], each =>
            entries[each.Index] =
                [.. new Maker(body, structures, each.Item.Muscle, each.Item.Side).Make(lessons.Build, actions[each.Item.Muscle.Key])]);
        return entries.SelectMany(made => made);
    }

    /// <summary>
    /// Body and structures are shared by Makers that run at once; the lazily filled properties
    /// belong to one Maker.
    /// </summary>
    private sealed class Maker(Specimen body, Structures structures, Muscle muscle, string side)
    {
        private readonly Block block = muscle.Block;
        private readonly string[] flesh = muscle.Flesh(body, side);

        /// <summary>
        /// The right side mirrors the yaw alone: 30 degrees becomes -30, and the pitch stays.
        /// </summary>
        private Vector2 From => ViewReader.From(block) * new Vector2(side == Specimen.Right ? -1 : 1, 1);

        private string[] Shown => field ??= Bones("");

        private Vector3[] Footprints => field ??=
            [.. muscle.Attachments(body, side, "male").SelectMany(each => each.Dabs, (_, dab) => WorldFrame.ToWorld(dab.Place))];

        public IEnumerable<Entry> Make(BuildContext build, IEnumerable<string> actions)
        {
            string[] whole = body.Named(block.Lines("is"), side, "");
            string[] arteries = body.Named(block.Lines("artery"), side, ""), nerves = body.Named(block.Lines("nerve"), side, "");
            // Takes the region's lines with the muscle's own. Trunks are shown but not selected.
            string[] Trunks(string setting) => body.Leaves(muscle.Around(setting), side, "");

            // The muscle is glass wherever the point of the view lies under it. The info box describes what is selected last.
            var (attachments, stage) = View([], [], isGlass: true).OnStageOfItsOwn();
            // Reversed, the artery or nerve named first is selected last, so the info box
            // describes it. An unpaired muscle has an empty side, whose trailing underscore is
            // trimmed.
            Entry entry = Entries.Named("muscleDetailsView", $"muscle_{muscle.Key}_{side}".TrimEnd('_').ToLowerInvariant())
                .With("attachmentsTimeline", attachments)
                .With("bloodSupplyTimeline", Script([.. arteries, .. Trunks("arteries")], [.. arteries.Reverse()], isGlass: true))
                .With("innervationTimeline", Script([.. nerves, .. Trunks("nerves")], [.. nerves.Reverse()], isGlass: true))
                .With("detailsTimeline", Script([.. arteries, .. nerves, .. Trunks("arteries"), .. Trunks("nerves")], [], isGlass: false))
                .With("relatedMuscleActions", Entry.LinksTo(actions.Select(ActionPlan.IdOf)))
                .With("customData", StageData(stage));
            yield return entry;

            // A tap selects a head, and a search the whole muscle.
            string pins = new PinSet(body, muscle, side, TowardViewer()).Shipped(Bones);
            string[] parts = [.. whole.Union(body.Leaves(block.Lines("is"), side, ""))];
            // Each part gets the same table, under its own id.
            foreach (string id in parts)
                build.Write($"{PinSet.Path}{id}.tsv", pins);
            foreach (string id in structures.WithCopies(parts))
                yield return Entries.Structure(id).With("muscleDetailsView", entry.Link);
        }

        /// <summary>
        /// A unit vector in the body's frame, since PinSet compares it with bone normals before
        /// turning them to the world. Yaw and pitch 0 give (0, -1, 0); yaw 90 gives (1, 0, 0).
        /// </summary>
        private Vector3 TowardViewer()
        {
            Vector2 angles = Vector2.DegreesToRadians(From);
            return new Vector3(MathF.Sin(angles.X) * MathF.Cos(angles.Y), -MathF.Cos(angles.X) * MathF.Cos(angles.Y), MathF.Sin(angles.Y));
        }

        /// <summary>The axial skeleton is shown whole, the limbs of one side.</summary>
        private string[] Bones(string sex) =>
        [
            .. body.Around(muscle.Around("with"), side, sex).Except(body.Leaves(block.Lines("hide"), "", sex))
                .Union(muscle.Attachments(body, side, sex == "" ? "male" : sex).Select(attachment => attachment.Pin.Leaf)).Except(flesh),
        ];

        /// <summary>
        /// Drops the stage: the entry's custom data takes it from the attachments view.
        /// </summary>
        private string Script(string[] others, string[] selected, bool isGlass) => View(others, selected, isGlass).OnStageOfItsOwn().Script;

        /// <summary>
        /// The block's "fade" lines count only when something is selected, and only for bones
        /// already shown.
        /// </summary>
        private StagedView View(string[] others, string[] selected, bool isGlass) =>
            new(body.Cast, [.. flesh, .. Shown, .. others.SelectMany(id => body.Cast.LeavesOf(id, ""))], flesh, "")
            {
                Scene = "",
                Subjects = flesh,
                AlsoFramed = Footprints,
                Faded = [.. isGlass ? flesh : [],
                    .. selected.Length > 0 ? body.Leaves(block.Lines("fade"), side, "").Intersect(Shown) : []],
                Selected = selected,
                From = From,
                Zoom = ViewReader.Zoom(block),
            };
    }
}
