namespace Tests.Search;

/// <summary>What is found can be seen: counted in the pixels of the real picture.</summary>
public class ShowMeTests : ProgramTest
{
    private const int EveryNth = 97;

    /// <summary>A little may stay behind what is solid. Faded layers, of which ten lie over the spinal cord, must take nothing.</summary>
    private const float LeastShare = 0.7f;

    private static readonly string[] OnceHidden =
        ["ACL", "PCL", "pituitary", "spinal cord", "frontal lobe", "cochlea", "tongue", "occipital bone", "gastrocnemius", "mitral valve"];

    private readonly Session session;

    public ShowMeTests() : base(start: false)
    {
        // Large enough for a thread such as the vocal ligament, which is shown with the neck around it. The width is odd, so that one in
        // the midline of the body meets the centres of pixels and not the gap between them.
        session = new Session("Test", new StartOptions { Size = (641, 400), Device = "IPAD", DataFolder = Scratch }, offscreen: true);
        Graphics.FixedQuality = DrawQuality.Draft;
        Start();
        Until(AnatomySearch.Instance.IsInitialized);
        foreach (UiCanvas canvas in World.Roots.SelectMany(root => root.GetAllInChildren<UiCanvas>())) canvas.Draws = false;
    }

    public override void Dispose()
    {
        session.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("Skeletal System")]
    [InlineData("Muscular System")]
    public void AStructureStandsOutAndOneUndoTakesAllBack(string shownBefore)
    {
        string system = Find(shownBefore);
        Visibility.showObjectByID(system);
        HistoryManager.Required.RecordEvent(toShow: system);
        Seconds(1.2f);
        var before = State();

        // The pixels of a clear membrane change little, however plain it is to see.
        var sample = Ids(Leaves.Where(leaf => !BodyState.IsOfOtherSex(leaf) && !leaf.Get<Renderer>()!.Look.IsTranslucent)
            .Where((_, i) => i % EveryNth == 0));

        var hidden = new List<string>();
        foreach (string id in OnceHidden.Select(Find).Concat(sample))
        {
            AnatomySearchElement.GoToFunctionality(id, "", "");
            Seconds(1.2f);
            int seen = SelectedPixels(), whole = PixelsAlone();
            if (seen < whole * LeastShare || seen < 25) hidden.Add($"{Structure(id).Name}: {seen} of {whole}");

            HistoryManager.Required.Undo();
            Seconds(1.2f);
            Assert.Equal(before, State());
        }
        Assert.True(hidden.Count == 0, string.Join('\n', hidden));
    }

    private static string Find(string query) => AnatomySearch.Instance.PerformSearch(query, null, out _)[0].id;

    private static string State() => TimelineLinkFunctions.GenerateTimeline();

    /// <summary>The pixels that change plainly when the selection is taken away.</summary>
    private static int SelectedPixels()
    {
        byte[] with = Graphics.Capture().Pixels, without = Without(Looks.IsSelected, () => Graphics.Capture().Pixels);
        return with.Zip(without, (a, b) => Math.Abs(a - b)).Chunk(4).Count(pixel => pixel.Sum() > 60);
    }

    private static int PixelsAlone() => Without(leaf => !Looks.IsSelected(leaf), SelectedPixels);

    private static T Without<T>(Func<SceneObject, bool> leftOut, Func<T> look)
    {
        Renderer[] gone = [.. Main_QX.Required.AllRenderers.Where(leaf => leaf.Visible && leftOut(leaf.Object))];
        Array.ForEach(gone, leaf => leaf.Visible = false);
        T seen = look();
        Array.ForEach(gone, leaf => leaf.Visible = true);
        return seen;
    }
}
