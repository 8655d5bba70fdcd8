namespace Veltis.Infobox;

/// <summary>A mode whose subject must be seen whole beside the box, on any screen and however large the box grows.</summary>
public interface IStagedMode : IMode
{
    /// <summary>Half the width and height that the subject takes about the middle of the picture, in halves of its height.</summary>
    Vector2 Stage { get; }

    /// <summary>How far a panel of its own reaches in from the left or the bottom edge of the screen.</summary>
    Edges Covered => default;

    /// <summary>A box that is lower than this leaves the subject no more room.</summary>
    float LeastBoxHeight => 0;
}

/// <summary>The <see cref="IStagedMode.Stage"/> that the build writes into the custom data of an entry.</summary>
public static class StageData
{
    public static readonly Vector2 Usual = new(0.8f);

    public static Vector2? Find(Json? customData) =>
        customData?["stage"].Items is [{ Float: > 0 and < 10 } width, { Float: > 0 and < 10 } height]
            ? new(width.Float, height.Float)
            : null;

    public static Vector2 Read(Json? customData) => Find(customData) ?? Usual;
}

// The picture slides into the room that the box and the bars leave, and shrinks where that is too small. The camera's pose stays as it
// is, so one script serves every screen.
public sealed partial class InfoBoxPositioner
{
    /// <summary>The share of the free room that the subject may fill.</summary>
    private const float StageFill = 0.94f;

    /// <summary>Of what is left of the way, all but a third is gone in so many seconds.</summary>
    private const float StageLag = 0.12f;

    /// <summary>Shift and zoom of the lens while it follows a stage, or finds back from one.</summary>
    private Vector3? stagedLens;

    protected override void LateStep()
    {
        var mode = ContentModes.First<IStagedMode>();
        if (mode == null && stagedLens == null)
        {
            if (StandsAboveBody && heightMadeWayFor != card.Height) ShiftBody();
            return;
        }
        Vector3 unstaged = UnstagedLens(), goal = mode == null ? unstaged : LensFor(mode);
        var lens = Vector3.Lerp(goal, stagedLens ?? unstaged, MathF.Exp(-Clock.Delta / StageLag));
        bool hasArrived = Vector3.Distance(lens, goal) < 0.001f;
        stagedLens = !hasArrived ? lens : mode == null ? null : goal;
        ShiftBody();
    }

    private Vector3 LensFor(IStagedMode mode)
    {
        Vector2 screen = ScalingManager.ScaledScreenSize;
        var free = FreeArea(screen, Math.Max(card.Height, mode.LeastBoxHeight));
        if (mode.Covered != default) free = Uncovered(free, mode.Covered, screen);
        var fits = Vector2.Max(free.Size / screen.Y, new(LeastRoom)) * StageFill / mode.Stage;
        return new((free.Min + free.Max) / screen - Vector2.One, Math.Min(1, Math.Min(fits.X, fits.Y)));
    }

    /// <summary>On a phone only a slit may be left between the panel and the box, and then there is more room under the box.</summary>
    private Rect Uncovered(Rect free, Edges covered, Vector2 screen)
    {
        Vector2 least = Vector2.Min(Vector2.Max(free.Min, new(covered.Left, covered.Bottom)), free.Max);
        Vector2 underBox = new(screen.X - ScreenRoom.Taken.Right, free.Max.Y - card.Height - InfoBoxRoom.Margin);
        bool goesUnder = UniversalAppMaster.IsIPhone() && covered.Left > 0 && underBox.Y - least.Y > free.Max.X - least.X;
        return Engine.Scene.Rect.Between(least, goesUnder ? underBox : free.Max);
    }
}
