/*
 * Colours the points of a surface from a work and adds points where blending between them would
 * show the wrong paint. Each round of Colour colours the points added by the last, marks the
 * longest edge of triangles that Misses finds wanting, and splits them. It ends when a round adds
 * no points.
 */
namespace Authoring.Body.Sculpting;

/// <summary>Brings the paint and the tones of a work onto its surface.</summary>
public static class Painter
{
    private const float FinestColourEdge = 0.45f, ColourTolerance = 0.045f;
    private const int ColourRounds = 12;

    private static readonly float[] ColourProbes = [0.5f, 0.25f, 0.75f];

    /// <summary>Colours a surface, halving its triangles where they are too large to show what is painted.</summary>
    public static void Colour(Surface surface, Sculpture work, bool fromNear = false)
    {
        var settled = new HashSet<Triangle>();
        for (int round = 0, done = 0; done < surface.Points.Count; round++)
        {
            for (; done < surface.Points.Count; done++)
                surface.Points[done] = work.Coloured(surface.Points[done] with { Paint = default, Tendon = 0 }, fromNear);
            // Edges are only marked while the triangles are being gone through; the split waits
            // until the loop is over.
            var splitter = new EdgeSplitter(surface);
            foreach (Triangle triangle in surface.Triangles.Where(triangle => round < ColourRounds && settled.Add(triangle)))
            {
                (int From, int To)[] edges = [(triangle.A, triangle.B), (triangle.B, triangle.C), (triangle.C, triangle.A)];
                (int from, int to) = edges.MaxBy(edge => Vector3.Distance(surface.At(edge.From), surface.At(edge.To)));
                // Only edges longer than 0.9 are halved, so no half is shorter than 0.45. Any of
                // the three edges may give the reason, but the longest is split.
                if (Vector3.Distance(surface.At(from), surface.At(to)) > 2 * FinestColourEdge && edges.Any(edge => Misses(surface.Points[edge.From], surface.Points[edge.To])))
                    splitter.Mark(from, to, 0.5f);
            }
            splitter.Split();
        }

        bool Misses(SurfacePoint a, SurfacePoint b) => ColourProbes.Any(share =>
            Difference(work.Coloured(new(Vector3.Lerp(a.Position, b.Position, share), default), fromNear), a, b, share) > ColourTolerance);
    }

    /// <summary>
    /// Paint without opacity counts as nothing, whatever its colour. Between equal paints, a tendon
    /// difference of more than 0.18 passes the tolerance, as 0.18 / 4 = 0.045.
    /// </summary>
    private static float Difference(SurfacePoint wanted, SurfacePoint a, SurfacePoint b, float share)
    {
        // How a paint changes a light ground.
        static Vector4 Seen(SurfacePoint point) => ((point.Paint - new Vector4(0.8f)) * point.Paint.W / 2) with { W = point.Tendon / 4 };
        return (Seen(wanted) - Vector4.Lerp(Seen(a), Seen(b), share)).Length();
    }
}
