namespace Engine.Rendering.Gl;

/// <summary>Brings the finer meshes of what is seen from near into the buffers, and lets them go when too many have gathered.</summary>
internal sealed class NearPlaces(MeshStore meshes)
{
    /// <summary>A renderer is near where the picture is less than this many of its own units high.</summary>
    private const float NearHeight = 3.6f;

    private const int MostKept = 1_200_000;

    private readonly List<(float Distance, int Index)> candidates = [];
    private readonly HashSet<Renderer> kept = [], wanted = [];

    /// <summary>
    /// Chooses, nearest first, among what the list has in view. With a budget that would leave some out, a picture that moves gets none.
    /// </summary>
    public void Choose(DrawList list, DrawQuality quality)
    {
        candidates.Clear();
        wanted.Clear();
        int triangles = Gather(list, list.Solid) + Gather(list, list.Glass);
        if (triangles > quality.NearTriangles && quality.IsHurried)
            return;

        candidates.Sort();
        int left = quality.NearTriangles;
        foreach ((_, int index) in candidates)
        {
            left -= list[index].Renderer.NearTriangles;
            if (left < 0)
                break;
            wanted.Add(list[index].Renderer);
        }
        MakeRoom();
    }

    /// <summary>Null for a renderer that was not chosen.</summary>
    public MeshPlace? PlaceOf(Renderer renderer)
    {
        if (!wanted.Contains(renderer))
            return null;
        if (renderer.NearPlace?.Store != meshes && renderer.TakeNear() is { } mesh)
            renderer.NearPlace = meshes.Add(renderer, mesh);
        kept.Add(renderer);
        return renderer.NearPlace;
    }

    private int Gather(DrawList list, ReadOnlySpan<int> order)
    {
        int triangles = 0;
        foreach (int index in order)
        {
            ref readonly DrawItem item = ref list[index];
            if (item.Renderer.Near is null)
                continue;
            float distance = item.Mesh.Bounds.Transformed(item.World * list.Viewpoint.View).Min.Z;
            if (2 * distance / list.Viewpoint.Lens.Y > NearHeight || item.Renderer.NearTriangles == 0)
                continue;
            candidates.Add((distance, index));
            triangles += item.Renderer.NearTriangles;
        }
        return triangles;
    }

    private void MakeRoom()
    {
        kept.RemoveWhere(static renderer => renderer.NearPlace is null);
        if (wanted.IsSubsetOf(kept) || kept.Union(wanted).Sum(renderer => renderer.NearTriangles) <= MostKept)
            return;
        foreach (Renderer renderer in kept.Except(wanted))
            renderer.DropNear();
    }
}
