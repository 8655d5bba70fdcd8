namespace Authoring.Models;

/// <summary>
/// Makes the mesh that is drawn of a muscle from near. Where its fibres come to their end on a bone, they turn to sinew one by one and thin
/// out onto it, so that no blunt end lies beside the bone. Flesh and tendon reach into one another, which takes more points at their border.
/// </summary>
/// <param name="skeleton">The bones and cartilages.</param>
public sealed class NearMuscles(BodyTables tables, Shaper shaper, Shading shading, Bedding skeleton, BuildCache cache)
{
    /// <summary>In millimetres, and as a share of the muscle's size: how far from their end fibres are sinew.</summary>
    private const float LongestFooting = 5.5f, FootingShare = 0.13f;

    /// <summary>In millimetres: how far a bone is looked for.</summary>
    private const float Reach = 4;

    /// <summary>In millimetres, and as a share of the muscle's size: how long an edge may be at its ends and where it turns to tendon.</summary>
    private const float ShortestEdge = 1.2f, LongestEdge = 5, EdgeShare = 0.02f;

    /// <summary>How pale the fibres become, and how much of their height over the bone they lose.</summary>
    private const float Paleness = 0.72f, Thinning = 0.6f;

    /// <summary>In millimetres, and as a share of its size: how far a face may lie from its curve.</summary>
    private const float CoarsestFault = 0.16f, FaultBySize = 1 / 1300f;

    private const int Refinings = 3, Evenings = 4, Steps = 6;

    /// <summary>What holds less is free.</summary>
    private const float Least = 0.05f;

    /// <summary>Null for any other leaf, and for a muscle that is drawn anew for the view from near.</summary>
    public byte[]? Of(Shape shaded)
    {
        if (shaded.Part.Tissue != "muscle" || shaded.IsOpen || tables.Works.Has(shaded.Part.OriginalId + NearMeshes.OfNear))
            return null;
        (string bedKey, Func<Bed> bed) = skeleton.BedOf(shaded, Reach);
        return cache.Get($"{shaded.Part.Id} {shaded.Key} on {bedKey}", () =>
        {
            Shape? fine = shaper.FineCastOf(shaded.Part);
            if (fine is not null && shading.WholeOf(fine) is not null)
                fine = shading.Of(fine, fromNear: true);
            Surface muscle = Surface.Join([(fine ?? shaded).Surface]);
            if (fine is not null && shading.WholeOf(fine) is null)
                NearMeshes.TakeShadows(muscle, shaded.Surface);
            RunOut(muscle, bed());
            float fault = MathF.Min(CoarsestFault, shaded.Extent.Size.Length() * FaultBySize);
            return MeshPack.Entry(NearMeshes.Rounded(shaded with { Surface = muscle }, fault, tables.FibresOf(shaded.Part)));
        });
    }

    private static void RunOut(Surface muscle, Bed bones)
    {
        var own = new Bed([new RayTree(muscle)]);
        float size = muscle.Extent().Size.Length(), footing = MathF.Min(LongestFooting, FootingShare * size);
        List<float> known = [];
        float[] holds = HoldsOf(muscle, known, own, bones, footing);
        for (int round = 0; round < Refinings; round++)
        {
            Refine(muscle, holds, Math.Clamp(EdgeShare * size, ShortestEdge, LongestEdge));
            holds = HoldsOf(muscle, known, own, bones, footing);
        }

        (int[] sites, int[][] around) = NearLigaments.Neighbours(muscle);
        float[] tendons = [.. muscle.Points.Select(point => point.Tendon)];
        for (int round = 0; round < Evenings; round++)
            (holds, tendons) = (Evened(holds, around), Evened(tendons, around));
        Vector3[] drops = [.. muscle.Points.Select((point, i) => bones.Under(point.Position, Reach) is { Height: > 0 } under
            ? under.Outward.Across(point.Fibre) * (under.Height * Thinning * holds[i] * holds[i]) : default)];
        for (int i = 0; i < holds.Length; i++)
        {
            ref SurfacePoint point = ref muscle.PointSpan[i];
            point.Tendon = MathF.Max(tendons[sites[i]], Paleness * holds[sites[i]]);
            point.Position -= drops[sites[i]];
        }
        foreach ((int i, Vector3 normal) in muscle.FacetNormals().Index())
            muscle.PointSpan[i].Normal = Vector3.Lerp(muscle.PointSpan[i].Normal, normal, holds[sites[i]]).Unit();
    }

    private static float[] Evened(float[] values, int[][] around) =>
        [.. values.Select((value, i) => around[i].Length == 0 ? value : (value + around[i].Average(other => values[other])) / 2)];

    /// <summary>Points in one place have the same hold, or the two sides of an edge would part.</summary>
    /// <param name="known">The hold of each point by itself, as far as it was asked for before. Refining only adds points.</param>
    private static float[] HoldsOf(Surface muscle, List<float> known, Bed own, Bed bones, float footing)
    {
        known.AddRange(muscle.Points.Skip(known.Count).Select(point => Hold(point, own, bones, footing)).ToArray());
        int[] sites = muscle.Sites();
        float[] holds = new float[sites.Length];
        foreach ((int i, float hold) in known.Index())
            holds[sites[i]] = MathF.Max(holds[sites[i]], hold);
        return Array.ConvertAll(sites, site => holds[site]);
    }

    /// <summary>1 where a fibre ends on a bone, and 0 where it runs on for the length of a footing.</summary>
    private static float Hold(SurfacePoint point, Bed own, Bed bones, float footing)
    {
        Vector3 fibre = point.Fibre.Across(point.Normal).Unit();
        float hold = 0;
        foreach (Vector3 way in new[] { fibre, -fibre })
        {
            for (int i = 1; i <= Steps; i++)
            {
                Vector3 place = point.Position - point.Normal * 0.3f + way * (footing * i / Steps);
                if (own.Under(place, Reach) is { Height: < 0.55f })
                    continue;
                float height = bones.Under(place, Reach)?.Height ?? Reach;
                hold = MathF.Max(hold, (1 - (i - 1f) / Steps) * Numbers.Ease(1.9f, 0.7f, height));
                break;
            }
        }
        return hold;
    }

    /// <summary>
    /// Halves the long edges about the ends; the new points lie on the curve that the normals promise. Points in one place share a normal here, so
    /// that the two sides of a crease stay together.
    /// </summary>
    private static void Refine(Surface muscle, float[] holds, float longest)
    {
        int[] sites = muscle.Sites();
        Vector3[] normals = new Vector3[sites.Length];
        foreach ((int i, int site) in sites.Index())
            normals[site] += muscle.Points[i].Normal;
        normals = Array.ConvertAll(sites, site => normals[site].Unit());
        var splitter = new EdgeSplitter(muscle);
        foreach (Triangle triangle in muscle.Triangles)
        {
            for (int corner = 0; corner < 3; corner++)
            {
                (int from, int to) = (triangle[corner], triangle[(corner + 1) % 3]);
                Vector3 edge = muscle.At(to) - muscle.At(from);
                bool isBorder = MathF.Abs(muscle.Points[sites[from]].Tendon - muscle.Points[sites[to]].Tendon) > Least;
                if (!isBorder && MathF.Max(holds[from], holds[to]) < Least || edge.Length() < longest)
                    continue;
                int before = muscle.Points.Count;
                splitter.Mark(from, to, 0.5f);
                if (muscle.Points.Count > before)
                    muscle.PointSpan[before].Position += (Vector3.Dot(edge, normals[to]) * normals[to] - Vector3.Dot(edge, normals[from]) * normals[from]) / 8;
            }
        }
        splitter.Split();
    }
}
