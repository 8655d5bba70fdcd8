namespace Authoring.Body.Sculpting;

/// <summary>
/// All that is nearer to one form than to its rivals. Parcels fill space without gaps, so a few lines divide an organ into its
/// lobes or gyri. <paramref name="unmoved"/> leads from a place to where the forms were drawn.
/// </summary>
public sealed class ParcelForm(Form own, Form[] rivals, Func<Vector3, Vector3> unmoved) : Form
{
    /// <summary>Borders farther away than this, in millimetres, are not looked for.</summary>
    private const float Sight = 12;

    /// <summary>How far the corners are rounded in which three parcels meet.</summary>
    private const float Rounding = 5;

    public override float Distance(Vector3 point) => DistanceWithin(point, float.PositiveInfinity);

    public override float DistanceWithin(Vector3 point, float farthest)
    {
        point = unmoved(point);
        float mine = own.Distance(point), theirs = mine + 2 * Sight;
        foreach (Form rival in rivals)
        {
            if (rival.Clearance(point) < theirs + Rounding)
                theirs = Stroke.SoftMin(theirs, rival.DistanceWithin(point, theirs + Rounding), Rounding);

            // No other can bring the border nearer.
            if (mine - theirs > 2 * farthest)
                break;
        }
        return (mine - theirs) / 2;
    }
}
