namespace Engine.Rendering.Gl;

/// <summary>Something drawn over the cameras' picture.</summary>
public interface IOverlayPass : IDisposable
{
    /// <summary>Whether it would look different from when it was last drawn. Asked once a frame.</summary>
    bool HasChanged { get; }

    /// <summary>Whether nothing shows through it. Asked after <see cref="HasChanged"/>.</summary>
    bool HidesAll(int width, int height) => false;

    /// <summary>Draws into the framebuffer that is bound, whose viewport is set.</summary>
    void Draw(GlDevice device, int width, int height);

    /// <summary>Lets go of what it only keeps in case that it is shown again.</summary>
    void ReleaseUnused() { }
}
