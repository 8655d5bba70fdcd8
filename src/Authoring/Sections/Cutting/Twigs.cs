namespace Authoring.Sections;

/// <summary>The small vessels of lung and liver: dots where they cross the plane, forked streaks where they run in it.</summary>
internal static class Twigs
{
    private const float FaintMm = 0.62f;

    public static void Scatter(SectionMap map)
    {
        Matter blood = map.Table["blood"];
        bool[] served = Masks.Each(pixel => map.Matter[pixel].Twigs > 0);
        float[] depth = Masks.DistanceTo(Masks.Inverse(Masks.WithoutHoles(Masks.Closed(served, map.Pixels(2)))));
        float perPixel = 1 / (map.Pixels(10) * map.Pixels(10));
        Vector2 middle = new(Masks.Side / 2f);
        foreach (int start in Masks.Where(pixel => Noise.White(pixel, 100 + map.Seed) < map.Matter[pixel].Twigs * perPixel))
        {
            // They fan out from the root, which lies a little beside the middle of the body, and thin out toward the surface.
            Vector2 place = Masks.PlaceOf(start), root = middle + new Vector2(MathF.CopySign(map.Pixels(28), place.X - middle.X), 0);
            float calibre =
                Numbers.Ease(0, 34, depth[start] / map.Pixels(1)) * Numbers.Ease(150, 30, Vector2.Distance(place, root) / map.Pixels(1));
            float radius = 0.26f + 1.5f * calibre * MathF.Pow(Noise.White(start, 12), 4);
            float length = Noise.White(start, 13) < 0.72f ? 1.2f * radius : 9 * radius * Noise.White(start, 14) + 2;
            float angle = MathF.Atan2(place.Y - root.Y, place.X - root.X) + Noise.White(start, 15) - 0.5f;

            // The finest fill only a part of the scan's thickness, and are as faint as the pattern of their organ.
            Matter twig = radius < FaintMm ? map.Matter[start].Second : blood;
            foreach (int pixel in Branch(place, angle, map.Pixels(length), map.Pixels(radius), start).Where(pixel => served[pixel]))
                map.Matter[pixel] = twig;
        }
    }

    private static IEnumerable<int> Branch(Vector2 from, float angle, float length, float radius, int seed)
    {
        Vector2 to = from + length * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
        IEnumerable<int> Fork(int side) =>
            Branch(to, angle + side * (0.15f + 0.45f * Noise.White(seed, side)), length * (0.4f + 0.5f * Noise.White(side, seed)),
                0.62f * radius, 3 * seed + side);
        IEnumerable<int> own = Masks.Stroke(from, to, radius);
        return length > 5 * radius && radius > 0.9f ? own.Concat(Fork(-1)).Concat(Fork(1)) : own;
    }
}
