using System.Runtime.Intrinsics;

namespace Authoring.Body.Sculpting;

/// <summary>
/// All that is nearer to one form than to its rivals. Parcels fill space without gaps, so a few lines divide an organ into its
/// lobes or gyri. They are parts of <paramref name="whole"/>, and move with it.
/// </summary>
public sealed class ParcelForm(Form own, Form[] rivals, Sculpture whole) : QuartetForm
{
    /// <summary>Borders farther away than this, in millimetres, are not looked for.</summary>
    private const float Sight = 12;

    /// <summary>How far the corners are rounded in which three parcels meet.</summary>
    private const float Rounding = 5;

    public override Vector128<float> DistancesWithin(in Quartet points, Vector128<float> farthest)
    {
        Quartet places = whole.Unmoved(points);
        Vector128<float> mine = own.Distances(places), theirs = mine + Vector128.Create(2 * Sight);
        Vector128<float> open = Quartet.IsAsked(farthest);
        foreach (Form rival in rivals)
        {
            Vector128<float> sight = theirs + Vector128.Create(Rounding), seen = open & Vector128.LessThan(rival.Clearances(places), sight);
            if (seen != default)
                theirs = Vector128.ConditionalSelect(seen, Stroke.SoftMin(theirs, rival.DistancesWithin(places, Quartet.Asked(seen, sight)), Rounding), theirs);

            // No other can bring the border nearer.
            open = Vector128.AndNot(open, Vector128.GreaterThan(mine - theirs, 2 * farthest));
            if (open == default)
                break;
        }
        return (mine - theirs) / 2;
    }
}
