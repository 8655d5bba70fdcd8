namespace Engine.Tasks;

/// <summary>A cubic between two keys. With both slopes 0 it eases in and out.</summary>
public readonly record struct Curve(float From, float To, float Seconds, float StartSlope = 0, float EndSlope = 0, float Delay = 0)
{
    public float EndTime => Delay + Seconds;

    public static Curve Linear(float from, float to, float seconds) =>
        seconds > 0 ? new(from, to, seconds, (to - from) / seconds, (to - from) / seconds) : new(from, to, 0);

    /// <summary>Holds its end values outside its time.</summary>
    public float At(float time)
    {
        if (time >= EndTime) return To;
        if (time <= Delay) return From;
        float u = (time - Delay) / Seconds, rest = 1 - u;
        return From + (To - From) * u * u * (3 - 2 * u) + Seconds * u * rest * (rest * StartSlope - u * EndSlope);
    }
}
