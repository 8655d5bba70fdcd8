/*
 * Takes pictures of listed structures among their neighbours, from the side that shows them best.
 * Run works through its share of a tab-separated list and gives each row to Photograph, which sets
 * the scene, tries the views and saves the pictures. For each view LookFrom poses the real camera,
 * and See draws the solids into a small depth grid to find what covers the target and what must be
 * hidden. The view with the best score is then shown, and Spots turns its open cells back into
 * places to click on. Sweep does the same without the click.
 */
using System.Threading;
using System.Threading.Tasks;

namespace Drive;

/// <summary>Scratch: photographs structures among their neighbours, as a user sees them after a double click. Never committed.</summary>
internal static class Census
{
    private const int Res = 220;
    /// <summary>
    /// The eye stands back 1.6 times the framing distance, but at least 2. LookFrom and Photograph
    /// must share this pair, or spots are reckoned from another place than the click is made from.
    /// </summary>
    private const float Off = 1.6f, LeastOff = 2;
    private static readonly (float Yaw, float Pitch)[] Views =
    [
        (0, 8), (-35, 8), (-70, 8), (-90, 8), (35, 8), (70, 8), (90, 8), (180, 8), (-145, 8), (145, 8), (-115, 8), (115, 8),
        (0, 55), (180, 55), (-90, 50), (0, -55), (180, -50), (-90, -50),
    ];

    internal sealed record Solid(Renderer Renderer, Vector3[] Points, int[] Triangles, Bounds Bounds);

    /// <summary>
    /// Slopes are x/z and y/z in the eye's own axes, at two opposite corners of the picture.
    /// Distance is that of the framing pose, before stepping back.
    /// </summary>
    internal sealed record Look(float Yaw, float Pitch, Vector3 Eye, Quaternion Turn, Vector2 SlopeMin, Vector2 SlopeMax, float Near, float Distance);

    private sealed class Sight
    {
        public required Look Look;
        /// <summary>
        /// Infinite where the target is not. See also sets the cells that stay covered to infinity,
        /// so Spots finds just the open ones.
        /// </summary>
        public required float[] Depth;
        public int Area;
        public List<(Solid Cover, byte[] Mask, int Count)> Covers = [];
        public List<Solid> Hidden = [];
        public int Visible;
        public float Score;
    }

    /// <summary>
    /// Filled in one thread before See runs in parallel. The points are those of the first call, so
    /// a renderer must keep its place for the whole run.
    /// </summary>
    private static readonly Dictionary<Renderer, Solid> Solids = [];

    private static Camera Eye => ObjectInspectionCamera.Required.MainCamera;

    public static int Run(string folder, string list, string sex, int part, int of)
    {
        Directory.CreateDirectory(folder);
        int done = 0, index = 0;
        foreach (string line in File.ReadAllLines(list))
        {
            string[] row = line.Split('\t');
            // The index grows only with rows of the right sex, and before the check for finished
            // pictures, so the shares stay the same after a restart: with of = 4, part 1 takes the
            // second, sixth and tenth such row.
            if (row[1] != sex || index++ % of != part) continue;
            // The .off picture is saved last, so a row that broke off halfway is done again.
            if (Directory.GetFiles(folder, row[0] + "_*.off.png").Length > 0) continue;
            try { Photograph(folder, row); done++; }
            catch (Exception fault) { Console.Error.WriteLine($"FAULT {row[0]} {row[3]}: {fault.Message}"); }
        }
        return done;
    }

    /// <summary>Without the click and the flight: five times as fast.</summary>
    public static int Sweep(string folder, string list, string sex, int part, int of)
    {
        quick = true;
        return Run(folder, list, sex, part, of);
    }

    private static bool quick;

    private static void Photograph(string folder, string[] row)
    {
        var visibility = VisibilityFunctions.Required;
        var functions = CameraFunctions.Required;
        var looks = BodyHighlightManager.Required;
        var selection = SelectionFunctions.Required;
        selection.deselectAll(force: true);
        visibility.hideAllSystems();
        var found = XMLFunctions.Required.Find(row[0]) ?? throw new InvalidOperationException("not found");
        foreach (var system in visibility.systemsArray.Skip(row[2].Contains("integumentary") ? 0 : 1)) visibility.showChildren(system, force: true);
        var target = SystemLoader.Required.CopyInUse(found);
        visibility.SetExactly(target, BodyAppearanceAlphaState.Shown);
        foreach (var part in target.GetAllInChildren<Renderer>()) looks.ShowObject(part.Object, force: true);
        for (int f = 0; f < 3; f++) World.Step();
        var own = target.GetAllInChildren<Renderer>().FindAll(IsDrawn);
        if (own.Count == 0) throw new InvalidOperationException("nothing of it is drawn");
        foreach (var cover in own.SelectMany(o => o.Covers).Except(own)) looks.HideObject(cover.Object, force: true);

        var all = Main_QX.Required.AllRenderers.Where(r => IsDrawn(r) && !own.Contains(r)).Select(SolidOf).ToList();
        var mine = own.Select(SolidOf).ToList();
        // Two more columns, when wanted: "yaw,pitch", and a word: what has it in its name or in that of a group above is never hidden.
        (float Yaw, float Pitch)[] views = row.Length > 4 && row[4] != "" ? [(float.Parse(row[4].Split(',')[0]), float.Parse(row[4].Split(',')[1]))] : Views;
        if (row.Length > 5) all.RemoveAll(s => Path(s.Renderer.Object).Contains(row[5], StringComparison.OrdinalIgnoreCase));
        var seen = views.Select(v => LookFrom(functions, target, v.Yaw, v.Pitch)).ToArray();
        var sights = new Sight[seen.Length];
        // What it grows from or is part of stays, unless it hides nearly half of it: nobody would take that away to look at it.
        var around = VisibilityFunctions.BoundsOf(target);
        string homeName = UtilityFunctions.findSystem(target)?.Name ?? "";
        var kin = all.Where(s => UtilityFunctions.findSystem(s.Renderer.Object)?.Name == homeName && s.Bounds.Overlaps(around)).ToHashSet();
        // The looks had to be taken one by one, as each moves the one camera. See needs no scene,
        // and each call fills its own slot.
        Parallel.For(0, seen.Length, i => sights[i] = See(seen[i], mine, all, kin));
        // Cells times squared distance is proportional to the true area seen, so views framed from
        // different distances compare: 1000 cells from 2 away (4000) beat 2000 from 1 away (2000).
        float Size(Sight s) => s.Area * s.Look.Distance * s.Look.Distance;
        float most = Math.Max(1e-9f, sights.Max(Size));
        // Next to what it is fixed to or shares a surface with it looks as a user sees it.
        string home = UtilityFunctions.findSystem(target)?.Name ?? "";
        var near = VisibilityFunctions.BoundsOf(target);
        // Taking away an adjoining bone or piece of the same system costs 0.25, as much as some
        // thirty things of other systems at 0.008.
        float Loss(Solid h) => UtilityFunctions.findSystem(h.Renderer.Object)?.Name is { } of && (of == home || of.Contains("Skeletal"))
            ? h.Bounds.Overlaps(near) ? 0.25f : 0.04f : 0.008f;
        // The largest view need not win: one of size 0.8 that hides an adjoining bone and two
        // things of other systems, and then shows fully, gets 0.8 - 0.25 - 0.016 + 0.1 = 0.634,
        // while one of 0.7 that hides nothing gets 0.8.
        foreach (var s in sights)
s.Score = Size(s) / most - s.Hidden.Sum(Loss) - (Math.Abs(s.Look.Pitch) > 40 ? 0.15f : 0) + 0.1f * s.Visible / Math.Max(1, s.Area);
        var best = sights.MaxBy(s => s.Score)!;
        foreach (var cover in best.Hidden) looks.HideObject(cover.Renderer.Object, force: true);

        string clean = string.Concat(row[3].Select(c => char.IsLetterOrDigit(c) ? c : '_'));
        string file = System.IO.Path.Combine(folder, $"{row[0]}_{clean}");
        if (quick)
        {
            functions.AnimateTo(CameraFunctions.PoseToFrame(target, best.Look.Yaw, best.Look.Pitch), 0);
            for (int f = 0; f < 12; f++) World.Step();
            SafeFile.Write(file + ".off.png", Graphics.Capture().EncodePng());
            return;
        }
        // From farther off, so that the double click has somewhere to fly.
        var pose = CameraFunctions.PoseToFrame(target, best.Look.Yaw, best.Look.Pitch);
        functions.AnimateTo(pose with { Distance = MathF.Max(pose.Distance * Off, LeastOff) }, 0);
        for (int f = 0; f < 3; f++) World.Step();
        string how = "clicked";
        var hands = new Hands(() => World.Step());
        bool hit = false;
        // The grid of See is coarse, so the scene itself is asked what lies under each place, and
        // the first that belongs to the target is clicked. The click counts y from the other edge
        // than WorldToScreen does.
        foreach (var place in Spots(best))
        {
            var point = Eye.WorldToScreen(place);
            var probe = PickingColor.Quantise(Eye.Pick(point.AsVector2()));
            var under = selection.SecretColorToStructure.GetValueOrDefault(probe);
            if (under == null || !(under == target || under.IsWithin(target))) continue;
            hands.TryDo("doubleclick", $"{(int)point.X} {(int)(Screen.Height - point.Y)}");
            hit = true;
            break;
        }
        if (!hit || selection.LastSelectedObject != target)
        {
            how = hit ? $"click took {selection.LastSelectedObject?.Name}" : "no spot";
            selection.deselectAll(force: true);
            selection.selectObject(target, force: true);
            functions.CenterOnStructure(target);
        }
        // Runs at least 30 frames, then on until the flight ends, but 100 at most: a flight of 45
        // frames gets 45.
        for (int f = 0; f < 100 && (functions.animating || f < 30); f++) World.Step();
        SafeFile.Write(file + ".sel.png", Graphics.Capture().EncodePng());
        selection.deselectAll(force: true);
        for (int f = 0; f < 40; f++) World.Step();
        SafeFile.Write(file + ".off.png", Graphics.Capture().EncodePng());
        float share = (float)best.Visible / Math.Max(1, best.Area);
        Console.WriteLine($"{row[0]}\t{row[3]}\tyaw {best.Look.Yaw} pitch {best.Look.Pitch}\thid {best.Hidden.Count}\tvisible {share:0.00}\t{how}");
    }

    private static string Path(SceneObject? obj) => obj == null ? "" : Path(obj.Parent) + "/" + obj.Name;

    /// <summary>
    /// A layer is one bit of the camera's mask: mask 5 shows layers 0 and 2.
    /// </summary>
    internal static bool IsDrawn(Renderer r) => r.Visible && r.Visibility > 0 && r.Mesh is { TriangleCount: > 0 } && (Eye.CullingMask >> r.Object.Layer & 1) == 1
        && BodyHighlightManager.Required.IsVisible(r.Object);

    internal static Solid SolidOf(Renderer r)
    {
        if (Solids.TryGetValue(r, out var solid)) return solid;
        var matrix = r.Object.WorldMatrix;
        var mesh = r.Mesh!;
        var points = new Vector3[mesh.Vertices.Length];
        for (int i = 0; i < points.Length; i++) points[i] = Vector3.Transform(mesh.Vertices[i].Position, matrix);
        var triangles = new int[mesh.TriangleCount * 3];
        for (int i = 0; i < triangles.Length; i++) triangles[i] = (int)mesh.Triangles[i];
        return Solids[r] = new(r, points, triangles, r.Bounds);
    }

    private static Look LookFrom(CameraFunctions functions, SceneObject target, float yaw, float pitch)
    {
        functions.AnimateTo(CameraFunctions.PoseToFrame(target, yaw, pitch), 0);
        // As through a telescope from where the user clicks.
        var rect = Eye.PixelRect;
        // The eye steps back and the slopes shrink by the same factor, so the picture stays as
        // wide at the pivot: near = 1 gives far = 2 and zoom = 0.5, near = 2 gives 3.2 and 0.625.
        float near = ObjectInspectionCamera.Required.DistanceFromPivot, far = MathF.Max(near * Off, LeastOff), zoom = near / far;
        var back = Vector3.Transform(new Vector3(0, 0, near - far), Eye.Object.Rotation);
        return new(yaw, pitch, Eye.Object.Position + back, Eye.Object.Rotation, Eye.SlopesAt(rect.Min) * zoom, Eye.SlopesAt(rect.Max) * zoom, 0.02f, near);
    }

    private static Sight See(Look look, List<Solid> mine, List<Solid> others, HashSet<Solid> kin)
    {
        var depth = new float[Res * Res];
        Array.Fill(depth, float.PositiveInfinity);
        foreach (var solid in mine) Draw(look, solid, (pixel, z) => { if (z < depth[pixel]) depth[pixel] = z; });
        var sight = new Sight { Look = look, Depth = depth, Area = depth.Count(float.IsFinite) };
        var covered = new int[Res * Res];
        var veiled = new int[Res * Res];
        var family = new List<(Solid, byte[], int)>();
        foreach (var other in others)
        {
            byte[]? mask = null;
            int count = 0;
            Draw(look, other, (pixel, z) =>
            {
                // A cover must be nearer by 0.2 % of the depth, so that what merely touches the
                // target does not count: at depth 2 that is 0.004. Beside the target the depth is
                // infinite and any finite z would pass the first test.
                if (!(z < depth[pixel] * 0.998f) || !float.IsFinite(depth[pixel])) return;
                mask ??= new byte[Res * Res];
                if (mask[pixel] == 0) { mask[pixel] = 1; count++; }
            });
            if (mask == null) continue;
            if (kin.Contains(other)) { family.Add((other, mask, count)); continue; }
            sight.Covers.Add((other, mask, count));
            for (int i = 0; i < mask.Length; i++) covered[i] += mask[i];
        }
        int veil = 0;
        foreach (var (member, mask, count) in family.OrderBy(f => f.Item3))
        {
            // The smallest kin come first, and each stays while all that stay veil at most 40 % of
            // the target. With an area of 1000, kin adding 150 and 200 cells stay; one adding 100
            // more would make 450 and is treated as a cover.
            int more = 0;
            for (int i = 0; i < mask.Length; i++) if (mask[i] > 0 && veiled[i] == 0) more++;
            if (veil + more > 0.4f * sight.Area)
            {
                sight.Covers.Add((member, mask, count));
                for (int i = 0; i < mask.Length; i++) covered[i] += mask[i];
                continue;
            }
            veil += more;
            for (int i = 0; i < mask.Length; i++) veiled[i] += mask[i];
        }
        // What covers much of it goes, then the next until nearly all of it shows; what only crosses it stays.
        foreach (var (cover, mask, count) in sight.Covers.OrderByDescending(c => c.Count))
        {
            // The largest come first, so once one is small enough to stop at, the rest are too.
            // With an area of 1000, a cover of 50 cells is hidden in any case, one of 30 only
            // while no more than 88 % is open.
            int open = 0;
            for (int i = 0; i < covered.Length; i++) if (covered[i] == 0 && float.IsFinite(depth[i])) open++;
            if (count < 0.04f * sight.Area && open > 0.88f * sight.Area) break;
            sight.Hidden.Add(cover);
            // A count and not a flag, since a cell opens only when the last cover over it is gone.
            for (int i = 0; i < mask.Length; i++) covered[i] -= mask[i];
        }
        for (int i = 0; i < covered.Length; i++)
        {
            if (!float.IsFinite(depth[i])) continue;
            if (covered[i] == 0 && veiled[i] == 0) sight.Visible++;
            else depth[i] = float.PositiveInfinity;
        }
        return sight;
    }

    /// <summary>
    /// Calls dot with the index y * Res + x and the depth for each cell whose middle a face covers.
    /// A cell may come up many times and in any order of depth, so keeping the nearest is left to
    /// the caller.
    /// </summary>
    internal static void Draw(Look look, Solid solid, Action<int, float> dot, int Res = Census.Res)
    {
        var back = Quaternion.Inverse(look.Turn);
        var scale = new Vector2(Res) / (look.SlopeMax - look.SlopeMin);
        // Beside the picture or behind the eye as a whole?
        Vector2 low = new(float.PositiveInfinity), high = new(float.NegativeInfinity);
        bool ahead = false, behind = false;
        for (int corner = 0; corner < 8; corner++)
        {
            var p = new Vector3((corner & 1) == 0 ? solid.Bounds.Min.X : solid.Bounds.Max.X, (corner & 2) == 0 ? solid.Bounds.Min.Y : solid.Bounds.Max.Y,
                (corner & 4) == 0 ? solid.Bounds.Min.Z : solid.Bounds.Max.Z);
            var s = Vector3.Transform(p - look.Eye, back);
            if (s.Z <= look.Near) { behind = true; continue; }
            ahead = true;
            var q = (new Vector2(s.X, s.Y) / s.Z - look.SlopeMin) * scale;
            (low, high) = (Vector2.Min(low, q), Vector2.Max(high, q));
        }
        // Corners behind the eye have no place in the picture, so a box that is partly behind
        // cannot be ruled out by its outline.
        if (!ahead || (!behind && (high.X < 0 || high.Y < 0 || low.X > Res || low.Y > Res))) return;

        var seen = new Vector3[solid.Points.Length];
        for (int i = 0; i < seen.Length; i++)
        {
            var s = Vector3.Transform(solid.Points[i] - look.Eye, back);
            var q = s.Z > look.Near ? (new Vector2(s.X, s.Y) / s.Z - look.SlopeMin) * scale : default;
            seen[i] = new(q, s.Z);
        }
        for (int t = 0; t < solid.Triangles.Length; t += 3)
        {
            Vector3 a = seen[solid.Triangles[t]], b = seen[solid.Triangles[t + 1]], c = seen[solid.Triangles[t + 2]];
            // A face that reaches behind the near limit is dropped whole, not clipped. This also
            // keeps out the points that got no place above.
            if (a.Z <= look.Near || b.Z <= look.Near || c.Z <= look.Near) continue;
            int x0 = Math.Max(0, (int)MathF.Min(a.X, MathF.Min(b.X, c.X))), x1 = Math.Min(Res - 1, (int)MathF.Max(a.X, MathF.Max(b.X, c.X)));
            int y0 = Math.Max(0, (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y))), y1 = Math.Min(Res - 1, (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)));
            if (x0 > x1 || y0 > y1) continue;
            // Twice the area with its sign, which cancels in u and v, so faces of either winding
            // count. For a = (0, 0), b = (4, 0), c = (0, 4) it is 16, and the cell middle (1.5,
            // 0.5) gives u = 0.375 and v = 0.125.
            float area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
            if (area == 0) continue;
            bool any = false;
            for (int y = y0; y <= y1; y++)
            {
                for (int x = x0; x <= x1; x++)
                {
                    float px = x + 0.5f, py = y + 0.5f;
                    float u = ((px - a.X) * (c.Y - a.Y) - (c.X - a.X) * (py - a.Y)) / area;
                    float v = ((b.X - a.X) * (py - a.Y) - (px - a.X) * (b.Y - a.Y)) / area;
                    if (u < 0 || v < 0 || u + v > 1) continue;
                    any = true;
                    dot(y * Res + x, a.Z + u * (b.Z - a.Z) + v * (c.Z - a.Z));
                }
            }
            // A thread thinner than a cell still counts where its middle lies.
            if (!any)
            {
                var m = (a + b + c) / 3;
                if (m.X >= 0 && m.Y >= 0 && m.X < Res && m.Y < Res) dot((int)m.Y * Res + (int)m.X, m.Z);
            }
        }
    }

    /// <summary>Places on the structure that show, the innermost first.</summary>
    private static IEnumerable<Vector3> Spots(Sight sight)
    {
        var open = new List<(int X, int Y, int Room)>();
        bool Is(int x, int y) => x >= 0 && y >= 0 && x < Res && y < Res && float.IsFinite(sight.Depth[y * Res + x]);
        for (int y = 0; y < Res; y++)
        {
            for (int x = 0; x < Res; x++)
            {
                if (!Is(x, y)) continue;
                // Counts the open cells to all four sides alike, up to 12.
                int room = 0;
                while (room < 12 && Is(x + room + 1, y) && Is(x - room - 1, y) && Is(x, y + room + 1) && Is(x, y - room - 1)) room++;
                open.Add((x, y, room));
            }
        }
        var look = sight.Look;
        var step = (look.SlopeMax - look.SlopeMin) / Res;
        var ranked = open.OrderByDescending(o => o.Room).ThenBy(o => Math.Abs(o.X - Res / 2) + Math.Abs(o.Y - Res / 2)).ToList();
        // The 30 best places may lie close together, so some spread over the whole ranking follow:
        // with 6000 open cells, each hundredth. Below 120 cells the step is 1 and all are tried.
        foreach (var (x, y, _) in ranked.Take(30).Concat(ranked.Where((_, i) => i % Math.Max(1, ranked.Count / 60) == 0)))
        {
            // Undoes the projection of Draw: the slope of the cell's middle times its depth leads
            // back to a place in the world.
            var slope = look.SlopeMin + step * new Vector2(x + 0.5f, y + 0.5f);
            float z = sight.Depth[y * Res + x];
            yield return look.Eye + Vector3.Transform(new Vector3(slope, 1) * z, look.Turn);
        }
    }
}
