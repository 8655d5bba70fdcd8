namespace Authoring.Body.Geometry;

/// <summary>A field that inside a zone gives way to a finer figure, as a skin does to its face and hands, without a seam.</summary>
public sealed class GraftedField(Field stock, Figure graft, Zone zone) : Field
{
    /// <summary>Millimetres from the zone's border over which one passes into the other.</summary>
    private const float Passage = 14;

    private readonly Bounds reach = graft.Extent;
    private Slice? scratch;

    private float Share(Vector3 point) => Numbers.Ease(0, Passage, zone.Depth(point));

    public override float Value(Vector3 point, out Vector3 gradient)
    {
        float share = Share(point), own = stock.Value(point, out gradient);
        if (share == 0)
            return own;
        float grafted = graft.Value(point, out Vector3 graftGradient);
        var shareGradient = new Vector3(Share(point + Vector3.UnitX), Share(point + Vector3.UnitY), Share(point + Vector3.UnitZ)) - new Vector3(share);
        gradient = Vector3.Lerp(gradient, graftGradient, share) + shareGradient * (grafted - own);
        return float.Lerp(own, grafted, share);
    }

    public override void Sample(Slice slice)
    {
        stock.Sample(slice);
        if (slice.Origin.Z < reach.Min.Z || slice.Origin.Z > reach.Max.Z)
            return;
        if (scratch?.Cell != slice.Cell)
            scratch = new Slice(slice.Width, slice.Height, slice.Cell);
        scratch.Reset(slice.Origin);
        graft.Sample(scratch);
        for (int y = 0; y < slice.Height; y++)
            for (int x = 0; x < slice.Width; x++)
                if (slice[x, y] != scratch[x, y])
                    slice[x, y] = float.Lerp(slice[x, y], scratch[x, y], Share(slice.Place(x, y)));
    }
}
