namespace Film;

/// <summary>A moment of a film. Drawings ask it how far the narration has come, so that they keep step with the words.</summary>
internal readonly struct Moment(Narration narration, float now)
{
    /// <summary>Seconds from the start of the film.</summary>
    public float Now => now;

    /// <summary>Seconds since a cue, which is "line" or "line: some of its words"; negative before it.</summary>
    public float Since(string cue)
    {
        string[] parts = cue.Split(": ");
        SpokenLine line = narration.Lines[parts[0]];
        int letter = parts.Length == 1 ? 0 : line.Words.IndexOf(parts[1], StringComparison.Ordinal);
        if (letter < 0) throw new FormatException($"A drawing waits for \"{cue}\", which is not spoken.");
        return now - float.Lerp(line.Start, line.End, (float)letter / line.Words.Length);
    }

    /// <summary>Goes smoothly from 0 to 1 in the seconds after a cue.</summary>
    public float After(string cue, float seconds = 1, float delay = 0) => Ease(Since(cue), delay, delay + seconds);

    /// <summary>Goes evenly from 0 at one cue to 1 at another.</summary>
    public float Between(string cue, string later) => Share(Since(cue), 0, Since(cue) - Since(later));

    /// <summary>Goes evenly from one phase to the next, with each at its cue.</summary>
    public float Through((string Cue, float Phase)[] marks)
    {
        float phase = marks[0].Phase;
        foreach (var (from, to) in marks.Zip(marks.Skip(1))) phase += (to.Phase - from.Phase) * Between(from.Cue, to.Cue);
        return phase;
    }

    /// <summary>Rises at one cue and falls at another.</summary>
    public float During(string cue, string until, float seconds = 0.6f) => After(cue, seconds) * (1 - After(until, seconds));

    /// <summary>The way that something has come whose speed changes.</summary>
    public float Travelled(Func<Moment, float> speed)
    {
        const float step = 0.1f;
        float way = 0;
        for (int i = 0; i * step < now; i++) way += speed(new(narration, i * step)) * Min(step, now - i * step);
        return way;
    }
}
