namespace Drive;

/// <summary>
/// For journeys: clicks on structure after structure among its neighbours, and fails unless each click selects exactly that one.
/// Where a structure can be seen is worked out with rays, so the picking is held against something that shares no code with it.
/// </summary>
internal static class ClickSweep
{
    private const int SpotsTried = 8;

    // Surfaces that lie closer together than this share of their distance may be drawn in either order.
    private const float Margin = 0.004f;

    private static Camera Eye => ObjectInspectionCamera.Required.MainCamera;

    /// <summary>Goes through the structures on one layer, with their system shown. Answers how many it clicked.</summary>
    public static int Run(int layer)
    {
        var visibility = VisibilityFunctions.Required;
        var hands = new Hands(() => World.Step());
        int clicked = 0;
        foreach (var system in visibility.systemsArray)
        {
            var drawn = system.GetAllInChildren<Renderer>().FindAll(renderer => (Eye.CullingMask >> renderer.Object.Layer & 1) == 1);
            visibility.hideAllSystems();
            visibility.showChildren(system, force: true);
            foreach (var target in drawn.Where(renderer => renderer.Object.Layer == layer))
            {
                var covers = Uncover(target, drawn);
                Click(hands, target.Object);
                covers.ForEach(cover => BodyHighlightManager.Required.ShowObject(cover.Object, force: true));
                clicked++;
            }
        }
        return clicked;
    }

    /// <summary>What a click on one of two halves selects.</summary>
    public static SceneObject WholeOf(SceneObject part) => part.Name.StartsWith('^') ? part.Parent! : part;

    /// <summary>
    /// Brings a spot of the target to the middle of the screen. If others cover every spot tried, it hides them and says which.
    /// </summary>
    private static List<Renderer> Uncover(Renderer target, List<Renderer> neighbours)
    {
        List<Renderer>? fewest = null;
        int best = 0;
        for (int spot = 0; spot < SpotsTried && fewest is not []; spot++)
        {
            if (CoversOf(target, spot, neighbours) is { } covers && covers.Count < (fewest?.Count ?? int.MaxValue))
                (fewest, best) = (covers, spot);
        }
        if (fewest == null) throw new JourneyException($"{target.Object} cannot be seen from outside.");
        LookAt(target, best);
        fewest.ForEach(cover => BodyHighlightManager.Required.HideObject(cover.Object, force: true));
        return fewest;
    }

    /// <summary>Null when the target itself is not under the middle of the screen.</summary>
    private static List<Renderer>? CoversOf(Renderer target, int spot, List<Renderer> neighbours)
    {
        LookAt(target, spot);
        var pixel = Screen.Size / 2 + new Vector2(0.5f);
        var origin = Eye.ScreenToWorld(new(pixel, Eye.NearClip));
        var direction = Vector3.Normalize(Eye.ScreenToWorld(new(pixel, 10)) - origin);
        float depth = DistanceTo(target, origin, direction);
        if (!float.IsFinite(depth)) return null;
        float clear = depth + Margin * (depth + Eye.NearClip);
        var path = Bounds.Empty.Including(origin).Including(origin + direction * clear);
        return neighbours.FindAll(other => other != target
            && (target.Covers.Contains(other) || (other.Bounds.Overlaps(path) && DistanceTo(other, origin, direction) < clear)));
    }

    private static void LookAt(Renderer target, int spot)
    {
        var (a, b, c) = Corners(target.Mesh!, target.Mesh!.TriangleCount * spot / SpotsTried);
        var angles = Angles.Towards(-Vector3.Cross(b - a, c - a));
        // Near enough for the thinnest vessel to have a middle, and not only two edges in one pixel.
        float distance = Math.Clamp(CameraFunctions.DistanceToFrame(target.Bounds.Size), 0.3f, 2);
        CameraFunctions.Required.AnimateTo(new CameraPose((a + b + c) / 3, angles.Y, angles.X, distance), 0);
        World.Step();
    }

    private static void Click(Hands hands, SceneObject target)
    {
        var selection = SelectionFunctions.Required;
        var whole = WholeOf(target);
        hands.TryDo("click", $"{Screen.Width / 2} {Screen.Height / 2}");
        if (selection.LastSelectedObject != whole || !selection.SelectedObjects.All(obj => obj.IsWithin(whole)))
            throw new JourneyException($"A click on {target} selected: {string.Join(" | ", selection.SelectedObjects)}");

        // Long enough for the next click not to be the second of a double click.
        selection.deselectAll(force: true);
        for (int frame = 0; frame < 30; frame++) World.Step();
    }

    private static (Vector3, Vector3, Vector3) Corners(Mesh mesh, int triangle)
    {
        Vector3 Corner(int index) => mesh.Vertices[mesh.Triangles[3 * triangle + index]].Position;
        return (Corner(0), Corner(1), Corner(2));
    }

    /// <summary>Along a ray to the nearest face that is drawn; infinite for a miss.</summary>
    private static float DistanceTo(Renderer renderer, Vector3 origin, Vector3 direction)
    {
        float nearest = float.PositiveInfinity;
        for (int triangle = 0; triangle < renderer.Mesh!.TriangleCount; triangle++)
        {
            var (a, b, c) = Corners(renderer.Mesh, triangle);
            var (normal, across) = (Vector3.Cross(b - a, c - a), Vector3.Cross(origin - a, direction));
            float facing = -Vector3.Dot(normal, direction);
            if (facing <= 0 && !renderer.TwoSided) continue;
            float u = Vector3.Dot(c - a, across) / facing, v = -Vector3.Dot(b - a, across) / facing;
            float distance = Vector3.Dot(origin - a, normal) / facing;
            if (u >= 0 && v >= 0 && u + v <= 1 && distance > 0) nearest = Math.Min(nearest, distance);
        }
        return nearest;
    }
}
