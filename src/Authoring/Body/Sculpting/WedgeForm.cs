namespace Authoring.Body.Sculpting;

/// <summary>What is seen from an apex through a closed line of straight pieces: the share of one bone in the vault of the skull.</summary>
public sealed class WedgeForm : Form
{
    private readonly Vector3 apex, ahead, right, up;
    private readonly Polygon outline;

    public WedgeForm(Vector3 apex, Vector3[] corners)
    {
        if (corners.Length < 3)
            throw new FormatException("A wedge needs an apex and three corners.");
        this.apex = apex;
        ahead = corners.Aggregate(Vector3.Zero, (sum, corner) => sum + (corner - apex).Unit()).Unit();
        right = ahead.AnyPerpendicular();
        up = Vector3.Cross(ahead, right);
        outline = new Polygon(Array.ConvertAll(corners, corner => Flat((corner - apex).Unit())));
    }

    public override float Distance(Vector3 point)
    {
        Vector3 ray = (point - apex).Unit();
        return outline.Distance(Flat(ray)) * Nearness(ray) * Vector3.Distance(point, apex);
    }

    /// <summary>A stereographic map, which stretches alike in all directions and holds more than half the sphere.</summary>
    private Vector2 Flat(Vector3 ray) => new Vector2(Vector3.Dot(ray, right), Vector3.Dot(ray, up)) / Nearness(ray);

    private float Nearness(Vector3 ray) => 1.001f + Vector3.Dot(ray, ahead);
}
