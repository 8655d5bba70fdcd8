using Engine.Audio;

namespace Veltis.Media;

/// <summary>The parts of the beating heart's scene that its player moves.</summary>
public sealed class HeartScene
{
    public const string Name = "beating_heart";

    private const string Files = "Models/" + Name, BloodID = "699010", ConductionID = "000652_beat";
    private const float ConductionVisibility = 0.8f;

    private HeartScene(SceneObject root, Motion beat, Table arrows)
    {
        var byId = root.SelfAndDescendants().ToLookup(UtilityFunctions.getID);
        IEnumerable<MaterialFade> Faders(string id) =>
            byId[id].SelectMany(part => part.GetAllInChildren<Renderer>()).Select(leaf => leaf.Object.Add<MaterialFade>());

        Beat = beat;
        Voice = root.Add(new SoundPlayer { Loop = true });
        Blood = [.. Faders(BloodID)];
        Conduction = [.. Faders(ConductionID).Select(fader => fader.Set(it => it.ShownVisbility = ConductionVisibility))];
        Arrows = [.. arrows.Rows.SelectMany(row => Faders(row["id"]), (row, fader) =>
            new MaterialFadeData(fader, new(row.Int("from"), row.Int("to"))))];
    }

    public Motion Beat { get; }
    public SoundPlayer Voice { get; }
    public MaterialFade[] Blood { get; private set; }
    public MaterialFade[] Conduction { get; private set; }
    public MaterialFadeData[] Arrows { get; private set; }

    /// <summary>The glow that runs over the muscle, which goes on and off with the conduction system.</summary>
    public List<AnimatedMaterial> MuscleGlows { get; } = [];

    /// <summary>One beat's ECG in millivolts, at even steps; empty when its file is damaged.</summary>
    public static float[] LoadEcg() =>
        [.. Resources.LoadTable(Files + "_ecg", "millivolts")?.Rows.Select(row => Number(row["millivolts"])) ?? []];

    /// <summary>Whoever still refers to the player must not keep the meshes in memory.</summary>
    public void LetGo()
    {
        (Blood, Conduction, Arrows) = ([], [], []);
        MuscleGlows.Clear();
    }

    private static float Number(string text) => ((Json)text).Float;

    [ExtraScene(Name)]
    private static bool Build(SceneObject root)
    {
        if (!Models.Has(Name) || !Models.Load(Name, root) || root.Get<Motion>() is not { } beat) return false;
        if (Resources.LoadTable(Files + "_arrows", "id", "from", "to") is not { } arrows) return false;
        if (Resources.LoadPicture(Files + "_impulse") is not { Height: >= PlayableSceneController.FramesInBeat } sheet) return false;

        var scene = new HeartScene(root, beat, arrows);
        var player = root.Add(new PlayableSceneController(scene));
        Picture[] impulse = Frames(sheet);

        // Only what the impulse passes through has places on its pictures.
        foreach (var leaf in root.GetAllInChildren<Renderer>().Where(leaf => leaf.Mesh!.Vertices[0].Uv != default).ToArray())
        {
            var glow = leaf.Object.Add(new AnimatedMaterial(player, leaf, impulse));
            if (leaf.Get<MaterialFade>() == null) scene.MuscleGlows.Add(glow.Set(it => it.Enabled = false));
        }
        return true;
    }

    private static Picture[] Frames(Picture sheet)
    {
        int height = sheet.Height / PlayableSceneController.FramesInBeat;
        return [.. sheet.Pixels.Chunk(sheet.Width * height * 4).Take(PlayableSceneController.FramesInBeat)
            .Select(pixels => new Picture(sheet.Width, height, pixels))];
    }
}
