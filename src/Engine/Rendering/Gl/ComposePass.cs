namespace Engine.Rendering.Gl;

/// <summary>Makes the finished picture from the scene: scales it down and adds the bloom.</summary>
internal sealed class ComposePass(GlDevice device) : IDisposable
{
    private const int MostLevels = 7;

    /// <summary>The bloom is blurred at this height whatever the window's, so it looks the same on every display.</summary>
    private const int FirstLevelHeight = 256;

    private readonly GlProgram bright = new(device, "screen.vert", "bloom.frag", "BRIGHT");
    private readonly GlProgram blur = new(device, "screen.vert", "bloom.frag");
    private readonly GlProgram compose = new(device, "screen.vert", "compose.frag");
    private readonly GlTarget?[] levels = new GlTarget?[MostLevels];

    /// <summary>With a <paramref name="share"/> below 1 it is mixed into what the result already holds.</summary>
    public void Draw(GlTexture scene, Bloom? bloom, GlTarget result, float share)
    {
        GlTexture glow = bloom is null ? scene : Blur(scene, bloom);
        result.Bind();
        compose.Use();
        compose.Set("scene", scene, 0);
        compose.Set("bloom", glow, 1);
        compose.Set("intensity", bloom?.Intensity / 100 ?? 0);
        Mix(compose, share);
    }

    public void Dispose()
    {
        bright.Dispose();
        blur.Dispose();
        compose.Dispose();
        foreach (GlTarget? level in levels)
            level?.Dispose();
    }

    /// <summary>Halves what shines again and again, then mixes each level into the next larger one.</summary>
    private GlTexture Blur(GlTexture scene, Bloom bloom)
    {
        float reach = Math.Clamp(bloom.Diffusion - 1, 1, MostLevels);
        int count = (int)MathF.Ceiling(reach);
        int width = Math.Clamp(FirstLevelHeight * scene.Width / scene.Height, 1, FirstLevelHeight * 4);

        bright.Use();
        bright.Set("thresholdAndKnee", new Vector2(bloom.Threshold, bloom.SoftKnee));
        GlTexture source = scene;
        for (int i = 0; i < count; i++)
        {
            GlTarget level = GlTarget.Fit(ref levels[i], device, Math.Max(1, width >> i), FirstLevelHeight >> i);
            Step(i == 0 ? bright : blur, source, level, i == 0 ? 0.3f : 0.5f, 1);
            source = level.Color;
        }

        float wideShare = Math.Clamp(0.55f + bloom.DirtIntensity * 0.05f, 0, 0.9f);
        for (int i = count - 1; i > 0; i--)
            Step(blur, levels[i]!.Color, levels[i - 1]!, 1.2f, wideShare * MathF.Min(1, reach - i));
        return levels[0]!.Color;
    }

    private void Step(GlProgram program, GlTexture source, GlTarget target, float spread, float weight)
    {
        target.Bind();
        program.Use();
        program.Set("source", source, 0);
        program.Set("spread", new Vector2(spread / target.Width, spread / target.Height));
        Mix(program, weight);
    }

    private void Mix(GlProgram program, float weight)
    {
        program.Set("weight", weight);
        device.Apply(new DrawState(weight < 1 ? BlendMode.Premultiplied : BlendMode.Replace));
        device.DrawFullScreen();
    }
}
