namespace Authoring.Body.Sculpting;

/// <summary>A closed line of straight pieces in a plane.</summary>
public sealed class Polygon(Vector2[] corners)
{
    /// <summary>Negative inside.</summary>
    public float Distance(Vector2 point)
    {
        Vector2 last = corners[^1];
        float least = float.MaxValue, sign = 1;
        foreach (Vector2 next in corners)
        {
            Vector2 span = next - last, offset = point - last;
            float share = Math.Clamp(Vector2.Dot(offset, span) / (span.LengthSquared() + 1e-12f), 0, 1);
            least = float.MinNative(least, (offset - span * share).LengthSquared());
            if (last.Y > point.Y != next.Y > point.Y && offset.X < span.X * offset.Y / span.Y)
                sign = -sign;
            last = next;
        }
        return sign * MathF.Sqrt(least);
    }
}
