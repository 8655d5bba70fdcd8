namespace Veltis.Body;

// Coming closer and going back, always with regard to what is in the picture.
public sealed partial class ObjectInspectionCamera
{
    /// <summary>Once the camera has come to what is selected, zooming so many points beside it is meant for it: fingers are blunt.</summary>
    private const float ReachOfPointer = 60, ReachOfFingers = 150;

    /// <summary>So many points from the pointer or the fingers, the edge of what is selected comes to rest.</summary>
    private const float RestBeside = 30;

    /// <summary>Beside what is selected, one comes no closer to its edge, past which the picture would be empty.</summary>
    private const float ClosestToEdge = 0.1f;

    /// <summary>So far may the pivot be from a structure that the camera looks at.</summary>
    private const float PivotBeside = 0.15f;

    /// <summary>At the farthest distance the pivot may be so far from the middle of what is shown, and so much more for each step closer.</summary>
    private const float PivotOffMiddle = 0.1f, PivotOffMiddlePerStep = 0.4f;

    /// <summary>Where the camera cannot go farther back, zooming out still brings the body back into the picture, as if by this step.</summary>
    private const float StepAtFarLimit = 0.2f;

    /// <summary>
    /// Comes closer by an amount while what lies under <paramref name="towards"/> stays there. Beside the body that is the part of it
    /// nearest to there, or the picture would soon be empty.
    /// </summary>
    /// <param name="spread">Fingers that have moved apart by so many times bring things closer at least until they look as much larger.</param>
    private void UpdateZoom(Vector2 towards, float amount, float reach, float spread = 1)
    {
        if (IsHeld) return;
        Vector3? aim = FindAim(towards, amount, reach);
        if (aim is { } place)
        {
            if (spread != 1 && MainCamera.FindSurfaceAround(place.AsVector2(), ReachAround) is { } between)
                place.Z = MathF.Min(place.Z, between.Z);
            float way = MainCamera.WayTo(place) - MainCamera.NearClip;
            amount = MathF.MaxMagnitude(WayTowards(way, amount), way * (1 - 1 / spread));
        }

        // What is left of the body in the picture stays there.
        if (amount > 0 && aim == null && !MainCamera.BoundsOfShown().IsEmpty) return;
        Move(aim?.AsVector2() ?? towards, amount, aim?.Z);
    }

    /// <summary>Moves by an amount along the ray through a screen point, and takes the pivot along to the depth of what lies there.</summary>
    private void Move(Vector2 towards, float amount, float? depth)
    {
        CameraPose before = Pose;
        float distance = ClampDistance(DistanceFromPivot - amount), moved = DistanceFromPivot - distance;
        var offAxis = new Vector3(MainCamera.SlopesAt(towards), 0) * -moved;
        bool staysOut = moved < 0 && IsInTheOpen(MainCamera.NearClip);
        UpdateCamera(distance, PivotPosition - Rig.ToLocalVector(Object.ToWorldVector(offAxis)));
        if (moved > 0 && depth != null && MainCamera.FindSurface(towards) == null)
        {
            UpdateCamera(before);
            return;
        }
        if (depth is { } wayIn) BringPivotTo(wayIn - moved);
        if (amount < 0) BringPivotToMiddle(MathF.Max(-moved, MathF.Min(-amount, StepAtFarLimit)));
        if (staysOut) BackIntoTheOpen();
        strayed = Pose;
    }

    /// <summary>The place in the picture that a step leads to or away from: under the screen point, or what is selected or nearest beside it.</summary>
    private Vector3? FindAim(Vector2 screenPoint, float amount, float reach)
    {
        if (FindSelection(screenPoint, reach) is { } selected) return selected;
        Vector3? surface = MainCamera.FindSurface(screenPoint);
        return amount > 0 && surface is { } edge && edge.AsVector2() != screenPoint ? PlaceBeside(screenPoint, edge) : surface;
    }

    /// <summary>
    /// After a step back it brings the pivot so near to the middle of what is shown that all of it is in the picture at the farthest distance,
    /// wherever one had come close to. Nearly every view is that near anyway.
    /// </summary>
    private void BringPivotToMiddle(float step)
    {
        Bounds shown = MainCamera.BoundsOfShown();
        if (shown.IsEmpty) return;
        Vector3 middle = ToRigSpace(shown.Center), beside = PivotPosition - middle;
        float allowed = AllowedAt(DistanceFromPivot), allowedBefore = AllowedAt(DistanceFromPivot - step);
        if (beside.Length() > allowed)
            UpdateCamera(middle + beside * (allowed / MathF.Min(beside.Length(), allowedBefore)));

        float AllowedAt(float distance) => PivotOffMiddle + (MaxDistanceFromPivot - distance) * PivotOffMiddlePerStep;
    }

    /// <summary>
    /// The place to come closer to when the camera looks at what is selected, and a screen point lies beside it: it stays in the picture.
    /// </summary>
    private Vector3? FindSelection(Vector2 screenPoint, float reach)
    {
        if (SelectionFunctions.instance?.LastSelectedObject is not { } selected
            || !VisibilityFunctions.BoundsOf(selected).Grown(PivotBeside).Contains(Rig.ToWorldPoint(PivotPosition))) return null;
        if (MainCamera.FindSurface(screenPoint, SolidPartsOf(selected)) is not { } edge) return null;

        float points = (edge.AsVector2() - screenPoint).InPoints().Length();
        return points == 0 || points > reach ? null : PlaceBeside(screenPoint, edge);
    }

    /// <summary>The place to come closer to so that an edge beside a screen point comes to rest next to there.</summary>
    private Vector3 PlaceBeside(Vector2 screenPoint, Vector3 edge)
    {
        Vector2 beside = edge.AsVector2() - screenPoint;
        Vector2 place = screenPoint + beside * MathF.Min(beside.InPoints().Length() / RestBeside, 2);
        return new Vector3(place, MathF.Min(edge.Z - ClosestToEdge, MainCamera.FindSurface(place)?.Z ?? edge.Z));
    }

    private static IEnumerable<Renderer> SolidPartsOf(SceneObject structure) =>
        structure.GetAllInChildren<Renderer>().Where(part => part.IsSolid);

    /// <summary>
    /// How far an amount leads towards something so far away. Near it each step is a share of the way that is left, so that one comes ever
    /// closer and never through.
    /// </summary>
    private static float WayTowards(float wayLeft, float amount)
    {
        if (amount <= 0) return amount;
        float atFullSpeed = Math.Clamp(wayLeft - SlowZone, 0, amount);
        return atFullSpeed + MathF.Max(0, wayLeft - atFullSpeed) * (1 - MathF.Exp((atFullSpeed - amount) / SlowZone));
    }
}
