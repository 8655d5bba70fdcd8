namespace Authoring.Landmarks;

/// <summary>
/// Where a landmark's border grazes an uneven bone, it cuts off specks that lie beside the landmark and still have its name. Each goes to
/// the landmark around it.
/// </summary>
public static class Specks
{
    /// <summary>A speck is smaller than this share of its landmark's largest piece, and than so many square millimetres.</summary>
    private const float MostShare = 0.02f, MostArea = 40 * WorldFrame.UnitsPerMillimetre * WorldFrame.UnitsPerMillimetre;

    /// <param name="mesh">Cut into the parcels of <see cref="Rainbow"/>.</param>
    public static Mesh Without(Mesh mesh)
    {
        PackedVertex[] vertices = mesh.Vertices.ToArray();
        int[][] faces = [.. mesh.Triangles.ToArray().Chunk(3)];
        int ParcelOf(int[] face) => Rainbow.ParcelAt(vertices[face[0]].Uv);

        // Points along a crease are doubled, and count as one by their place.
        ILookup<Vector3, int[]> touching = faces.SelectMany(face => face, (face, corner) => (face, vertices[corner].Position))
            .ToLookup(pair => pair.Position, pair => pair.face);
        IEnumerable<int[]> Around(int[] face) => face.SelectMany(corner => touching[vertices[corner].Position]);

        var sites = new Dictionary<(Vector3 Place, int Parcel), int>();
        int SiteOf(int corner) => (vertices[corner].Position, Rainbow.ParcelAt(vertices[corner].Uv)) is var site && sites.TryAdd(site, corner) ? corner : sites[site];
        var links = new Links(vertices.Length);
        foreach (int[] face in faces)
        {
            links.Join(SiteOf(face[0]), SiteOf(face[1]));
            links.Join(SiteOf(face[0]), SiteOf(face[2]));
        }

        float AreaOf(int[] face) => Vector3.Cross(
            vertices[face[1]].Position - vertices[face[0]].Position, vertices[face[2]].Position - vertices[face[0]].Position).Length() / 2;
        var pieces = faces.GroupBy(face => links.PieceOf(SiteOf(face[0]))).Select(piece => (Faces: piece.ToList(), Area: piece.Sum(AreaOf))).ToList();
        var largest = pieces.GroupBy(piece => ParcelOf(piece.Faces[0]))
            .ToDictionary(same => same.Key, same => same.Max(piece => piece.Area));
        foreach (var speck in pieces.Where(piece => piece.Area < MathF.Min(MostArea, MostShare * largest[ParcelOf(piece.Faces[0])]))
            .OrderBy(piece => piece.Area).ToList())
        {
            int own = ParcelOf(speck.Faces[0]);
            var others = speck.Faces.SelectMany(Around).Select(ParcelOf).Where(parcel => parcel != own).CountBy(parcel => parcel).ToList();
            if (others.Count == 0)
                continue;
            Vector2 uv = Rainbow.UvOf(others.MaxBy(other => other.Value).Key);
            foreach (int corner in speck.Faces.SelectMany(face => face).Distinct())
                vertices[corner] = new PackedVertex(vertices[corner], uv);
        }
        return new Mesh(mesh, vertices);
    }
}
