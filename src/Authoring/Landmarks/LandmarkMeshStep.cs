using System.Security.Cryptography;

namespace Authoring.Landmarks;

/// <summary>
/// Ships "Models/landmark_meshes": the finest mesh of every leaf that carries landmarks, cut along their borders. A mesh has the id of
/// its leaf for a name, and after an "@" its subview if it has one.
/// </summary>
public sealed class LandmarkMeshStep : IBuildStep
{
    /// <summary>How many edges of a border go across what is shown: each is then some five pixels long when it fills the screen.</summary>
    private const float EdgesAcross = 220;

    /// <summary>In millimetres. The end of a long bone and a hand are looked at from nearer than the whole.</summary>
    private const float LongestOnBone = 0.7f, LongestOnSkin = 3;

    public IEnumerable<string> Inputs => [LandmarkPlans.Folder, "body/sculpt", .. Structures.Inputs];

    public string Circumstances => typeof(Mesh).Module.ModuleVersionId.ToString();

    /// <summary>The models on which landmarks lie.</summary>
    internal static bool MakesModel(IBuildStep step) => step is BodyStep || (step is CloseUpStep && step.Name.StartsWith("tooth_"));

    public bool Needs(IBuildStep other) => MakesModel(other);

    public void Run(BuildContext build)
    {
        var structures = new Structures(build);
        BuildCache cache = build.Cache("landmarks", typeof(Job));
        Job[] jobs = [.. new LandmarkPlans(build, structures).All.SelectMany(plan => JobsOf(plan, structures, build))];
        var packs = jobs.Select(job => job.Pack).Distinct().ToDictionary(path => path, path => build.ReadShipped(path));
        var contents = packs.ToDictionary(pack => pack.Key, pack => MeshPack.List(new MemoryStream(pack.Value)));
        var entries = new byte[jobs.Length][];
        build.InParallel("Landmarks", [.. jobs.Index()], numbered =>
        {
            Job job = numbered.Item;
            Mesh mesh = MeshPack.ReadAt(new MemoryStream(packs[job.Pack]), contents[job.Pack][job.Leaf.Id].Offset)
                .AsWall(_ => false); // A bone is shown alone here, and light reaches all of it.
            entries[numbered.Index] = job.Cut(mesh, cache);
        });
        cache.Sweep();
        build.Write("Models/landmark_meshes.bin", MeshPack.Join(entries));
        build.Write("Models/landmark_" + Rainbow.FileName, Rainbow.Png());
    }

    private static IEnumerable<Job> JobsOf(LandmarkPlan plan, Structures structures, BuildContext build)
    {
        bool isInBody = plan.Scene == "";
        string pack = isInBody ? $"Models/{FinishedModel.Body}_near.bin" : $"Models/{plan.Scene}_meshes.bin";
        SculptTable works = isInBody ? structures.Body.Works
            : SculptTable.Read(build.Content($"{CloseUpStep.Folder}/{plan.Scene}/sculpt"), structures.Body.Works);
        bool IsOwned(BodyPart? part) =>
            part is not null && (plan.Owners.Contains(part) || IsOwned(structures.ById.GetValueOrDefault(part.ParentId)));
        float longest = plan.Kind is LandmarkPlan.Bone or "brain" ? LongestOnBone : LongestOnSkin;
        return
            from leaf in structures.Parts
            where leaf.IsLeaf && (isInBody ? IsOwned(leaf) : structures.SceneOf(leaf) == plan.Scene)
            from subview in plan.Regions.GroupBy(region => region.Landmark.Subview)
            let territory = new Territory(subview, leaf, works, isMirrored: isInBody)
            where territory.Text != ""
            select new Job(leaf, subview.Key == "" ? leaf.Id : $"{leaf.Id}@{subview.Key}", pack, territory, longest);
    }

    private sealed record Job(BodyPart Leaf, string Name, string Pack, Territory Territory, float Longest)
    {
        public byte[] Cut(Mesh mesh, BuildCache cache)
        {
            string hash = Convert.ToHexString(MD5.HashData(MeshPack.Entry(mesh)));
            return cache.Get($"{Name} {hash} {Longest} {Territory.Text}", () => MeshPack.Entry(Cut(mesh)));
        }

        private Mesh Cut(Mesh mesh)
        {
            const float Unit = WorldFrame.UnitsPerMillimetre;
            Vector3 origin = WorldFrame.ToWorld(Vector3.Zero);
            int ParcelAt(Vector3 place, Vector3 normal) =>
                Territory.ParcelAt(WorldFrame.Turn(place - origin) / Unit, WorldFrame.Turn(normal));
            float finest = MathF.Min(mesh.Bounds.Size.Length() / EdgesAcross, Longest * Unit);
            return Specks.Without(Parcelling.Of(mesh, Name, ParcelAt, Rainbow.UvOf, finest));
        }
    }
}
