using Authoring.Body;
using Authoring.Landmarks;
using Engine.Rendering;

namespace Tests.Authoring;

public class SpecksTests
{
    private const float Unit = WorldFrame.UnitsPerMillimetre;

    private static readonly Vector3 Bottom = -Vector3.UnitY * 100 * Unit;

    /// <summary>A ball whose upper half is one landmark and its lower half another, but for a spot at the bottom.</summary>
    [Theory]
    [InlineData(3, 2)]
    [InlineData(12, 1)]
    public void OnlyASpeckGoesToTheLandmarkAroundIt(float spotMm, int parcel)
    {
        int ParcelAt(Vector3 place, Vector3 _) => place.Y > 0 || Vector3.Distance(place, Bottom) < spotMm * Unit ? 1 : 2;
        Mesh ball = Specks.Without(Parcelling.Of(Shapes.Sphere(100 * Unit), "", ParcelAt, Rainbow.UvOf, Unit));

        int ParcelNear(Vector3 place) =>
            Rainbow.ParcelAt(ball.Vertices.ToArray().MinBy(vertex => Vector3.Distance(vertex.Position, place)).Uv);
        Assert.Equal((1, parcel), (ParcelNear(-Bottom), ParcelNear(Bottom)));
    }
}
