namespace Authoring.Models;

/// <summary>Makes the beginning of a branch, which lies in its stem, anew: as a bend that ends on the wall of the stem, and a lumen behind it.</summary>
public sealed class WeldedRoot(Welds.Joint joint)
{
    /// <summary>In radii: from so far off, and so much farther, a branch that leaves little by little is not bent.</summary>
    private const float Reach = 5, Fade = 2;

    /// <summary>In radii of the branch: what is stretched where its end is led deeper, and how far around its end that is looked for.</summary>
    private const float Stretch = 2, AroundEnd = 1.6f;

    /// <summary>In radii: how far before its end the branch must have reached the stem, and in how long a stretch it is pulled there.</summary>
    private const float Last = 0.05f, Pull = 0.5f;

    /// <summary>
    /// How high the rim lies over the stem, so that the edge that shows is the rim's own, not the ragged one along which the facets of two meshes
    /// cross: in widths of the bend, and as a share of how far the stem's faces may lie from their curve.
    /// </summary>
    private const float Lift = 0.004f, LiftOverFault = 0.5f;

    /// <summary>In shares of the bend: where it begins, is, and ends. There the branch gets rows of points.</summary>
    private static readonly float[] Rows = [1, 0.5f, 0.1f, -0.3f, -0.7f, Rim];

    /// <summary>In radii: how high over the stem what is made anew may have lain. Where more of it shows, the branch would end short of something else.</summary>
    private const float MostBare = 0.1f;

    private const float Rim = -1, Slack = 0.04f, Far = 4;

    /// <summary>How far a point of the rim moves toward the middle of its neighbours, and away from that again, so that the rim stays as wide.</summary>
    private const float Inward = 0.6f, Outward = -0.62f;

    private const int Fittings = 3, Halvings = 6, MostHalvings = 2, MostTrims = 4, Smoothings = 40;

    /// <summary>In radii: the longest side of the rim.</summary>
    private const float LongestSide = 0.3f;

    /// <summary>The cosine between a face and how it is shaded, below which it lies in a fold; and in squares of the radius, how much of the bend may.</summary>
    private const float LeastFlat = 0.6f, MostFolded = 0.5f;

    private readonly float radius = joint.Radius;

    /// <summary>Besides, the stem bulges between two points of the rim.</summary>
    private readonly float lift = Lift * joint.Width + LiftOverFault * joint.Stems[0].Hulls.Select(hull => hull.Fault).DefaultIfEmpty().Max()
        + MathF.Pow(LongestSide * joint.Radius, 2) / (8 * MathF.Max(joint.Stems[0].Radius, joint.Radius));

    private Surface mesh = new();

    /// <summary>For each point, where on the bend it lies: 1 where that leaves the branch, and less than -1 for what is buried.</summary>
    private float[] leads = [];

    /// <summary>The branch itself if its end is made already. Null if that doesn't lie in the stem as a whole, or has no room for the bend.</summary>
    public Surface? Of(Surface branch)
    {
        if (!branch.Points.Any(point => Vector3.Distance(point.Position, joint.End) < AroundEnd * radius && BeforeEnd(point.Position) < Last))
            return branch;
        mesh = Surface.Join([branch]);
        foreach (ref SurfacePoint point in mesh.PointSpan)
            if (Vector3.Distance(point.Position, joint.End) < 2 * Stretch * radius)
                point.Position += joint.Way * (joint.Deeper * MathF.Pow(Math.Clamp(1 - BeforeEnd(point.Position) / Stretch, 0, 1), 2));
        leads = [.. mesh.Points.Select(LeadOf)];
        Array.ForEach(Rows, SplitAt);
        Triangle[] whole = [.. mesh.Triangles];
        if (!CutOff() || whole.Except(mesh.Triangles).Any(triangle => Welds.Stem.At(joint.Stems, mesh.Centre(triangle)).Height > MostBare * radius))
            return null;
        for (int i = 0; i < MostHalvings; i++)
            HalveSides();
        if (Holes.LoopOf(mesh) is not { Length: >= 5 } rim)
            return null;
        Vector3[] wall = Array.ConvertAll(rim, mesh.At);
        int[] near = Near(rim);
        foreach (int i in near)
            mesh.PointSpan[i] = Bent(mesh.Points[i]);
        EvenOut(rim, near);
        if (IsCreased() || rim.Select((at, i) => Vector3.Distance(mesh.At(at), mesh.At(rim[(i + 1) % rim.Length]))).Max() > radius)
            return null;
        new RootEnd(joint.Course, radius, joint.IsHollow).Close(mesh, [rim], wall);
        return Holes.Rims(mesh).Count == 0 ? mesh.Subset(mesh.Triangles) : null;
    }

    /// <summary>In radii: how far from the plane of its end a place lies.</summary>
    private float BeforeEnd(Vector3 place) => Vector3.Dot(joint.End - place, joint.Way) / radius;

    /// <summary>The same in shares of the bend, so that whatever the stem looks like the branch has reached it at its end.</summary>
    private float LeadBeforeEnd(Vector3 place) => Vector3.Distance(place, joint.End + joint.Way * joint.Deeper) > 2 * Stretch * radius ? Far
        : Math.Clamp(2 * (BeforeEnd(place) + joint.Deeper / radius - Last) / Pull + Rim, -Far, Far);

    private float WidthAt(Vector3 place) => joint.Width * Math.Clamp((Reach + Fade - Vector3.Distance(place, joint.Exit.Place) / radius) / Fade, 0.05f, 1);

    private float LeadOf(SurfacePoint point)
    {
        Welds.Side side = Welds.Stem.At(joint.Stems, point.Position);
        return MathF.Min(LeadBeforeEnd(point.Position), Math.Clamp(side.Height / side.BendTo(point.Normal, WidthAt(point.Position)).Height, -Far, Far));
    }

    private void SplitAt(float row)
    {
        var splitter = new EdgeSplitter(mesh);
        int before = mesh.Points.Count;
        foreach (Triangle triangle in mesh.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                if (leads[from] < leads[to])
                    (from, to) = (to, from);
                if (leads[from] > row + Slack && leads[to] < row - Slack && !splitter.IsMarked(from, to))
                    Mark(splitter, from, to, Crossing(mesh.Points[from], mesh.Points[to], row));
            }
        }
        splitter.Split();
        leads = [.. leads, .. Enumerable.Repeat(row, mesh.Points.Count - before)];
    }

    private void Mark(EdgeSplitter splitter, int from, int to, float share)
    {
        splitter.Mark(from, to, share);
        mesh.PointSpan[^1] = Between(mesh.Points[from], mesh.Points[to], share);
    }

    /// <summary>On the curve that the normals at both ends promise, not on the flat side.</summary>
    private static SurfacePoint Between(SurfacePoint one, SurfacePoint other, float share)
    {
        SurfacePoint point = SurfacePoint.Lerp(one, other, share);
        return point with { Position = point.Position + SurfacePoint.BulgeAt(share, one, other), Normal = point.Normal.Unit() };
    }

    private float Crossing(SurfacePoint above, SurfacePoint below, float row)
    {
        (float near, float far) = (0, 1);
        for (int i = 0; i < Halvings; i++)
        {
            float middle = (near + far) / 2;
            if (LeadOf(Between(above, below, middle)) > row)
                near = middle;
            else
                far = middle;
        }
        return (near + far) / 2;
    }

    /// <summary>Removes what is buried around the end, and returns whether anything was.</summary>
    private bool CutOff()
    {
        bool IsBuried(Triangle triangle) => MathF.Max(leads[triangle.A], MathF.Max(leads[triangle.B], leads[triangle.C])) <= Rim + Slack;
        Links links = mesh.LinksOf(mesh.Triangles.Where(IsBuried));
        Vector3 end = joint.End + joint.Way * joint.Deeper;
        Triangle[] around = [.. mesh.Triangles.Where(triangle => IsBuried(triangle) && Vector3.Distance(mesh.At(triangle.A), end) < AroundEnd * radius)];
        if (around.Length == 0)
            return false;
        int last = links.PieceOf(around.MinBy(triangle => BeforeEnd(mesh.At(triangle.A))).A);
        mesh.Triangles.RemoveAll(triangle => IsBuried(triangle) && links.PieceOf(triangle.A) == last);
        for (int i = 0; i < MostTrims; i++)
        {
            HashSet<int> pinched = [.. Holes.Rims(mesh).GroupBy(edge => edge.From).Where(edges => edges.Count() > 1).Select(edges => edges.Key)];
            if (pinched.Count == 0)
                break;
            mesh.Triangles.RemoveAll(triangle => pinched.Contains(triangle.A) || pinched.Contains(triangle.B) || pinched.Contains(triangle.C));
        }
        if (mesh.Triangles.Count == 0)
            return false;
        links = mesh.LinksOf(mesh.Triangles);
        int branch = links.PieceOf(mesh.Triangles.MaxBy(triangle => Vector3.DistanceSquared(mesh.At(triangle.A), end)).A);
        mesh.Triangles.RemoveAll(triangle => links.PieceOf(triangle.A) != branch);
        return true;
    }

    /// <summary>A bend of few sides would stand off a thick stem.</summary>
    private void HalveSides()
    {
        var splitter = new EdgeSplitter(mesh);
        List<float> added = [];
        foreach (Triangle triangle in mesh.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                if (MathF.Max(leads[from], leads[to]) > 0.6f || Vector3.Distance(mesh.At(from), mesh.At(to)) < LongestSide * radius || splitter.IsMarked(from, to))
                    continue;
                Mark(splitter, from, to, 0.5f);
                added.Add((leads[from] + leads[to]) / 2);
            }
        }
        splitter.Split();
        leads = [.. leads, .. added];
    }

    /// <summary>What hangs together with the rim: where the branch comes by its stem a second time it stays apart.</summary>
    private int[] Near(int[] rim)
    {
        var links = new Links(mesh.Points.Count);
        foreach (Triangle triangle in mesh.Triangles)
            for (int corner = 0; corner < 3; corner++)
                if (leads[triangle[corner]] < 1 && leads[triangle[(corner + 1) % 3]] < 1)
                    links.Join(triangle[corner], triangle[(corner + 1) % 3]);
        return [.. Enumerable.Range(0, leads.Length).Where(i => leads[i] < 1 && links.PieceOf(i) == links.PieceOf(rim[0]))];
    }

    /// <summary>On a parabola that leaves the wall of the branch and ends on that of the stem.</summary>
    private SurfacePoint Bent(SurfacePoint point)
    {
        Welds.Side side = Welds.Stem.At(joint.Stems, point.Position);
        (float reach, float top) = side.BendTo(point.Normal, WidthAt(point.Position));
        float share = Math.Clamp((1 + side.Height / top) / 2, 0, 1), left = Math.Clamp((1 + LeadBeforeEnd(point.Position)) / 2, 0, 1);
        left = 1 - (1 - left) * (1 - left);
        float height = (share < 1 ? top * share * share : side.Height) * left + lift * (1 - share * left);
        Vector3 place = point.Position + (point.Normal + side.Outward).Unit() * (reach * (1 - share) * (1 - share) * (point.Normal - side.Outward).Length());
        for (int i = 0; i < Fittings; i++)
        {
            side = Welds.Stem.At(joint.Stems, place);
            place += side.Outward * Math.Clamp(height - side.Height, -joint.Width, joint.Width);
        }
        return point with
        {
            Position = place,
            Normal = Vector3.Lerp(side.Outward, point.Normal, share * left).Unit(),
            Shadow = float.Lerp(side.Shadow, point.Shadow, share * left),
        };
    }

    /// <summary>The facets of the branch leave corners in the rim, which moves along the stem until it is round (Taubin's smoothing), and the bend with it.</summary>
    private void EvenOut(int[] rim, int[] near)
    {
        Vector3[] even = Array.ConvertAll(rim, mesh.At);
        for (int i = 0; i < Smoothings; i++)
            even = [.. even.Select((place, at) => Vector3.Lerp(place, Between(even[(at + rim.Length - 1) % rim.Length], place, even[(at + 1) % rim.Length]), i % 2 == 0 ? Inward : Outward))];
        Vector3[] shifts = [.. rim.Select((point, i) => even[i] - mesh.At(point))], places = Array.ConvertAll(rim, mesh.At);
        foreach (int i in near)
        {
            Vector3 place = mesh.At(i);
            int nearest = Enumerable.Range(0, rim.Length).MinBy(at => Vector3.DistanceSquared(places[at], place));
            float share = Math.Clamp((1 - leads[i]) / 2, 0, 1), height = Welds.Stem.At(joint.Stems, place).Height;
            place += shifts[nearest] * (share * share);
            Welds.Side side = Welds.Stem.At(joint.Stems, place);
            mesh.PointSpan[i].Position = place + side.Outward * (height - side.Height);
        }

        // As far along as it is.
        static Vector3 Between(Vector3 from, Vector3 place, Vector3 to) =>
            Vector3.Lerp(from, to, Vector3.Distance(from, place) / MathF.Max(Vector3.Distance(from, place) + Vector3.Distance(place, to), 1e-6f));
    }

    /// <summary>Whether the bend lies in folds, as where several stems leave it no room.</summary>
    private bool IsCreased()
    {
        float folded = 0;
        foreach (Triangle face in mesh.Triangles)
            if (leads[face.A] < 1 && mesh.AreaNormal(face) is var area
                && Vector3.Dot(area, mesh.Points[face.A].Normal + mesh.Points[face.B].Normal + mesh.Points[face.C].Normal) < 3 * LeastFlat * area.Length())
                folded += area.Length();
        return folded > MostFolded * radius * radius;
    }
}
