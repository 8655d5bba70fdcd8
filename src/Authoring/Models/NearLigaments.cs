namespace Authoring.Models;

/// <summary>
/// Makes the mesh that is drawn of a ligament from near. The corners of a strap reach round the edges of its bones and would look like curled
/// paper, and the ends of a cord like the heads of drumsticks; here both become supple.
/// </summary>
public sealed class NearLigaments(BodyTables tables, Shaper shaper, BuildCache cache)
{
    /// <summary>How far a point goes toward the middle of its neighbours, and back again, so that the whole doesn't shrink (Taubin's smoothing).</summary>
    private const float Forth = 0.5f, Back = -0.52f;

    private const int Rounds = 110, RoundsOfCord = 200;

    /// <summary>As a share of its size: how far a face may lie from its curve.</summary>
    private const float Fault = 1 / 2500f;

    /// <summary>In millimetres, and as a share of its size: by how much a strap swells. A cord gets its girth back.</summary>
    private const float MostSwelling = 0.3f, SwellingShare = 0.008f;

    /// <summary>Null for any other leaf, also for a ligament that is sculpted or drawn as a sheet.</summary>
    public byte[]? Of(Shape shaded)
    {
        string paths = tables.PathsOf(shaded.Part.OriginalId);
        if (shaded.Part.Tissue != "ligament" || paths == "" || paths.Contains("sheet "))
            return null;
        return cache.Get($"{shaded.Part.Id} {shaded.Key}", () =>
        {
            if (shaper.FineCastOf(shaded.Part) is not { } fine)
                return [];
            Soften(fine.Surface, isCord: !(paths.Contains("band ") || paths.Contains("web ")));
            NearMeshes.TakeShadows(fine.Surface, shaded.Surface);
            return MeshPack.Entry(NearMeshes.Rounded(fine, Fault * shaded.Extent.Size.Length(), tables.FibresOf(shaded.Part)));
        }) is { Length: > 0 } entry ? entry : null;
    }

    private static void Soften(Surface surface, bool isCord)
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
