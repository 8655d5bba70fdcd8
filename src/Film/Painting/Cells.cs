/*
 * Draws blood cells and lining cells with the shared brush. Red cells are the costly ones: each
 * look is ray-marched once into an image, kept for the rest of the run, and then stamped at
 * whatever place, size and angle is asked for. The other cells are built from outlines and filled
 * anew at each call.
 */
using System.Collections.Concurrent;

namespace Film.Painting;

/// <summary>The cells that several drawings show.</summary>
internal static class Cells
{
    private const int Tilts = 40, Shades = 8;

    private static readonly Tissue Spent = Tissue.Of(0x6A5CC0, 0x2C2470, 0.6f);
    /// <summary>
    /// Frames are drawn in parallel, so several threads may ask at once. Two may then draw the same
    /// disc, but one image is kept and handed to both.
    /// </summary>
    private static readonly ConcurrentDictionary<(int Tilt, int Shade), SKImage> discs = [];

    /// <param name="tilt">Radians; at 0 it is seen from its face.</param>
    /// <param name="oxygen">From 1 to 0 it turns from the arteries' red to the veins' blue.</param>
    public static void RedCell(this Brush brush, Vector2 centre, float radius, float tilt, float angle, float alpha = 1, float oxygen = 1)
    {
        // Rounds the look to one of 40 tilts and 9 shades, so at most 360 discs are kept while
        // oxygen stays within 0 to 1. Half a turn suffices, since the disc looks the same from
        // behind: a tilt of π/2 is step 20 of 40.
        var look = ((int)(Wrap(tilt / PI) * Tilts) % Tilts, (int)Round(oxygen * Shades));
        brush.Stamp(discs.GetOrAdd(look, it => Disc(it.Tilt * PI / Tilts, Spent.Toward(Tissue.Artery, (float)it.Shade / Shades))),
            centre, radius, angle, alpha);
    }

    /// <summary>A white blood cell, which crawls as time passes.</summary>
    public static void WhiteCell(this Brush brush, Vector2 centre, Vector2 radii, int seed, float time,
        float alpha = 1, Tissue? body = null)
    {
        brush.Fill(Blob(centre, radii, seed, 0.13f, time, 12), body ?? Tissue.WhiteCell, Min(radii.X, radii.Y), alpha, shadow: 3);
        // The nucleus is a thick arc of 2.6 radians about the centre. Its direction depends on the
        // seed and not on the time, so it holds still while the outline crawls.
        float turn = Dice(seed, 3, 0, Tau), size = Min(radii.X, radii.Y);
        brush.Cord(Sampled(8, u => centre + 0.3f * radii * Toward(turn + 2.6f * u)), Tissue.Nucleus, 0.24f * size, alpha: 0.8f * alpha);
    }

    /// <summary>A row of lining cells, each with its nucleus, between two lines that run from 0 to 1.</summary>
    public static void Lining(this Brush brush, int count, Func<float, Vector2> foot, Func<float, Vector2> top, Func<float, Tissue> tissue)
    {
        for (int i = 0; i < count; i++)
        {
            float middle = (i + 0.5f) / count;
            // Maps a cell's own square, x from -0.5 to 0.5 and y from foot to top, onto the
            // lining. Neighbours meet exactly: of 4 cells, the second ends at 0.375 + 0.125 = 0.5,
            // where the third begins.
            Vector2 In(Vector2 place) => Mix(foot(middle + place.X / count), top(middle + place.X / count), place.Y);
            // The smaller of width and height, so that the rounding and the nucleus fit narrow and
            // flat cells alike.
            float size = Min(Vector2.Distance(In(At(-0.5f, 0.5f)), In(At(0.5f, 0.5f))), Vector2.Distance(foot(middle), top(middle)));
            Vector2[] cell = Points("-0.44,0.04 0,0 0.44,0.04 0.5,0.5 0.42,0.93 0,1.03 -0.42,0.93 -0.5,0.5").Closed(4).Moved(In);
            brush.Fill(cell, tissue(middle).Smooth, 0.3f * size);
            brush.Ball(In(At(0, 0.38f)), 0.21f * size, Tissue.Nucleus, 0.7f);
        }
    }

    /// <summary>A biconcave disc, drawn by marching each ray to its surface.</summary>
    private static SKImage Disc(float tilt, Tissue tissue)
    {
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitX, tilt);
        // Turns the point instead of the disc. Beyond 0.68 the surface is a round rim reaching to
        // 0.97, just inside the stamp; within, its half thickness sinks to 0.11, and both parts
        // give 0.29 where they meet. The factor 0.8 shortens the steps, as the upright gap
        // overstates the distance to a sloping surface.
        float Distance(Vector3 point)
        {
            point = Vector3.Transform(point, turn);
            float across = point.AsVector2().Length();
            return across > 0.68f
                ? At(across - 0.68f, point.Z).Length() - 0.29f
                : 0.8f * (Abs(point.Z) - Mix(0.11f, 0.29f, Ease(across, 0.05f, 0.68f)));
        }

        return Shading.Stamp(112, pixel =>
        {
            var point = new Vector3(pixel, 1);
            for (int step = 0; step < 40 && point.Z > -1; step++) point.Z -= Distance(point);
            // The ray has missed, so the pixel is clear.
            if (Distance(point) > 0.01f) return new(tissue.Shade, 0);
            // The differences along the three axes point straight out of the surface, which gives
            // the normal for the light.
            float Slope(Vector3 axis) => Distance(point + 0.02f * axis) - Distance(point - 0.02f * axis);
            var normal = Vector3.Normalize(new(Slope(Vector3.UnitX), Slope(Vector3.UnitY), Slope(Vector3.UnitZ)));
            float dimple = Mix(0.7f, 1, Ease(Vector3.Transform(point, turn).AsVector2().Length(), 0.1f, 0.6f));
            return new(tissue.Under(Tissue.Lighting(normal.AsVector2()) * dimple), 1);
        });
    }
}
