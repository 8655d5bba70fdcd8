namespace Veltis.Timeline;

/// <summary>
/// Holds the one extra scene, a close-up that is shown in place of the body. A scene is built when it is asked for, and comes in at the
/// end of the frame, or as soon as there is a body; what was to be done in it runs then. The last request wins.
/// A name is only ever looked up among the shipped models and the builders, so it may come from a link or a file.
/// </summary>
[MainScenePart]
public sealed class ExtraScenes : Singleton<ExtraScenes>
{
    /// <summary>The cross sections of the two sexes are known by two names, and share a scene.</summary>
    private static readonly string[] SexEndings = ["_male", "_female"];

    private string heldName = "";
    private Action? pendingAction;

    /// <summary>The scene's name from the moment it is asked for; "" for none.</summary>
    public string Current { get; set; } = "";

    /// <summary>The scene's root, also while it has not come in yet.</summary>
    public SceneObject? Root { get; private set; }

    public bool IsLoading => pendingAction != null;

    /// <summary>Raised with its root when a scene has come in, before what was to be done in it.</summary>
    public Signal<SceneObject> Attached { get; } = new();

    /// <summary>Raised when a scene has gone, for whatever was kept about it.</summary>
    public Signal Unloaded { get; } = new();

    /// <summary>Whether there is a scene of this name; "" is the body.</summary>
    public static bool Knows(string scene) => scene == "" || BuilderFor(scene) != null;

    /// <summary>
    /// Runs an action in a scene, with "" in the body: at once if nothing has to be loaded. A scene that is there already is whole again
    /// first, as it ships. For an unknown or damaged scene the user gets an alert, nothing else happens, and the answer is false.
    /// </summary>
    /// <param name="makeWay">Runs as soon as it is certain that the scene can be shown, before anything changes.</param>
    public bool Switch(string scene, Action action, Action? makeWay = null)
    {
        if (scene != "" && scene != heldName) return Load(scene, action, makeWay);
        makeWay?.Invoke();
        if (scene == "" && Current != "") Unload();
        // Making way may have unloaded it.
        if (scene != heldName) return Load(scene, action);
        if (IsLoading) pendingAction = action;
        else
        {
            ShowWhole();
            action();
        }
        return true;
    }

    /// <summary>As <see cref="Switch"/>, but a scene that is already there is loaded afresh.</summary>
    public bool Load(string scene, Action action, Action? makeWay = null)
    {
        if (Build(scene) is not { } root)
        {
            Current = heldName;
            Log.Warning($"The extra scene \"{scene}\" could not be loaded.");
            SlidingAlertManager.instance?.Show(new(LocalizationManager.Text("extra_scene_missing"), "alert_select_others"));
            return false;
        }
        makeWay?.Invoke();
        ContentModes.Leave(ModeTraits.OwnObjects);
        Unload();
        root.GetOrAdd<SceneParent>();
        (Root, heldName, Current, pendingAction) = (root, scene, scene, action);
        return true;
    }

    /// <summary>Also drops a scene that has not come in yet. The body stays as hidden as it is: the caller plays a view.</summary>
    public void Unload()
    {
        bool hadScene = Root != null;
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox);
        XMLFunctions.Required.destroyExtraObjects();
        Root?.DestroyNow();
        (Root, heldName, Current, pendingAction) = (null, "", "", null);
        if (!hadScene) return;

        // The next scene gives the same picking colours to other structures.
        SelectionFunctions.Required.CurrentSecretColor = PickingColor.None;
        TimelineManagerFunctions.Required.ForgetScript();
        Unloaded.Raise();
        ContentModes.Changed.Raise();
    }

    // Late, so that no frame is drawn between one scene and the next.
    protected override void LateStep()
    {
        if (pendingAction is not { } action || !TimelineManagerFunctions.Required.initialized) return;
        pendingAction = null;
        Attach(Root!);
        Attached.Raise(Root!);
        action();
        ContentModes.Changed.Raise();
    }

    /// <summary>The scene below an inactive root; null for one that is unknown or damaged.</summary>
    internal static SceneObject? Build(string scene)
    {
        var build = BuilderFor(scene);
        return build == null ? null : World.Build(() =>
        {
            // It may have to outlast the loading of the body.
            var root = new SceneObject(scene) { SurvivesLoads = true };
            root.SetActive(false);
            if (build(root) && root.Children.Count > 0) return root;
            root.DestroyNow();
            return null;
        });
    }

    private static Func<SceneObject, bool>? BuilderFor(string scene) => BuilderOf(scene)
        ?? SexEndings.Where(ending => scene.EndsWith(ending, StringComparison.Ordinal))
            .Select(ending => BuilderOf(scene[..^ending.Length])).FirstOrDefault();

    private static Func<SceneObject, bool>? BuilderOf(string scene) =>
        Parts.Find<ExtraSceneAttribute>(scene)?.As<Func<SceneObject, bool>>()
        ?? Parts.All<ExtraSceneSourceAttribute>().Select(source => source.As<Func<string, Func<SceneObject, bool>?>>()(scene))
            .OfType<Func<SceneObject, bool>>().FirstOrDefault()
        ?? (Models.Has(scene) ? root => Models.Load(scene, root) : null);

    private void ShowWhole()
    {
        foreach (var renderer in Root?.GetAllInChildren<Renderer>() ?? [])
            BodyHighlightManager.Required.ShowObject(renderer.Object, force: true);
    }

    private static void Attach(SceneObject root)
    {
        VisibilityFunctions.Required.hideAllSystems(VisibilityFunctions.KeepExtraScene);
        root.SetParent(World.Find(Main_QX.ComponentName), keepWorld: true);
        root.SetActive(true);
        XMLFunctions.Required.addExtraObjectData(root);
        BodyHighlightManager.Required.AttachBACs("Extra: ");
    }
}
