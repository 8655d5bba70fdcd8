/*
 * Lays bands and webs over a ball that stands in for bone, and tests that they fasten to it, arch
 * over it, and keep a plain course where no bone is near.
 */
using Authoring.Body.Geometry;

namespace Tests.Body;

public class LigamentTests
{
    private const float Radius = 20;

    private static readonly Bed Ball = new([new RayTree(
        Figure.Parse("0,0,0 20,20,20 0,0,0 1").ToSurface(new Bounds(new Vector3(-25), new Vector3(25)), 1, 1500))]);

    /// <summary>Each starts in the air and cuts through the ball. The webs differ in the order of their points.</summary>
    [Theory]
    [InlineData("band 8,2 -19,0,15,0,0,1 19,0,15,0,0,1", false)]
    [InlineData("web 2,2 -19,-4,15 -19,4,15 19,-6,15 19,6,15", false)]
    [InlineData("web 2,2 -19,4,15 -19,-4,15 19,6,15 19,-6,15", false)]
    [InlineData("web 2,2 -19,4,15 -19,-4,15 19,6,15 19,-6,15", true)]
    public void ALigamentEndsOnItsBoneAndPassesOverIt(string path, bool fine)
    {
        // The first band starts 24.2 mm from the centre, 4.2 above the ball, and its straight
        // course would pass the middle at 15, 5 mm deep. So its ends have to come down and its
        // middle has to rise.
        Surface ligament = Paths.Build(path, Ball, fine).Single();

        // The round underside of a fine one lies in the bone.
        float sunk = fine ? 0.6f : 0.4f;
        Assert.All(ligament.Points.Where(point => point.Tendon == 1), end => Assert.InRange(end.Position.Length(), Radius - sunk, Radius + 0.4f));
        Assert.All(ligament.Triangles, triangle => Assert.InRange(ligament.Centre(triangle).Length(), Radius - sunk, Radius + 4));
        SurfacePoint top = ligament.Points.MaxBy(point => point.Position.Z);
        Assert.True(top.Position.Z > Radius + 1.5f && top.Normal.Z > 0.8f && MathF.Abs(top.Fibre.X) > 0.9f);
    }

    [Fact]
    public void ABandOutOfReachOfAnyBoneKeepsItsCourseAndFlares()
    {
        // The band starts 40 mm off the ball's surface. Its width of 10 gives a half width of 5
        // along the middle, and the start must be wider than that.
        Surface band = Paths.Build("band 10,2 0,0,60,0,1,0 0,0,110,0,1,0", Ball).Single();
        float HalfWidth(float from, float to) => band.Points.Where(point => point.Position.Z > from && point.Position.Z < to).Max(point => point.Position.X);
        Assert.InRange(HalfWidth(75, 95), 4.5f, 5);
        Assert.InRange(HalfWidth(55, 62), 6, 7);
        Assert.InRange(band.Extent().Size.Y, 1.5f, 2);
    }
}
