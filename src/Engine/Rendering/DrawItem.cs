namespace Engine.Rendering;

/// <summary>All that decides how one renderer is drawn. While these stay equal, the picture stays the same.</summary>
internal readonly record struct DrawItem(
    Renderer Renderer, Mesh Mesh, Look Look, Matrix4x4 World, Color Tint, int Queue, bool TwoSided, float Lighting,
        Picture? ShownMap, Pose Pose, Vector2 DetailOffset, bool ShinesThrough)
{
    /// <summary>Above this, glass hides its own far side, so that the last step of a fade to solid does not jump.</summary>
    private const float NearlySolid = 0.92f;

    public bool IsGlass => Tint.A < 1 || Look.IsTranslucent;

    /// <summary>Paint and maps are rare, and a shader without them is faster.</summary>
    public bool IsDecorated => ShownMap is not null || Mesh.HasPaint;

    public bool WritesDepth => Tint.A * Look.Color.A > NearlySolid;

    /// <summary>Whether one draw call can hold both. Tints may differ: they come from the table.</summary>
    public bool BatchesWith(in DrawItem other) =>
        Look == other.Look && TwoSided == other.TwoSided && WritesDepth == other.WritesDepth && Lighting == other.Lighting
        && IsGlass == other.IsGlass && IsDecorated == other.IsDecorated && ShownMap == other.ShownMap && World == other.World
        && DetailOffset == other.DetailOffset;
}
