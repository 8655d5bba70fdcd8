namespace Engine.Rendering;

/// <summary>A point of a surface as a mesher describes it. A <see cref="Mesh"/> keeps it packed.</summary>
public record struct Vertex(Vector3 Position, Vector3 Normal)
{
    /// <summary>How much of the sky the point sees: 1 in the open, 0 at the bottom of a hole.</summary>
    public float Occlusion { get; set; } = 1;

    /// <summary>On a face between two parts of one organ, or around its hollow. Glass leaves it out, so that the faded organ has no inner walls.</summary>
    public bool IsCut { get; set; }

    /// <summary>The direction of the fibres. Its sign is irrelevant; length 1 is fibrous, zero is no grain at all.</summary>
    public Vector3 Grain { get; set; }

    /// <summary>
    /// Where the detail pattern is read, for meshes that must agree along their borders. Without it a mesh lays the pattern along its own grain.
    /// </summary>
    public Vector3? Detail { get; set; }

    /// <summary>0 wears the look's colour, 1 its second tone.</summary>
    public float Blend { get; set; }

    /// <summary>A colour painted over the look's own; its alpha says how much it covers.</summary>
    public Color Paint { get; set; }

    /// <summary>Where the point lies on the renderer's map, 0..1 from the bottom left.</summary>
    public Vector2 Uv { get; set; }
}
