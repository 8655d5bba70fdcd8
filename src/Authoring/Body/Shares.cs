namespace Authoring.Body;

/// <summary>
/// The leaves that one organ is parted into. Shaded each by itself they would differ along their borders, so all take the normals
/// and the shadows of the whole. Neighbours throw none on it: without evening out, a vessel would leave a row of spots.
/// </summary>
public sealed class Shares(Form whole, IEnumerable<Shape> members)
{
    /// <summary>In millimetres: down to here a point belongs to the organ's surface, deeper ones lie on a cut face.</summary>
    private const float Skin = 1.6f;

    /// <summary>A face that turns away from the organ's surface by more than this cosine is a cut face too.</summary>
    private const float SteepestSkin = 0.25f;

    /// <summary>In millimetres: how far the mesh of another share may stand above the true surface.</summary>
    private const float Slack = 0.5f;

    private const byte OpennessOfCut = 235;

    private readonly Lazy<RayTree> tree = new(() => new RayTree(Surface.Join(members.Select(member => member.Surface))));

    /// <param name="share">The leaf's own surface.</param>
    /// <param name="staysWhole">The faces between the shares are not to be seen in the faded organ. One that is opened needs them.</param>
    public Surface Shade(Surface share, bool staysWhole)
    {
        Surface shaded = Surface.Join([share]), lifted = Surface.Join([share]);
        bool[] isSkin = new bool[share.Points.Count];
        foreach ((int i, SurfacePoint point) in share.Points.Index())
        {
            float depth = -whole.Distance(point.Position);
            Vector3 outward = whole.Slope(point.Position).Unit();
            isSkin[i] = depth < Skin && Vector3.Dot(outward, point.Normal) > SteepestSkin;
            if (!isSkin[i])
                continue;
            shaded.PointSpan[i].Normal = outward;
            lifted.Points[i] = new SurfacePoint(point.Position + outward * (depth + Slack), outward);
        }
        foreach ((int i, byte open) in Openness.Measure(lifted, tree.Value, null, evenOut: false).Index())
        {
            shaded.PointSpan[i].Shadow = 1 - (isSkin[i] ? open : OpennessOfCut) / 255f;
            shaded.PointSpan[i].IsCut = staysWhole && !isSkin[i];
        }
        return shaded;
    }
}
