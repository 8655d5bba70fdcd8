/*
 * Brings the pictures up to date, then puts them into the window or a captured picture. Update
 * lets the stages of texture cameras go first, then the window's stage, and asks the overlays for
 * changes. Present copies the window stage's picture into the bound framebuffer and lays the
 * overlays over it. DrawFrame and Capture both take this path and share isWindowStale, through
 * which a capture tells the next frame what it found. The stages share one Passes, owned here; the
 * device stays the caller's.
 */
namespace Engine.Rendering.Gl;

/// <summary>One frame from first to last: cameras that draw into textures, the window's cameras, the overlays.</summary>
internal sealed class FrameDrawer : IDisposable
{
    private readonly GlDevice device;
    private readonly IOverlayPass[] overlays;
    private readonly GlProgram copy;
    private readonly Stage window;
    private readonly Dictionary<RenderTexture, Stage> textureStages = [];
    private readonly List<Camera> cameras = [];
    private bool isWindowStale = true;

    public FrameDrawer(GlDevice device, IOverlayPass[] overlays)
    {
        (this.device, this.overlays) = (device, overlays);
        Passes = new Passes(device);
        copy = new GlProgram(device, "screen.vert", "copy.frag");
        window = new Stage(device, Passes, null);
    }

    public Passes Passes { get; }

    public bool DrawFrame(int width, int height, bool force)
    {
        // Update stands first because || stops at the first true: it must run even when the window
        // is stale or force is set, or Present would show an outdated picture.
        if (!(Update(width, height, atRest: false) || isWindowStale || force))
            return false;
        device.BindWindow(width, height);
        Present(width, height);
        isWindowStale = false;
        Graphics.FramesDrawn++;
        return true;
    }

    /// <summary>Drawn aside, because what a window holds after a swap, or where it is covered, is undefined.</summary>
    public Picture Capture(int width, int height)
    {
        // A change found here may not be reported a second time, so it is remembered until
        // DrawFrame has brought it to the window.
        isWindowStale |= Update(width, height, atRest: true);
        using var target = new GlTarget(device, width, height);
        target.Bind();
        Present(width, height);
        return target.Read();
    }

    public void DrawNow(Camera camera, RenderTexture texture)
    {
        using var stage = new Stage(device, Passes, texture);
        stage.Update([camera], texture.Width, texture.Height, atRest: true);
    }

    public void ReleaseUnused()
    {
        Passes.Store.ReleaseUnused();
        foreach (IOverlayPass overlay in overlays)
            overlay.ReleaseUnused();
    }

    public void Dispose()
    {
        foreach (IOverlayPass overlay in overlays)
            overlay.Dispose();
        foreach (Stage stage in textureStages.Values)
            stage.Dispose();
        window.Dispose();
        copy.Dispose();
        Passes.Dispose();
    }

    private bool Update(int width, int height, bool atRest)
    {
        UpdateTextures(atRest);
        Camera.CollectStack(null, cameras);
        bool changed = window.Update(cameras, width, height, atRest);
        // Unlike ||, |= reads HasChanged of every overlay even after a change was found. That
        // matters because the getter can do work: CanvasPass refreshes in it the quads that it
        // later draws.
        foreach (IOverlayPass overlay in overlays)
            changed |= overlay.HasChanged;
        return changed;
    }

    private void UpdateTextures(bool atRest)
    {
        foreach (Camera camera in Camera.All)
        {
            if (camera is { IsRunning: true, Target: { } texture } && !textureStages.ContainsKey(texture))
                textureStages[texture] = new Stage(device, Passes, texture);
        }
        foreach ((RenderTexture texture, Stage stage) in textureStages)
        {
            Camera.CollectStack(texture, cameras);
            // The count decides whether the texture still has cameras; once it has none, its stage
            // is disposed and dropped from the dictionary, which allows removal during the loop.
            if (cameras.Count > 0)
            {
                stage.Update(cameras, texture.Width, texture.Height, atRest);
                continue;
            }
            stage.Dispose();
            textureStages.Remove(texture);
        }
    }

    /// <summary>
    /// Draws into whatever framebuffer the caller has bound. If an overlay hides the whole area,
    /// the copy of the scene is spared.
    /// </summary>
    private void Present(int width, int height)
    {
        bool isHidden = false;
        foreach (IOverlayPass overlay in overlays)
            isHidden |= overlay.HidesAll(width, height);
        if (!isHidden)
        {
            copy.Use();
            copy.Set("source", window.Picture!, 0);
            device.Apply(default);
            device.DrawFullScreen();
        }
        foreach (IOverlayPass overlay in overlays)
            overlay.Draw(device, width, height);
    }
}
