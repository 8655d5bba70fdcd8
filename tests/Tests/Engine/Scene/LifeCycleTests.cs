/*
 * Checks the order in which a world wakes, steps, draws and removes its objects, and how scenes,
 * templates and signals fit into that. Witness components and callbacks write what happens to them
 * into one shared list. Told joins that list and empties it, so each comparison covers just the
 * events since the one before. Loads and ordinary destruction take effect when a frame runs, which
 * is why most tests call Frames before they look.
 */
namespace Tests.Engine.Scene;

public class LifeCycleTests : WorldTest
{
    private readonly List<string> story = [];

    [Fact]
    public void AllOfALoadWakesBeforeAnyBeginsAndTheOrderAttributeGoesFirst()
    {
        // The component added last carries the order attribute and still goes first in each stage.
        // The hidden one wakes with the load but does not begin until its object is active.
        Scenes.Register("stage", () =>
        {
            var root = new SceneObject("root");
            root.Add(new Witness(story, "a"));
            var hidden = new SceneObject("hidden", root);
            hidden.SetActive(false);
            hidden.Add(new Witness(story, "hidden"));
            root.Add(new EarlyWitness(story, "b"));
        });
        var load = Scenes.Load("stage")!;
        // Asking for a load only queues it; the next frame carries it out.
        Assert.False(load.IsDone);
        Frames();

        Assert.True(load.IsDone);
        Assert.Equal("wake b, wake a, wake hidden, begin b, begin a, step b, step a, late b, late a", Told());
        World.Find("hidden", includeInactive: true)!.SetActive(true);
        Frames();
        Assert.StartsWith("begin hidden, step b, step a, step hidden", Told());
    }

    [Fact]
    public void AFrameRunsItsStagesInOrder()
    {
        var witness = new SceneObject("a").Add(new Witness(story, "a"));
        IEnumerator<Wait> Task()
        {
            yield return Wait.NextFrame;
            story.Add("task");
            // Destroyed in the middle of the frame, the object still gets its late step, and its
            // task still resumes at the end of the frame. Removal comes last.
            witness.Object.Destroy();
            yield return Wait.EndOfFrame;
            story.Add("end of frame");
        }
        witness.StartTask(Task());
        new Clip(witness).Add(0, 1, 1, _ => story.Add("clip")).Play();
        World.PointerStage.Add(witness, () => story.Add("pointer"));
        World.LayoutStage.Add(witness, () => story.Add("layout"));
        World.Step(draw: () => story.Add("draw"));

        Assert.Equal("wake a, pointer, begin a, step a, task, clip, late a, layout, draw, end of frame, removed a", Told());
    }

    [Fact]
    public void WhatIsDestroyedReadsAsNoneEverywhere()
    {
        var root = new SceneObject("root");
        var child = new SceneObject("child", root);
        var only = child.Add<Only>();
        root.Destroy();
        // Until the frame has run, the destroyed singleton can still be reached.
        Assert.Same(only, Only.instance);
        Frames();

        // The variables still hold references, so Alive has to tell that the objects are gone.
        Assert.False(child.Alive() || only.Alive());
        Assert.Null(Only.instance);
        Assert.Null(World.Find("child", includeInactive: true));
        Assert.Empty(World.Roots);
    }

    [Fact]
    public void ALoadInPlaceKeepsOnlySurvivorsAndAnAdditionalSceneCanBeUnloaded()
    {
        Scenes.Register("first", () =>
        {
            _ = new SceneObject("goes");
            _ = new SceneObject("stays") { SurvivesLoads = true };
        });
        Scenes.Register("second", () => _ = new SceneObject("body"), index: 77);
        Scenes.Register("extra", () => _ = new SceneObject("eye"));
        Scenes.Loaded.Add(load => story.Add($"{load.Name} {load.Index}"));
        // All three loads run in order within one frame. The second clears away what the first
        // made, except the survivor, and the additive one keeps everything. A scene registered
        // without an index reports -1.
        Scenes.Load("first");
        Scenes.Load(77);
        Scenes.Load("extra", additive: true);
        Frames();

        Assert.Equal("first -1, second 77, extra -1", Told());
        Assert.Equal(["stays", "body", "eye"], World.Roots.Select(root => root.Name));
        Scenes.Unload("extra");
        // Unloading takes effect at once, without a frame.
        Assert.Equal(["stays", "body"], World.Roots.Select(root => root.Name));
        Assert.Null(Scenes.Load("../nowhere"));
    }

    [Fact]
    public void ATemplateWakesBelowItsParentBeforeTheCallReturns()
    {
        var parent = new SceneObject("parent") { LocalPosition = new(5, 0, 0) };
        Templates.Register("pieces/label", () => new SceneObject("Label").Add<Only>().Object);
        var instance = Templates.Instantiate("pieces/label", parent)!;

        Assert.Equal("Label(Clone)", instance.Name);
        // The parent was noted during Wake, which proves that the instance was attached before it
        // woke.
        Assert.Same(parent, Only.Required.ParentAtWake);
        Assert.Equal(new(5, 0, 0), instance.Position);
        Assert.Null(Templates.Instantiate("pieces/missing"));
        // A template name can be registered once; a second attempt throws.
        Assert.Throws<InvalidOperationException>(() => Templates.Register("pieces/label", () => new SceneObject("Another")));
    }

    [Fact]
    public void AFaultInOneComponentIsLoggedAndTheOthersGoOn()
    {
        // With this off, a fault ends up among the complaints and does not break out of the frame.
        World.ThrowsFaults = false;
        var target = new SceneObject("target");
        target.Add(new Witness(story, "a") { WhenStepping = () => throw new InvalidOperationException("broken") });
        target.Add(new Witness(story, "b"));
        Frames();

        Assert.Contains("step b", story);
        Assert.Contains("broken", Assert.Single(Complaints));
    }

    [Fact]
    public void ASignalGoesOverASnapshotAndOnceRemovesOnlyItself()
    {
        var signal = new Signal();
        var owner = new SceneObject("owner").Add<Idler>();
        void Second() => story.Add("second");
        // Changes made during a raise count from the next one. The second handler is removed here
        // but still runs this time, and the added one waits.
        signal.Once(() =>
        {
            story.Add("once");
            signal.Remove(Second);
            signal.Add(() => story.Add("added"));
        });
        signal.Add(Second);
        signal.Add(owner, () => story.Add("owned"));
        signal.Raise();
        Assert.Equal("once, second, owned", Told());
        signal.Raise();
        Assert.Equal("owned, added", Told());
        // A handler registered with an owner falls silent once that owner is destroyed.
        owner.Object.DestroyNow();
        signal.Raise();
        Assert.Equal("added", Told());
    }

    private string Told()
    {
        string told = string.Join(", ", story);
        story.Clear();
        return told;
    }

    private sealed class Only : Singleton<Only>
    {
        public SceneObject? ParentAtWake { get; private set; }

        protected override void Wake() => ParentAtWake = Object.Parent;
    }
}
