namespace Engine.Scene;

/// <summary>Behaviour on a <see cref="SceneObject"/>.</summary>
public abstract class Component
{
    private static long created;
    private SceneObject? owner;
    private bool enabled = true;

    protected Component() => Kind = ComponentKind.Of(GetType());

    public SceneObject Object => owner ?? throw new InvalidOperationException($"{GetType().Name} has not been added to an object.");

    /// <summary>A component that is switched off neither begins nor steps; its tasks go on.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            RefreshRunning();
        }
    }

    /// <summary>Awake, enabled, and on an effectively active object.</summary>
    public bool IsRunning { get; private set; }

    public bool HasBegun { get; private set; }

    internal ComponentKind Kind { get; }
    internal long Serial { get; } = created++;
    internal bool IsAttached => owner != null;
    internal bool IsAwake { get; private set; }
    internal bool IsDestroyed { get; private set; }
    internal bool HasHostedTasks { get; set; }

    /// <summary>The first component of a type on the same object.</summary>
    public T? Get<T>() where T : class => Object.Get<T>();

    /// <summary>Runs the task's first stretch at once. On an inactive object nothing runs and the handle is already ended.</summary>
    public TaskHandle StartTask(IEnumerator<Wait> task) => TaskRunner.Start(this, task);

    public void StopAllTasks() => TaskRunner.StopAll(this);

    /// <summary>Removes this component at the end of the frame.</summary>
    public void Remove() => World.Doom(this);

    public void RemoveNow()
    {
        End();
        Object.Detach(this);
    }

    /// <summary>Once, when created, also below inactive objects. All that one load creates wakes before any of it begins.</summary>
    protected virtual void Wake() { }

    /// <summary>Once, before the first step, only while running.</summary>
    protected virtual void Begin() { }

    protected internal virtual void Step() { }

    /// <summary>After all steps, tasks and clips of the frame.</summary>
    protected internal virtual void LateStep() { }

    /// <summary><see cref="IsRunning"/> became true; the first time directly after the wake.</summary>
    protected virtual void OnEnabled() { }

    /// <summary><see cref="IsRunning"/> became false; also before <see cref="Removed"/>.</summary>
    protected virtual void OnDisabled() { }

    protected virtual void Removed() { }

    /// <summary>The object's place in the world or its layer changed.</summary>
    protected internal virtual void OnPlacementChanged() { }

    /// <summary>The object or one of its ancestors got another parent.</summary>
    protected internal virtual void OnParentChanged() { }

    /// <summary>A direct child came, went, changed its place in the order or its own active flag.</summary>
    protected internal virtual void OnChildrenChanged() { }

    internal virtual void BeforeWake() { }

    internal void Attach(SceneObject target)
    {
        if (owner != null) throw new InvalidOperationException($"{GetType().Name} already sits on {owner.Name}.");
        owner = target;
    }

    internal void RunWake()
    {
        if (IsDestroyed) return;
        BeforeWake();
        World.Guard(this, static c => c.Wake());
        IsAwake = true;
        RefreshRunning();
    }

    internal void RunBegin()
    {
        if (HasBegun || !IsRunning) return;
        HasBegun = true;
        World.Guard(this, static c => c.Begin());
    }

    internal void RefreshRunning()
    {
        bool running = IsAwake && enabled && !IsDestroyed && Object.ActiveInHierarchy;
        if (running == IsRunning) return;
        IsRunning = running;
        if (running)
        {
            if (!HasBegun) World.AwaitBegin(this);
            World.Guard(this, static c => c.OnEnabled());
        }
        else
        {
            World.Guard(this, static c => c.OnDisabled());
        }
    }

    internal void End()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        StopAllTasks();
        RefreshRunning();
        if (IsAwake) World.Guard(this, static c => c.Removed());
    }
}
