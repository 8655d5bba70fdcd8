using Authoring.Views;

namespace Film;

/// <summary>A moving drawing. A storyboard names its class. It keeps nothing from frame to frame: frames are drawn side by side.</summary>
internal interface IDrawing
{
    /// <summary>Called once, before the first frame, for a drawing that follows a table of the content.</summary>
    void Prepare(BuildContext build) { }

    void Draw(Brush brush, Moment t);

    /// <summary>The pitch in hertz of a dull thump that begins between two moments; 0 for none.</summary>
    float Thump(Moment before, Moment t) => 0;
}

/// <summary>The picture of a film at any moment: its shots, and how one gives way to the next.</summary>
internal sealed class Reel
{
    public const int Width = 1280, Height = 720, FramesPerSecond = 24;

    private const float Dissolve = 0.7f, LensOpening = 1.5f, LensRadius = 46;

    /// <summary>The camera is at rest by then, so that a lens can be laid on a still picture.</summary>
    private const float LongestFlight = 4, Rest = 1;

    private readonly List<Shot> shots = [];
    private readonly Narration narration;
    private readonly Studio studio;

    public Reel(BuildContext build, Storyboard board, Narration narration, Studio studio)
    {
        (this.narration, this.studio) = (narration, studio);
        foreach (Block line in board.Lines)
        {
            bool hasView = ViewReader.Settings.Any(setting => line.Lines(setting).Any());
            IDrawing? drawing = line.Line("drawing") is { } name ? DrawingOf(name) : null;
            if (!hasView && drawing == null && shots.Count == 0) throw line.Fault("needs a view or a drawing to begin the film with");
            if (!hasView && drawing == null) continue;
            drawing?.Prepare(build);
            Vector2? lens = line.Line("lens") is { } place ? new Vector2(place.Numbers(2)) : null;
            float start = shots.Count == 0 ? 0 : narration.Lines[line.Key].Start - (lens == null ? Dissolve : LensOpening) * 0.75f;
            shots.Add(new(start, hasView ? studio.Stage(line) : null, drawing, lens));
        }
    }

    /// <summary>Has the program draw the views that these moments show, which it can only do one after another.</summary>
    public void Prepare(IEnumerable<float> moments) => studio.Take(
        from now in moments from shot in ShotsAt(now) where shot.View != null select shot.View!(Flight(shot, now), now));

    public SKBitmap Frame(float now)
    {
        var pixels = new SKBitmap(Width, Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(pixels);
        Shot[] shown = ShotsAt(now);
        Draw(canvas, shown[0], now);
        if (shown is [_, { Lens: { } lens } opening]) OpenLens(canvas, opening, lens, now);
        else if (shown is [_, var next]) new Brush(canvas).Faded(Ease(now - next.Start, 0, Dissolve), () => Draw(canvas, next, now));
        return pixels;
    }

    public IEnumerable<(float Time, float Pitch)> Thumps(float[] frames) =>
        from pair in frames.Zip(frames.Skip(1))
        let pitch = ShotsAt(pair.Second)[^1].Drawing?.Thump(new(narration, pair.First), new(narration, pair.Second)) ?? 0
        where pitch > 0
        select (pair.Second, pitch);

    private static IDrawing DrawingOf(BlockLine name) =>
        Type.GetType("Film.Drawings." + name.Value) is { } type && type.IsAssignableTo(typeof(IDrawing))
            ? (IDrawing)Activator.CreateInstance(type)!
            : throw name.Fault("names no class of src/Film/Drawings");

    private Shot[] ShotsAt(float now)
    {
        int last = shots.FindLastIndex(shot => shot.Start <= now);
        bool changing = last > 0 && now - shots[last].Start < (shots[last].Lens == null ? Dissolve : LensOpening);
        return changing ? [shots[last - 1], shots[last]] : [shots[last]];
    }

    private float Flight(Shot shot, float now)
    {
        float end = shots.Find(later => later.Start > shot.Start)?.Start ?? narration.Seconds;
        return Ease(now - shot.Start, 0, Math.Clamp(end - shot.Start - Rest / 2, Rest, LongestFlight));
    }

    private void Draw(SKCanvas canvas, Shot shot, float now)
    {
        canvas.DrawColor(SKColors.White);
        if (shot.View != null)
        {
            using var view = SKImage.FromEncodedData(studio.FileOf(shot.View(Flight(shot, now), now)));
            canvas.DrawImage(view, 0, 0, Brush.Smooth);
        }
        int saved = canvas.Save();
        shot.Drawing?.Draw(new Brush(canvas), new(narration, now));
        canvas.RestoreToCount(saved);
    }

    /// <summary>A ring marks the place that is magnified, and the new shot grows out of it.</summary>
    private void OpenLens(SKCanvas canvas, Shot shot, Vector2 place, float now)
    {
        float time = (now - shot.Start) / LensOpening, appear = Ease(time, 0, 0.25f), open = Ease(time, 0.35f, 1);
        Vector2 middle = new(Width / 2, Height / 2), centre = Vector2.Lerp(place, middle, open);
        float radius = float.Lerp(LensRadius * (1.6f - 0.6f * appear), middle.Length() + 20, open);
        var brush = new Brush(canvas);
        brush.Faded(Ease(time, 0.3f, 0.45f), () => brush.Within(Circle(centre, radius), () =>
            brush.Placed(centre, Min(1, radius / middle.Y), 0, () => brush.Placed(-middle, 1, 0, () => Draw(canvas, shot, now)))));
        brush.Ring(centre, radius, appear);
    }

    private sealed record Shot(float Start, Func<float, float, Exposure>? View, IDrawing? Drawing, Vector2? Lens);
}
