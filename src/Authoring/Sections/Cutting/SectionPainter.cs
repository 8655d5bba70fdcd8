namespace Authoring.Sections;

/// <summary>
/// A way to scan: how much of each of a matter's signals it takes, the window that spreads them over the greys, and its grain.
/// </summary>
public sealed record Scan(string Name, Vector4 Takes, float Black, float White, float Grain)
{
    public static readonly Scan[] All =
    [
        new("ct", new(1, 0, 0, 0), -160, 240, 8) { Knee = 0.68f },
        new("ct contrast", new(1, 1, 0, 0), -165, 275, 9) { Knee = 0.68f },
        new("ct lung", new(1, 0, 0, 0), -1120, 130, 20),
        new("ct bone", new(1, 0, 0, 0), -520, 1150, 17),
        new("t1", new(0, 0, 1, 0), 0, 1, 0.016f),
        new("t2", new(0, 0, 0, 1), 0, 1, 0.018f),
    ];

    /// <summary>From this share of the window on the greys rise ever more slowly, so that marrow is not as white as its shell.</summary>
    public float Knee { get; init; } = 1;

    public bool IsMri => Takes.X == 0;

    public float ShareOfWindow(float value)
    {
        float share = (value - Black) / (White - Black), over = share - Knee;
        return over > 0 ? float.Lerp(Knee, 1, over / (over + 1 - Knee)) : share;
    }
}

/// <summary>Paints the two looks of a section.</summary>
public sealed class SectionPainter(SectionMap map)
{
    /// <summary>Air, and in the same colour all around the body.</summary>
    private const float AirHu = -1000;

    private readonly float[] shares = Masks.Each(pixel => map.Matter[pixel].ShareAt(map.MillimetresAt(pixel)));

    public Picture Scanned(Scan scan)
    {
        float[] signal = Masks.Blurred(Masks.Each(pixel => Vector4.Dot(scan.Takes,
            Vector4.Lerp(map.Matter[pixel].Signals, map.Matter[pixel].Second.Signals, shares[pixel]))), scan.IsMri ? 1.35f : 1.15f);
        float[] grain = Masks.Blurred(Masks.Each(pixel => 12 * (Noise.White(pixel, 21) - 0.5f)), 0.95f);
        return Painted(pixel =>
        {
            float value = signal[pixel] + scan.Grain * grain[pixel];

            // The coils of a magnet do not see all places alike, and its noise is never negative.
            if (scan.IsMri)
                return new Vector3(MathF.Abs(value) * (1 + 0.07f * Noise.Smooth(Masks.PlaceOf(pixel) / 310)));

            // A little room under the window keeps the lungs from being quite as black as air.
            const float Toe = 0.11f;
            return new Vector3(value < scan.Black
                ? Toe * (value - AirHu) / (scan.Black - AirHu)
                : float.Lerp(scan.Black > AirHu ? Toe : 0, 1, scan.ShareOfWindow(value)));
        });
    }

    public Picture Cadaver()
    {
        Vector3[] colors = Masks.Each(pixel =>
        {
            Vector3 color = Vector3.Lerp(map.Matter[pixel].Color, map.Matter[pixel].Second.Color, shares[pixel]);
            if (!map.Inside[pixel]) return color;
            Vector2 place = map.MillimetresAt(pixel);
            float own = map.Owner[pixel] is { } owner ? Noise.White(owner.Organ, 31) - 0.5f : 0;
            float light = 1 + (map.Is(pixel, Treatment.Muscle) ? 0.2f : 0.04f) * own + 0.06f * Noise.Smooth(place / 0.8f)
                + 0.035f * Noise.Smooth(place / 3.3f) + 0.04f * Noise.Smooth(place / 17);

            // Blood has seeped into the clefts.
            return color * light * Vector3.Lerp(new Vector3(0.86f, 0.76f, 0.74f), Vector3.One,
                Numbers.Ease(0, map.Pixels(1.3f), map.Depth[pixel]));
        });
        float[][] channels =
            [.. Enumerable.Range(0, 3).Select(channel => Masks.Blurred(Array.ConvertAll(colors, color => color[channel]), 0.7f))];
        return Painted(pixel => new Vector3(channels[0][pixel], channels[1][pixel], channels[2][pixel]));
    }

    private static Picture Painted(Func<int, Vector3> colorAt)
    {
        var picture = new Picture(Masks.Side, Masks.Side);
        for (int pixel = 0; pixel < Masks.Count; pixel++)
            picture[pixel % Masks.Side, pixel / Masks.Side] =
                new Color(new Vector4(Vector3.Clamp(colorAt(pixel), default, Vector3.One), 1));
        return picture;
    }
}
