using System.Runtime.CompilerServices;

namespace Engine.Rendering;

/// <summary>
/// Lights a white ball of a look in a studio that travels with the camera: a key light from above left, a cool fill
/// from the right, a warm bounce from below. A surface then finds its light by its normal alone, in one look-up.
/// </summary>
internal static class Matcap
{
    public const int Size = 128;

    /// <summary>The light that a full texel stands for: a little more than white, so that lit sides can glow.</summary>
    public const float Range = 1.25f;

    private static readonly Vector3 Key = Vector3.Normalize(new Vector3(-0.50f, 0.62f, 0.62f));
    private static readonly Vector3 Fill = Vector3.Normalize(new Vector3(0.85f, 0.10f, 0.30f));
    private static readonly Vector3 Bounce = Vector3.Normalize(new Vector3(0.10f, -0.90f, 0.25f));
    private static readonly Vector3 KeyMirror = Vector3.Normalize(Key + Vector3.UnitZ);
    private static readonly Vector3 FillMirror = Vector3.Normalize(Fill + Vector3.UnitZ * 0.55f);

    /// <summary>Texels from the bottom row up: scattered light in red, green and blue, highlights in alpha.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static uint[] Bake(Look look)
    {
        var texels = new uint[Size * Size];
        for (int i = 0; i < texels.Length; i++)
        {
            Vector2 flat = new Vector2(i % Size + 0.5f, i / Size + 0.5f) * (2f / Size) - Vector2.One;
            Vector3 normal = Vector3.Normalize(new Vector3(flat, MathF.Sqrt(MathF.Max(0, 1 - flat.LengthSquared()))));
            Vector3 light = Scattered(look, normal) / Range;
            texels[i] = GlTexture.Texel(new Color(new Vector4(light, Mirrored(look, normal))));
        }
        return texels;
    }

    private static Vector3 Scattered(Look look, Vector3 normal)
    {
        float wrap = 0.15f + look.Softness * 0.6f;
        float key = MathF.Max(0, (Vector3.Dot(normal, Key) + wrap) / (1 + wrap));
        key = float.Lerp(key, key * key * (3 - 2 * key), 0.5f);
        Vector3 shade = look.Shade.Rgb;

        Vector3 light = Vector3.Lerp(shade * 0.82f, new Vector3(1.09f, 1.08f, 1.06f), key);
        light += new Vector3(0.13f, 0.15f, 0.18f) * Facing(normal, Fill) * (1 - key);
        light += new Vector3(0.10f, 0.07f, 0.05f) * Facing(normal, Bounce) * (1 - key);

        // A darker rim draws the outline of each form, on a light background and against its neighbours.
        float rim = 1 - normal.Z;
        return light * Vector3.Lerp(Vector3.One, shade, 0.62f * rim * rim);
    }

    private static float Mirrored(Look look, Vector3 normal)
    {
        float tightness = 9 * MathF.Pow(16, look.Gloss);
        float key = 0.95f * Lobe(normal, KeyMirror, tightness) + 0.25f * Lobe(normal, KeyMirror, tightness / 6);
        return look.Shine * (key + 0.28f * Lobe(normal, FillMirror, tightness / 2));
    }

    private static float Facing(Vector3 normal, Vector3 light) => MathF.Max(0, Vector3.Dot(normal, light));

    private static float Lobe(Vector3 normal, Vector3 axis, float tightness) => MathF.Exp(tightness * (Vector3.Dot(normal, axis) - 1));
}
