namespace Authoring.Body.Geometry;

/// <summary>One vertex. <c>Tendon</c> runs from 0 (flesh) to 1 (sinew); <c>Paint</c> is a colour and how much it covers.</summary>
public record struct SurfacePoint(Vector3 Position, Vector3 Normal, Vector3 Fibre = default, float Tendon = 0, Vector4 Paint = default, float Shadow = 0, bool IsCut = false)
{
    /// <summary>Mixes all values as the graphics card does, so the normal comes out shorter.</summary>
    public static SurfacePoint Lerp(in SurfacePoint a, in SurfacePoint b, float share) => new(
        Vector3.Lerp(a.Position, b.Position, share),
        Vector3.Lerp(a.Normal, b.Normal, share),
        Vector3.Lerp(a.Fibre, b.Fibre, share),
        float.Lerp(a.Tendon, b.Tendon, share),
        Vector4.Lerp(a.Paint, b.Paint, share),
        float.Lerp(a.Shadow, b.Shadow, share),
        a.IsCut && b.IsCut);

    /// <summary>From a place on the straight side between two points to the curve that their normals promise.</summary>
    public static Vector3 BulgeAt(float share, in SurfacePoint a, in SurfacePoint b) => b.Position - a.Position is var side
        ? (Vector3.Dot(side, b.Normal) * b.Normal - Vector3.Dot(side, a.Normal) * a.Normal) * (share * (1 - share) / 2) : default;
}
