namespace Veltis.Guided;

/// <summary>
/// Builds extra scenes ahead and keeps them hidden. Their pieces are pictures only, and cannot be selected: the tour player does
/// without it, and brings each scene in through <see cref="ExtraScenes"/> when its stop comes.
/// </summary>
[MainScenePart]
public sealed class AdditionalSceneManager : Singleton<AdditionalSceneManager>
{
    private readonly Dictionary<string, SceneObject> m_sceneToRoot = [];
    private string m_sceneBeingDisplayed = ModelTourStop.None;

    public SceneObject? SceneRoot => m_sceneToRoot.GetValueOrDefault(m_sceneBeingDisplayed);

    public static void SetObjectVisibility(SceneObject root, bool isVisible) => root.SetActive(isVisible);

    /// <summary>Names that are loaded already, or that no scene has, are passed over.</summary>
    public void LoadAdditionalScenes(IEnumerable<string> scenes)
    {
        foreach (string scene in scenes)
        {
            if (m_sceneToRoot.ContainsKey(scene) || ExtraScenes.Build(scene) is not { } root) continue;
            Log.Message($"Scene : {scene}, Root : {root.Name}");
            m_sceneToRoot[scene] = root;
        }
    }

    public void Show(string scene)
    {
        m_sceneBeingDisplayed = m_sceneToRoot.ContainsKey(scene) ? scene : ModelTourStop.None;
        if (SceneRoot is { } root) SetObjectVisibility(root, isVisible: true);
    }

    public void HideAll()
    {
        foreach (var root in m_sceneToRoot.Values) SetObjectVisibility(root, isVisible: false);
        m_sceneBeingDisplayed = ModelTourStop.None;
    }

    public void UnloadAdditionalScenes()
    {
        foreach (var root in m_sceneToRoot.Values) root.Destroy();
        m_sceneToRoot.Clear();
        m_sceneBeingDisplayed = ModelTourStop.None;
    }
}
