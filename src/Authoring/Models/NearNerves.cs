namespace Authoring.Models;

/// <summary>Makes the mesh that is drawn of a nerve from near, which passes into those that it comes from and goes on as.</summary>
public sealed class NearNerves(BodyTables tables, Shaper shaper, Forks forks, Borders borders, Welds welds, BuildCache cache)
{
    /// <summary>Null for any other leaf, and for what is sculpted, be it only from near.</summary>
    public byte[]? Of(Shape shaded)
    {
        BodyPart part = shaded.Part;
        if (part.Tissue != "nerve" || tables.PathsOf(part.OriginalId) == "" || tables.Works.Has(part.OriginalId) || tables.Works.Has(part.OriginalId + NearMeshes.OfNear))
            return null;
        return cache.Get($"{part.Id} {shaded.Key} {forks.KeyOf(part)}{borders.KeyOf(part)}{welds.KeyOf(part)}", () =>
        {
            List<Surface> pieces = (shaper.FineCastOf(part) ?? shaded).Surface.Pieces();
            pieces.ForEach(piece => NearMeshes.TakeShadows(piece, shaded.Surface));
            Surface nerve = welds.Weld(part, forks.Round(part, Surface.Join(pieces.Select(piece => borders.Meet(part, piece))), isAlone: false));
            return MeshPack.Entry(NearMeshes.Rounded(shaded with { Surface = nerve }, NearVessels.FaultOf(shaded), tables.FibresOf(part), Streaks.Of(tables, part)));
        });
    }
}
