namespace Veltis.Body;

/// <summary>Structures from different places in the tree that show, hide and fade together.</summary>
public sealed class ExceptionList(IEnumerable<SceneObject> members)
{
    public List<SceneObject> exceptions { get; } = [.. members];

    public SceneObject? GetSceneObjectByID(string id) => exceptions.Find(member => UtilityFunctions.getID(member) == id);
}
