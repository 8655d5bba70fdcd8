/*
 * Takes the first gap that is long enough, or else lengthens the end. Free keeps the gaps sorted
 * by start and merges neighbours, provided callers give back just the stretches they got.
 */
namespace Engine.Rendering;

/// <summary>Hands out stretches of a buffer that may grow at its end, and uses freed ones again.</summary>
public sealed class RangeAllocator
{
    private readonly List<(int Start, int Length)> gaps = [];

    /// <summary>How long the buffer must be.</summary>
    public int End { get; private set; }

    public int Allocate(int length)
    {
        for (int i = 0; i < gaps.Count; i++)
        {
            (int start, int room) = gaps[i];
            if (room < length)
                continue;
            if (room == length)
                gaps.RemoveAt(i);
            else
                gaps[i] = (start + length, room - length);
            return start;
        }
        End += length;
        return End - length;
    }

    public void Free(int start, int length)
    {
        // No gap has length 0, so the search misses and its complement is the index of the first
        // gap behind the stretch.
        int place = ~gaps.BinarySearch((start, 0));
        if (place < gaps.Count && gaps[place].Start == start + length)
        {
            length += gaps[place].Length;
            gaps.RemoveAt(place);
        }
        if (place > 0 && gaps[place - 1].Start + gaps[place - 1].Length == start)
        {
            place--;
            (start, length) = (gaps[place].Start, gaps[place].Length + length);
            gaps.RemoveAt(place);
        }

        // A stretch at the end shortens the buffer: with End 10 and gap (4, 3), freeing (7, 3)
        // merges to (4, 6) and End becomes 4.
        if (start + length == End)
            End = start;
        else
            gaps.Insert(place, (start, length));
    }
}
