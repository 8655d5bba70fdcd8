namespace Film.Drawings;

/// <summary>Draws nothing: it gives the model of the beating heart its two sounds.</summary>
internal sealed class HeartSounds : IDrawing
{
    private const float First = 62, Second = 88;

    /// <summary>Where the model's valves shut, as shares of its beat.</summary>
    private const float InletsShut = 19f / 84, OutletsShut = 51f / 84;

    public void Draw(Brush brush, Moment t) { }

    public float Thump(Moment before, Moment t) => Between(Beats(before), Beats(t), InletsShut, OutletsShut);

    /// <summary>The pitch of the sound that falls between two counts of beats, if one does.</summary>
    public static float Between(float before, float now, float first, float second)
    {
        bool Passes(float stage) => Floor(now - stage) > Floor(before - stage);
        return Passes(first) ? First : Passes(second) ? Second : 0;
    }

    private static float Beats(Moment t) => t.Now * Reel.FramesPerSecond / Studio.LoopFrames;
}
