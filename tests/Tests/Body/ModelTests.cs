/*
 * Builds a tiny toy model from inline tables, loads it and checks what reaches the scene and the
 * screen. The constructor writes the tables to the scratch folder, runs the build step and opens
 * the resources, in that order because each stage reads what the one before wrote. The tests then
 * load the model under root and probe it with Camera.Pick, or cut a built file short and expect a
 * refusal.
 */
using Authoring;
using Authoring.Body;
using Authoring.Models;
using Tests.Engine.Rendering;

namespace Tests.Body;

/// <summary>A small close-up, from its tables to the screen: a ball with a painted cap, and a rod on a hinge whose end bends.</summary>
public class ModelTests : GraphicsTest
{
    private static readonly Dictionary<string, string> Tables = new()
    {
        ["body"] = """
            id|label|parent|kind|tissue|cell_mm|triangles
            1|Toy||group
            2|Ball|1|leaf|bone|2|150
            3|Hinge|1|group
            4|Rod|3|leaf|bone|2|600
            """,
        ["sculpt/toy"] = """
            work|tool|soft|amount|form|within|fade
            2|add|||ball 0,0,0 50,50,50
            4|add|||limb 60,0,0,10 140,0,0,10
            4|unmirror
            cap|add|||zone 0,0,1,20
            droop|move|20|0,0,-40|ball 140,0,0 30,30,30
            """,
        ["regions"] = "id|color|work\n2|#FF0000|cap",
        ["motion"] = """
            id|seconds|move|turn|about|bend|pace
            3|0|||60,0,0
            3|1|||60,0,0
            3|3|0,0,-40|0,-90,0|60,0,0||even
            4|0
            4|1||||droop
            4|2
            """,
    };

    private readonly SceneObject root;

    public ModelTests()
    {
        // Each key is a path below the toy's folder, and '|' becomes a tab, so no cell may contain
        // that sign.
        foreach ((string name, string text) in Tables)
            SafeFile.Write(Path.Combine(Scratch, $"content/models/toy/{name}.tsv"), text.Replace('|', '\t'));
        var build = new BuildContext(Path.Combine(Scratch, "content"), Path.Combine(Scratch, "resources"), Path.Combine(Scratch, "cache"));
        new CloseUpSteps().Steps(build.Content(".")).Single().Run(build);
        Resources.Open(Path.Combine(Scratch, "resources"));
        root = new SceneObject("Root");
    }

    [Fact]
    public void ItIsACloseUpByItsFolderAndFillsTheStage()
    {
        Assert.Equal(["toy"], Models.CloseUps);
        Load();

        Bounds bounds = VisibilityFunctions.BoundsOf(root);
        Assert.Equal(4, bounds.Size.X, tolerance: 0.01f);
        Assert.InRange(bounds.Center.Length(), 0, 0.01f);
    }

    /// <summary>
    /// The end starts at (140, 0, 0) and droops by 40 at second 1. By second 3 the hinge at x = 60
    /// has turned the 80 mm arm upright and sunk by 40, so z = 80 - 40. Second 2 is halfway: 45
    /// degrees puts the end 56.6 along and up, less 20 of sinking, at (116.6, 0, 36.6). Second 9 is
    /// past the end and keeps the last pose.
    /// </summary>
    [Theory]
    [InlineData(0, 140, 0)]
    [InlineData(1, 140, -40)]
    [InlineData(2, 116.6f, 36.6f)]
    [InlineData(3, 60, 40)]
    [InlineData(9, 60, 40)]
    public void TheEndOfTheRodIsDrawnAndPickedWhereTheMotionHasIt(float seconds, float x, float z)
    {
        Load();
        Renderer rod = root.GetAllInChildren<Renderer>().Last();
        rod.PickColor = Rgb.From(Green);
        Motion motion = root.Get<Motion>()!;
        Graphics.Capture();

        motion.Show(seconds);

        Assert.Equal(3, motion.Length);
        Assert.Equal(rod.PickColor, Camera.Pick(OnScreen(x, 0, z)));
        Assert.Equal(seconds == 0, Camera.Pick(OnScreen(140, 0, 0)) == rod.PickColor);
    }

    [Fact]
    public void ARegionsBorderIsFinerThanTheTriangles()
    {
        Load();
        Camera.FieldOfView = 15;
        Camera.Object.Position = World.Find("Toy#~1")!.ToWorldPoint(WorldFrame.ToWorld(new Vector3(0, 0, 20))) - Vector3.UnitZ * 5;

        // Here x² + y² + 20² = 48², so the probes lie 2 mm under the ball's surface and 1.5 mm to
        // either side of the cap's edge at z = 20. With about 150 triangles on a ball of radius
        // 50, one is some 20 mm wide, so a border along triangle edges would miss this 3 mm band.
        for (float x = -30; x <= 30; x += 6)
        {
            float y = -MathF.Sqrt(48 * 48 - x * x - 20 * 20);
            Assert.Equal(Rgb.From(Red), Camera.Pick(OnScreen(x, y, 21.5f), PickMode.Map));
            Assert.Equal(default, Camera.Pick(OnScreen(x, y, 18.5f), PickMode.Map));
        }
    }

    [Theory]
    [InlineData("meshes.bin")]
    [InlineData("tree.tsv")]
    [InlineData("motion.tsv")]
    [InlineData("poses.bin")]
    public void ACutFileMakesNothing(string file)
    {
        string path = Path.Combine(Scratch, "resources/Models/toy_" + file);
        File.WriteAllBytes(path, File.ReadAllBytes(path)[..^5]);

        Assert.False(Models.Load("toy", root));
        Assert.Empty(root.Children);
        Assert.Matches("damaged|cannot be read", Assert.Single(Complaints));
    }

    private void Load() => Assert.True(Models.Load("toy", root));

    /// <summary>
    /// Takes a place in the toy's own millimetres. Call Load first, since the object that carries
    /// the toy's placement comes with the model.
    /// </summary>
    private Vector2 OnScreen(float x, float y, float z) =>
        Camera.WorldToScreen(World.Find("Toy#~1")!.ToWorldPoint(WorldFrame.ToWorld(new Vector3(x, y, z)))).AsVector2();
}
