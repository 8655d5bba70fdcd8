/*
 * Checks what thinning and trimming may do to a surface: it must stay closed, keep near the fine
 * one and leave spared points, tendon borders and cavities alone. The tests build a small solid
 * with the shared ball, a cast box or tube paths, pass it through the thinner or the overlap
 * trimmer, and compare counts, distances or volumes before and after.
 */
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;

namespace Tests.Body;

public class ThinningTests
{
    private static readonly Leeway HalfMillimetre = new(0.5f, 0.5f);

    [Fact]
    public void AThinnedSurfaceStaysClosedAndWithinItsLeewayAndASparedHalfIsKept()
    {
        Surface fine = Ball();
        // The upper half gets a leeway of zero, so the point counts above Z = 0 must match exactly
        // below, while the lower half may lose points.
        Surface thin = Thinner.Thin(fine, spot => spot.Position.Z > 0 ? default : HalfMillimetre);
        var tree = new RayTree(thin);
        Assert.Equal(0, MesherTests.OpenEdges(thin));
        Assert.All(fine.Points, point => Assert.NotNull(tree.Nearest(point.Position, 0.5f)));
        Assert.Equal(fine.Points.Count(point => point.Position.Z > 0), thin.Points.Count(point => point.Position.Z > 0));
        Assert.InRange(thin.Triangles.Count, 2000, 2500);
    }

    [Fact]
    public void TheBorderOfATendonStaysCrisp()
    {
        Surface fine = Ball();
        foreach (ref SurfacePoint point in fine.PointSpan)
            point.Tendon = point.Position.Z > 5 ? 1 : 0;
        Surface thin = Thinner.Thin(fine, _ => HalfMillimetre);
        // The border was painted at Z = 5, so a triangle whose first two corners differ may have
        // its centre at most 2 off it.
        Assert.All(thin.Triangles.Where(t => thin.Points[t.A].Tendon != thin.Points[t.B].Tendon), t => Assert.InRange(thin.Centre(t).Z, 3, 7));
    }

    [Fact]
    public void ACreaseDoesNotTear()
    {
        // The box comes out 40 wide, which makes 64000; the bounds below are the cubes of 39 and
        // 41.
        var box = new Sculpture([new Stroke(Tool.Add, new BoxForm(new Vector3(20), 0), 0, default, null, 0)]);
        var casting = new Casting(box, 1, Magnifier.None);
        Surface thin = Thinner.Thin(casting.Finish(casting.CastRough(box.Extent, 1500), 1500), _ => HalfMillimetre);
        Assert.Equal(0, MesherTests.OpenEdges(thin));
        Assert.InRange(thin.Triangles.Count, 12, 700);
        Assert.InRange(thin.Volume(), 39 * 39 * 39, 41 * 41 * 41);
    }

    [Fact]
    public void AThreadKeepsItsGirthHoweverWideTheLeeway()
    {
        Surface thread = Paths.Build("fine 0,0,0,0.4 0,0,50,0.4 0,0,100,0.4").Single();
        Assert.Equal(thread.Volume(), Thinner.Thin(thread, _ => new Leeway(2, 2)).Volume(), 2f);
    }

    [Fact]
    public void OnlyTheEndOfABranchThatIsBuriedInItsTrunkIsTrimmed()
    {
        Surface tree = Surface.Join(Paths.Build("tube 0,0,0,6 0,0,100,6; tube 0,0,50,1 60,0,50,1"));
        Assert.Equal(tree.Triangles.Count - 4, Overlaps.Trim(tree).Triangles.Count);
    }

    [Fact]
    public void TheWallOfACavityIsNotTrimmed()
    {
        Surface hollow = Ball("; 0,0,0 6,6,6 0,0,0 -3");
        // The two pieces are the outer skin and the wall of the cavity, which lies inside the skin
        // much as a buried end would.
        Assert.Equal(2, Overlaps.Trim(hollow).Pieces().Count);
    }

    private static Surface Ball(string carving = "") =>
        Figure.Parse("0,0,0 20,20,20 0,0,0 1" + carving).ToSurface(new Bounds(new Vector3(-25), new Vector3(25)), 0.7f, 4000);
}
