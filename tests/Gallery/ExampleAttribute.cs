namespace Gallery;

/// <summary>
/// Marks a static method without parameters that builds a small scene in an empty world. It returns nothing, or is a task
/// (<c>IEnumerator&lt;Wait&gt;</c>) when it must wait or post input first. Its picture is held against tests/Pictures/NAME.png.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ExampleAttribute(string name) : Attribute
{
    public string Name => name;
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 800;
    public float Dpi { get; init; } = Screen.PlainDpi;

    /// <summary>Program time between the end of the method and the picture.</summary>
    public float Seconds { get; init; } = 1;
}
