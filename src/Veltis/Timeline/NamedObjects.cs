namespace Veltis.Timeline;

/// <summary>A script may name an object by its exact name, while the player and the history know structures by their ids alone.</summary>
internal static class NamedObjects
{
    /// <summary>An action on a named object becomes one on each structure that it stands for. Other names are left as they are.</summary>
    public static TimelineScript Resolve(TimelineScript script) => new(script.SelectMany(action =>
        action is { Reference: { } name, StructureId: null } && World.Find(name) is { } named && StructuresOf(named).Any()
            ? StructuresOf(named).Select(structure => action.Naming(UtilityFunctions.getID(structure)))
            : [action]));

    /// <summary>The object itself if it is a structure or a group, else the topmost of those below it.</summary>
    public static IEnumerable<SceneObject> StructuresOf(SceneObject obj) =>
        UtilityFunctions.GetObjectID(obj) == "" ? obj.Children.SelectMany(StructuresOf)
        : XMLFunctions.Required.Find(UtilityFunctions.getID(obj)) == obj ? [obj]
        : [];
}
