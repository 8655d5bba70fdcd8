namespace Authoring.Heart;

/// <summary>A leaf in each frame of the beat. Its points stay the same in number and order.</summary>
/// <param name="Tolerance">In millimetres: how far it may stray where a pose is left out.</param>
public sealed record MovingLeaf(Func<int, Surface> At, float Tolerance)
{
    /// <summary>A cheaper stand-in for <see cref="At"/>, by which the poses are chosen.</summary>
    public Func<int, Surface>? Sample { get; init; }

    /// <summary>Where a point lies on the pictures of the impulse, by its number.</summary>
    public Func<int, Vector2>? Uv { get; init; }

    /// <summary>The frames between which it moves in straight lines (Douglas-Peucker), from 0 to the end of the beat.</summary>
    public List<int> KeyFrames()
    {
        Vector3[][] places = [.. Enumerable.Range(0, Heartbeat.Frames + 1)
            .Select(frame => (Sample ?? At)(frame).Points.Select(point => point.Position).ToArray())];

        IEnumerable<int> Between(int from, int to)
        {
            float Fault(int frame) => places[frame].Select((place, i) =>
                Vector3.Distance(place, Vector3.Lerp(places[from][i], places[to][i], (float)(frame - from) / (to - from)))).Max();
            int worst = Enumerable.Range(from, to - from).MaxBy(Fault);
            return Fault(worst) <= Tolerance ? [] : [.. Between(from, worst), worst, .. Between(worst, to)];
        }

        return [0, .. Between(0, Heartbeat.Frames), Heartbeat.Frames];
    }
}
