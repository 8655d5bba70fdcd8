namespace Engine.Rendering.Gl;

/// <summary>Brings the finer meshes of what is seen from near into the buffers, and lets them go when too many have gathered.</summary>
internal sealed class NearPlaces(MeshStore meshes)
{
    /// <summary>A renderer is near where the picture is less than this many of its own units high.</summary>
    private const float NearHeight = 3.6f;

    private const int MostKept = 1_200_000;

    /// <summary>The slope from the line of sight up to which a thing is in the middle of the picture.</summary>
    private const float Middle = 0.02f;

    /// <summary>How much it counts against a thing that its own centre lies aside: a picture is framed round the centre of what it shows.</summary>
    private const float Unframed = 0.4f;

    private readonly List<(float Rank, int Index)> candidates = [];
    private readonly Dictionary<string, Sheet> sheets = [];
    private readonly HashSet<Renderer> kept = [], wanted = [];

    /// <summary>
    /// Chooses among what the list has in view, first what would look most angular. With a budget that would leave some out, a picture that
    /// moves gets none.
    /// </summary>
    public void Choose(DrawList list, DrawQuality quality)
    {
        candidates.Clear();
        wanted.Clear();
        int triangles = Gather(list, list.Solid) + Gather(list, list.Glass);
        if (triangles > quality.NearTriangles && quality.IsHurried)
            return;

        GatherSheets(list);
        candidates.Sort();
        int left = quality.NearTriangles;
        foreach ((_, int index) in candidates)
        {
            Renderer renderer = list[index].Renderer;
            string? sheet = SheetOf(renderer);
            int needed = sheet is null ? renderer.NearTriangles : sheets[sheet].Triangles;
            if (needed > left)
                continue;
            left -= needed;
            wanted.Add(renderer);
            // Its other pieces have their room now.
            if (sheet is not null)
                sheets[sheet] = default;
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
            Bounds seen = item.Mesh.Bounds.Transformed(item.World * list.Viewpoint.View);
            if (2 * seen.Min.Z / list.Viewpoint.Lens.Y > NearHeight || item.Renderer.NearTriangles == 0)
                continue;
            candidates.Add((-Angularity(seen, item.Mesh.TriangleCount), index));
            triangles += item.Renderer.NearTriangles;
        }
        return triangles;
    }

    /// <summary>How large the faces of the coarse mesh look. Those in the middle of the picture, where the eye rests, count most.</summary>
    private static float Angularity(Bounds seen, int triangles)
    {
        (Vector3 center, Vector3 reach) = (seen.Center, seen.Size / 2);
        float distance = MathF.Max(center.Length(), 1e-3f);
        var aside = new Vector2(MathF.Max(0, MathF.Abs(center.X) - reach.X), MathF.Max(0, MathF.Abs(center.Y) - reach.Y));
        float face = seen.Size.Length() / MathF.Sqrt(triangles);
        return face / (distance * (Middle * distance + aside.Length() + Unframed * new Vector2(center.X, center.Y).Length()));
    }

    /// <summary>The pieces of an open sheet, such as a skin, are chosen together or not at all: a gap would show where a fine one meets a coarse one.</summary>
    private void GatherSheets(DrawList list)
    {
        sheets.Clear();
        foreach ((float rank, int index) in candidates)
        {
            Renderer renderer = list[index].Renderer;
            if (SheetOf(renderer) is not { } sheet)
                continue;
            Sheet soFar = sheets.GetValueOrDefault(sheet);
            sheets[sheet] = new(MathF.Min(rank, soFar.Rank), soFar.Triangles + renderer.NearTriangles);
        }
        for (int i = 0; i < candidates.Count; i++)
            if (SheetOf(list[candidates[i].Index].Renderer) is { } sheet)
                candidates[i] = (sheets[sheet].Rank, candidates[i].Index);
    }

    private static string? SheetOf(Renderer renderer) => renderer.TwoSided ? renderer.Whole : null;

    private void MakeRoom()
    {
        kept.RemoveWhere(static renderer => renderer.NearPlace is null);
        if (wanted.IsSubsetOf(kept) || kept.Union(wanted).Sum(renderer => renderer.NearTriangles) <= MostKept)
            return;
        foreach (Renderer renderer in kept.Except(wanted))
            renderer.DropNear();
    }

    /// <param name="Rank">That of its first piece.</param>
    /// <param name="Triangles">Of all its pieces in view; 0 once they have their room.</param>
    private readonly record struct Sheet(float Rank, int Triangles);
}
