using System.Runtime.InteropServices;

namespace Authoring.Body.Geometry;

/// <summary>One level of a sampling grid. Its rim stays empty, so that every surface closes.</summary>
public sealed class Slice(int width, int height, float cell)
{
    private readonly float[] samples = new float[width * height + Vector<float>.Count];

    public int Width => width;
    public int Height => height;
    public float Cell => cell;

    /// <summary>Where sample (0, 0) lies.</summary>
    public Vector3 Origin { get; private set; }

    public ref float this[int x, int y] => ref samples[y * width + x];

    public float Column(float x) => (x - Origin.X) / cell;

    public float Row(float y) => (y - Origin.Y) / cell;

    public Vector3 Place(int x, int y) => Origin + new Vector3(x, y, 0) * cell;

    /// <summary>A row and all after it, so that a whole vector can be written at its end.</summary>
    public Span<float> PaddedRow(int y) => samples.AsSpan(y * width);

    public void Reset(Vector3 origin)
    {
        Origin = origin;
        Array.Clear(samples);
    }

    /// <summary>The first and last column of a row that lie inside; first exceeds last when none does.</summary>
    public (int First, int Last) InsideRun(int y)
    {
        // Positive floats order as their bits do, which lets the vectorised integer search do the work.
        ReadOnlySpan<int> bits = MemoryMarshal.Cast<float, int>(samples.AsSpan(y * width, width));
        int aboveOne = BitConverter.SingleToInt32Bits(1) + 1;
        int first = bits.IndexOfAnyInRange(aboveOne, int.MaxValue);
        return first < 0 ? (width, -1) : (first, bits.LastIndexOfAnyInRange(aboveOne, int.MaxValue));
    }
}
