namespace Veltis.Body;

/// <summary>Answers for a program that embeds this one. In a window of its own nobody listens.</summary>
public static class HostCalls
{
    static HostCalls() => World.OnReset(Posted.Clear);

    /// <summary>The name of the call, and its values.</summary>
    public static Signal<string, string[]> Posted { get; } = new();

    public static void requestSelectedObjects() => Posted.Raise(
        "kelvoSetSelectedObjects", [.. SelectionFunctions.Required.SelectedObjects.Select(obj => UtilityFunctions.getID(obj))]);

    public static void getObjectID(string name)
    {
        if (World.Find(name) is { } obj) Posted.Raise("kelvoReturnObjectID", [$"{UtilityFunctions.getID(obj)}|{name}"]);
        else Posted.Raise("kelvoAlert", [$"The object with name {name} does not exist."]);
    }
}
