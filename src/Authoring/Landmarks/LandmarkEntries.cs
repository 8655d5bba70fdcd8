/*
 * Turns each landmark plan into entries: a node for each landmark, a view for each owner, and the
 * owner's structure with a link to that view. One Maker serves all plans and holds the view reader
 * and the colour map. Its EntriesOf picks the family, makes the nodes through NodeOf and then lets
 * the views link them. Plans may repeat shared entries, such as the map, since Read keeps the
 * first of each id.
 */
using Authoring.Views;

namespace Authoring.Landmarks;

/// <summary>
/// The landmarks with their names and colours, a view for each structure that carries some, and the structure's link to it.
/// </summary>
public sealed class LandmarkEntries : EntryStep
{
    public override IEnumerable<string> Inputs => [LandmarkPlans.Folder, ViewReader.TwinsTable, .. Structures.Inputs];

    /// <summary>
    /// Pronunciations are linked only if a speaker is found, so a change of the speaker must make
    /// the step run again. Without one, nothing is added here.
    /// </summary>
    public override string Circumstances => base.Circumstances + Speaker.Find();

    public override bool Needs(IBuildStep other) => LandmarkMeshStep.MakesModel(other);

    protected override IEnumerable<Entry> Read(BuildContext build)
    {
        var maker = new Maker(new ViewReader(build), Media(build, Rainbow.FileName, Rainbow.Png()));
        return [.. new LandmarkPlans(build, new Structures(build)).All.SelectMany(maker.EntriesOf).DistinctBy(entry => entry.Id)];
    }

    /// <param name="Link">The field by which a structure links a view of this kind.</param>
    /// <param name="Prefix">The program takes it off the ids again.</param>
    private sealed record Family(string Type, string Link, string Prefix)
    {
        public static readonly Family Bony = new("bonyLandmark", "landmarkView", "landmark_");
        public static readonly Family Generic = new("genericLandmark", "genericLandmark", "landmarkview_");
        public static readonly Family Dental = new("dentalLandmark", "dentalLandmarkView", "dental_landmark_");
    }

    private sealed class Maker(ViewReader reader, Entry map)
    {
        private readonly bool hasClips = Speaker.Find() != null;

        public IEnumerable<Entry> EntriesOf(LandmarkPlan plan)
        {
            Family family = plan.Kind switch { LandmarkPlan.Bone => Family.Bony, LandmarkPlan.Tooth => Family.Dental, _ => Family.Generic };
            List<Entry> made = [map];
            // Nodes are made before the views and once for each landmark, so that the views of
            // both sides link the same ones. NodeOf also puts the entries that a node links into
            // the list.
            var nodes = plan.Landmarks.ToDictionary(landmark => landmark, landmark => NodeOf(landmark, plan, family, made));
            foreach (BodyPart owner in plan.Owners)
            {
                Entry view = new Entry(family.Type + "View", "lv_" + owner.Id)
                    .With("id", family.Prefix + plan.Block.Key)
                    .With("timeline", Staged(plan, owner).OnStageOfItsOwn().Script)
                    .With("nodes", plan.LandmarksOf(owner).Select(landmark => nodes[landmark]).Links());
                // With changes the entry in place, so its result can be dropped here.
                if (family != Family.Bony)
                    view.With("scene", plan.Scene);
                if (family == Family.Generic)
                    view.With("tags", Json.Array([(Json)plan.Kind])).With("gender", owner.Sex == "female" ? "female" : "male")
                        .With("rainbowMaps", Json.Array([map.Link])).With("objectsToReceiveMap", Entries.StructureLinks([owner.Id]));
                made.AddRange(view, Entries.Structure(owner.Id).With(family.Link, view.Link));
            }
            return made.Concat(nodes.Values);
        }

        private Entry NodeOf(Landmark landmark, LandmarkPlan plan, Family family, List<Entry> made)
        {
            Json LinkTo(Entry entry)
            {
                made.Add(entry);
                return entry.Link;
            }

            (byte red, byte green, byte blue) = Rainbow.Of(landmark.Parcel);
            string key = landmark.Term.Key, clip = SpokenName.Of(landmark.Name(Language.English)).Clip;
            // The colour must be the one that the map has for this parcel. Parcel 6 gives red 6 %
            // 4 * 85 = 170, green 6 / 4 * 85 = 85 and blue 0.
            Entry node = new Entry(family.Type, $"lm_{plan.Block.Key}_{landmark.Subview}{landmark.Parcel}")
                .With("id", family.Prefix + key).WithEach("name", language => landmark.Name(language))
                .With("red", red).With("green", green).With("blue", blue);
            if (landmark.Latin != "")
                node.With("latinName", LinkTo(new Entry("latinName", "ll_" + key).With("name", landmark.Latin)));
            if (hasClips)
                node.With("pronunciation", LinkTo(new Entry("pronunciationFile", "lp_" + clip).With("id", clip)));
            // A dental node links its text as an entry of its own. That entry's id comes from the
            // term, so nodes of the same term share it.
            return family != Family.Dental ? node.WithEach("text", language => landmark.Text(language))
                : node.With("type", landmark.Subview).With("definition",
                    LinkTo(new Entry("definition", "ld_" + key).With("id", "def_" + key)
                        .WithEach("text", language => landmark.Text(language))));
        }

        /// <summary>The side from which the left one is seen is mirrored for the right one.</summary>
        private StagedView Staged(LandmarkPlan plan, BodyPart owner)
        {
            string from = plan.Block["from"];
            // In the body only the direction is turned for the right side: "x" becomes "-x", and
            // "-x" becomes "x". A close-up keeps its direction, and its finished view is mirrored
            // at the end instead.
            if (plan.Scene == "" && owner.Side == "R")
                from = from.StartsWith('-') ? from[1..] : "-" + from;
            // Only a view in the body names its owner as what to show. The scene, if any, is
            // inherited from the plan with "hide" and "zoom", but "from" is set here because it
            // may have been turned.
            string text = $"[view {plan.Block.Key}]\nfrom: {from}\n" + (plan.Scene == "" ? $"show: {owner.Id}" : "");
            StagedView view = reader.Read(Block.Parse(text, plan.Block.Where)[0].Inheriting(plan.Block, ["scene", "hide", "zoom"]));
            return plan.Scene != "" && owner.Side == "R" ? view.Mirrored() : view;
        }
    }
}
