/*
 * Paints a list of UI quads in list order, limited to the damaged part of the screen. Draw rounds
 * the damage to whole pixels, clears it, skips quads that a later one covers, then picks blending,
 * scissor and shader program for each remaining quad and sends its shape and source as uniforms.
 * The programs share one pair of shader files and differ in the switches they are built with.
 * Textures for the sources come from a cache that is trimmed after each Draw.
 */
namespace Engine.Rendering.Gl;

/// <summary>Draws the quads of the UI into the target that is bound.</summary>
internal sealed class QuadPainter(GlDevice device) : IDisposable
{
    private const string Vertex = "canvas.vert", Fragment = "canvas.frag";

    private readonly GlProgram filled = new(device, Vertex, Fragment);
    private readonly GlProgram textured = new(device, Vertex, Fragment, "TEXTURED");
    private readonly GlProgram plainTextured = new(device, Vertex, Fragment, "TEXTURED", "PLAIN");
    private readonly GlProgram shadow = new(device, Vertex, Fragment, "SHADOW");
    private readonly CanvasTextures textures = new(device);

    /// <summary>The whole cells of a given size that an area touches.</summary>
    public static PixelBox Enclosing(Rect area, int cell = 1)
    {
        // The result counts cells, not pixels. An area from x = 3.2 to 7.5 gives x = 3 and width 5
        // with cells of 1, but x = 0 and width 2 with cells of 4.
        if (area.IsEmpty) return default;
        int x = (int)MathF.Floor(area.Min.X / cell), y = (int)MathF.Floor(area.Min.Y / cell);
        return new(x, y, (int)MathF.Ceiling(area.Max.X / cell) - x, (int)MathF.Ceiling(area.Max.Y / cell) - y);
    }

    public void Draw(List<Quad> quads, Rect damage, Vector2 screen)
    {
        // Rounded outwards so that the clear and the quads drawn over it cover the same pixels.
        var pixels = Enclosing(damage);
        damage = new(pixels.X, pixels.Y, pixels.Width, pixels.Height);

        // Nothing shows of what lies under a film or a page, and a plain page is cheaper to clear with than to draw.
        int cover = Quad.LastHiding(quads, damage);
        bool isPlain = cover >= 0 && quads[cover].Source == null && quads[cover].Fill == quads[cover].FillEnd;
        device.Clear(isPlain ? new Color(quads[cover].Fill) : Color.Clear, pixels);
        // A plain cover at index 3 has become the clear colour, so drawing starts at 4. A cover
        // with a picture or gradient must itself be drawn, so it starts at 3. A negative index
        // means no cover, and all quads are considered from 0.
        int first = isPlain ? cover + 1 : Math.Max(0, cover);
        foreach (var quad in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(quads)[first..])
        {
            if (quad.Bounds.Intersect(damage).IsEmpty) continue;
            // A plain quad that hides all of its own bounds needs no blending with what lies
            // below.
            var blend = quad.IsPlain && quad.Hides(quad.Bounds) ? BlendMode.Replace : BlendMode.Premultiplied;
            device.Apply(new DrawState(blend, Scissor: Enclosing(quad.Clip.Area.Intersect(damage))));
            // Blur is tested first, so a blurred quad gets the shadow program whatever its source.
            var program = quad.Blur > 0 ? shadow : quad.Source == null ? filled : quad.IsPlain ? plainTextured : textured;
            program.Use();
            program.Set("screen", screen);
            SetShape(program, quad);
            if (quad.Source != null) SetSource(program, quad);
            device.DrawQuad();
        }
        // Takes the whole list, including quads skipped above, since those are still on screen
        // outside the damage.
        textures.ReleaseUnused(quads);
    }

    public void ReleaseUnused(List<Quad> shown) => textures.ReleaseUnused(shown, atOnce: true);

    public void Dispose()
    {
        filled.Dispose();
        textured.Dispose();
        plainTextured.Dispose();
        shadow.Dispose();
        textures.Dispose();
    }

    private static void SetShape(GlProgram program, in Quad quad)
    {
        program.Set("axes", new Vector4(quad.ToScreen.M11, quad.ToScreen.M12, quad.ToScreen.M21, quad.ToScreen.M22));
        program.Set("origin", quad.ToScreen.Translation);
        program.Set("size", quad.Size);
        program.Set("margin", quad.Margin);
        program.Set("radii", quad.Radii);
        program.Set("fill", quad.Fill);
        program.Set("fillEnd", quad.FillEnd);
        program.Set("gradient", quad.GradientAcross ? Vector2.UnitX : Vector2.UnitY);
        program.Set("border", quad.Border);
        program.Set("borderWidth", quad.BorderWidth);
        program.Set("shadow", new Vector2(quad.Blur, quad.Drop));
        var mask = quad.Clip.Rounded;
        // A corner and a size, unlike sourceArea, which holds two corners.
        program.Set("maskArea", new Vector4(mask.Min, mask.Size.X, mask.Size.Y));
        program.Set("maskRadii", quad.Clip.Radii);
    }

    private void SetSource(GlProgram program, in Quad quad)
    {
        var (min, max) = (quad.SourceArea.Min, quad.SourceArea.Max);
        // Cameras draw from the bottom row up; everything else is stored from the top row down.
        bool upright = quad.Source is RenderTexture;
        program.Set("source", textures.For(quad), 0);
        // For stored pictures v is turned over: a source area from y = 0.1 to 0.4 is sent as 0.9
        // to 0.6.
        program.Set("sourceArea", new Vector4(min.X, upright ? min.Y : 1 - min.Y, max.X, upright ? max.Y : 1 - max.Y));
    }
}
