/*
 * Wraps the GL context for the passes. Apply compares a wanted DrawState with the last one applied
 * and sends GL just the differences, so code that changes blending, depth, culling or scissor
 * behind its back would make that memory wrong. Clear goes through Apply too, while framebuffer
 * and viewport are set directly and not remembered. TargetOf makes the target of a render texture
 * at first use and keeps it until Release or Dispose.
 */
using Silk.NET.OpenGL;

namespace Engine.Rendering.Gl;

/// <summary>The GL context as the passes use it: state by value, and the graphics card's copies of render textures.</summary>
public sealed class GlDevice : IDisposable
{
    private static readonly string[] SoftwareNames = ["llvmpipe", "softpipe", "swiftshader", "software", "basic render"];

    private readonly Dictionary<RenderTexture, GlTarget> targets = [];
    /// <summary>
    /// The core profile wants a vertex array bound for every draw, even when the shader makes its
    /// corners from gl_VertexID; this one stays empty.
    /// </summary>
    private readonly uint noVertices;
    /// <summary>
    /// Null until the first Apply, which therefore differs in every part and sets the whole state.
    /// </summary>
    private DrawState? applied;

    public GlDevice(Func<string, nint> getProcAddress)
    {
        Gl = GL.GetApi(getProcAddress);
        Name = Gl.GetStringS(StringName.Renderer);
        (Vendor, Version) = (Gl.GetStringS(StringName.Vendor), Gl.GetStringS(StringName.Version));
        IsSoftware = SoftwareNames.Any(name => Name.Contains(name, StringComparison.OrdinalIgnoreCase));
        MostSamples = Gl.GetInteger((GetPName)GLEnum.MaxSamples);
        LargestTexture = Gl.GetInteger(GetPName.MaxTextureSize);
        noVertices = Gl.GenVertexArray();
        // GL starts with dithering on, which may alter the colours that are written.
        Gl.Disable(EnableCap.Dither);
    }

    public GL Gl { get; }

    public string Name { get; }

    public string Vendor { get; }

    public string Version { get; }

    /// <summary>True where the processor does the graphics card's work, and every pixel counts.</summary>
    public bool IsSoftware { get; }

    public int MostSamples { get; }

    public int LargestTexture { get; }

    public void Apply(in DrawState state)
    {
        if (state.Blend != applied?.Blend)
            ApplyBlend(state.Blend);
        if (state.Depth != applied?.Depth)
        {
            Switch(EnableCap.DepthTest, state.Depth != DepthMode.Off);
            Gl.DepthMask(state.Depth == DepthMode.TestAndWrite);
            // Behind passes where the new depth is greater than the stored one. Where the depth
            // was cleared to 1 nothing can be greater, so the background is skipped. Otherwise
            // Lequal lets a surface be drawn again at exactly its own depth.
            Gl.DepthFunc(state.Depth == DepthMode.Behind ? DepthFunction.Greater : DepthFunction.Lequal);
        }
        if (state.Mirrored != applied?.Mirrored)
            Gl.FrontFace(state.Mirrored ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        if (state.CullBackFaces != applied?.CullBackFaces)
            Switch(EnableCap.CullFace, state.CullBackFaces);
        // Needs the explicit null check: applied?.Scissor is null both before the first Apply and
        // for a state without a scissor, so a first state without one would look unchanged.
        if (applied is null || state.Scissor != applied.Value.Scissor)
        {
            Switch(EnableCap.ScissorTest, state.Scissor.HasValue);
            if (state.Scissor is { } box)
                Gl.Scissor(box.X, box.Y, (uint)Math.Max(0, box.Width), (uint)Math.Max(0, box.Height));
        }
        applied = state;
    }

    /// <summary>Makes the window's own framebuffer the one that is drawn to.</summary>
    public void BindWindow(int width, int height)
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        SetViewport(new PixelBox(0, 0, width, height));
    }

    public void SetViewport(PixelBox box) => Gl.Viewport(box.X, box.Y, (uint)box.Width, (uint)box.Height);

    /// <summary>Clears the depth, and the colour too if one is given.</summary>
    public void Clear(Color? color, PixelBox? scissor = null)
    {
        // GL's clear obeys the depth mask and the scissor, so depth writing must be on first, and
        // a scissor left from an earlier draw must be replaced or turned off.
        Apply(new DrawState(Depth: DepthMode.TestAndWrite, Scissor: scissor));
        if (color is { } fill)
            Gl.ClearColor(fill.R, fill.G, fill.B, fill.A);
        Gl.Clear(ClearBufferMask.DepthBufferBit | (color.HasValue ? ClearBufferMask.ColorBufferBit : 0));
    }

    /// <summary>One triangle that covers the viewport, for programs built on "screen.vert".</summary>
    public void DrawFullScreen() => DrawWithoutVertices(3);

    /// <summary>A strip of four corners, which the vertex shader makes from gl_VertexID.</summary>
    public void DrawQuad() => DrawWithoutVertices(4);

    /// <summary>Waits until everything asked for has been drawn.</summary>
    public void Finish() => Gl.Finish();

    public GlTarget TargetOf(RenderTexture texture)
    {
        if (!targets.TryGetValue(texture, out GlTarget? target))
            targets[texture] = target = new GlTarget(this, texture.Width, texture.Height);
        return target;
    }

    public void Release(RenderTexture texture)
    {
        if (targets.Remove(texture, out GlTarget? target))
            target.Dispose();
    }

    public void Dispose()
    {
        // Targets and the vertex array are deleted through Gl, so Gl itself goes last.
        foreach (GlTarget target in targets.Values)
            target.Dispose();
        Gl.DeleteVertexArray(noVertices);
        Gl.Dispose();
    }

    private void DrawWithoutVertices(uint corners)
    {
        Gl.BindVertexArray(noVertices);
        Gl.DrawArrays(PrimitiveType.TriangleStrip, 0, corners);
    }

    private void ApplyBlend(BlendMode mode)
    {
        // Replace turns blending off, so the factors it gets from the default arm have no effect.
        // That arm serves Premultiplied: a colour of 0.3 with alpha 0.5 over 0.8 gives 0.3 + 0.8 *
        // 0.5 = 0.7. Keep leaves the colour as it is, though depth may still be written.
        Switch(EnableCap.Blend, mode != BlendMode.Replace);
        (BlendingFactor source, BlendingFactor destination) = mode switch
        {
            BlendMode.Add => (BlendingFactor.One, BlendingFactor.One),
            BlendMode.Keep => (BlendingFactor.Zero, BlendingFactor.One),
            BlendMode.Multiply => (BlendingFactor.Zero, BlendingFactor.SrcColor),
            BlendMode.Average => (BlendingFactor.ConstantAlpha, BlendingFactor.OneMinusConstantAlpha),
            _ => (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha),
        };
        if (mode == BlendMode.Average)
            Gl.BlendColor(0, 0, 0, 0.5f);
        Gl.BlendFunc(source, destination);
    }

    private void Switch(EnableCap capability, bool on)
    {
        if (on)
            Gl.Enable(capability);
        else
            Gl.Disable(capability);
    }
}
