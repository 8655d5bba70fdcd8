/*
 * Update compares the cameras with the last frame through Follow, picks a quality and has Draw
 * render the rounds that are due. Draw runs every shot over one scene target through DrawShot and
 * leaves the result in Picture, either directly or by way of Compose. The field round ties these
 * together: it counts the finished rounds, shifts the viewpoint and sets the weight of the new
 * round in the mean, so it goes back to 0 whenever the view or the quality changes.
 */
namespace Engine.Rendering.Gl;

/// <summary>
/// The picture of a stack of cameras, for the window or a render texture. It is drawn quickly while it changes,
/// again with care when it has come to rest, and then no more.
/// </summary>
internal sealed class Stage(GlDevice device, Passes passes, RenderTexture? destination) : IDisposable
{
    /// <summary>Long enough that the gaps between the movements of a slow drag do not count as rest.</summary>
    private const int FramesUntilRest = 8;

    private readonly List<Shot> shots = [];
    private GlTarget? quickScene, quickSpare, largeScene, largeSpare, finished;
    private (int Width, int Height, int Cameras) frame;
    private DrawQuality? drawnIn;
    private int unchangedFrames, round;

    /// <summary>The picture as last drawn.</summary>
    public GlTexture? Picture { get; private set; }

    /// <summary>Draws what the cameras see, unless the picture already shows it. True if it drew.</summary>
    public bool Update(List<Camera> cameras, int width, int height, bool atRest)
    {
        bool changed = Follow(cameras, width, height);
        unchangedFrames = changed ? 0 : Math.Min(unchangedFrames + 1, FramesUntilRest);
        if (atRest)
            unchangedFrames = FramesUntilRest;

        DrawQuality quality = Graphics.FixedQuality
            ?? (unchangedFrames == FramesUntilRest ? DrawQuality.Still(device, width, height) : DrawQuality.Moving(device));
        // Rounds of different views or qualities must not be averaged. As drawnIn starts as null,
        // the first update gets here too.
        if (changed || quality != drawnIn)
            (drawnIn, round) = (quality, 0);
        if (round == quality.Rounds)
            return false;

        // Away from rest an update adds one round, so four rounds take four updates; at rest all
        // that remain are drawn at once.
        for (int end = atRest ? quality.Rounds : round + 1; round < end; round++)
            Draw(quality);
        if (destination is not null)
            destination.Version++;
        return true;
    }

    public void Dispose()
    {
        foreach (GlTarget? target in (GlTarget?[])[quickScene, quickSpare, largeScene, largeSpare, finished])
            target?.Dispose();
    }

    private bool Follow(List<Camera> cameras, int width, int height)
    {
        bool changed = frame != (width, height, cameras.Count);
        frame = (width, height, cameras.Count);
        while (shots.Count < cameras.Count)
            shots.Add(new Shot());
        shots.RemoveRange(cameras.Count, shots.Count - cameras.Count);
        // With || in place of |=, shots after the first changed one would not follow their
        // cameras.
        for (int i = 0; i < cameras.Count; i++)
            changed |= shots[i].Follow(cameras[i]);
        return changed;
    }

    private void Draw(DrawQuality quality)
    {
        (int width, int height) = (frame.Width * quality.Scale, frame.Height * quality.Scale);
        GlTarget scene =
            GlTarget.Fit(ref quality.Scale > 1 ? ref largeScene : ref quickScene, device, width, height, true, quality.Samples);
        scene.Bind();
        // Whatever the first shot does not clear itself would still show the previous picture.
        if (shots.Count == 0 || !shots[0].ClearsColor || shots[0].Pixels != new PixelBox(0, 0, frame.Width, frame.Height))
            device.Clear(shots.Count > 0 ? Opaque(shots[0].Background) : Color.Black);

        // The last shot with bloom decides it for the whole picture.
        Bloom? bloom = null;
        foreach (Shot shot in shots)
        {
            DrawShot(shot, scene, quality);
            if (shot.Bloom.Enabled && quality.Effects)
                bloom = shot.Bloom;
        }

        // Compose reads the scene in a shader, so a multisampled one is first copied to the spare.
        if (quality.Samples > 0)
        {
            scene.CopyColorTo(SpareFor(scene, quality));
            scene = SpareFor(scene, quality);
        }
        // A single round at plain scale without bloom needs no composing, so Picture is then the
        // scene target's own texture.
        Picture = bloom is null && quality is { Scale: 1, Rounds: 1 } && destination is null ? scene.Color : Compose(scene, bloom);
    }

    private void DrawShot(Shot shot, GlTarget scene, DrawQuality quality)
    {
        PixelBox view = shot.Pixels.Scaled(quality.Scale);
        if (view.IsEmpty)
            return;
        Graphics.ViewsDrawn++;
        // Four rounds shift by -0.375, -0.125, 0.125 and 0.375, a single one by 0.
        Viewpoint viewpoint = shot.Viewpoint.Shifted((round + 0.5f) / quality.Rounds - 0.5f, view);
        shot.Items.Arrange(viewpoint);
        // This has to come before the surface passes, which read the mesh places it assigns.
        passes.Store.Prepare(shot.Items, quality);

        device.SetViewport(view);
        device.Clear(shot.ClearsColor ? Opaque(shot.Background) : null,
            view == new PixelBox(0, 0, scene.Width, scene.Height) ? null : view);
        passes.Surfaces.Draw(shot.Items, shot.Items.Solid, quality, view, shots[0].Background);
        // Obscurance comes between solids and glass, so it works on a scene that has no glass of
        // this shot yet.
        if (shot.Obscurance && quality.Effects && !shot.Items.Solid.IsEmpty)
            passes.Obscurance.Draw(shot, scene, SpareFor(scene, quality), quality, round);
        passes.Surfaces.Draw(shot.Items, shot.Items.Glass, quality, view, shots[0].Background);
        passes.Surfaces.Draw(shot.Items, shot.Items.Shining, quality, view, shots[0].Background, BlendMode.Average);
    }

    private GlTexture Compose(GlTarget scene, Bloom? bloom)
    {
        GlTarget result = destination is null
            ? GlTarget.Fit(ref finished, device, frame.Width, frame.Height)
            : device.TargetOf(destination);
        // Shares of 1, 1/2, 1/3 and so on make a running mean in which all rounds weigh the same;
        // the first replaces what the target held.
        passes.Compose.Draw(scene.Color, bloom, result, share: 1f / (round + 1));
        return result.Color;
    }

    /// <summary>A target of the scene's size that shaders can read.</summary>
    private GlTarget SpareFor(GlTarget scene, DrawQuality quality) =>
        GlTarget.Fit(ref quality.Scale > 1 ? ref largeSpare : ref quickSpare, device, scene.Width, scene.Height, hasDepth: true);

    /// <summary>In the scene an alpha below 1 means "glows", which no background does.</summary>
    private static Color Opaque(Color color) => color.WithAlpha(1);
}
