namespace Engine.Scene;

/// <summary>A named node of the scene tree that carries components.</summary>
public sealed partial class SceneObject
{
    private readonly List<SceneObject> children = [];
    private Component[] components = [];
    private string name;
    private int layer;

    public SceneObject(string name, SceneObject? parent = null)
    {
        this.name = name;
        World.Register(this);
        Link(parent);
        ActiveInHierarchy = parent?.ActiveInHierarchy ?? true;
        parent?.TellChildrenChanged();
    }

    public string Name
    {
        get => name;
        set
        {
            if (!IsDestroyed) World.Unregister(this);
            name = value;
            if (!IsDestroyed) World.Register(this);
        }
    }

    public string Tag { get; set; } = "";

    /// <summary>0 to 31; cameras and lights choose by a mask of these.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)value, 31u);
            layer = value;
            Tell(static c => c.OnPlacementChanged());
        }
    }

    public SceneObject? Parent { get; private set; }

    /// <summary>The live list: copy it before moving children while walking it.</summary>
    public IReadOnlyList<SceneObject> Children => children;

    /// <summary>A snapshot, in the order they were added.</summary>
    public ReadOnlySpan<Component> Components => components;

    public bool ActiveSelf { get; private set; } = true;

    /// <summary>This object and all its ancestors are active.</summary>
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>On a root: it stays, with all below it, when another scene is loaded in place.</summary>
    public bool SurvivesLoads { get; set; }

    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            if (!Siblings.Remove(this)) return;
            Siblings.Insert(Math.Clamp(value, 0, Siblings.Count), this);
            Parent?.TellChildrenChanged();
        }
    }

    internal string SceneName { get; } = Scenes.Receiving;
    internal bool IsDestroyed { get; private set; }
    private List<SceneObject> Siblings => Parent?.children ?? World.RootList;

    public void SetActive(bool active)
    {
        if (ActiveSelf == active || IsDestroyed) return;
        ActiveSelf = active;
        RefreshActive();
        Parent?.TellChildrenChanged();
    }

    /// <summary>Makes this the last child of <paramref name="parent"/>, keeping either the world placement or the local frame.</summary>
    public void SetParent(SceneObject? parent, bool keepWorld = false)
    {
        if (parent == Parent || IsDestroyed) return;
        if (parent != null && parent.IsWithin(this)) throw new InvalidOperationException($"{Name} cannot be put below itself.");
        var (world, former) = (WorldMatrix, Parent);
        bool reframe = keepWorld && (former?.WorldMatrix ?? Matrix4x4.Identity) != (parent?.WorldMatrix ?? Matrix4x4.Identity);
        Link(parent, leaving: Siblings);
        if (reframe) SetWorldMatrix(world);
        Moved();
        former?.TellChildrenChanged();
        parent?.TellChildrenChanged();
        foreach (var below in SelfAndDescendants()) below.Tell(static c => c.OnParentChanged());
        RefreshActive();
    }

    /// <summary>True for <paramref name="ancestor"/> itself and for everything below it.</summary>
    public bool IsWithin(SceneObject ancestor) => this == ancestor || (Parent?.IsWithin(ancestor) ?? false);

    /// <summary>The first direct child of that name, or with "a/b" a descendant by its path.</summary>
    public SceneObject? Child(string path)
    {
        foreach (var child in children)
        {
            if (child.name == path) return child;
        }
        int cut = path.IndexOf('/');
        return cut < 0 ? null : Child(path[..cut])?.Child(path[(cut + 1)..]);
    }

    /// <summary>A snapshot, parents before their children, in child order.</summary>
    public List<SceneObject> SelfAndDescendants()
    {
        var all = new List<SceneObject>();
        Collect(all);
        return all;
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Wakes the component before returning, or, inside <see cref="World.Build(Action)"/>, when the build ends.</summary>
    public T Add<T>(T component) where T : Component
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        component.Attach(this);
        components = [.. components, component];
        World.Admit(component);
        return component;
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
        {
            if (component is T found) return found;
        }
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Looks on this object first, then upwards.</summary>
    public T? GetInParents<T>() where T : class => Get<T>() ?? Parent?.GetInParents<T>();

    /// <summary>Looks on this object first, then below it, also below inactive objects.</summary>
    public T? GetInChildren<T>() where T : class
    {
        var found = Get<T>();
        for (int i = 0; found == null && i < children.Count; i++) found = children[i].GetInChildren<T>();
        return found;
    }

    public List<T> GetAllInChildren<T>() where T : class => [.. SelfAndDescendants().SelectMany(o => o.components.OfType<T>())];

    /// <summary>Destroys this object and all below it at the end of the frame.</summary>
    public void Destroy() => World.Doom(this);

    public void DestroyNow()
    {
        if (IsDestroyed) return;
        var doomed = SelfAndDescendants();
        doomed.RemoveAll(o => o.IsDestroyed);
        foreach (var target in doomed)
        {
            (target.IsDestroyed, target.ActiveInHierarchy) = (true, false);
            World.Unregister(target);
        }
        foreach (var target in doomed)
        {
            foreach (var component in target.components) component.End();
        }
        // A forgotten reference to one object, such as a singleton's, must not keep a whole scene in memory.
        foreach (var target in doomed) target.children.Clear();
        Siblings.Remove(this);
        var former = Parent;
        Parent = null;
        former?.TellChildrenChanged();
    }

    public override string ToString() => name;

    internal void Detach(Component component) => components = Array.FindAll(components, c => c != component);

    private void Link(SceneObject? parent, List<SceneObject>? leaving = null)
    {
        if (parent is { IsDestroyed: true }) throw new InvalidOperationException($"{Name} cannot be put below the destroyed {parent.Name}.");
        leaving?.Remove(this);
        Parent = parent;
        Siblings.Add(this);
    }

    private void Collect(List<SceneObject> all)
    {
        all.Add(this);
        foreach (var child in children) child.Collect(all);
    }

    private void RefreshActive()
    {
        if (ActiveInHierarchy == ShouldBeActive) return;

        // All flags first, so that no component is told while the tree below it still says the opposite.
        var affected = SelfAndDescendants();
        foreach (var target in affected) target.ActiveInHierarchy = target.ShouldBeActive;
        foreach (var target in affected)
        {
            foreach (var component in target.components)
            {
                if (!target.ActiveInHierarchy) component.StopAllTasks();
                component.RefreshRunning();
            }
        }
    }

    private bool ShouldBeActive => ActiveSelf && !IsDestroyed && (Parent?.ActiveInHierarchy ?? true);

    private void TellChildrenChanged() => Tell(static c => c.OnChildrenChanged());

    private void Tell(Action<Component> news)
    {
        foreach (var component in components)
        {
            if (component.IsAwake && !component.IsDestroyed) news(component);
        }
    }
}
