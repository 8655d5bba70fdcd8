using System.Runtime.Intrinsics;

namespace Authoring.Body;

/// <summary>
/// Presses a structure back under the skins where it reaches them. What lay farther out stays farther out, so a vein on a
/// muscle is still on it afterwards; what lies deeper than <see cref="untouched"/> does not move.
/// </summary>
/// <param name="isLaid">Its tubes are already under the skin: only what their coarse mesh misses is pressed.</param>
public sealed class Tucking(Cover cover, bool isLaid)
{
    /// <summary>Depths below the skin, in millimetres.</summary>
    private const float ShallowestEdge = 0.6f;

    private readonly float untouched = isLaid ? 1 : 2.4f, shallowest = isLaid ? 0.75f : 0.9f;

    /// <summary>How much of its thickness a pressed structure may lose; for the rest its far side gives way.</summary>
    private const float Flattening = 0.5f;

    private const float ShortestEdge = 2;
    private const int SplitRounds = 4;

    /// <summary>The pressed surface, or null where nothing had to move.</summary>
    public Surface? Tuck(Surface original)
    {
        Surface surface = Surface.Join([original]);
        List<float> heights = cover.HeightsOf(surface.Points);
        bool pressed = heights.Max() > -untouched;
        if (pressed)
            Press(surface, heights);
        int round = 0;
        while (round < SplitRounds && SplitBridges(surface, heights))
            round++;
        if (!pressed && round == 0)
            return null;

        // What spans the gap between two parts of the body, as in the armpit, has no skin to go under and is cut there.
        if (round == SplitRounds)
            surface = surface.Subset([.. surface.Triangles.Where(triangle => cover.Height(surface.Centre(triangle)) < -ShallowestEdge / 2)]);

        // The old normals keep a flattened vessel looking round; only those that now face inward are replaced.
        foreach ((int i, Vector3 facing) in surface.FacetNormals().Index())
            if (Vector3.Dot(facing, surface.Points[i].Normal) < 0.2f)
                surface.PointSpan[i].Normal = facing;
        return Holes.Close(surface);
    }

    private void Press(Surface surface, List<float> heights)
    {
        float room = untouched - shallowest;
        Vector3[] pushes = [.. surface.Points.Select((point, i) => heights[i] <= -untouched ? default
            : cover.Sunk(point.Position, -shallowest - room / (1 + (heights[i] + untouched) / room)) - point.Position)];
        for (int round = 0; round < 3; round++)
            foreach (Triangle triangle in surface.Triangles)
                for (int corner = 0, from = triangle.C; corner < 3; from = triangle[corner++])
                    HandOn(surface, pushes, from, triangle[corner]);
        for (int i = 0; i < pushes.Length; i++)
        {
            if (pushes[i] == default)
                continue;
            surface.PointSpan[i].Position = cover.Sunk(surface.At(i) + pushes[i], -shallowest);
            heights[i] = cover.Height(surface.At(i));
        }
    }

    private static void HandOn(Surface surface, Vector3[] pushes, int from, int to)
    {
        float handed = pushes[from].Length() - Flattening * Vector3.Distance(surface.At(from), surface.At(to));
        if (handed > pushes[to].Length())
            pushes[to] = pushes[from].Unit() * handed;
    }

    /// <summary>An edge or a triangle whose corners lie under the skin may still span a hollow in it.</summary>
    private bool SplitBridges(Surface surface, List<float> heights)
    {
        var splitter = new EdgeSplitter(surface);
        foreach (Triangle triangle in surface.Triangles)
        {
            bool spansPit = heights[triangle.A] + Vector3.Distance(surface.At(triangle.A), surface.Centre(triangle)) > -shallowest
                && cover.Height(surface.Centre(triangle)) > -ShallowestEdge;
            for (int corner = 0, from = triangle.C; corner < 3; from = triangle[corner++])
            {
                int to = triangle[corner];
                float length = Vector3.Distance(surface.At(from), surface.At(to));
                if (spansPit && length > ShortestEdge)
                    splitter.Mark(from, to, 0.5f);
                if (from > to || length < ShortestEdge || heights[from] + heights[to] + length < -2 * shallowest)
                    continue;
                Vector3 At(float share) => Vector3.Lerp(surface.At(from), surface.At(to), share);
                Vector128<float> between = cover.Heights(new(At(0.5f), At(0.25f), At(0.75f), At(0.75f)));
                foreach ((int i, float share) in (ReadOnlySpan<(int, float)>)[(0, 0.5f), (1, 0.25f), (2, 0.75f)])
                    if (between[i] > -ShallowestEdge)
                        splitter.Mark(from, to, share);
            }
        }
        splitter.Split();
        bool any = heights.Count < surface.Points.Count;
        foreach (ref SurfacePoint point in surface.PointSpan[heights.Count..])
        {
            point.Position = cover.Sunk(point.Position, -shallowest - 0.3f);
            heights.Add(cover.Height(point.Position));
        }
        return any;
    }
}
