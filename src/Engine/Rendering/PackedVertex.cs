using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>A vertex in the 32 bytes that a mesh file and the graphics card both hold.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public readonly struct PackedVertex
{
    internal const int Size = 32;
    internal const int NormalOffset = 12, PaintOffset = 16, DetailOffset = 20, UvOffset = 28;

    /// <summary>
    /// Detail coordinates are stored as the roots of fractions of this many units, with their sign. So the steps are finest near nought,
    /// around which the chart of each fibrous mesh lies: even ones would splinter the pattern of the smallest.
    /// </summary>
    internal const float DetailRange = 8;

    public readonly Vector3 Position;
    private readonly sbyte normalX, normalY, normalZ, occlusion;
    private readonly byte paintRed, paintGreen, paintBlue, paintCover;
    private readonly short detailX, detailY, detailZ, blend; // -1 on a cut face
    private readonly ushort u, v;

    internal PackedVertex(in Vertex vertex, Vector3 detail)
    {
        Position = vertex.Position;
        Vector3 normal = vertex.Normal.LengthSquared() > 0 ? Vector3.Normalize(vertex.Normal) : Vector3.UnitY;
        (normalX, normalY, normalZ) = (SignedByte(normal.X), SignedByte(normal.Y), SignedByte(normal.Z));
        occlusion = SignedByte(vertex.Occlusion);

        // Premultiplied, so that the colour of unpainted neighbours does not bleed into the edge of a painted patch.
        Color paint = vertex.Paint;
        (paintRed, paintGreen, paintBlue, paintCover) = new Color(new Vector4(paint.Rgb * paint.A, paint.A)).ToBytes();

        detail = Vector3.CopySign(Vector3.SquareRoot(Vector3.Abs(detail / DetailRange)), detail);
        (detailX, detailY, detailZ) = (SignedShort(detail.X), SignedShort(detail.Y), SignedShort(detail.Z));
        blend = SignedShort(vertex.IsCut ? -1 : vertex.Blend);
        (u, v) = (UnsignedShort(vertex.Uv.X), UnsignedShort(vertex.Uv.Y));
    }

    internal PackedVertex(in PackedVertex original, Vector3 position)
    {
        this = original;
        Position = position;
    }

    internal PackedVertex(in PackedVertex original, Vector2 uv)
    {
        this = original;
        (u, v) = (UnsignedShort(uv.X), UnsignedShort(uv.Y));
    }

    internal PackedVertex(in PackedVertex original, Vector3 position, Vector3 normal)
    {
        this = original;
        Position = position;
        (normalX, normalY, normalZ) = (SignedByte(normal.X), SignedByte(normal.Y), SignedByte(normal.Z));
    }

    /// <summary>The mean of two vertices, moved by <paramref name="shift"/>.</summary>
    internal static PackedVertex Between(in PackedVertex a, in PackedVertex b, Vector3 shift)
    {
        Vector4 paint = (a.Premultiplied + b.Premultiplied) / 2;
        var middle = new Vertex((a.Position + b.Position) / 2 + shift, a.Normal + b.Normal)
        {
            Occlusion = (a.Occlusion + b.Occlusion) / 2,
            IsCut = a.IsCut && b.IsCut,
            Blend = (a.Blend + b.Blend) / 2,
            Paint = paint.W > 0 ? new Color(new Vector4(paint.AsVector3() / paint.W, paint.W)) : default,
            Uv = (a.Uv + b.Uv) / 2,
        };
        return new PackedVertex(middle, (a.Detail + b.Detail) / 2);
    }

    public Vector2 Uv => new Vector2(u, v) / ushort.MaxValue;

    public Vector3 Normal => new Vector3(normalX, normalY, normalZ) / sbyte.MaxValue;

    public float Occlusion => occlusion / (float)sbyte.MaxValue;

    public bool IsCut => blend < 0;

    public float Blend => Math.Max(blend, (short)0) / (float)short.MaxValue;

    /// <summary>Where the look's detail pattern is read: the position, squashed along the grain.</summary>
    public Vector3 Detail
    {
        get
        {
            Vector3 root = new Vector3(detailX, detailY, detailZ) / short.MaxValue;
            return root * Vector3.Abs(root) * DetailRange;
        }
    }

    internal bool IsPainted => paintCover > 0;

    private Vector4 Premultiplied => new Vector4(paintRed, paintGreen, paintBlue, paintCover) / byte.MaxValue;

    private static sbyte SignedByte(float value) => (sbyte)MathF.Round(Math.Clamp(value, -1, 1) * sbyte.MaxValue);

    private static short SignedShort(float value) => (short)MathF.Round(Math.Clamp(value, -1, 1) * short.MaxValue);

    private static ushort UnsignedShort(float value) => (ushort)MathF.Round(Math.Clamp(value, 0, 1) * ushort.MaxValue);
}
