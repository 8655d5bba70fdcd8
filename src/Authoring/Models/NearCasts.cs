namespace Authoring.Models;

/// <summary>The surfaces from which the meshes are made that are drawn from near.</summary>
public sealed class NearCasts(BodyTables tables, Shaper shaper, BuildCache cache)
{
    private const int FewestTriangles = 5000;

    /// <summary>Null for a leaf that has no finer cast than that from afar.</summary>
    public Shape? Of(BodyPart part) => CastAnew(part) ?? shaper.FineCastOf(part);

    /// <summary>Changes whenever something does by which the leaf differs from how it looks from afar.</summary>
    public string KeyOf(BodyPart part) => BuildCache.Hash(tables.Works.TextOf(part.OriginalId + NearMeshes.OfNear));

    /// <summary>What would cost too many triangles from afar, such as the folds of skin around a nail or the faces of joints. Null where there is nothing like that.</summary>
    private Shape? CastAnew(BodyPart part)
    {
        BodyPart original = tables.ById[part.OriginalId];
        string work = tables.Works.Has(original.Id + NearMeshes.OfNear) ? original.Id + NearMeshes.OfNear : original.Id;
        if (work == original.Id && !tables.Works.HasJoints(work))
            return null;
        ShapeRecipe drawn = ShapeRecipe.Of(original, tables, cache);
        ShapeRecipe recipe = drawn with
        {
            Work = new WorkText(tables.Works, work),
            FineTriangles = Math.Max(drawn.FineTriangles, FewestTriangles),
        };
        Shape cast = Shape.Cached(cache, original, $"near {recipe}", () =>
        {
            Surface surface = recipe.Finest().Build();
            return Openness.Apply(surface, Openness.Measure(surface, new RayTree(surface), null, evenOut: true));
        });
        return shaper.Tucked(part == original ? cast : cast.MirroredAs(part));
    }
}
