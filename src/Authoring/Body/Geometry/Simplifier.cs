namespace Authoring.Body.Geometry;

/// <summary>
/// Collapses the edges of a closed surface that matter least. It works in passes, each of which takes the cheapest edges that
/// share no end: several times faster than one priority queue, with nearly the same result.
/// </summary>
public sealed class Simplifier
{
    private static readonly Triangle Gone = new(-1, -1, -1);

    /// <summary>The area of a triangle against the squares of two sides, at which it is next to nothing.</summary>
    private const float Sliver = 0.02f;

    private readonly Vector3[] positions;
    private readonly Quadric[] quadrics;
    private readonly Triangle[] triangles;
    private readonly int[] fanStarts, fans, marks;
    private readonly bool[] moved;
    private readonly Edge[] edges;
    private readonly int[] order;
    private int pointCount, triangleCount, mark;

    private Simplifier(Surface surface, Func<Vector3, float>? importance)
    {
        positions = [.. surface.Points.Select(point => point.Position)];
        triangles = [.. surface.Triangles];
        (pointCount, triangleCount) = (positions.Length, triangles.Length);
        quadrics = new Quadric[pointCount];
        fanStarts = new int[pointCount + 2];
        fans = new int[triangleCount * 3];
        marks = new int[pointCount];
        moved = new bool[pointCount];
        edges = new Edge[triangleCount * 2];
        order = new int[edges.Length];
        foreach (Triangle triangle in triangles)
        {
            Vector3 normal = surface.AreaNormal(triangle), point = positions[triangle.A];
            Quadric plane = Quadric.OfPlane(normal.Unit(), point, normal.Length() * (importance?.Invoke(point) ?? 1));
            for (int corner = 0; corner < 3; corner++)
                quadrics[triangle[corner]].Add(plane);
        }
    }

    public static Surface Reduce(Surface surface, int target, Func<Vector3, float>? importance = null)
    {
        var simplifier = new Simplifier(surface, importance);
        while (simplifier.triangleCount > target && simplifier.Pass(target))
            simplifier.Compact();

        var reduced = new Surface();
        reduced.Points.AddRange(simplifier.positions.Take(simplifier.pointCount).Select(position => new SurfacePoint(position, default)));
        reduced.Triangles.AddRange(simplifier.triangles.AsSpan(0, simplifier.triangleCount));
        return reduced;
    }

    private bool Pass(int target)
    {
        FindFans();
        int count = RankEdges();
        Array.Clear(moved, 0, pointCount);

        // Bold steps while the mesh is far too fine; small ones near the end, where the order decides the look.
        int quota = Math.Min((triangleCount - target + 1) / 2, Math.Max(1, triangleCount / (triangleCount > target * 6 ? 6 : 20)));
        int allowance = Math.Max(8, count * 2 / 5), done = 0;
        for (int i = 0; i < count && done < quota && allowance > 0; i++)
        {
            (int a, int b, _) = edges[order[i]];
            if (moved[a] || moved[b])
                allowance--;
            else if (TryCollapse(a, b))
                done++;
        }
        return done > 0;
    }

    private void FindFans()
    {
        Array.Clear(fanStarts, 0, pointCount + 2);
        foreach (Triangle triangle in triangles.AsSpan(0, triangleCount))
            for (int corner = 0; corner < 3; corner++)
                fanStarts[triangle[corner] + 2]++;
        for (int i = 2; i < pointCount + 2; i++)
            fanStarts[i] += fanStarts[i - 1];
        for (int i = 0; i < triangleCount; i++)
            for (int corner = 0; corner < 3; corner++)
                fans[fanStarts[triangles[i][corner] + 1]++] = i;
    }

    private ReadOnlySpan<int> Fan(int vertex) => fans.AsSpan(fanStarts[vertex]..fanStarts[vertex + 1]);

    /// <summary>A counting sort on the leading bits of the cost, which is exact enough.</summary>
    private int RankEdges()
    {
        Span<int> starts = stackalloc int[2050];
        int count = 0;
        foreach (Triangle triangle in triangles.AsSpan(0, triangleCount))
        {
            for (int corner = 0, a = triangle.C; corner < 3; a = triangle[corner++])
            {
                int b = triangle[corner];
                if (a > b)
                    continue;
                int rank = BitConverter.SingleToInt32Bits(Cost(a, b)) >> 20 & 2047;
                edges[count++] = new Edge(a, b, rank);
                starts[rank + 1]++;
            }
        }
        for (int i = 1; i < starts.Length; i++)
            starts[i] += starts[i - 1];
        for (int i = 0; i < count; i++)
            order[starts[edges[i].Rank]++] = i;
        return count;
    }

    private float Cost(int a, int b)
    {
        Quadric sum = quadrics[a];
        sum.Add(quadrics[b]);
        double error = Math.Max(0, sum.Error(sum.Least((positions[a] + positions[b]) / 2)));

        // A little for length keeps flat stretches free of slivers. The root of the area lies between the summed error,
        // which would shave off thin processes, and the mean error, which would leave broad faces angular.
        error += 2e-5 * sum.Weight * Vector3.DistanceSquared(positions[a], positions[b]);
        return (float)(error / Math.Sqrt(sum.Weight + 1e-12));
    }

    private bool TryCollapse(int a, int b)
    {
        if (!StaysManifold(a, b))
            return false;
        Quadric sum = quadrics[a];
        sum.Add(quadrics[b]);
        Vector3 place = sum.Least((positions[a] + positions[b]) / 2);
        if (Spoils(a, b, place) || Spoils(b, a, place))
            return false;

        foreach (int index in Fan(b))
        {
            Triangle t = triangles[index];
            triangles[index] = t.Has(a) ? Gone : new Triangle(t.A == b ? a : t.A, t.B == b ? a : t.B, t.C == b ? a : t.C);
        }
        (positions[a], quadrics[a]) = (place, sum);
        moved[a] = moved[b] = true;
        return true;
    }

    /// <summary>The ends may have no neighbour in common but the two beside the edge, and a piece must keep some volume.</summary>
    private bool StaysManifold(int a, int b)
    {
        mark += 2;
        int around = 0, common = 0;
        foreach (int index in Fan(a))
        {
            Triangle triangle = triangles[index];
            if (triangle.A < 0)
                continue;
            marks[triangle.A] = marks[triangle.B] = marks[triangle.C] = mark;
            around++;
        }
        marks[a] = marks[b] = 0;
        foreach (int index in Fan(b))
        {
            Triangle triangle = triangles[index];
            if (triangle.A < 0)
                continue;
            around++;
            for (int corner = 0; corner < 3; corner++)
            {
                if (marks[triangle[corner]] != mark)
                    continue;
                marks[triangle[corner]]++;
                common++;
            }
        }
        return common == 2 && around > 7;
    }

    /// <summary>Whether moving a point would fold one of its triangles over or thin it to a sliver.</summary>
    private bool Spoils(int vertex, int partner, Vector3 place)
    {
        foreach (int index in Fan(vertex))
        {
            Triangle t = triangles[index];
            if (t.A < 0 || t.Has(partner))
                continue;
            (int next, int last) = t.A == vertex ? (t.B, t.C) : t.B == vertex ? (t.C, t.A) : (t.A, t.B);
            Vector3 from = positions[next], side = positions[last] - from;
            Vector3 oldArm = positions[vertex] - from, newArm = place - from;
            Vector3 before = Vector3.Cross(side, oldArm), after = Vector3.Cross(side, newArm);
            float oldArea = before.Length(), newArea = after.Length();
            float oldFullness = oldArea / (side.LengthSquared() + oldArm.LengthSquared()), fullness = newArea / (side.LengthSquared() + newArm.LengthSquared());

            // A sliver faces anywhere, so it is held to what lies around it.
            if (oldFullness > Sliver ? Vector3.Dot(before, after) < 0.3f * oldArea * newArea : Vector3.Dot(FanNormal(vertex), after) < 0)
                return true;
            if (!(fullness > Sliver) && !(fullness > oldFullness))
                return true;
        }
        return false;
    }

    private Vector3 FanNormal(int vertex)
    {
        Vector3 sum = default;
        foreach (int index in Fan(vertex))
            if (triangles[index] is { A: >= 0 } t)
                sum += Vector3.Cross(positions[t.B] - positions[t.A], positions[t.C] - positions[t.A]);
        return sum;
    }

    /// <summary>Closes the gaps that a pass left, so that the next one stays in the processor's cache.</summary>
    private void Compact()
    {
        Span<int> renamed = fanStarts.AsSpan(0, pointCount);
        renamed.Clear();
        int kept = 0;
        foreach (Triangle triangle in triangles.AsSpan(0, triangleCount))
        {
            if (triangle.A < 0)
                continue;
            triangles[kept++] = triangle;
            renamed[triangle.A] = renamed[triangle.B] = renamed[triangle.C] = 1;
        }
        (triangleCount, pointCount) = (kept, 0);
        for (int i = 0; i < renamed.Length; i++)
        {
            if (renamed[i] == 0)
                continue;
            (positions[pointCount], quadrics[pointCount]) = (positions[i], quadrics[i]);
            renamed[i] = pointCount++;
        }
        foreach (ref Triangle triangle in triangles.AsSpan(0, triangleCount))
            triangle = new Triangle(renamed[triangle.A], renamed[triangle.B], renamed[triangle.C]);
    }

    private readonly record struct Edge(int A, int B, int Rank);
}
