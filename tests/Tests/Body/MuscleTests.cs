/*
 * Builds small muscles from table rows and measures their surfaces: swelling, tendon, fit to a
 * neighbouring ball, and refusal of bad rows. Build adds the header to the rows and hands them to
 * MuscleTable, together with the surfaces that the muscle lies on. The numbers expected in the
 * assertions follow from the coordinates in the rows.
 */
using Authoring.Body.Geometry;
using Authoring.Body.Muscles;

namespace Tests.Body;

public class MuscleTests
{
    /// <summary>
    /// Two fibres at x = -15 and 15 run down from z = 100 to 0 with radius 8. The tendon takes 0.7
    /// to 1 of that length, so it begins at z = 30, and the pinch of 0.25 thins it to 8 * 0.25 = 2.
    /// </summary>
    private const string Strap = "m|8,10|0.25||0.7,1|-15,0,100,8 -15,0,0,8\nm||||0.7,1|15,0,100,8 15,0,0,8";

    [Fact]
    public void TheBellySwellsOutwardFromAFlatTendon()
    {
        Surface muscle = Build(Strap);
        Assert.All(muscle.Points, point => Assert.Equal(point.Position.Z < 30.01f ? 1 : 0, point.Tendon));
        SurfacePoint belly = muscle.Points.MinBy(point => point.Position.Y);
        Assert.Equal(-8, belly.Position.Y, 0.1f);
        Assert.True(belly.Normal.Y < -0.8f && belly.Fibre.Z < -0.9f);
        Assert.Equal(-2, muscle.Points.Where(point => point.Tendon == 1).Min(point => point.Position.Y), 0.1f);
    }

    [Fact]
    public void AMuscleCoversWhatItLiesOnAndKeepsItsEnds()
    {
        // The ball's front is at y = 6 - 18 = -12, beyond the -8 that the belly reaches by itself,
        // so the muscle has to be lifted to cover it.
        Surface ball = Figure.Parse("0,6,55 18,18,18 0,0,0 1").ToSurface(new Bounds(new Vector3(-30), new Vector3(80)), 1, 800);
        Surface muscle = Build(Strap.Replace("0.25|", "0.25|Ball"), ball);
        var flesh = new RayTree(muscle);
        Assert.All(ball.Points.Where(point => point.Position.Y < 0 && MathF.Abs(point.Position.X) < 11),
            point => Assert.True(flesh.Cast(point.Position, -Vector3.UnitY, 30) < 30));
        Assert.All(muscle.Points.Where(point => point.Position.Z < 1), end => Assert.InRange(end.Position.Y, -1.5f, 0));
    }

    [Fact]
    public void APinnedEndStaysWhereItIsDrawnBesideItsBed()
    {
        Surface ball = Figure.Parse("0,6,0 14,14,14 0,0,0 1").ToSurface(new Bounds(new Vector3(-30), new Vector3(30)), 1, 800);
        float Lift(string rows) => -Build(rows.Replace("0.25|", "0.25|Ball"), ball).Points.Where(point => point.Position.Z < 0.5f).Min(point => point.Position.Y);
        Assert.InRange(Lift(Strap), 5, 12);
        // The "!" is put on the first fibre's lower end alone, yet the whole end of the muscle
        // must then stay within 2 mm.
        Assert.InRange(Lift(Strap.Replace("-15,0,0,8", "-15,0,0,8!")), 0, 2);
    }

    [Fact]
    public void ABellyGivesWayToItsBedAndItsTendonRunsUpOneFace()
    {
        // The belly reaches y = 14 at mid-length, but the ball's front is at 26 - 18 = 8. The
        // muscle must therefore yield there, to about 18 from the ball's centre, while its free
        // side stays at -14. The tendon starts at 0.8 of the length, z = 20, but at 0.5, z = 50,
        // on the face towards -y.
        const string Spindle = "m|3,5||Ball|0.8,1|belly 1,0,0 0,0,100,2,2 0,0,50,14,14 0,0,0,2,2\nm||||0.5,1|face 0,-1,0";
        Surface ball = Figure.Parse("0,26,50 18,18,18 0,0,0 1").ToSurface(new Bounds(new Vector3(-30), new Vector3(80)), 1, 800);
        Surface muscle = Build(Spindle, ball);
        Assert.InRange(muscle.Points.Min(point => Vector3.Distance(point.Position, new Vector3(0, 26, 50))), 17, 19);
        Assert.Equal(-14, muscle.Extent().Min.Y, 0.5f);
        Assert.InRange(muscle.Volume(), 20_000, 35_000);
        float TopOfTendon(int side) => muscle.Points.Where(point => point.Tendon == 1 && point.Position.Y * side > 1).Max(point => point.Position.Z);
        Assert.Equal(50, TopOfTendon(-1), 2f);
        Assert.Equal(20, TopOfTendon(1), 2f);
    }

    /// <summary>
    /// In turn: a face with its tendon at the other end from the belly's, a belly mixed with a
    /// plain fibre, a lone fibre, two fibres with tendons at opposite ends, a tendon range that
    /// runs backwards, and a mesh size of 0.
    /// </summary>
    [Theory]
    [InlineData("m|8,10|||0.8,1|belly 1,0,0 0,0,0,2,2 0,0,50,2,2\nm||||0,0.2|face 0,1,0")]
    [InlineData("m|8,10||||belly 1,0,0 0,0,0,2,2 0,0,50,2,2\nm|||||9,0,0,2 9,0,50,2")]
    [InlineData("m|8,10||||0,0,0,2 0,0,50,2")]
    [InlineData("m|8,10|||0,0.2|0,0,0,2 0,0,50,2\nm||||0.8,1|9,0,0,2 9,0,50,2")]
    [InlineData("m|8,10|||0.6,0.2|0,0,0,2 0,0,50,2\nm||||0.6,0.2|9,0,0,2 9,0,50,2")]
    [InlineData("m|0,10||||0,0,0,2 0,0,50,2\nm|||||9,0,0,2 9,0,50,2")]
    public void AFaultyPieceIsRefused(string rows) => Assert.Throws<FormatException>(() => Build(rows));

    /// <summary>
    /// The lookup returns the same bed for whatever name a row gives, and an empty one if no
    /// surface is passed.
    /// </summary>
    private static Surface Build(string rows, params Surface[] bed) =>
        new MuscleTable(new Table($"id|mesh_mm|pinch|lies_on|tendon|fibre\n{rows}".Replace('|', '\t')).Rows).Build("m", _ => bed);
}
