namespace Film.Painting;

/// <summary>The small functions that movements are made of.</summary>
internal static class Easing
{
    /// <summary>0 at <paramref name="from"/>, 1 at <paramref name="to"/>, and level beyond them.</summary>
    public static float Share(float x, float from, float to) => Math.Clamp((x - from) / (to - from), 0, 1);

    /// <summary>The same without corners.</summary>
    public static float Ease(float x, float from = 0, float to = 1)
    {
        float share = Share(x, from, to);
        return share * share * (3 - 2 * share);
    }

    /// <summary>1 at <paramref name="middle"/>, and 0 from <paramref name="reach"/> to either side.</summary>
    public static float Bump(float x, float middle, float reach) => Ease(Abs(x - middle), reach, 0);

    /// <summary>1 over the middle of the way from 0 to 1: for what fades in and out again.</summary>
    public static float Visit(float share, float fade = 0.12f) => Ease(share, 0, fade) * Ease(share, 1, 1 - fade);

    public static float Mix(float from, float to, float share) => float.Lerp(from, to, share);

    public static Vector2 Mix(Vector2 from, Vector2 to, float share) => Vector2.Lerp(from, to, share);

    public static Vector2[] Mix(Vector2[] from, Vector2[] to, float share) => from.Length == to.Length
        ? [.. from.Select((point, i) => Mix(point, to[i], share))]
        : throw new ArgumentException($"An outline of {from.Length} points cannot turn into one of {to.Length}.");

    public static float Wrap(float x) => x - Floor(x);

    /// <summary>Looks like chance, and is the same in every frame: one number for each item and each of its traits.</summary>
    public static float Dice(int item, int trait, float from = 0, float to = 1)
    {
        uint bits = (uint)item * 0x9E3779B1 + (uint)trait * 0x85EBCA77 + 0x165667B1;
        bits = (bits ^ (bits >> 16)) * 0x7FEB352D;
        bits = (bits ^ (bits >> 15)) * 0x846CA68B;
        return Mix(from, to, ((bits ^ (bits >> 16)) >> 8) / 16777216f);
    }

    /// <summary>Wanders smoothly between -1 and 1, about one turn for each unit of x.</summary>
    public static float Noise(float x, int seed = 0) =>
        Mix(Dice((int)Floor(x), seed, -1), Dice((int)Floor(x) + 1, seed, -1), Ease(Wrap(x)));

    public static Vector2 Drift(int item, float time) =>
        new(Noise(time + Dice(item, 91), 2 * item), Noise(time + Dice(item, 92), 2 * item + 1));
}
