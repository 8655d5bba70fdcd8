namespace Authoring.Heart;

/// <summary>
/// The strands of conduction.tsv, and when the impulse reaches each place. That frame is a point's u on a picture whose three rows hold
/// the glow of strands, atria and ventricles; the program shows one such picture for each frame.
/// </summary>
public sealed class Conduction
{
    private const int Strands = 0, Atria = 1, Ventricles = 2, Rows = 3, TexelsInFrame = 6, StepsInSpan = 4;

    /// <summary>
    /// The station at which the impulse leaves the AV node, and that at which it first leaves a strand of the ventricles.
    /// </summary>
    private const float LeavesNode = 2, LeavesBundle = 2.5f;

    /// <summary>In millimetres a frame, through the muscle.</summary>
    private const float AtrialSpeed = 7, VentricularSpeed = 4.5f;

    private const float AtrialRecoveryFrames = 13;

    private static readonly Color Spark = Color.Parse("#FFFFF0"), Glow = Color.Parse("#FFD84A");

    private readonly Heartbeat beat;
    private readonly ILookup<string, (Vector4 Knot, float Station)[]> strands;

    /// <param name="walls">The strands are laid on its nearest face, so that they can be seen.</param>
    public Conduction(Table table, Heartbeat beat, Form walls)
    {
        this.beat = beat;
        strands = table.Rows.ToLookup(row => row["id"], row =>
        {
            Vector4[] line = Laid(Spindle.Line(row["way"], StepsInSpan), walls);
            return line.Select((knot, i) => (knot, float.Lerp(row.Float("from"), row.Float("to"), i / (line.Length - 1f)))).ToArray();
        });
    }

    public bool Has(string id) => strands.Contains(id);

    public (Surface Surface, Func<int, Vector2> Uv) StrandsOf(string id)
    {
        const int Sides = 7;
        var surface = new Surface();
        var stations = new List<float>();
        foreach ((Vector4 Knot, float Station)[] strand in strands[id])
        {
            surface.AddSpindle([.. strand.Select(point => point.Knot)], Sides);
            stations.AddRange([strand[0].Station,
                .. strand[1..^1].SelectMany(point => Enumerable.Repeat(point.Station, Sides)), strand[^1].Station]);
        }
        return (surface, point => Uv(beat.Impulse.FrameOf(stations[point]), Strands));
    }

    public Func<int, Vector2> UvOfMuscle(Surface muscle, bool isAtrium)
    {
        (Vector3 Place, float Frame)[] sources = [.. strands.SelectMany(leaf => leaf).SelectMany(strand => strand)
            .Where(point => isAtrium ? point.Station < LeavesNode : point.Station >= LeavesBundle)
            .Select(point => (point.Knot.AsVector3(), beat.Impulse.FrameOf(point.Station)))];
        float speed = isAtrium ? AtrialSpeed : VentricularSpeed;
        return point =>
            Uv(sources.Min(source => source.Frame + Vector3.Distance(source.Place, muscle.At(point)) / speed),
                isAtrium ? Atria : Ventricles);
    }

    /// <summary>The pictures of all frames, one below the other.</summary>
    public Picture Pictures()
    {
        var sheet = new Picture(Heartbeat.Frames * TexelsInFrame, Heartbeat.Frames * Rows);
        for (int y = 0; y < sheet.Height; y++)
            for (int x = 0; x < sheet.Width; x++)
                sheet[x, y] = GlowOf(row: y % Rows, frame: y / Rows, since: y / Rows - (x + 0.5f) / TexelsInFrame);
        return sheet;
    }

    private static Vector2 Uv(float frame, int row) => new(frame / Heartbeat.Frames, 1 - (row + 0.5f) / Rows);

    private static Vector4[] Laid(Vector4[] line, Form walls)
    {
        for (int round = 0; round < 4; round++)
            line = [.. line.Select((knot, i) =>
            {
                // It begins within the node or the strand that it comes from.
                if (i == 0)
                    return knot;

                // Evening out first keeps it from zigzagging over a ridge.
                Vector3 place = (i < line.Length - 1 ? (line[i - 1] + 2 * knot + line[i + 1]) / 4 : knot).AsVector3();
                return new Vector4(place - walls.Slope(place).Unit() * (walls.Distance(place) - knot.W / 2), knot.W);
            })];
        return line;
    }

    /// <summary>A bright front, and behind it a fainter glow for as long as the tissue stays excited.</summary>
    private Color GlowOf(int row, int frame, float since)
    {
        float arrived = Numbers.Ease(-0.9f, 0.1f, since);
        if (row == Strands)
            return Color.Lerp(Glow, Spark, Numbers.Ease(5, 1, since)).WithAlpha(arrived * Numbers.Ease(16, 4, since));
        float excited = row == Atria ? Numbers.Ease(AtrialRecoveryFrames, 3, since) : beat.Excited[frame];
        return Glow.WithAlpha(arrived * float.Lerp(0.16f * excited, 0.62f, Numbers.Ease(3.5f, 0.3f, since)));
    }
}
