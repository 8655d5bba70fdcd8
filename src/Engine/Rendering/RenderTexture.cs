namespace Engine.Rendering;

/// <summary>A picture on the graphics card that a camera draws into in place of the window. Dispose of it when done.</summary>
public sealed class RenderTexture : IDisposable
{
    public RenderTexture(int width, int height)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        (Width, Height) = (width, height);
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>Counts how often it was drawn, so that whoever shows it knows when to draw again.</summary>
    public int Version { get; internal set; }

    public Picture Read() => Graphics.Device.TargetOf(this).Read();

    public void Dispose()
    {
        if (Graphics.IsRunning)
            Graphics.Device.Release(this);
    }
}
