namespace Authoring.Models;

/// <summary>Sets what is sculpted of a region of a skin for near eyes alone, the folds around the nails, onto the mesh of that region.</summary>
public sealed class NearSkins(BodyTables tables, BuildCache cache)
{
    /// <summary>In millimetres.</summary>
    private const float Cell = 0.2f;

    /// <summary>In millimetres: as for every region of a skin, which must agree along their borders.</summary>
    private const float Fault = 0.08f;

    private const int TrianglesOfAdded = 14000;

    /// <summary>In millimetres: what lies deeper in the skin is not seen, and would show through it once it is faded.</summary>
    private const float Buried = 0.12f, Reach = 4;

    /// <summary>As an entry of a <see cref="MeshPack"/>. Null where nothing is added to the leaf, or it is no region of a skin.</summary>
    public byte[]? Of(Shape shaded)
    {
        string name = shaded.Part.Id + NearMeshes.OfNear;
        if (!shaded.IsOpen || !tables.Works.Has(name))
            return null;
        return cache.Get($"{shaded.Part.Id} {shaded.Key}{tables.Works.TextOf(name)}", () =>
        {
            Bounds region = shaded.Extent.Grown(1), room = tables.Works[name].WholeExtent.Grown(2 * Cell);
            var limits = new Bounds(Vector3.Max(region.Min, room.Min), Vector3.Min(region.Max, room.Max));
            var recipe = new ShapeRecipe("", limits, Cell, TrianglesOfAdded, "", null) { Work = new WorkText(tables.Works, name), FineTriangles = TrianglesOfAdded };
            Surface added = recipe.Finest().Build();
            added = Openness.Apply(added, Openness.Measure(added, new RayTree(added), null, evenOut: true));
            NearMeshes.TakeShadows(added, shaded.Surface);
            var skin = new RayTree(shaded.Surface);
            bool[] seen = [.. added.Points.Select(point => skin.Nearest(point.Position, Reach)?.Height > -Buried)];
            added = added.Subset(added.Triangles.Where(triangle => seen[triangle.A] || seen[triangle.B] || seen[triangle.C]));
            Surface whole = Surface.Join([shaded.Surface, added]);
            return MeshPack.Entry(NearMeshes.Rounded(shaded with { Surface = whole }, Fault, tables.FibresOf(shaded.Part)));
        });
    }
}
