namespace Authoring.Models;

/// <summary>Makes the finer mesh that is drawn of a leaf from near: what is sculpted is cast again with more triangles, and all is rounded.</summary>
public sealed class NearMeshes(BodyTables tables, NearCasts casts, Shading shading, Forks forks, BuildCache cache)
{
    /// <summary>In millimetres: how far a face may lie from its curve, in the smallest and in the largest leaves.</summary>
    private const float FinestFault = 0.002f, CoarsestFault = 0.16f;

    /// <summary>The fault as a share of the leaf's size: about half a pixel when it fills the screen.</summary>
    private const float FaultBySize = 1 / 1300f;

    /// <summary>In millimetres: what is smaller is seen alone or not at all, and its mesh costs little. Half the fault is left in it.</summary>
    private const float Small = 60;

    /// <summary>In millimetres. Less than what lies between the skin and all that is tucked under it.</summary>
    private const float LargestBulge = 0.6f;

    /// <summary>In millimetres: how far the coarse mesh is looked for, whose points know the shadows of the neighbours.</summary>
    private const float ShadowReach = 4;

    /// <summary>What the name of a work ends in that is a leaf's shape from near alone.</summary>
    public const string OfNear = "_near";

    public static Mesh Rounded(Shape shape, float fault, FibrePlan? fibres = null, Streaks? streaks = null) =>
        Rounding.Of(streaks is null ? WorldFrame.ToMesh(shape, fibres) : WorldFrame.ToMesh(shape.Part.Id, shape.Surface, unrolled: (place, _) => streaks.At(place)), fault * WorldFrame.UnitsPerMillimetre, LargestBulge * WorldFrame.UnitsPerMillimetre);

    /// <summary>As an entry of a <see cref="MeshPack"/>, since there are too many to be decoded in every build.</summary>
    public byte[] Of(Shape shaded) => cache.Get($"{shaded.Part.Id} {shaded.Key}{tables.Works.TextOf(shaded.Part.OriginalId + OfNear)}{forks.KeyOf(shaded.Part)}", () =>
    {
        // Regions of a skin must agree along their borders.
        float size = shaded.Extent.Size.Length();
        float fault = shaded.IsOpen ? CoarsestFault / 2 : Math.Clamp(size * FaultBySize * Math.Clamp(size / Small, 0.5f, 1), FinestFault, CoarsestFault);
        Shape? fine = casts.Of(shaded.Part);
        if (fine is not null && shading.WholeOf(fine) is not null)
            fine = shading.Of(fine, fromNear: true);
        else if (fine is not null)
            TakeShadows(fine.Surface, shaded.Surface);
        if (fine is not null)
            fine = fine with { Surface = forks.Round(shaded.Part, fine.Surface) };
        return MeshPack.Entry(Rounded(fine ?? shaded, fault, tables.FibresOf(shaded.Part), fine is null ? null : Streaks.Of(tables, shaded.Part)));
    });

    public static void TakeShadows(Surface fine, Surface coarse)
    {
        var tree = new RayTree(coarse);
        foreach (ref SurfacePoint point in fine.PointSpan)
        {
            if (tree.Nearest(point.Position, ShadowReach) is not { Facet: var facet })
                continue;

            // A coarse mesh smears the shadow of a pit over its surroundings, so the fine one's own has the larger say.
            point.Shadow = MathF.Max(point.Shadow, (point.Shadow + 2 * coarse.FaceAt(facet, point.Position).Shadow) / 3);
        }
    }
}
