namespace Authoring.Sections;

/// <summary>
/// What the solid bones of the model lack: the cartilage of their joints, and a thick shell around the marrow of a shaft.
/// </summary>
internal static class Bones
{
    private const float CartilageMm = 2.2f, JointSpaceMm = 9, ShaftWallMm = 6, CanalMm = 4, NucleusShare = 0.68f;

    /// <summary>Where two bones of the limbs face one another closely, each gets a coat of cartilage, and fluid lies between.</summary>
    public static void LineJoints(SectionMap map)
    {
        // The two hip bones are of one make, but each has its own socket.
        static (int, bool) BoneOf(Piece piece) => (piece.Organ, piece.Cut.Leaf.Bounds.Center.X > 0);
        var bones = map.Pieces.Where(piece => piece.Rule.Treatment is Treatment.Joint or Treatment.Shaft).GroupBy(BoneOf)
            .Select(bone => (CoatAt: CoatsOf([.. bone]),
                Distance: Masks.DistanceTo(Masks.Each(pixel => map.Owner[pixel] is { } owner && BoneOf(owner) == bone.Key))))
            .ToArray();
        (Matter cartilage, Matter fluid) = (map.Table["joint_cartilage"], map.Table["fluid"]);
        for (int pixel = 0; pixel < Masks.Count && bones.Length > 1; pixel++)
        {
            if (!map.IsFree(pixel)) continue;
            (int nearest, float second) = (0, float.MaxValue);
            for (int i = 1; i < bones.Length; i++)
            {
                second = MathF.Min(second, MathF.Max(bones[i].Distance[pixel], bones[nearest].Distance[pixel]));
                if (bones[i].Distance[pixel] < bones[nearest].Distance[pixel]) nearest = i;
            }
            float own = bones[nearest].Distance[pixel] / map.Pixels(1), gap = own + second / map.Pixels(1);
            if (own < CartilageMm * Numbers.Ease(2.2f * JointSpaceMm, JointSpaceMm, gap) && own < 0.45f * gap)
                map.Give(pixel, bones[nearest].CoatAt(pixel), cartilage);
            else if (gap < 0.7f * JointSpaceMm)
                map.Matter[pixel] = map.Room[pixel] = fluid;
        }
    }

    public static void Harden(SectionMap map)
    {
        Matter marrow = map.Table["marrow"];
        float ShaftAt(int pixel)
        {
            Bounds box = map.Owner[pixel]!.Cut.Leaf.Bounds;
            return Numbers.Ease(0.42f, 0.1f, MathF.Abs(map.InWorld(pixel).Y - box.Center.Y) / box.Size.Y);
        }

        // The canal is round even where the bone has edges.
        float corner = map.Pixels(CanalMm);
        bool[] canal = Masks.Dilated(Masks.Each(pixel => map.Is(pixel, Treatment.Shaft)
            && map.Depth[pixel] > map.Pixels(ShaftWallMm) * ShaftAt(pixel) + corner), corner);
        foreach (int pixel in Masks.Where(pixel => map.Is(pixel, Treatment.Shaft)))
        {
            float shaft = ShaftAt(pixel);
            if (shaft > 0 && !canal[pixel]) map.Matter[pixel] = map.Owner[pixel]!.Rule.Rim!;
            else if (shaft > 0.5f + 0.3f * Noise.Smooth(map.MillimetresAt(pixel) / 3)) map.Matter[pixel] = marrow;
        }
    }

    /// <summary>A disc is jelly in its middle and tough fibres around that.</summary>
    public static void RingDiscs(SectionMap map)
    {
        foreach (int pixel in Masks.Where(pixel => map.Is(pixel, Treatment.Disc)))
        {
            Bounds box = map.Owner[pixel]!.Cut.Leaf.Bounds;
            Vector3 offset = 2 * (map.InWorld(pixel) - box.Center) / box.Size;
            if ((offset with { Y = 0 }).Length() > NucleusShare - 0.5f * Numbers.Ease(map.Pixels(2.6f), 0, map.Depth[pixel]))
                map.Matter[pixel] = map.Owner[pixel]!.Rule.Rim!;
        }
    }

    /// <summary>The woman's hip bone is three, of which the nearest has the coat.</summary>
    private static Func<int, Piece> CoatsOf(Piece[] bone)
    {
        Piece[] coats = Array.ConvertAll(bone, CoatOf);
        return coats.Length == 1 ? _ => coats[0] : SectionMap.NearestOfAll(coats, _ => true);
    }

    /// <summary>A tap on it names the bone, but the bone's hard shell lies beneath it.</summary>
    private static Piece CoatOf(Piece bone) =>
        new(bone.Cut, bone.Rule with { Rim = null, Treatment = Treatment.None }, int.MinValue + bone.Organ);
}
