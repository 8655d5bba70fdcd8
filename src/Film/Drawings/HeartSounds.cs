using Authoring.Heart;

namespace Film.Drawings;

/// <summary>Draws nothing: it gives the model of the beating heart its two sounds.</summary>
internal sealed class HeartSounds : IDrawing
{
    private const float First = 62, Second = 88;

    // Where the model's valves shut, as shares of its beat.
    private float inletsShut, outletsShut;

    public void Prepare(BuildContext build)
    {
        var beat = new Authoring.Heart.Heartbeat(build.ReadTable($"{HeartStep.Source}/phases.tsv"));
        inletsShut = (float)beat.InflowValves.Shuts / Authoring.Heart.Heartbeat.Frames;
        outletsShut = (float)beat.OutflowValves.Shuts / Authoring.Heart.Heartbeat.Frames;
    }

    public void Draw(Brush brush, Moment t) { }

    public float Thump(Moment before, Moment t) => Between(Beats(before), Beats(t), inletsShut, outletsShut);

    /// <summary>The pitch of the sound that falls between two counts of beats, if one does.</summary>
    public static float Between(float before, float now, float first, float second)
    {
        bool Passes(float stage) => Floor(now - stage) > Floor(before - stage);
        return Passes(first) ? First : Passes(second) ? Second : 0;
    }

    private static float Beats(Moment t) => t.Now * Reel.FramesPerSecond / Studio.LoopFrames;
}
