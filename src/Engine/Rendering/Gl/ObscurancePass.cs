namespace Engine.Rendering.Gl;

/// <summary>
/// Soft shadow where surfaces meet, from the depth of what is solid. Unlike the occlusion baked into the meshes
/// it knows what is shown right now: hide a thing and its shadow goes with it.
/// </summary>
internal sealed class ObscurancePass(GlDevice device) : IDisposable
{
    private readonly GlProgram program = new(device, "screen.vert", "obscurance.frag");

    /// <summary><paramref name="spare"/> takes a copy of the scene, whose own colour and depth are in use.</summary>
    public void Draw(Shot shot, GlTarget scene, GlTarget spare, DrawQuality quality, int round)
    {
        PixelBox view = shot.Pixels.Scaled(quality.Scale);
        scene.CopyColorAndDepthTo(spare);
        scene.Bind();
        device.SetViewport(view);

        program.Use();
        program.Set("depths", spare.Depth, 0);
        program.Set("colors", spare.Color, 1);
        program.Set("depthRange", shot.Items.DepthRange);
        program.Set("view", new Vector4(view.X, view.Y, view.X + view.Width - 1, view.Y + view.Height - 1));
        program.Set("pixelSlope", 2 / (shot.Viewpoint.Lens.Y * view.Height));
        program.Set("pairs", quality.Scale > 1 ? 6 : 20);
        program.Set("shares", quality.Scale > 1 ? 1f : 0f);
        program.Set("phase", (round + 0.5f) / quality.Rounds);
        device.Apply(new DrawState(BlendMode.Multiply, DepthMode.Behind));
        device.DrawFullScreen();
    }

    public void Dispose() => program.Dispose();
}
