namespace Authoring.Heart;

/// <summary>The table of the phases of one beat, which walls, valves, blood, impulse, ECG and sounds all follow.</summary>
public sealed class Heartbeat
{
    public const int Frames = 84;

    /// <summary>At the rate at which the program plays a beat unchanged: 64 a minute.</summary>
    public const float Seconds = 60f / 64;

    public Heartbeat(Table phases)
    {
        PhaseCurve Column(string name) => new(phases, name);
        (Emptied, AtrialSqueeze, InflowValves, OutflowValves) = (Column("emptied"), Column("atria"), Column("inflow"), Column("outflow"));
        (Impulse, Excited, Ecg) = (Column("impulse"), Column("excited"), Column("ecg"));
    }

    /// <summary>How much of one beat's blood the ventricles lack: 0 full, 1 at their emptiest.</summary>
    public PhaseCurve Emptied { get; }

    public PhaseCurve AtrialSqueeze { get; }

    /// <summary>0 is shut, 1 wide open.</summary>
    public PhaseCurve InflowValves { get; }

    /// <summary>0 is shut, 1 wide open.</summary>
    public PhaseCurve OutflowValves { get; }

    /// <summary>How far the impulse has come, in the stations that conduction.tsv uses.</summary>
    public PhaseCurve Impulse { get; }

    /// <summary>1 while the ventricles' muscle stays excited, 0 once it has recovered.</summary>
    public PhaseCurve Excited { get; }

    /// <summary>In millivolts.</summary>
    public PhaseCurve Ecg { get; }

    /// <summary>The share of one beat's blood that has left the ventricles since frame 0.</summary>
    public float Ejected(int frame) => Enumerable.Range(0, frame).Sum(i => MathF.Max(0, Emptied[i + 1] - Emptied[i]));

    /// <summary>The share of one beat's blood that has entered them since frame 0.</summary>
    public float Received(int frame) => Ejected(frame) + Emptied[0] - Emptied[frame];
}

/// <summary>
/// One column of the phases: a smooth curve through its filled cells that never overshoots them (monotone cubic Hermite).
/// </summary>
public sealed class PhaseCurve
{
    private readonly Vector2[] keys;

    public PhaseCurve(Table phases, string column)
    {
        keys = [.. phases.Rows.Where(row => row[column] != "").Select(row => new Vector2(row.Float("frame"), row.Float(column)))];
        if (keys is not [{ X: 0 }, .., { X: Heartbeat.Frames }] || keys.Zip(keys[1..]).Any(pair => pair.First.X >= pair.Second.X))
            throw new FormatException($"{phases.Source}: {column} needs values at rising frames from 0 to {Heartbeat.Frames}.");
    }

    /// <summary>The first frame at which it has fallen to 0.</summary>
    public int Shuts => (int)keys.Zip(keys[1..]).First(pair => pair.First.Y > 0 && pair.Second.Y == 0).Second.X;

    /// <summary>The first frame at which it sets out from 0.</summary>
    public int Opens => (int)keys.Zip(keys[1..]).First(pair => pair.First.Y == 0 && pair.Second.Y > 0).First.X;

    public float this[float frame]
    {
        get
        {
            int i = Math.Clamp(Array.FindLastIndex(keys, key => key.X <= frame), 0, keys.Length - 2);
            float span = keys[i + 1].X - keys[i].X, t = Math.Clamp((frame - keys[i].X) / span, 0, 1), s = 1 - t;
            return float.Lerp(keys[i].Y, keys[i + 1].Y, t * t * (3 - 2 * t)) + (SlopeAt(i) * s - SlopeAt(i + 1) * t) * (span * s * t);
        }
    }

    /// <summary>For a curve that only rises: when it comes to a value.</summary>
    public float FrameOf(float value)
    {
        int i = Math.Max(1, Array.FindIndex(keys, key => key.Y >= value));
        return float.Lerp(keys[i - 1].X, keys[i].X, (value - keys[i - 1].Y) / (keys[i].Y - keys[i - 1].Y));
    }

    private float SlopeAt(int i)
    {
        if (i == 0 || i == keys.Length - 1)
            return 0;
        Vector2 before = keys[i] - keys[i - 1], after = keys[i + 1] - keys[i];
        return before.Y * after.Y <= 0 ? 0 : 2 / (before.X / before.Y + after.X / after.Y);
    }
}
