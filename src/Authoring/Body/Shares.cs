namespace Authoring.Body;

/// <summary>
/// The leaves that one organ is parted into. Shaded each by itself they would differ along their borders, so all take the normals
/// and the shadows of the whole. Neighbours throw none on it: without evening out, a vessel would leave a row of spots.
/// </summary>
/// <param name="works">By leaf, the sculptures of those that are not mirror images.</param>
public sealed class Shares(Form whole, IReadOnlyCollection<Shape> members, IReadOnlyDictionary<string, Sculpture> works)
{
    /// <summary>In millimetres: down to here a point belongs to the organ's surface, deeper ones lie on a cut face.</summary>
    private const float Skin = 1.6f;

    /// <summary>A face that turns away from the organ's surface by more than this cosine is a cut face too.</summary>
    private const float SteepestSkin = 0.25f;

    /// <summary>What turns away by more than this rounds off into a cut face, and is not shaded as if it went on with the organ.</summary>
    private const float SteepestLevel = 0.65f;

    /// <summary>In millimetres: how far the mesh of another share may stand above the true surface.</summary>
    private const float Slack = 0.5f;

    private const byte OpennessOfCut = 235;

    /// <summary>In millimetres: by so much a point belongs to a share where no other goes on from it. The rounded rim of that end stays as it was cast.</summary>
    private const float Free = 1000, SkinOfFreeEnd = 0.3f;

    /// <summary>In millimetres: so far a share goes on over its border, unless the next one would show through it.</summary>
    private const float Overlap = 0.08f;

    /// <summary>In millimetres: beyond its border a share dips under the next one at once, and soon so deep.</summary>
    private const float FirstDip = 0.1f, DeepestDip = 0.4f;

    /// <summary>
    /// From near it is down there within a hair's breadth, by this much of its lead. Two meshes of one curve stray from it by a tenth of a millimetre,
    /// and with a long slope the border would be wherever one happens to rise over the other.
    /// </summary>
    private const float Brink = 0.5f;

    /// <summary>
    /// In millimetres of lead, around a place where four shares meet, and how deep they dip there at most: the facets of their meshes cut off
    /// the corner, and what is left between them would be a pit.
    /// </summary>
    private const float Corner = 1.6f, DeepestInCorner = 0.12f;

    private readonly Lazy<RayTree> tree = new(() => new RayTree(Surface.Join(members.Select(member => member.Surface))));

    /// <summary>The leaf's own surface with its shading.</summary>
    /// <param name="staysWhole">
    /// The organ is never opened. Where it is faded only one of its shares is to be seen in any place, and none of the faces between them.
    /// </param>
    /// <param name="fromNear">Its border is to be seen from near, and is worth a row of points.</param>
    public Surface Shade(Shape share, bool staysWhole, bool fromNear)
    {
        Surface shaded = Surface.Join([share.Surface]);

        // From afar neighbours that ended on the same line would leave a hair's breadth between their points.
        float Lead(Vector3 point) => LeadOf(share.Part, point) + (staysWhole || fromNear ? 0 : Overlap);
        float[] leads = [.. shaded.Points.Select(point => Lead(point.Position))];
        if (staysWhole || fromNear)
            EdgeSplitter.SplitAlongBorder(shaded, ref leads, Lead);
        if (fromNear)
        {
            float[] fromBrink = Array.ConvertAll(leads, lead => lead + Brink);
            EdgeSplitter.SplitAlongBorder(shaded, ref fromBrink, point => Lead(point) + Brink);
            leads = Array.ConvertAll(fromBrink, lead => lead - Brink);
        }

        Surface lifted = Surface.Join([shaded]);
        bool[] isSkin = new bool[shaded.Points.Count];
        foreach ((int i, SurfacePoint point) in lifted.Points.Index().ToArray())
        {
            float depth = -whole.Distance(point.Position);
            Vector3 slope = whole.Slope(point.Position), outward = slope.Unit();
            float along = Vector3.Dot(outward, point.Normal);

            // Halfway through a thin wall the way out leads to both sides: the slope is nearly nought, and its direction says nothing.
            bool isBeyond = leads[i] < -EdgeSplitter.OnBorder;
            isSkin[i] = isBeyond
                ? depth < Skin && Vector3.Dot(slope, point.Normal) > SteepestSkin
                : depth < (leads[i] < Free ? 2 * Skin : SkinOfFreeEnd) * Vector3.Dot(slope, point.Normal);

            // The rounded rim of the cut must not draw a furrow along the border. Its cut face dips with it, or else the two would fold over each other.
            float dip = !isBeyond ? 0 : fromNear ? DeepestDip * MathF.Min(1, -leads[i] / Brink) : Math.Clamp(-leads[i] / 2, FirstDip, DeepestDip);
            if (dip > DeepestInCorner && LeadsOf(share.Part, point.Position).Take(2).Max(MathF.Abs) is var fromCorner && fromCorner < Corner)
                dip = float.Lerp(DeepestInCorner, dip, fromCorner / Corner);
            Vector3 onSkin = isSkin[i] || depth < dip ? OnSkin(point.Position) : default;
            if (isBeyond ? depth < dip : isSkin[i])
                shaded.PointSpan[i].Position = onSkin - outward * dip;
            if (!isSkin[i])
                continue;
            if (along > SteepestLevel)
                shaded.PointSpan[i].Normal = isBeyond ? Vector3.Lerp(shaded.Points[i].Normal, outward, (along - SteepestLevel) / (1 - SteepestLevel)).Unit() : outward;
            lifted.Points[i] = new SurfacePoint(onSkin + outward * Slack, outward);
        }
        foreach ((int i, byte open) in Openness.Measure(lifted, tree.Value, null, evenOut: false).Index())
            shaded.PointSpan[i].Shadow = 1 - (isSkin[i] ? open : OpennessOfCut) / 255f;
        return staysWhole ? WithCutMarked(shaded, Lead) : shaded;
    }

    /// <summary>Newton's method: where forms melt into each other, one step by the distance would lead off the surface.</summary>
    private Vector3 OnSkin(Vector3 point)
    {
        const int Steps = 4;
        const float Flattest = 0.5f;
        for (int step = 0; step < Steps; step++)
        {
            Vector3 slope = whole.Slope(point);
            point -= slope * (whole.Distance(point) / MathF.Max(slope.LengthSquared(), Flattest));
        }
        return point;
    }

    /// <summary>
    /// By how many millimetres a point belongs to a share rather than to the next one. Shares overlap, but have one border. The room of one may be
    /// endless where another part of the organ lies.
    /// </summary>
    private float LeadOf(BodyPart share, Vector3 point) => LeadsOf(share, point).First();

    /// <summary>The leads over all other shares, the least first.</summary>
    private IEnumerable<float> LeadsOf(BodyPart share, Vector3 point)
    {
        float own = RoomOf(share, point);
        return members.Where(other => other.Part != share && other.Extent.Grown(Skin).Contains(point))
            .Select(other => RoomOf(other.Part, point)).Append(float.MaxValue).Order().Select(room => room - own);
    }

    private float RoomOf(BodyPart share, Vector3 point) => share.MirrorOf == ""
        ? works[share.Id].DistanceToRoom(whole, point)
        : works[share.MirrorOf].DistanceToRoom(whole, point with { X = share.MirrorSum - point.X });

    /// <summary>A triangle beyond the border gets points of its own, so that none is half clear.</summary>
    private static Surface WithCutMarked(Surface surface, Func<Vector3, float> lead)
    {
        var copies = new Dictionary<int, int>();
        int CopyOf(int point) => copies.TryGetValue(point, out int known) ? known : copies[point] = surface.Add(surface.Points[point] with { IsCut = true });
        for (int i = 0; i < surface.Triangles.Count; i++)
            if (surface.Triangles[i] is var triangle && lead(surface.Centre(triangle)) < 0)
                surface.Triangles[i] = new Triangle(CopyOf(triangle.A), CopyOf(triangle.B), CopyOf(triangle.C));
        return surface.Subset(surface.Triangles);
    }
}
