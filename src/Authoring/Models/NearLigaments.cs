namespace Authoring.Models;

/// <summary>
/// Makes the mesh that is drawn from near of a ligament that is laid on bones. The corners of its ends reach round the edges of the bone and
/// would look like curled paper; here it becomes a supple strap with round rims.
/// </summary>
public sealed class NearLigaments(BodyTables tables, Shaper shaper, BuildCache cache)
{
    /// <summary>How far a point goes toward the middle of its neighbours, and back again, so that the whole doesn't shrink (Taubin's smoothing).</summary>
    private const float Forth = 0.5f, Back = -0.52f;

    private const int Rounds = 110;

    /// <summary>As a share of its size: how far a face may lie from its curve.</summary>
    private const float Fault = 1 / 2500f;

    /// <summary>In millimetres, and as a share of its size: by how much it swells.</summary>
    private const float MostSwelling = 0.3f, SwellingShare = 0.008f;

    /// <summary>Null for any other leaf, also for a ligament that is drawn as a cord.</summary>
    public byte[]? Of(Shape shaded)
    {
        string paths = tables.PathsOf(shaded.Part.OriginalId);
        if (shaded.Part.Tissue != "ligament" || paths.Contains("tube ") || !(paths.Contains("band ") || paths.Contains("web ")))
            return null;
        return cache.Get($"{shaded.Part.Id} {shaded.Key}", () =>
        {
            if (shaper.FineCastOf(shaded.Part) is not { } fine)
                return [];
            Soften(fine.Surface);
            NearMeshes.TakeShadows(fine.Surface, shaded.Surface);
            return MeshPack.Entry(NearMeshes.Rounded(fine, Fault * shaded.Extent.Size.Length(), tables.FibresOf(shaded.Part)));
        }) is { Length: > 0 } entry ? entry : null;
    }

    private static void Soften(Surface surface)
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

        int[][] around = [.. neighbours.Select((set, i) => set.Where(other => other != i).ToArray())];
        Vector3[] places = [.. surface.Points.Select(point => point.Position)];
        for (int round = 0; round < 2 * Rounds; round++)
        {
            float step = round % 2 == 0 ? Forth : Back;
            places = [.. places.Select((place, i) => around[i].Length == 0 ? place
                : Vector3.Lerp(place, around[i].Aggregate(Vector3.Zero, (sum, other) => sum + places[other]) / around[i].Length, step))];
        }

        for (int i = 0; i < places.Length; i++)
            surface.PointSpan[i].Position = places[sites[i]];
        float swelling = MathF.Min(MostSwelling, SwellingShare * surface.Extent().Size.Length());
        Vector3[] normals = surface.FacetNormals();
        for (int i = 0; i < places.Length; i++)
        {
            surface.PointSpan[i].Normal = normals[i];
            surface.PointSpan[i].Position += normals[sites[i]] * swelling;
        }
    }
}
