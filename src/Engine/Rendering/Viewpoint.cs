namespace Engine.Rendering;

/// <summary>Where a camera stands and what it takes in, as a value.</summary>
/// <param name="View">From the world to the camera's frame: x right, y up, z ahead.</param>
/// <param name="Lens">A point of that frame lands at xy * Lens.xy / z + Lens.zw of a picture that spans -1..1.</param>
internal readonly record struct Viewpoint(Matrix4x4 View, Vector4 Lens, float Near, float Far)
{
    /// <summary>The same view, narrowed until one pixel of <paramref name="pixels"/> fills it.</summary>
    public Viewpoint Through(int x, int y, PixelBox pixels)
    {
        float shiftX = pixels.Width - 2 * (x - pixels.X + 0.5f), shiftY = pixels.Height - 2 * (y - pixels.Y + 0.5f);
        Vector4 size = new(pixels.Width, pixels.Height, pixels.Width, pixels.Height);
        return this with { Lens = Lens * size + new Vector4(0, 0, shiftX, shiftY) };
    }

    /// <summary>The same view, moved diagonally by a fraction of one of <paramref name="pixels"/>.</summary>
    public Viewpoint Shifted(float fraction, PixelBox pixels) =>
        this with { Lens = Lens + new Vector4(0, 0, 2 * fraction / pixels.Width, 2 * fraction / pixels.Height) };

    /// <summary>Whether a box in the camera's frame, given by its centre and half its size, may reach into the view.</summary>
    public bool Sees(Vector3 center, Vector3 reach) =>
        center.Z + reach.Z >= Near && center.Z - reach.Z <= Far
        && Within(center.X, reach.X, Lens.X, Lens.Z, center.Z, reach.Z)
        && Within(center.Y, reach.Y, Lens.Y, Lens.W, center.Z, reach.Z);

    private static bool Within(float side, float sideReach, float scale, float shift, float depth, float depthReach) =>
        (side + sideReach) * scale + depth * (1 + shift) + depthReach * MathF.Abs(1 + shift) >= 0
        && (sideReach - side) * scale + depth * (1 - shift) + depthReach * MathF.Abs(1 - shift) >= 0;
}
