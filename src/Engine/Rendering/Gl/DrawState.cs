namespace Engine.Rendering.Gl;

public enum BlendMode
{
    Replace,
    Premultiplied,
    Add,
    Multiply,
    Keep,

    /// <summary>Half of the new and half of what is there, whatever their alphas.</summary>
    Average,
}

public enum DepthMode
{
    Off,
    Test,
    TestAndWrite,

    /// <summary>Only where something nearer has been drawn: a full-screen pass then skips the background.</summary>
    Behind,
}

/// <summary>A rectangle of whole pixels, from the bottom left.</summary>
public readonly record struct PixelBox(int X, int Y, int Width, int Height)
{
    public bool IsEmpty => Width <= 0 || Height <= 0;

    public PixelBox Scaled(int factor) => new(X * factor, Y * factor, Width * factor, Height * factor);
}

/// <summary>All the fixed state of a draw as one value, so that no pass depends on what the one before it left behind.</summary>
public readonly record struct DrawState(
    BlendMode Blend = BlendMode.Replace,
    DepthMode Depth = DepthMode.Off,
    bool CullBackFaces = false,
    PixelBox? Scissor = null,
    bool Mirrored = false);
