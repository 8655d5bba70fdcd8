/*
 * Checks how an organ that is cast in several shares is shaded so that its parts look like one
 * surface. Halves builds a ball as an organ, parts it at x = 0, casts each work with CastOf and
 * hands all of them to a Shares; the tests then compare what Shade returns with the true ball.
 * Because the ball is centred at the origin, a point's length is its distance from the centre.
 */
using Authoring.Body;
using Authoring.Body.Geometry;
using Authoring.Body.Sculpting;

namespace Tests.Body;

public class SharesTests
{
    private const float Radius = 20;

    /// <summary>Where two shares of a faded organ showed at once, a dark band would run along their border.</summary>
    [Fact]
    public void EachPlaceOfAnOrganThatStaysWholeIsSeenInOneShareOnly()
    {
        (Shares shares, Shape[] halves) = Halves();
        float seen = 0;
        // The first half lies on the side of positive x, the second on the other, so the sign
        // turns both into the same check.
        foreach ((Shape half, float side) in halves.Zip([1f, -1f]))
        {
            Surface shaded = shares.Shade(half, staysWhole: true, fromNear: false);
            Assert.Equal(0, MesherTests.OpenEdges(shaded));
            // Triangles on the cut faces inside the organ are passed over, since they are no part
            // of its outer surface.
            foreach (Triangle triangle in shaded.Triangles.Where(triangle => !shaded.Points[triangle.A].IsCut))
            {
                Assert.InRange(shaded.Centre(triangle).X * side, 0, Radius);
                seen += shaded.AreaNormal(triangle).Length();
            }
        }
        // Both halves together must cover the ball's surface of 4 · π · 400 = 5027 about once. A
        // strip seen twice would raise the sum, a gap would lower it.
        Assert.InRange(seen / (4 * MathF.PI * Radius * Radius), 0.97f, 1.01f);
    }

    [Fact]
    public void FromNearAShareKeepsTheSurfaceOfItsOrganUpToTheBorderAndDipsBeyondIt()
    {
        (Shares shares, Shape[] halves) = Halves();
        Surface left = shares.Shade(halves[0], staysWhole: false, fromNear: true);
        // Leaves out points more than 2 below the surface, which belong to the cut face.
        Assert.All(left.Points.Where(point => point.Position.X > -0.01f && point.Position.Length() > Radius - 2), point =>
            Assert.Equal(Radius, point.Position.Length(), 0.03f));
        Assert.All(left.Points.Where(point => point.Position.X < -0.1f), point => Assert.InRange(point.Position.Length(), 0, Radius - 0.05f));
    }

    /// <summary>Were some of its points laid on the organ's surface and others not, it would have teeth.</summary>
    [Fact]
    public void ARimFromWhichNoOtherShareGoesOnStaysAsItWasCast()
    {
        (Shares shares, Shape[] halves) = Halves("1,0,0,0;0,0,1,-8");
        Surface shaded = shares.Shade(halves[0], staysWhole: false, fromNear: true);
        // Points are paired by their index, so shading has to keep their number and order. Here
        // the second plane ends the left half, and neither the right half nor the distant third
        // share carries on.
        Assert.All(halves[0].Surface.Points.Zip(shaded.Points).Where(point => point.First.Position is { X: > 5, Z: < -5 }), point =>
            Assert.InRange(Vector3.Distance(point.First.Position, point.Second.Position), 0, 0.3f));
    }

    /// <summary>The two halves of a ball. A third share of the same organ lies elsewhere, and nothing bounds the room that is set apart for it.</summary>
    private static (Shares, Shape[]) Halves(string left = "1,0,0,0")
    {
        Sculpture ball = Ball(default), elsewhere = Ball(new Vector3(0, 0, 5 * Radius));
        var organ = new Sculpture([new Stroke(Tool.Add, ball, 0, default, null, 0), new Stroke(Tool.Add, elsewhere, 0, default, null, 0)]);
        var works = new Dictionary<string, Sculpture> { ["480045"] = Half(left), ["480046"] = Half("-1,0,0,0"), ["480047"] = elsewhere };
        // The keys must be ids in the body's tables, because each shape needs its part. Shares
        // gets all three shapes, the caller only the two halves.
        Shape[] shares = [.. works.Select(work => new Shape(BodyTreeTests.Tables.ById[work.Key], CastOf(work.Value), work.Key))];
        return (new Shares(organ, shares, works), shares[..2]);

        static Sculpture Ball(Vector3 centre) => new(
        [
            new Stroke(Tool.Unmirror, new BallForm(centre, new Vector3(Radius), default), 0, default, null, 0),
            new Stroke(Tool.Add, new BallForm(centre, new Vector3(Radius), default), 0, default, null, 0),
        ]);

        // Both halves are kept from the same ball, so they agree in their outer surface. The Keep
        // stroke is soft and has an amount of 1.5, and the tests look at what a half still has
        // beyond its plane.
        Sculpture Half(string plane) => new(
        [
            new Stroke(Tool.Unmirror, ball, 0, default, null, 0),
            new Stroke(Tool.Add, ball, 0, default, null, 0),
            new Stroke(Tool.Keep, new ZoneForm(Zone.Parse(plane)), 3, new Vector4(1.5f), null, 0),
        ]);
    }

    private static Surface CastOf(Sculpture work)
    {
        var casting = new Casting(work, 1, Magnifier.None);
        return casting.Finish(casting.CastRough(work.Extent.Grown(3), 1500), 1500);
    }
}
