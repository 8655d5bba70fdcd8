/*
 * Wraps a GL framebuffer with a colour attachment and, on request, a depth attachment. Without
 * samples these are textures that shaders can read; with samples they are renderbuffers, whose
 * content must first be resolved by a copy into a target without samples. Drawing starts with
 * Bind, which also sets the viewport. A copy leaves the framebuffer bindings changed, so bind a
 * target again before drawing on.
 */
using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>A framebuffer to draw into. Making one leaves the framebuffer that is bound as it is.</summary>
public sealed class GlTarget : IDisposable
{
    private readonly GlDevice device;
    private readonly GL gl;
    private readonly uint handle;
    private readonly List<uint> renderbuffers = [];
    /// <summary>
    /// Both stay null with samples; depth is also null when none was asked for.
    /// </summary>
    private readonly GlTexture? color, depth;

    /// <summary>With samples it has no textures: copy it into a target without them to read it.</summary>
    public GlTarget(GlDevice device, int width, int height, bool hasDepth = false, int samples = 0)
    {
        (this.device, gl, Width, Height, Samples) = (device, device.Gl, width, height, samples);
        int bound = gl.GetInteger(GetPName.DrawFramebufferBinding);
        handle = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, handle);

        color = Attach(FramebufferAttachment.ColorAttachment0, TextureFormat.Rgba8);
        depth = hasDepth ? Attach(FramebufferAttachment.DepthAttachment, TextureFormat.Depth) : null;
        GLEnum status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            throw new InvalidOperationException($"The graphics card refuses a picture of {width} x {height}: {status}.");

        // New storage has undefined content, so it is cleared while this framebuffer is still
        // bound.
        device.Clear(new Color(0, 0, 0, 1));
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)bound);
    }

    public int Width { get; }

    public int Height { get; }

    /// <summary>
    /// The number asked for, not the number in use. Asked for 8 where the device allows 4, the
    /// storage gets 4 but this stays 8, so Fit recognises the target next time instead of replacing
    /// it at each call.
    /// </summary>
    public int Samples { get; }

    public GlTexture Color => color ?? throw new InvalidOperationException("A multisampled target has no texture.");

    public GlTexture Depth => depth ?? throw new InvalidOperationException("This target has no depth texture.");

    /// <summary>Keeps a target that is what is asked for, and replaces any other.</summary>
    public static GlTarget Fit(ref GlTarget? target, GlDevice device, int width, int height, bool hasDepth = false, int samples = 0)
    {
        if (target is not null && (target.Width, target.Height, target.Samples) == (width, height, samples))
            return target;
        // Disposing first gives up the old storage before the new is allocated. Other references
        // to the old target are dead from here on.
        target?.Dispose();
        return target = new GlTarget(device, width, height, hasDepth, samples);
    }

    public void Bind()
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, handle);
        device.SetViewport(new PixelBox(0, 0, Width, Height));
    }

    public void CopyColorTo(GlTarget other) => CopyTo(other, ClearBufferMask.ColorBufferBit);

    public void CopyColorAndDepthTo(GlTarget other) => CopyTo(other, ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);

    /// <summary>
    /// Here y counts from the bottom row, as GL does, whereas Read turns the rows over. Alpha is
    /// dropped.
    /// </summary>
    public Rgb ReadPixel(int x, int y)
    {
        Span<byte> pixel = stackalloc byte[4];
        ReadInto(pixel, new PixelBox(x, y, 1, 1));
        return new Rgb(pixel[0], pixel[1], pixel[2]);
    }

    public Picture Read()
    {
        byte[] pixels = new byte[Width * Height * 4];
        ReadInto(pixels, new PixelBox(0, 0, Width, Height));
        return new Picture(Width, Height, PictureRows.Flipped(pixels, Height));
    }

    public void Dispose()
    {
        gl.DeleteFramebuffer(handle);
        renderbuffers.ForEach(gl.DeleteRenderbuffer);
        color?.Dispose();
        depth?.Dispose();
    }

    private void ReadInto(Span<byte> pixels, PixelBox box)
    {
        // Changes the read binding alone, so whatever is being drawn into stays bound for drawing.
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, handle);
        gl.ReadPixels(box.X, box.Y, (uint)box.Width, (uint)box.Height, PixelFormat.Rgba, PixelType.UnsignedByte, pixels);
    }

    private void CopyTo(GlTarget other, ClearBufferMask what)
    {
        // A blit is cut by the scissor test, so a state that names no scissor is applied first.
        device.Apply(new DrawState(Depth: DepthMode.TestAndWrite));
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, handle);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, other.handle);
        // Source and destination share one rectangle because resolving samples allows no scaling,
        // and depth can be copied only with Nearest. Depth formats must match too: textures and
        // renderbuffers both use DepthComponent32f.
        gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, what, BlitFramebufferFilter.Nearest);
    }

    private GlTexture? Attach(FramebufferAttachment place, TextureFormat format)
    {
        if (Samples == 0)
        {
            var texture = new GlTexture(device, Width, Height, format, smooth: format != TextureFormat.Depth);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, place, TextureTarget.Texture2D, texture.Handle, 0);
            return texture;
        }

        renderbuffers.Add(gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, renderbuffers[^1]);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)Math.Min(Samples, device.MostSamples),
            format == TextureFormat.Depth ? InternalFormat.DepthComponent32f : InternalFormat.Rgba8, (uint)Width, (uint)Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, renderbuffers[^1]);
        return null;
    }
}
