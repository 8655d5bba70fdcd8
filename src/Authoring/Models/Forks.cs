namespace Authoring.Models;

/// <summary>
/// Lets vessels and nerves grow out of what they come from, as in life: the root of a branch widens until it lies flat on its stem, in place of a
/// pipe that was stuck on.
/// </summary>
public sealed class Forks(BodyTables tables, Trunks? trunks = null)
{
    /// <summary>In radii of the branch: how far up along it and out over its stem the root is rounded.</summary>
    private const float Width = 0.65f;

    /// <summary>The same in radii of the stem, at most. On a great trunk it would stand out like a brim while that is hidden.</summary>
    private const float Widest = 0.6f, WidestOnTrunk = 0.12f;

    /// <summary>In millimetres: a thinner root is not worth the triangles. And in radii of the stem, the thickest.</summary>
    private const float Thinnest = 0.35f, Thickest = 0.8f;

    /// <summary>In radii of the stem: what is thicker and leaves it at its end is one of the two into which it parts.</summary>
    private const float ThickestOnward = 0.55f;

    /// <summary>The sine of the least angle at which a branch may leave: the axis of a thin one, twice that for one as thick as its stem; and what lies beside the axis.</summary>
    private const float LeastOnAxis = 0.3f, Least = 0.15f;

    /// <summary>The rows of its points, from the branch down to the stem: 1 lies on the wall of the one, -1 over the face of the other.</summary>
    private static readonly float[] Rows = [0.6f, 0.25f, -0.1f, -0.45f, -0.75f, -1];

    /// <summary>
    /// In widths of the root: how high its rim lies over the stem, besides what the stem bulges between two points of the rim. The edge that shows is
    /// then the rim's own even line, not the one along which the facets of two meshes cross.
    /// </summary>
    private const float Lift = 0.02f;

    /// <summary>In millimetres: how far the stem may bulge between two points of the rim, before its sides are halved, and how often.</summary>
    private const float Bulge = 0.04f;
    private const int MostHalvings = 2;

    /// <summary>In radii of the stem: how far from the buried end a branch may come out.</summary>
    private const float Reach = 14;

    /// <summary>In widths of the root: how uneven its upper border may be. Where more than a few points are, the branch does not leave in one piece.</summary>
    private const float Slack = 0.3f;

    private const float EvenShare = 0.85f;

    private const int Fittings = 3;

    /// <summary>In radii of the thinner one: how far from the wall of another tube a face still blends into it. And the least cosine between the two.</summary>
    private const float Fade = 1, LeastAlike = 0.4f;

    /// <summary>Beside a branch nearly as thick as its stem there is little face of the stem left for the root to lie on.</summary>
    private static float Narrowing(float share) => MathF.Sqrt(1 - MathF.Min(share * share, 1));

    private readonly Lazy<ILookup<string, Tube>> all = new(() => tables.Parts.Where(part => part.IsOfNetwork).SelectMany(part => TubePath.Of(tables, part).Select(path => new Tube(part, path))).ToLookup(tube => tube.Part.Tissue));

    /// <summary>Changes whenever a stem of the leaf does.</summary>
    public string KeyOf(BodyPart part) => BuildCache.Hash(string.Concat(all.Value[part.Tissue].Where(tube => tube.Part == part)
        .SelectMany(tube => RootsOf(tube).Select(root => root.Key))));

    /// <summary>The mesh of a leaf with the roots of its tubes rounded. Those that grow out of other leaves can be left to <see cref="Welds"/>.</summary>
    public Surface Round(BodyPart part, Surface mesh, bool isAlone = true)
    {
        Tube[] own = [.. all.Value[part.Tissue].Where(tube => tube.Part == part)];
        if (own.Length == 0)
            return mesh;
        (Surface Mesh, float Thickest)[] pieces = [.. mesh.Pieces().Select(piece =>
        {
            (Tube tube, float fault) = own.Select(tube => (tube, Strays(tube, piece))).MinBy(match => match.Item2);
            return (fault < 0.3f ? RootsOf(tube).Where(root => isAlone || root.IsOfOwn).Aggregate(piece, (rounded, root) => root.Round(rounded)) : piece, tube.Thickest);
        })];
        Wall[] walls = [.. pieces.Select(piece => new Wall(Surface.Join([piece.Mesh]), piece.Thickest))];
        return Surface.Join(pieces.Select((piece, i) => Blended(piece.Mesh, walls[i], [.. walls.Where(wall => wall != walls[i])])).ToArray());
    }

    /// <summary>A tube of a leaf with that root rounded which begins at a place within another leaf.</summary>
    public Surface RoundFrom(BodyPart part, Surface tube, Vector3 end) => all.Value[part.Tissue].Where(own => own.Part == part).SelectMany(RootsOf)
        .Where(root => !root.IsOfOwn && Vector3.Distance(root.End.Place, end) < root.End.HalfSize.X).MinBy(root => Vector3.Distance(root.End.Place, end))?.Round(tube) ?? tube;

    /// <summary>Where two tubes cross, each faces half as the other does and has half of its shadow, or their border shows as a step from light to dark.</summary>
    private static Surface Blended(Surface mesh, Wall own, Wall[] others)
    {
        others = Array.FindAll(others, other => other.Extent.Overlaps(own.Extent));
        foreach (Wall other in others)
        {
            float Height(Vector3 place) => other.Extent.Contains(place) && other.Under(place) is { } foot ? foot.Height : other.Thickest;
            float[] heights = [.. mesh.Points.Select(point => Height(point.Position))];
            EdgeSplitter.SplitAlongBorder(mesh, ref heights, Height);
        }
        foreach (ref SurfacePoint point in mesh.PointSpan)
        {
            float share = 0;
            (Vector3 place, Vector3 normal, float shadow) = (point.Position, point.Normal, point.Shadow);
            foreach (Wall other in others)
            {
                float reach = Fade * MathF.Min(own.Thickest, other.Thickest);
                if (other.Extent.Grown(reach).Contains(place) && other.Under(place) is { } foot
                    && (1 - MathF.Abs(foot.Height) / reach) / 2 is var here && here > share
                    && other.Mesh.FaceAt(foot.Facet, place) is var (outward, dark) && Vector3.Dot(outward, normal) > LeastAlike)
                {
                    share = here;
                    point.Normal = Vector3.Lerp(normal, outward, here).Unit();
                    point.Shadow = float.Lerp(shadow, dark, here);
                }
            }
        }
        return mesh;
    }

    /// <summary>A tube that another may run into.</summary>
    private sealed record Wall(Surface Mesh, float Thickest)
    {
        private readonly RayTree tree = new(Mesh);

        public Bounds Extent { get; } = Mesh.Extent();

        /// <summary>Null far from it.</summary>
        public Footing? Under(Vector3 place) => tree.Nearest(place, 2 * Thickest);
    }

    /// <summary>How far half of a piece strays from a tube, in the tube's radii.</summary>
    private static float Strays(Tube tube, Surface piece)
    {
        const int Samples = 24;
        int step = Math.Max(1, piece.Points.Count / Samples);
        float[] faults = [.. piece.Points.Where((_, i) => i % step == 0).Select(point => tube.Course.At(point.Position)).Select(at => MathF.Abs(at.Height) / at.Radius).Order()];
        return faults[faults.Length / 2];
    }

    /// <summary>The ends of a tube that are buried in another. Where one goes on as the other there is no fork.</summary>
    private IEnumerable<Root> RootsOf(Tube tube) =>
        from end in tube.Ends
        where end.HalfSize.X > Thinnest
        let stems = from stem in all.Value[tube.Part.Tissue]
                    where stem != tube && stem.Extent.Contains(end.Place) && stem.Part.SharesABodyWith(tube.Part)
                    let at = stem.Course.At(end.Place)
                    where at.Height < 0 && at.Radius * Thickest > end.HalfSize.X
                        && !tube.Drawn.Seams.Concat(stem.Drawn.Seams).Any(seam => Vector3.Distance(seam.Place, end.Place) < 2 * seam.Radius)
                    orderby at.Height
                    select stem
        let stem = stems.FirstOrDefault()
        let trunk = stem is null ? trunks?.WallAround(tube.Part, end) : null
        where stem is not null || trunk is not null
        select stem is null ? new Root(tube, new Trunk(trunk!), trunk!.Girth, end, trunk.Key)
            : new Root(tube, stem.Course, stem.Thickest, end, tables.PathsOf(stem.Part.OriginalId), stem.Part == tube.Part);

    /// <summary>The beginning of a branch, of which the end is buried in its stem.</summary>
    /// <param name="Girth">The largest radius of the stem.</param>
    /// <param name="IsOfOwn">Whether the stem belongs to the same leaf.</param>
    private sealed record Root(Tube Branch, IStem Stem, float Girth, Knot End, string Key, bool IsOfOwn = false)
    {
        public Surface Round(Surface mesh)
        {
            // Where the axis comes out.
            float reach = Reach * Stem.At(End.Place).Radius;
            Knot[] way = [.. Branch.Course.From(End.Place).TakeWhile(step => Vector3.Distance(step.Place, End.Place) < reach)];
            int exit = Array.FindIndex(way, step => Stem.At(step.Place).Height > 0);
            if (exit < 1)
                return mesh;
            Vector3 course = (way[Math.Min(exit + 1, way.Length - 1)].Place - way[exit - 1].Place).Unit();
            Side border = Stem.At(way[exit].Place);
            float radius = way[exit].HalfSize.X, thickness = radius / border.Radius, slope = Vector3.Dot(border.Outward, course);
            if (slope < LeastOnAxis * (1 + thickness) || border.IsPastEnd && thickness > ThickestOnward)
                return mesh;
            float width = MathF.Min(Width * radius, (Stem is Trunk ? WidestOnTrunk : Widest) * border.Radius) * Narrowing(thickness);
            var box = new Bounds(way[exit].Place, way[exit].Place).Grown(6 * radius);
            (IStem branch, IStem stem) = (Branch.Course.Within(box.Grown(2 * radius)), Stem.Within(box.Grown(4 * Girth)));
            if (branch.IsEmpty || stem.IsEmpty)
                return mesh;

            // All below the place where the root begins to widen is made anew.
            // The far end of a loop may come back to the same stem beside this one, and keeps its own root.
            Knot farEnd = Branch.Ends.MaxBy(end => Vector3.DistanceSquared(end.Place, End.Place));
            bool isLoop = Stem.At(farEnd.Place).Height < 0;
            bool IsHere(Vector3 place) => box.Contains(place)
                && !(isLoop && Vector3.DistanceSquared(place, farEnd.Place) < Vector3.DistanceSquared(place, End.Place));
            float Lead(Vector3 place) => IsHere(place) ? Math.Clamp(LeadOf(place) - width, -4 * width, 4 * width) : 4 * width;
            Surface above = Surface.Join([mesh]);
            float[] leads = [.. above.Points.Select(point => Lead(point.Position))];
            EdgeSplitter.SplitAlongBorder(above, ref leads, Lead);
            above = above.Subset(above.Triangles.Where(triangle => MathF.Max(leads[triangle.A], MathF.Max(leads[triangle.B], leads[triangle.C])) > EdgeSplitter.OnBorder));
            float longest = MathF.Sqrt(8 * border.Radius * Bulge) * slope * radius / (radius + width);
            for (int i = 0; i < MostHalvings; i++)
                HalveSides(above, longest);
            List<Surface> pieces = above.Pieces();
            if (pieces.Count > 1)
                pieces.Remove(pieces.MinBy(piece => piece.Points.Min(point => Vector3.DistanceSquared(point.Position, End.Place)))!);
            if (pieces.Count != 1 || Holes.LoopOf(pieces[0]) is not { Length: >= 5 } loop)
                return mesh;

            above = pieces[0];
            foreach (int i in loop)
                above.PointSpan[i].Position = OnBorder(above.Points[i]);
            int[] even = [.. Enumerable.Range(0, loop.Length).Where(i => MathF.Abs(LeadOf(above.At(loop[i])) - width) < Slack * width)];
            if (even.Length < EvenShare * loop.Length)
                return mesh;
            foreach ((int from, int to) in even.Zip([.. even.Skip(1), even[0] + loop.Length]))
                for (int i = from + 1; i < to; i++)
                    above.PointSpan[loop[i % loop.Length]].Position = Vector3.Lerp(above.At(loop[from]), above.At(loop[to % loop.Length]), (i - from) / (float)(to - from));
            SurfacePoint[] rim = Array.ConvertAll(loop, i => above.Points[i]);
            float stride = MathF.Tau * (radius + width) / (rim.Length * slope), lift = Lift * width + stride * stride / (8 * border.Radius);
            new RootEnd(way, radius, Branch.Part.Tissue != "nerve").Close(
                above,
                [loop, .. Rows.Select(row => Array.ConvertAll(rim, point => above.Add(Rounded(point, row))))],
                Array.ConvertAll(rim, point => point.Position - course * width));
            return above;

            // A rim of few sides would stand off a thick stem.
            void HalveSides(Surface mesh, float longest)
            {
                var splitter = new EdgeSplitter(mesh);
                foreach ((int from, int to) in Holes.Rims(mesh))
                    if (Vector3.Distance(mesh.At(from), mesh.At(to)) > longest && MathF.Abs(Lead(mesh.At(from))) < width)
                        splitter.Mark(from, to, 0.5f);
                splitter.Split();
            }

            // The edges of a long straight tube are cut only roughly where the root begins.
            Vector3 OnBorder(SurfacePoint point)
            {
                Vector3 place = point.Position;
                for (int i = 0; i < Fittings; i++)
                {
                    place += course * Math.Clamp(width - LeadOf(place), -width, width);
                    Side at = branch.At(place);
                    place -= at.Outward * at.Height;
                }
                return place;
            }

            // How far along the branch a place lies from where its wall leaves the stem; negative within that.
            float LeadOf(Vector3 place)
            {
                float lead = 0;
                for (int i = 0; i < Fittings; i++)
                {
                    Side at = stem.At(place - course * lead);
                    float rise = Vector3.Dot(at.Outward, course);
                    if (rise < Least)
                        return at.Height > 0 ? float.MaxValue : float.MinValue;
                    lead = Math.Clamp(lead + at.Height / rise, -4 * width, 4 * width);
                }
                return lead;
            }

            // Along a parabola that leaves the wall of the branch and ends on the face of the stem.
            SurfacePoint Rounded(SurfacePoint point, float share)
            {
                float aside = width * (1 - share) * (1 - share) / 4, up = width * (1 + share) * (1 + share) / 4;
                Vector3 foot = point.Position - course * width;
                Side at = stem.At(foot);
                Vector3 away = point.Normal.Across(at.Outward).Unit(), place = foot + away * aside + course * up;
                float height = up * Vector3.Dot(at.Outward, course) + lift * (1 - share) / 2;
                for (int i = 0; i < Fittings; i++)
                {
                    at = stem.At(place);
                    place += at.Outward * (height - at.Height);
                }
                return point with { Position = place, Normal = Vector3.Lerp(at.Outward, point.Normal, (1 + share) / 2).Unit() };
            }
        }
    }

    /// <summary>How a place stands to a tube.</summary>
    private readonly record struct Side(float Height, Vector3 Outward, float Radius, bool IsPastEnd);

    /// <summary>What a branch leaves, and how a place stands to it.</summary>
    private interface IStem
    {
        bool IsEmpty { get; }

        Side At(Vector3 place);

        /// <summary>The part of it that is near a place.</summary>
        IStem Within(Bounds box);
    }

    /// <summary>A stem that is sculpted.</summary>
    private sealed record Trunk(TrunkWall Wall) : IStem
    {
        public bool IsEmpty => false;

        public Side At(Vector3 place) => Wall.At(place) is var footing ? new Side(footing.Height, footing.Outward, Wall.Girth, IsPastEnd: false) : default;

        public IStem Within(Bounds box) => this;
    }

    private sealed record Tube(BodyPart Part, TubePath Drawn)
    {
        private readonly Lazy<Course> course = new(() => new Course(Strand.CourseOf(Drawn.Knots)));

        public Course Course => course.Value;

        /// <summary>None of a ring.</summary>
        public Knot[] Ends { get; } = Drawn.Knots[0].Place == Drawn.Knots[^1].Place ? [] : [Drawn.Knots[0], Drawn.Knots[^1]];

        public float Thickest { get; } = Drawn.Knots.Max(knot => knot.HalfSize.X);

        public Bounds Extent { get; } = Drawn.Knots.Aggregate(Bounds.Empty, (box, knot) => box.Including(knot.Place)).Grown(Drawn.Knots.Max(knot => knot.HalfSize.X));
    }

    /// <summary>What a tube runs through, in steps.</summary>
    private sealed class Course : IStem
    {
        /// <summary>In radii: the shortest.</summary>
        private const float Step = 0.35f;

        private readonly (Knot From, Knot To)[] steps;

        public Course(Knot[] course)
        {
            List<Knot> kept = [course[0]];
            foreach (Knot knot in course[1..^1])
                if (Vector3.Distance(knot.Place, kept[^1].Place) > Step * knot.HalfSize.X)
                    kept.Add(knot);
            kept.Add(course[^1]);
            steps = [.. kept.Zip(kept.Skip(1))];
        }

        private Course((Knot, Knot)[] steps) => this.steps = steps;

        public bool IsEmpty => steps.Length == 0;

        public IStem Within(Bounds box) => new Course(Array.FindAll(steps, step => box.Contains(step.From.Place) || box.Contains(step.To.Place)));

        /// <summary>Its steps beginning with the end at a place.</summary>
        public IEnumerable<Knot> From(Vector3 end)
        {
            Knot[] knots = [steps[0].From, .. steps.Select(step => step.To)];
            return Vector3.Distance(knots[0].Place, end) < Vector3.Distance(knots[^1].Place, end) ? knots : knots.Reverse();
        }

        public Side At(Vector3 place)
        {
            Knot nearest = default;
            float least = float.MaxValue;
            foreach ((Knot from, Knot to) in steps)
                if (from.NearestTo(place, to) is var on && Vector3.DistanceSquared(place, on.Place) is var distance && distance < least)
                    (least, nearest) = (distance, on);
            bool isPastEnd = nearest.Place == steps[0].From.Place || nearest.Place == steps[^1].To.Place;
            return new Side(MathF.Sqrt(least) - nearest.HalfSize.X, (place - nearest.Place).Unit(), nearest.HalfSize.X, isPastEnd);
        }
    }
}
