/*
 * Builds the slabs of a scene, slides and turns them, and finds the structure at a place in a
 * slab's picture. BuilderOf offers Build for a scene that has a table; Build reads the files of
 * all rows, then AddSlab makes the objects in row order, and a slab's place in that order is the
 * index that Move takes. Each slab has two children, the structures first and the filling last,
 * and StructureAt and Begin rely on this. Move and Turn share one clip, which is cleared at the
 * start of each move.
 */
using System.Globalization;

namespace Veltis.Modes;

/// <summary>The extra scene of a slice or of a cross section: one child for each slab, in a piece of glass skin.</summary>
public sealed class SliceStack : Singleton<SliceStack>
{
    /// <summary>How much of the picture the scripts of all sections fill.</summary>
    public static readonly Vector2 Stage = new(0.8f);

    private const string Folder = "xsection/scenes/", Filling = "filling";
    private const float Aside = 0.3f, Fan = 0.01f, Seconds = 2, Delay = 0.5f, Q = 0.7853982f;

    private static readonly Look CutTissue = new("cut tissue") { Shade = new(0.84f, 0.8f, 0.78f), Shine = 0.06f, Softness = 1 };

    private readonly List<SceneObject> slabs = [];
    private readonly Clip clip;

    private SliceStack() => clip = new(this);

    /// <summary>"axial", "coronal" or "sagittal".</summary>
    public string Plane { get; private init; } = "";

    public bool IsMoving => clip.IsPlaying;

    /// <summary>Slices are counted from 0, and -1 is the whole stack. Those that have slid aside go when they have arrived.</summary>
    public void Move(int from, int to, string axis, bool showsBottom)
    {
        clip.Clear();
        // Turns when the stack opens, closes or flips, not between two slices. Move(-1, 3) slides
        // at once and turns from 0.5 to 2.5 seconds; Move(3, -1) turns first, and the slabs follow
        // half a second later.
        if (from == to || from < 0 || to < 0) Turn(to < 0 ? Quaternion.Identity : TurnFor(axis, showsBottom), to < 0 ? 0 : Delay);
        foreach (var (index, slab) in slabs.Index().Where(_ => from != to))
        {
            bool goesHome = to < 0 || index == to;
            // An earlier move may have switched this slab off at its end, so it must be shown
            // before it slides home.
            if (goesHome) slab.SetActive(true);
            // From the whole stack, even slabs go to 0.3 and odd ones to -0.3; from a single slice
            // all go to 0.3. Of nine slabs the first is fanned by -0.04 and the last by 0.04.
            float aside = index % 2 == 0 || from >= 0 ? Aside : -Aside, fanned = (index - slabs.Count / 2) * Fan;
            Vector3 start = slab.LocalPosition, end = goesHome ? default : axis == "y" ? new(0, fanned, aside) : new(aside, fanned, 0);
            clip.Add(new Curve(0, 1, Seconds, Delay: to < 0 ? Delay : 0), share => slab.LocalPosition = Vector3.Lerp(start, end, share));
        }
        clip.Play(() =>
        {
            foreach (var (index, slab) in slabs.Index()) slab.SetActive(to < 0 || index == to);
        });
    }

    /// <summary>The id of the structure that covers a place of a slab's picture, from 0 to 1; null between the structures.</summary>
    public string? StructureAt(string image, Vector2 place) => slabs.Where(slab => slab.Name == image)
        .SelectMany(slab => slab.Children[0].Children)
        .Where(piece => Covers(piece.Get<Renderer>()!.Mesh!, place)).Select(UtilityFunctions.getID).FirstOrDefault();

    // The fat between the structures is none itself.
    protected override void Begin()
    {
        foreach (var slab in slabs) slab.Children[^1].Get<Renderer>()!.PickColor = null;
    }

    [ExtraSceneSource]
    private static Func<SceneObject, bool>? BuilderOf(string scene) => Resources.Exists(Folder + scene) ? root => Build(scene, root) : null;

    private static bool Build(string scene, SceneObject root)
    {
        var rows = Resources.LoadTable(Folder + scene, "image", "sex", "plane", "scale")?.Rows;
        var skins = MeshShelf.TakeAll($"{Folder}{scene}_glass");
        if (rows is not [var first, ..] || skins == null || !float.TryParse(first["scale"], CultureInfo.InvariantCulture, out float scale))
            return false;

        var holder = new SceneObject($"Section#~{scene}-whole", root) { LocalScale = new(scale) };
        var stack = holder.Add(new SliceStack { Plane = first["plane"] });
        SceneObject Glass(string sex)
        {
            var glass = new SceneObject("Glass Body", holder) { Layer = BodyLayers.Scenery };
            var skin = skins.GetValueOrDefault(sex) ?? skins.GetAt(0).Value;
            glass.Add(new Renderer { Mesh = skin, Look = TissueLooks.For("skin"), TwoSided = true });
            return glass;
        }
        // AsOrdered keeps each file beside its row, as Zip and the indices of Move need. Only the
        // reading runs in parallel; the scene objects are made after it, one by one.
        var files = rows.AsParallel().AsOrdered().Select(row => ReadSlab(row["image"])).ToArray();
        // All stops at the first slab that cannot be read or lacks a structure's mesh; later slabs
        // are then not added.
        bool isWhole = rows.Zip(files).All(slab => slab.Second is { } read && stack.AddSlab(read, slab.First["sex"]));
        root.Add(new SceneParent { maleSkin = Glass(GenderController.Male), femaleSkin = Glass(GenderController.Female) });
        return isWhole;
    }

    /// <summary>The turns are those of a stack that is seen from behind; ours faces the camera, so x and z change their signs.</summary>
    private static Quaternion TurnFor(string axis, bool showsBottom)
    {
        Quaternion turn = (axis, showsBottom) switch
        {
            ("x", true) => new(-Q, 0, 0, Q),
            ("x", false) => new(0, -Q, -Q, 0),
            ("y", true) => new(0, -Q, 0, Q),
            ("y", false) => new(0, Q, 0, Q),
            ("z", false) => new(0, MathF.PI, 0, 0),
            _ => Quaternion.Identity,
        };
        // The turn for ("x", true) goes from (-Q, 0, 0, Q) to (Q, 0, 0, Q), while those for "y"
        // stay as they are.
        return turn with { X = -turn.X, Z = -turn.Z };
    }

    private static bool Covers(Mesh mesh, Vector2 place)
    {
        // A triangle covers the place when all three cross products are positive, so its corners
        // must run counterclockwise in the picture, and a place right on an edge does not count.
        // Corners at (-1, -1), (1, -1) and (0, 1) from the place give 2, 1 and 1: covered.
        for (int first = 0; first < mesh.Triangles.Length; first += 3)
        {
            Vector2 Corner(int i) => mesh.Vertices[mesh.Triangles[first + i]].Uv - place;
            float Side(int from, int to) => Corner(from).X * Corner(to).Y - Corner(from).Y * Corner(to).X;
            if (Side(0, 1) > 0 && Side(1, 2) > 0 && Side(2, 0) > 0) return true;
        }
        return false;
    }

    private void Turn(Quaternion to, float delay)
    {
        Quaternion from = Object.LocalRotation;
        clip.Add(new Curve(0, 1, Seconds, Delay: delay), share => Object.LocalRotation = Quaternion.Lerp(from, to, share));
    }

    private static SlabFiles? ReadSlab(string name) =>
        SliceImage.Load(name) is { Cadaver.Picture: { } map } image && MeshShelf.TakeAll($"{SliceImage.Folder}{name}_meshes") is { } meshes
            ? new(name, image, map, meshes)
            : null;

    private bool AddSlab(SlabFiles files, string sex)
    {
        var (name, image, map, meshes) = files;
        void AddPiece(string objectName, string mesh, SceneObject parent) => new SceneObject(objectName, parent)
            .Add(new Renderer { Mesh = meshes.GetValueOrDefault(mesh), Look = CutTissue, Map = map, ShowsMap = true });

        slabs.Add(new SceneObject(name, Object));
        var structures = new SceneObject($"Slice#{sex}~{name}", slabs[^1]);
        foreach (var pin in image.Pins) AddPiece(pin.ObjectName, pin.StructureID, structures);
        AddPiece(Filling, Filling, slabs[^1]);
        // The last child is the filling just added, so only it gets the layer of a sex; the
        // structures carry the sex in their parent's name.
        if (sex != "") slabs[^1].Children[^1].Layer = sex == GenderController.Male ? BodyLayers.Male : BodyLayers.Female;
        // A missing mesh leaves a piece without a shape and is reported only here; the filling is
        // not checked.
        return image.Pins.All(pin => meshes.ContainsKey(pin.StructureID));
    }

    private sealed record SlabFiles(string Name, SliceImage Image, Picture Map, OrderedDictionary<string, Mesh> Meshes);
}
