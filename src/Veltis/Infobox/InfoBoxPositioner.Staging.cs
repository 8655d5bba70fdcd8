namespace Veltis.Infobox;

/// <summary>A mode whose subject must be seen whole beside the box, on any screen and however large the box grows.</summary>
public interface IStagedMode : IMode
{
    /// <summary>Half the width and height that the subject takes about the middle of the picture, in halves of its height.</summary>
    Vector2 Stage { get; }

    /// <summary>How far panels of its own reach in from the left and the bottom edge of the screen.</summary>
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

    /// <summary>How much larger the subject must become for it to leave the side of the box.</summary>
    private const float WorthMoving = 1.05f;

    /// <summary>Of what is left of the way, all but a third is gone in so many seconds.</summary>
    private const float StageLag = 0.12f;

    /// <summary>Shift and zoom of the lens while it follows a stage, or finds back from one.</summary>
    private Vector3? stagedLens;

    protected override void LateStep()
    {
        FitNewView();
        KeepRoomWhileDissecting();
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
        var (beside, clear) = FreeAreas(screen, Math.Max(card.Height, mode.LeastBoxHeight));
        (beside, clear) = (Uncovered(beside, mode.Covered), Uncovered(clear, mode.Covered));
        bool goesThere = clear.Height > LeastRoom * screen.Y && SizeIn(clear, mode.Stage) > WorthMoving * SizeIn(beside, mode.Stage);
        var free = goesThere ? clear : beside;
        var fits = Vector2.Max(free.Size / screen.Y, new(LeastRoom)) * StageFill / mode.Stage;
        return new((free.Min + free.Max) / screen - Vector2.One, Math.Min(1, Math.Min(fits.X, fits.Y)));
    }

    private static float SizeIn(Rect area, Vector2 subject) => Math.Min(area.Width / subject.X, area.Height / subject.Y);

    private static Rect Uncovered(Rect area, Edges covered) =>
        Engine.Scene.Rect.Between(Vector2.Min(Vector2.Max(area.Min, new(covered.Left, covered.Bottom)), area.Max), area.Max);
}
