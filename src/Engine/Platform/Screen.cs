namespace Engine.Platform;

/// <summary>The surface that is drawn on, in framebuffer pixels.</summary>
public static class Screen
{
    public const float PlainDpi = 96;

    public static int Width { get; private set; } = 1280;
    public static int Height { get; private set; } = 800;
    public static float Dpi { get; private set; } = PlainDpi;

    public static Vector2 Size => new(Width, Height);
    public static bool IsLandscape => Width > Height;

    /// <summary>1 on a plain display, 2 on one with twice as many pixels to the inch.</summary>
    public static float Density => Dpi / PlainDpi;

    /// <summary>Pixels at the left, bottom, right and top that a notch or a system bar covers.</summary>
    public static Vector4 Insets { get; private set; }

    public static Rect SafeArea => new(Insets.X, Insets.Y, Width - Insets.X - Insets.Z, Height - Insets.Y - Insets.W);

    /// <summary>Raised between frames when the size, the density or the safe area changed.</summary>
    public static Signal Changed { get; } = new();

    /// <summary>Called by the window, or by a test that has none.</summary>
    public static void Set(int width, int height, float dpi = PlainDpi, Vector4 insets = default)
    {
        if (width <= 0 || height <= 0 || (width, height, dpi, insets) == (Width, Height, Dpi, Insets)) return;
        (Width, Height, Dpi, Insets) = (width, height, dpi, insets);
        Changed.Raise();
    }

    /// <summary>Window systems and pictures count y from the top, the program from the bottom. This turns either into the other.</summary>
    public static Vector2 FlipY(Vector2 point) => new(point.X, Height - point.Y);
}
