namespace Authoring.Models;

/// <summary>
/// Makes the mesh that is drawn of a ligament from near. The corners of a strap reach round the edges of its bones and would look like curled
/// paper, and the ends of a cord like the heads of drumsticks; here both become supple. Then the rim of a strap runs out into its bones.
/// </summary>
public sealed class NearLigaments(BodyTables tables, Shaper shaper, NearCasts casts, IReadOnlyList<Shape> shapes, BuildCache cache)
{
    /// <summary>How far a point goes toward the middle of its neighbours, and back again, so that the whole doesn't shrink (Taubin's smoothing).</summary>
    private const float Forth = 0.5f, Back = -0.52f;

    private const int Rounds = 110, RoundsOfCord = 200;

    /// <summary>As a share of its size: how far a face may lie from its curve, also in a sheet, which is larger.</summary>
    private const float Fault = 1 / 2500f, FaultOfSheet = 1 / 1300f;

    /// <summary>In millimetres, and as a share of its size: by how much a strap swells. A cord gets its girth back.</summary>
    private const float MostSwelling = 0.3f, SwellingShare = 0.008f;

    /// <summary>In millimetres, and as a share of its height: what rises less from its bone flattens toward it. The outermost rim goes in so deep.</summary>
    private const float MostRim = 1.1f, RimShare = 0.6f, Rooting = 0.2f;

    /// <summary>
    /// In millimetres, along its fibres and across them: how far from the line in which it meets its bones a strap thins out and takes
    /// their colour. A short one does so over a smaller stretch, which is a share of its size.
    /// </summary>
    private const float LongestFooting = 7, FootingAcross = 1.1f, FootingShare = 0.36f;

    /// <summary>In millimetres, and as a share of its width: how far its sides slope.</summary>
    private const float WidestSlope = 4, SlopeShare = 0.3f;

    /// <summary>In millimetres: how far the end of a sheet may lie from its bone, and how deep an end goes in.</summary>
    private const float Grasp = 3, Depth = 0.35f;

    /// <summary>In millimetres: how high each still stands over its bone at its very end. Thinner than that it would end in shreds, also where the bone is drawn as from afar.</summary>
    private const float Lip = 0.16f;

    /// <summary>How much of its thickness a sheet loses toward its rim.</summary>
    private const float Tapering = 0.8f;

    /// <summary>In millimetres: what rises less from its bone belongs to its border.</summary>
    private const float Shore = 0.1f;

    /// <summary>In millimetres: how far a capsule keeps over its joint, and in how many steps it is brought there.</summary>
    private const float Clearance = 0.7f;
    private const int Clearings = 12;

    /// <summary>How often each change is mixed with those around it.</summary>
    private const int Evenings = 12;

    /// <summary>A ligament with fewer points gets four times as many. The many strands of a bundle are fine enough as they are.</summary>
    private const int Fine = 1500;

    /// <summary>How thin it gets where it meets its bones, as a share of its height.</summary>
    private const float Thinnest = 0.12f;

    /// <summary>In millimetres: how far a bone is looked for.</summary>
    private const float Reach = 5;

    /// <summary>Tells whether a bone or cartilage has changed, without casting any.</summary>
    private readonly Bedding known = new(Skeleton(shapes).Select(shape => shape with { Key = shape.Key + casts.KeyOf(shape.Part) }), "bone", "cartilage");

    /// <summary>Bones and cartilages as they are drawn from near, since thin ends would be lost in shreds beneath the slightest difference.</summary>
    private readonly Lazy<Bedding> skeleton = new(() => new Bedding(
        Skeleton(shapes).AsParallel().Select(shape => casts.Of(shape.Part) is { } fine ? shape with { Surface = fine.Surface } : shape), "bone", "cartilage"));

    /// <summary>Null for any other leaf, also for a ligament that is sculpted.</summary>
    public byte[]? Of(Shape shaded)
    {
        string paths = tables.PathsOf(shaded.Part.OriginalId);
        bool isCapsule = shaded.Part.Label.Contains("capsule"), isSheet = paths.Contains("sheet ");
        if (shaded.Part.Tissue != "ligament" || paths == "" || isCapsule && isSheet)
            return null;
        return cache.Get($"{shaded.Part.Id} {shaded.Key} on {known.BedOf(shaded, Reach).Key}", () =>
        {
            if (shaper.FineCastOf(shaded.Part) is not { } fine)
                return [];
            bool isCord = !(isSheet || paths.Contains("band ") || paths.Contains("web "));

            // Bones would come through a capsule that is thinned.
            bool runsOut = !isCord && !isCapsule;
            (Bed bed, Bed hard) = (skeleton.Value.BedOf(shaded, Reach).Make(), skeleton.Value.Only("bone").BedOf(shaded, Reach).Make());
            List<Surface> pieces = fine.Surface.Pieces();
            foreach (Surface piece in pieces)
            {
                FibreEnds? ends = runsOut ? new(piece) : null;
                if (isSheet)
                {
                    Taper(piece);
                    Seat(piece, ends!, bed);
                }
                else
                    Soften(piece, isCord);
                if (ends is not null)
                    RunOut(piece, ends, bed, hard, isSheet, fine.Surface.Points.Count < Fine);
                else if (isCapsule)
                    Clear(piece, bed);
            }
            fine = fine with { Surface = Surface.Join(pieces) };
            NearMeshes.TakeShadows(fine.Surface, shaded.Surface);
            return MeshPack.Entry(NearMeshes.Rounded(fine, (isSheet ? FaultOfSheet : Fault) * shaded.Extent.Size.Length(), tables.FibresOf(shaded.Part)));
        }) is { Length: > 0 } entry ? entry : null;
    }

    private static IEnumerable<Shape> Skeleton(IReadOnlyList<Shape> shapes) => shapes.Where(shape => shape.Part.Tissue is "bone" or "cartilage");

    /// <summary>The first point at the place of each, and the points that share an edge with that.</summary>
    internal static (int[] Sites, int[][] Around) Neighbours(Surface surface)
    {
        int[] sites = surface.Sites();
        HashSet<int>[] neighbours = [.. surface.Points.Select(_ => new HashSet<int>())];
        foreach (Triangle triangle in surface.Triangles)
        {
            (int a, int b, int c) = (sites[triangle.A], sites[triangle.B], sites[triangle.C]);
            neighbours[a].UnionWith([b, c]);
            neighbours[b].UnionWith([a, c]);
            neighbours[c].UnionWith([a, b]);
        }
        return (sites, [.. neighbours.Select((set, i) => set.Where(other => other != i).ToArray())]);
    }

    private static Vector3[] Mixed(Vector3[] changes, int[][] around, int rounds)
    {
        for (int round = 0; round < rounds; round++)
            changes = [.. changes.Select((change, i) => around[i].Length == 0 ? change
                : Vector3.Lerp(change, around[i].Aggregate(Vector3.Zero, (sum, other) => sum + changes[other]) / around[i].Length, Forth))];
        return changes;
    }

    private static void Soften(Surface surface, bool isCord)
    {
        (int[] sites, int[][] around) = Neighbours(surface);
        Vector3[] places = [.. surface.Points.Select(point => point.Position)];
        for (int round = 0; round < 2 * (isCord ? RoundsOfCord : Rounds); round++)
        {
            float step = round % 2 == 0 ? Forth : Back;
            places = [.. places.Select((place, i) => around[i].Length == 0 ? place
                : Vector3.Lerp(place, around[i].Aggregate(Vector3.Zero, (sum, other) => sum + places[other]) / around[i].Length, step))];
        }

        Vector3[] drawn = [.. surface.Points.Select(point => point.Position)];
        for (int i = 0; i < places.Length; i++)
            surface.PointSpan[i].Position = places[sites[i]];
        Vector3[] normals = surface.FacetNormals();
        float swelling = isCord ? drawn.Select((place, i) => Vector3.Dot(place - places[sites[i]], normals[i])).Order().ElementAt(places.Length / 2)
            : MathF.Min(MostSwelling, SwellingShare * surface.Extent().Size.Length());
        for (int i = 0; i < places.Length; i++)
        {
            surface.PointSpan[i].Normal = normals[i];
            surface.PointSpan[i].Position += normals[sites[i]] * swelling;
        }
        if (isCord)
            KeepLength(surface, drawn);
    }

    /// <summary>Lifts a capsule off what would come through it.</summary>
    private static void Clear(Surface capsule, Bed bed)
    {
        (int[] sites, int[][] around) = Neighbours(capsule);
        for (int round = 0; round < Clearings; round++)
        {
            Vector3[] normals = capsule.FacetNormals();
            Vector3[] lifts = [.. capsule.Points.Select((point, i) => bed.Under(point.Position, Reach) is { } under
                ? under.Outward * (MathF.Max(0, Clearance - under.Height) * Numbers.Ease(0, 0.5f, Vector3.Dot(normals[sites[i]], under.Outward))) : default)];
            lifts = Mixed(lifts, around, 1);
            for (int i = 0; i < lifts.Length; i++)
                capsule.PointSpan[i].Position += lifts[sites[i]];
        }
        Vector3[] smooth = capsule.FacetNormals();
        for (int i = 0; i < smooth.Length; i++)
            capsule.PointSpan[i].Normal = smooth[i];
    }

    /// <summary>Runs a strap out into its bones, so that its rim doesn't stand up from them like the edge of a chip.</summary>
    private static void RunOut(Surface strap, FibreEnds ends, Bed bed, Bed bones, bool isSheet, bool refines)
    {
        float footing = MathF.Min(LongestFooting, FootingShare * strap.Extent().Size.Length());
        if (!isSheet)
            FlattenRim(strap, bed);
        if (refines)
            ends.Refine(strap);

        // Point by point it would crumple where the bone is uneven.
        float slope = Math.Clamp(SlopeShare * ends.WidthOf(strap), FootingAcross, WidestSlope);
        Vector4[] places = [.. Hold(strap, bed, footing, slope).Select((grip, i) =>
        {
            float nearEnd = isSheet ? Numbers.Ease(footing, footing / 2, ends.Ways[i]) : 1;
            float fall = MathF.Max(0, grip.Height - MathF.Max(Lip, Thinnest * grip.Height));
            Vector3 place = strap.At(i), lower = place - grip.Outward * (nearEnd * grip.Share * fall);
            return new Vector4(lower, bones.Under(place, Reach) is { Height: var above } && above < grip.Height + 0.3f ? nearEnd * grip.Paleness : 0);
        })];
        (int[] sites, int[][] around) = Neighbours(strap);
        for (int round = 0; round < 2 * Evenings; round++)
            places = [.. places.Select((place, i) => around[i].Length == 0 ? place
                : Vector4.Lerp(place, around[i].Aggregate(Vector4.Zero, (sum, other) => sum + places[other]) / around[i].Length, round % 2 == 0 ? Forth : Back))];
        for (int i = 0; i < places.Length; i++)
        {
            strap.PointSpan[i].Position = places[sites[i]].AsVector3();
            strap.PointSpan[i].Tendon = Math.Clamp(places[sites[i]].W, 0, 1);
        }
        Border(strap, bed, sites, around);
        Vector3[] normals = strap.FacetNormals();
        for (int i = 0; i < normals.Length; i++)
            strap.PointSpan[i].Normal = normals[i];
    }

    /// <summary>Lets a strap go into its bones steeply, along a smooth line. Where it thins out until it is lost in them its border is ragged.</summary>
    private static void Border(Surface strap, Bed bed, int[] sites, int[][] around)
    {
        float[] mixed = [.. strap.Points.Select(point => Math.Clamp(bed.Under(point.Position, Reach)?.Height ?? 1, -1, 1))];
        for (int round = 0; round < 2 * Evenings; round++)
            mixed = [.. mixed.Select((lead, i) => around[i].Length == 0 ? lead : float.Lerp(lead, around[i].Average(other => mixed[other]), Forth))];
        float[] leads = [.. sites.Select(site => mixed[site])];
        EdgeSplitter.SplitAlongBorder(strap, ref leads);
        Vector3[] normals = strap.FacetNormals();
        int[] places = strap.Sites();
        Vector3[] lifts = [.. strap.Points.Select((point, i) =>
        {
            if (bed.Under(point.Position, Reach) is not { } rise)
                return default;
            float height = leads[i] > 0 ? MathF.Max(rise.Height, Lip * Numbers.Ease(0, Shore, leads[i])) : MathF.Min(rise.Height, -Depth * Numbers.Ease(0, -Shore, leads[i]));
            return rise.Outward * (((MathF.Abs(leads[i]) < EdgeSplitter.OnBorder ? 0 : height) - rise.Height) * Numbers.Ease(0, 0.5f, Vector3.Dot(normals[i], rise.Outward)));
        })];
        for (int i = 0; i < lifts.Length; i++)
            strap.PointSpan[i].Position += lifts[places[i]];
    }

    private static void FlattenRim(Surface strap, Bed bed)
    {
        Footing?[] rises = [.. strap.Points.Select(point => bed.Under(point.Position, Reach))];
        float crest = rises.Select(rise => rise?.Height ?? Reach).Order().ElementAt(rises.Length * 9 / 10), rim = MathF.Min(MostRim, RimShare * crest);
        for (int i = 0; i < rises.Length; i++)
            if (rises[i] is { } rise)
                strap.PointSpan[i].Position -= rise.Outward * ((MathF.Max(0, rise.Height) + Rooting) * Numbers.Ease(rim, 0, rise.Height));
    }

    /// <summary>How far a point must rise so that the outer face ends just over the bone, and the underside so deep in it. What lies deeper stays there.</summary>
    private static float Lift(SurfacePoint point, Footing rise)
    {
        float facing = Numbers.Ease(0, 0.5f, Vector3.Dot(point.Normal, rise.Outward)), lift = float.Lerp(-Depth, Lip, facing) - rise.Height;
        return lift < 0 || rise.Height > 0 ? lift : lift * facing * Numbers.Ease(-MostRim, 0, rise.Height);
    }

    /// <summary>Thins a sheet toward its rim, which would look like that of cardboard. Near the rim the normals of both faces cancel each other out.</summary>
    private static void Taper(Surface sheet)
    {
        (int[] sites, int[][] around) = Neighbours(sheet);
        Vector3[] normals = sheet.FacetNormals(), mixed = Mixed(normals, around, 2 * Evenings);
        float thickness = 2 * sheet.Volume() / sheet.Triangles.Sum(triangle => sheet.AreaNormal(triangle).Length());
        for (int i = 0; i < normals.Length; i++)
            sheet.PointSpan[i].Position -= normals[sites[i]] * (thickness / 2 * Tapering * Numbers.Ease(1, 0, mixed[sites[i]].Length()));
    }

    /// <summary>Brings the ends of a sheet down to their bones, as it stays where it is drawn elsewhere.</summary>
    private static void Seat(Surface sheet, FibreEnds ends, Bed bed)
    {
        float footing = MathF.Min(LongestFooting, FootingShare * sheet.Extent().Size.Length());
        Vector3[] drops = [.. ends.Places.Select((end, i) => bed.Under(end, Grasp) is { } under
            ? under.Outward * (Lift(sheet.Points[i], under) * Numbers.Ease(Grasp, Grasp / 2, under.Height) * Numbers.Ease(footing, 0, ends.Ways[i])) : default)];
        (int[] sites, int[][] around) = Neighbours(sheet);
        drops = Mixed(drops, around, Evenings);
        for (int i = 0; i < drops.Length; i++)
            sheet.PointSpan[i].Position += drops[sites[i]];
    }

    /// <summary>
    /// How high each point lies over its bone, and how near it is to the line in which the strap dips into that: 1 there, and 0 where it is free.
    /// Its sides are pale over a smaller stretch than that over which they slope.
    /// </summary>
    private static (float Height, Vector3 Outward, float Share, float Paleness)[] Hold(Surface strap, Bed bed, float footing, float slope)
    {
        (float Height, Vector3 Outward)[] rises = [.. strap.Points.Select(point => bed.Under(point.Position, Reach) is { } under ? (under.Height, under.Outward) : (Reach, default))];
        List<Vector3> shore = [];
        foreach (Triangle triangle in strap.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                int dry = triangle[corner], wet = triangle[(corner + 1) % 3];
                if (rises[dry].Height < 0)
                    (dry, wet) = (wet, dry);
                if (rises[dry].Height >= 0 && rises[wet].Height < 0 && Vector3.Dot(strap.Points[dry].Normal, rises[dry].Outward) > 0.2f)
                    shore.Add(Vector3.Lerp(strap.At(wet), strap.At(dry), rises[wet].Height / (rises[wet].Height - rises[dry].Height)));
            }
        }
        return [.. rises.Select((rise, i) =>
        {
            SurfacePoint point = strap.Points[i];
            (float nearest, float palest) = (1, 1);
            foreach (Vector3 place in shore)
            {
                Vector3 way = point.Position - place;
                float along = Vector3.Dot(way, point.Fibre), across = way.LengthSquared() - along * along;
                nearest = MathF.Min(nearest, along * along / (footing * footing) + across / (slope * slope));
                palest = MathF.Min(palest, along * along / (footing * footing) + across / (FootingAcross * FootingAcross));
            }
            return (rise.Height, rise.Outward, rise.Height < 0 ? 1 : Numbers.Ease(1, 0, MathF.Sqrt(nearest)), rise.Height < 0 ? 1 : Numbers.Ease(1, 0, MathF.Sqrt(palest)));
        })];
    }

    /// <summary>A cord has few points between its ends, and would grow longer.</summary>
    private static void KeepLength(Surface surface, Vector3[] drawn)
    {
        Vector3 start = drawn.MaxBy(place => Vector3.DistanceSquared(place, drawn[0]));
        Vector3 course = (drawn.MaxBy(place => Vector3.DistanceSquared(place, start)) - start).Unit();
        (float from, float to) = (drawn.Min(place => Vector3.Dot(place, course)), drawn.Max(place => Vector3.Dot(place, course)));
        (float first, float last) = (surface.Points.Min(point => Vector3.Dot(point.Position, course)), surface.Points.Max(point => Vector3.Dot(point.Position, course)));
        foreach (ref SurfacePoint point in surface.PointSpan)
        {
            float station = Vector3.Dot(point.Position, course);
            point.Position += course * (float.Lerp(from, to, (station - first) / (last - first)) - station);
        }
    }
}
