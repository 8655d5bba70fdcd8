namespace Authoring.Sections;

/// <summary>How a picture lies in the body: the world's directions that point right and up in it, as a radiologist hangs it.</summary>
public sealed record Orientation(string Name, Vector3 Right, Vector3 Up)
{
    public static readonly Orientation[] All =
    [
        new("axial", Vector3.UnitX, -Vector3.UnitZ),
        new("coronal", Vector3.UnitX, Vector3.UnitY),
        new("sagittal", Vector3.UnitZ, Vector3.UnitY),
    ];

    /// <summary>The way in which one looks at it.</summary>
    public Vector3 Away { get; } = Vector3.Cross(Right, Up);
}

/// <summary>A square picture of the body around a point of the world. Its pixels count from the top left.</summary>
public sealed record SectionPlane(Orientation Orientation, Vector3 Centre, float FieldMm)
{
    public const int Side = 800;

    public float PixelsPerMm => Side / FieldMm;

    private float PixelsPerUnit => PixelsPerMm / WorldFrame.UnitsPerMillimetre;

    /// <summary>In Z how many pixels the point lies behind the plane.</summary>
    public Vector3 ToPixels(Vector3 point)
    {
        Vector3 offset = (point - Centre) * PixelsPerUnit;
        return new Vector3(Side / 2f + Vector3.Dot(offset, Orientation.Right), Side / 2f - Vector3.Dot(offset, Orientation.Up),
            Vector3.Dot(offset, Orientation.Away));
    }

    public Vector3 ToWorld(Vector3 pixels) => Centre
        + (Orientation.Right * (pixels.X - Side / 2f) - Orientation.Up * (pixels.Y - Side / 2f)
            + Orientation.Away * pixels.Z) / PixelsPerUnit;
}
