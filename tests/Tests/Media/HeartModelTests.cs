/*
 * Builds the heart from its tables and checks its shape and motion without starting the program.
 * Contraction carries places of the heart at rest to where they are in a given frame, and Heart
 * gives each part's surface for a frame. Both rest on the same beat, whose ECG and ejected volume
 * also steer the sounds and the expected valve times. Gap turns the leaflets of a valve into one
 * number for how open it is. The tables are read once and shared by the tests, which just read
 * them.
 */
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;
using Authoring.Heart;
using Engine.Audio;

namespace Tests.Media;

/// <summary>The heart as its tables make it, frame by frame.</summary>
public class HeartModelTests
{
    /// <summary>
    /// Static fields are set in the order they are written, and those below use the ones above:
    /// Heart needs Tables and Folder, Contraction needs both models. Moving one up would hand it
    /// null.
    /// </summary>
    private static readonly string Folder = Path.Combine(WorldTest.ProjectRoot, "content/models", HeartStep.Scene);
    private static readonly BodyTables Tables = new(Folder, SculptTable.Read(Path.Combine(Folder, "../../body/sculpt")));
    private static readonly HeartModel Heart = new(Tables, name => Table.Read(Path.Combine(Folder, name + ".tsv")));
    private static readonly Contraction Contraction = new(Heart.Beat, Tables.Works["ventricles"]);
    /// <summary>
    /// Leaflet rows are grouped under the id of their parent, the valve, so that Gap finds the
    /// leaflets by the valve's id.
    /// </summary>
    private static readonly ILookup<string, TableRow> Valves = Tables.Rows("valves").ToLookup(row => Tables.ById[row["id"]].ParentId);

    private static IEnumerable<int> Frames => Enumerable.Range(0, Heartbeat.Frames);

    [Theory]
    [InlineData("000677_beat", "000671_beat")]
    [InlineData("000676_beat", "000678_beat")]
    public void TheValvesOfAVentricleTakeTurnsWithBothShutBetween(string inflow, string outflow)
    {
        // Gives one letter a frame. A valve counts as open when more than 0.06 of the sight rays
        // pass, about 12 of 200, so a small leak still reads as shut.
        string states = string.Concat(Frames.Select(frame => (Gap(inflow, frame) > 0.06f, Gap(outflow, frame) > 0.06f) switch
        {
            (true, true) => '!',
            (true, false) => 'i',
            (false, true) => 'o',
            _ => '-',
        }));

        // The beat begins and ends while blood flows in. Between the two open phases both valves
        // are shut for at least 4 frames, then for at least 6, and a '!' anywhere breaks the
        // match.
        Assert.Matches("^i+-{4,}o{20,}-{6,}i+$", states);
        Assert.True(Gap(inflow, 62) > 0.5f && Gap(outflow, 30) > 0.5f);
        // Away from the outflow phase, with two frames of margin on either side, the ejected
        // amount must stand still: no blood may leave through a shut valve. The index is held
        // within 0 to 83 at the ends of the beat.
        Assert.All(Frames.Where(frame =>
            states[frame] != 'o' && states[Math.Min(frame + 2, 83)] != 'o' && states[Math.Max(frame - 2, 0)] != 'o'),
            frame => Assert.Equal(Heart.Beat.Ejected(frame), Heart.Beat.Ejected(frame + 1), tolerance: 0.001f));
    }

    [Fact]
    public void NoLeafletSwingsIntoAWall()
    {
        Form[] walls =
            [.. ((string[])["opened_ventricles", "opened_aorta", "opened_trunk"]).Select(work => Tables.Works[work])];
        // Zip pairs the same point shut, open and in between. Points that travel 1.5 or less are
        // left out, as they sit near the hinge. Distance is negative inside a wall, so -0.3 gives
        // a depth of 0.3 and is listed.
        Assert.Empty(
            from row in Tables.Rows("valves")
            let leaflet = new Leaflet(row)
            from open in (float[])[0, 0.25f, 0.5f, 0.75f, 1]
            from point in leaflet.At(0).Points.Zip(leaflet.At(1).Points, leaflet.At(open).Points)
            where Vector3.Distance(point.First.Position, point.Second.Position) > 1.5f
            let depth = -walls.Min(wall => wall.Distance(point.Third.Position))
            where depth > 0.2f
            select $"{row["id"]} at {open}: {depth} deep at {point.Third.Position}");
    }

    // The beat carries valves and muscles through one bending of space, so they hold together in every frame if they do at rest.
    [Theory]
    [InlineData(0)]
    [InlineData(0.6f)]
    [InlineData(1)]
    public void EveryCordEndsInAPapillaryMuscleHoweverItsValveStands(float open)
    {
        const int CordsOfALeaflet = 6, MostPointsOfACord = 30;
        Form[] muscles = [.. Tables.Parts.Where(part => part.Label.StartsWith("Papillary muscle")).Select(part => Tables.Works[part.Id])];
        foreach (Leaflet leaflet in Tables.Rows("valves").Select(row => new Leaflet(row)).Where(leaflet => leaflet.IsInflow))
        {
            // The cords are told from the leaflet's sheet by their size alone, so a finer or
            // coarser mesh can upset the limit of 30; the count of six guards against that.
            Surface[] cords = [.. leaflet.At(open).Pieces().Where(piece => piece.Points.Count < MostPointsOfACord)];
            Assert.Equal(CordsOfALeaflet, cords.Length);
            // The point of a cord that lies deepest in some muscle must be at least 0.5 below its
            // surface.
            Assert.All(cords, cord => Assert.InRange(
                cord.Points.Min(point => muscles.Min(muscle => muscle.Distance(point.Position))), float.NegativeInfinity, -0.5f));
        }
    }

    // Else what is clear of a wall at rest could pass through it in the beat.
    [Theory]
    [InlineData(13)]
    [InlineData(50)]
    public void TheContractionFoldsNoPlaceOfTheHeartOverAnother(int frame)
    {
        var (carried, heart, chance) = (Contraction.At(frame), Tables.Works["heart"], new Random(3));
        for (int i = 0; i < 30_000; i++)
        {
            Vector3 place =
                heart.Extent.Min + heart.Extent.Size * new Vector3(chance.NextSingle(), chance.NextSingle(), chance.NextSingle());
            // Carrying both ends of a unit step shows how that axis is stretched and turned. The
            // triple product of the three is the volume a unit cube has afterwards: 1 is
            // unchanged, 0 is flat and a negative value is turned inside out.
            Vector3 Along(Vector3 axis) => carried(place + axis / 2) - carried(place - axis / 2);
            float volume = Vector3.Dot(Along(Vector3.UnitX), Vector3.Cross(Along(Vector3.UnitY), Along(Vector3.UnitZ)));
            // Places more than 2 outside the heart may fold, since nothing of the heart is there.
            Assert.True(volume > 0.05f || heart.Distance(place) > 2, $"{volume} at {place}");
        }
    }

    [Theory]
    [InlineData("left_cavity", 0.35f, 0.5f)]
    [InlineData("right_cavity", 0.35f, 0.6f)]
    public void AVentricleGivesUpMoreThanHalfOfItsBlood(string cavity, float least, float most)
    {
        Sculpture work = Tables.Works[cavity];
        Surface blood = new Casting(work, 2, Magnifier.None).Cast(work.Extent, 2000);
        // The ratio is the share of blood kept at frame 50 compared with frame 20. The left side
        // has to lose 50 to 65 per cent, the right 40 to 65.
        Assert.InRange(Contraction.Carry(blood, 50).Volume() / Contraction.Carry(blood, 20).Volume(), least, most);
    }

    [Theory]
    [InlineData(16)]
    [InlineData(180)]
    public void TheFirstSoundFallsOnTheQrsAndTheSecondAfterTheTWave(int rate)
    {
        Sound sound = HeartSounds.Of(Heart.Beat, rate);
        // The sound holds exactly one beat, so a sample's share of its length is also its share of
        // the 84 frames: the middle sample falls on frame 42.
        int FrameOf(int sample) => (int)MathF.Round((float)sample * Heartbeat.Frames / sound.Samples.Length);
        // The highest point of the ECG is the R wave. The search for the T wave begins 8 frames
        // later, so that the slope of R isn't taken for it.
        int r = Frames.MaxBy(frame => Heart.Beat.Ecg[frame]), t = Frames.Skip(r + 8).MaxBy(frame => Heart.Beat.Ecg[frame]);
        int first = Array.FindIndex(sound.Samples, sample => MathF.Abs(sample) > 0.1f);
        // Starting at the T wave passes over the first sound, which would otherwise be found
        // again.
        int second = Array.FindIndex(sound.Samples, sound.Samples.Length * t / Heartbeat.Frames, sample => MathF.Abs(sample) > 0.2f);

        Assert.Equal(60.0 / rate, sound.Seconds, tolerance: 0.001);
        Assert.InRange(FrameOf(first), r, r + 2);
        Assert.InRange(FrameOf(second), t + 4, t + 9);
    }

    [Fact]
    public void AfterABeatEachDropStandsWhereAnotherStoodBeforeIt()
    {
        MovingLeaf blood = Heart.Of(Tables.ById["699012"]);
        Vector3[] Drops(int frame) =>
            [.. blood.At(frame).Pieces().Select(drop => drop.Extent()).Where(box => box.Size.Z > 0.5f).Select(box => box.Center)];
        // Frame 84 is one whole beat after frame 0. The drops have moved on, yet each must lie
        // within 0.05 of a place that was filled before, or the loop would show a jump.
        Vector3[] before = Drops(0), after = Drops(Heartbeat.Frames);

        Assert.InRange(before.Length, 300, 500);
        Assert.All(after, drop => Assert.Contains(before, other => Vector3.Distance(drop, other) < 0.05f));
    }

    /// <summary>The share of a valve's opening through which one can see along its axis.</summary>
    private static float Gap(string valve, int frame)
    {
        // The ring and the flow direction are taken from the first leaflet's row and serve for the
        // whole valve.
        TableRow ring = Valves[valve].First();
        var leaflets = new RayTree(Surface.Join(Valves[valve].Select(row => Heart.Of(Tables.ById[row["id"]]).At(frame))));
        float[] numbers = Numbers.Group(ring["ring"], 4);
        Vector3 axis = Numbers.Triple(ring["flow"]).Unit(), u = axis.AnyPerpendicular(), v = Vector3.Cross(axis, u);
        // The middle is carried along with the beat, while the axis keeps its direction at rest.
        Vector3 middle = Contraction.At(frame)(numbers.VectorAt(0));
        // Turning 2.4 radians a step while the distance grows with the square root spreads the 200
        // rays evenly over a disc. Ray 50 lies at half the disc's radius, since the root of 50 /
        // 200 is 0.5. A ray that meets no leaflet within 28 counts as 1.
        return Enumerable.Range(0, 200).Average(i =>
        {
            Vector3 aside = (u * MathF.Cos(i * 2.4f) + v * MathF.Sin(i * 2.4f)) * (0.7f * numbers[3] * MathF.Sqrt(i / 200f));
            return leaflets.Cast(middle + aside - axis * 10, axis, 28) < 28 ? 0f : 1;
        });
    }
}
