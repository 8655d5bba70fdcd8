namespace Engine.Scene;

/// <summary>All scene objects, and the frame that moves them. Needs no window.</summary>
public static class World
{
    private static readonly Dictionary<string, List<SceneObject>> byName = [];
    private static readonly List<Component> awaitingBegin = [], beginning = [], stepping = [], lateStepping = [];
    private static readonly Queue<object> doomed = [];
    private static readonly List<Action> resets = [];
    private static List<Component>? awaitingWake;

    /// <summary>Raised after the input snapshot: the canvas hands out its pointer events here.</summary>
    public static Signal PointerStage { get; } = new();

    /// <summary>Raised after the late steps, before drawing: the canvas lays itself out here.</summary>
    public static Signal LayoutStage { get; } = new();

    /// <summary>A fault in one component is logged and the others go on; tests and the driver want it thrown instead.</summary>
    public static bool ThrowsFaults { get; set; }

    public static IReadOnlyList<SceneObject> Roots => RootList;

    internal static List<SceneObject> RootList { get; } = [];

    /// <summary>The oldest effectively active object of exactly that name.</summary>
    public static SceneObject? Find(string name, bool includeInactive = false)
    {
        if (!byName.TryGetValue(name, out var named)) return null;
        foreach (var candidate in named)
        {
            if (includeInactive || candidate.ActiveInHierarchy) return candidate;
        }
        return null;
    }

    /// <summary>Holds back the wakes of all that <paramref name="build"/> creates until it is wired up, then runs them in order.</summary>
    public static void Build(Action build)
    {
        if (awaitingWake != null)
        {
            build();
            return;
        }
        var created = awaitingWake = [];
        try
        {
            build();
        }
        finally
        {
            awaitingWake = null;
        }
        created.Sort(ComponentKind.Sequence);
        foreach (var component in created) component.RunWake();
    }

    public static T Build<T>(Func<T> build)
    {
        T result = default!;
        Build(() => { result = build(); });
        return result;
    }

    /// <summary>One frame that stands for <paramref name="seconds"/>.</summary>
    public static void Step(float seconds = Clock.FrameSeconds, Action? draw = null)
    {
        var outside = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(MainThread.Context);
        try
        {
            RunFrame(seconds, draw);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(outside);
        }
    }

    private static void RunFrame(float seconds, Action? draw)
    {
        Clock.Advance(seconds);
        Scenes.FinishLoads();
        Inputs.TakeSnapshot();
        Guard(PointerStage, static stage => stage.Raise());
        RunBegins();
        Run(stepping, static c => c.Step());
        MainThread.Context.RunPosted();
        TaskRunner.Resume(endOfFrame: false);
        Clip.AdvanceAll();
        Run(lateStepping, static c => c.LateStep());
        Guard(LayoutStage, static stage => stage.Raise());
        draw?.Invoke();
        TaskRunner.Resume(endOfFrame: true);
        DestroyDoomed();
    }

    /// <summary>For class-wide state that must not leak from one world into the next: register once, in the static constructor.</summary>
    public static void OnReset(Action reset) => resets.Add(reset);

    /// <summary>Destroys everything and sets the clock back.</summary>
    public static void Reset()
    {
        while (RootList.Count > 0)
        {
            var root = RootList[^1];
            RootList.Remove(root);
            root.DestroyNow();
        }
        awaitingBegin.Clear();
        beginning.Clear();
        stepping.Clear();
        lateStepping.Clear();
        doomed.Clear();
        Clock.Reset();
        foreach (var reset in resets.ToArray()) reset();
    }

    internal static void Guard<T>(T target, Action<T> call)
    {
        try
        {
            call(target);
        }
        catch (Exception fault) when (!ThrowsFaults)
        {
            Log.Exception(fault);
        }
    }

    internal static void Register(SceneObject target)
    {
        if (!byName.TryGetValue(target.Name, out var named)) byName[target.Name] = named = new(1);
        named.Add(target);
    }

    internal static void Unregister(SceneObject target)
    {
        var named = byName[target.Name];

        // Thousands are called "Icon", and it is mostly the young that go.
        named.RemoveAt(named.LastIndexOf(target));
        if (named.Count == 0) byName.Remove(target.Name);
    }

    internal static void Admit(Component component)
    {
        if (awaitingWake != null) awaitingWake.Add(component);
        else component.RunWake();
    }

    internal static void AwaitBegin(Component component) => awaitingBegin.Add(component);

    internal static void Doom(object objectOrComponent) => doomed.Enqueue(objectOrComponent);

    private static void RunBegins()
    {
        // What a begin creates begins in the same frame, after all that was already waiting.
        while (awaitingBegin.Count > 0)
        {
            beginning.Clear();
            beginning.AddRange(awaitingBegin);
            awaitingBegin.Clear();
            beginning.Sort(ComponentKind.Sequence);
            foreach (var component in beginning)
            {
                if (component.HasBegun || !component.IsRunning) continue;
                if (component.Kind.Steps) Enlist(stepping, component);
                if (component.Kind.LateSteps) Enlist(lateStepping, component);
                component.RunBegin();
            }
        }
        // Or the last scene that came in would stay in memory after it has gone.
        beginning.Clear();
    }

    private static void Enlist(List<Component> list, Component component) =>
        list.Insert(~list.BinarySearch(component, ComponentKind.Sequence), component);

    private static void Run(List<Component> list, Action<Component> moment)
    {
        list.RemoveAll(static c => c.IsDestroyed);
        for (int i = 0; i < list.Count; i++)
        {
            if (list[i].IsRunning) Guard(list[i], moment);
        }
    }

    private static void DestroyDoomed()
    {
        while (doomed.TryDequeue(out var next))
        {
            (next as SceneObject)?.DestroyNow();
            (next as Component)?.RemoveNow();
        }
    }
}
