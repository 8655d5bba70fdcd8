/*
 * Measures shaped organs and muscles in millilitres and holds them against usual sizes.
 * Millilitres sends a grid of upright lines through the surface's box; Hits finds where they cross
 * each triangle, and LengthInside adds up the stretches of one line that lie within. The summed
 * length times the area of a grid cell is the volume. The sum relies on closed surfaces whose
 * triangles are wound alike, since the winding alone tells an entry from an exit.
 */
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>Sizes against the usual ranges of healthy adults. The body is that of a slight person, so most lie near the lower end.</summary>
public class VolumeTests
{
    /// <summary>How many upright lines are sent through a structure along each side of its box.</summary>
    private const int Lines = 90;

    [Theory]
    [InlineData("Brain", 1100, 1450)]
    [InlineData("Thalamus, L", 5.5, 9)]
    [InlineData("000697|000682", 110, 200)] // the walls of the ventricles
    [InlineData("Lung, R", 1500, 3000)]
    [InlineData("Lung, L", 1300, 2600)]
    [InlineData("301460", 1200, 1800)] // liver
    [InlineData("Spleen", 140, 250)]
    [InlineData("Pancreas", 60, 110)]
    [InlineData("Kidney, L", 120, 190)]
    [InlineData("Kidney, R", 120, 190)]
    [InlineData("488015", 2.5, 6)] // adrenal glands
    [InlineData("488017", 2.5, 6)]
    [InlineData("Thyroid gland", 8, 20)]
    [InlineData("488001", 0.4, 0.8)] // pituitary gland
    [InlineData("Pineal gland", 0.08, 0.25)]
    [InlineData("Parotid gland, L", 13, 35)]
    [InlineData("Submandibular gland, L", 6, 12)]
    [InlineData("Sublingual gland, L", 1.5, 4)]
    [InlineData("Prostate", 17, 28)]
    [InlineData("Testis, L", 13, 25)]
    [InlineData("Seminal vesicle, L", 3, 9)]
    [InlineData("Uterus", 30, 80)]
    [InlineData("Ovary, L", 4, 10)]
    public void AnOrganHoldsWhatItDoesInLife(string choice, double least, double most) => Assert.InRange(Millilitres(ShapedBody.Of(choice)), least, most);

    /// <summary>The means are those of young adults of some 70 kg, and vary by about a quarter. This body is leaner.</summary>
    [Theory]
    [InlineData("Sternocleidomastoid", 55)]
    [InlineData("Trapezius", 200)]
    [InlineData("Levator scapulae", 35)]
    [InlineData("Latissimus dorsi", 260)]
    [InlineData("Erector spinae", 480)]
    [InlineData("Multifidus", 140)]
    [InlineData("Semispinalis capitis", 50)]
    [InlineData("Splenius", 55)]
    [InlineData("Pectoralis major", 300)]
    [InlineData("Pectoralis minor", 30)]
    [InlineData("Serratus anterior", 180)]
    [InlineData("Rectus abdominis", 190)]
    [InlineData("External oblique", 230)]
    [InlineData("Quadratus lumborum", 50)]
    [InlineData("Deltoid", 380)]
    [InlineData("Supraspinatus", 50)]
    [InlineData("Infraspinatus", 120)]
    [InlineData("Subscapularis", 160)]
    [InlineData("Teres minor", 28)]
    [InlineData("Teres major", 45)]
    [InlineData("Biceps brachii", 145)]
    [InlineData("Coracobrachialis", 25)]
    [InlineData("Brachialis", 135)]
    [InlineData("Triceps brachii", 370)]
    [InlineData("Brachioradialis", 65)]
    [InlineData("Pronator teres", 32)]
    [InlineData("Flexor digitorum superficialis", 75)]
    [InlineData("Flexor digitorum profundus", 90)]
    [InlineData("Flexor carpi ulnaris", 40)]
    [InlineData("Extensor carpi radialis longus", 37)]
    [InlineData("Extensor digitorum", 29)]
    [InlineData("Psoas major", 230)]
    [InlineData("Iliacus", 165)]
    [InlineData("Gluteus maximus", 800)]
    [InlineData("Gluteus medius", 300)]
    [InlineData("Gluteus minimus", 95)]
    [InlineData("Tensor fasciae latae", 62)]
    [InlineData("Piriformis", 40)]
    [InlineData("Sartorius", 150)]
    [InlineData("Rectus femoris", 260)]
    [InlineData("Vastus lateralis", 750)]
    [InlineData("Vastus intermedius", 300)]
    [InlineData("Vastus medialis", 420)]
    [InlineData("Pectineus", 55)]
    [InlineData("Adductor longus", 155)]
    [InlineData("Adductor brevis", 95)]
    [InlineData("Adductor magnus", 540)]
    [InlineData("Gracilis", 95)]
    [InlineData("Biceps femoris (long head)", 205)]
    [InlineData("Biceps femoris (short head)", 100)]
    [InlineData("Semitendinosus", 185)]
    [InlineData("Semimembranosus", 245)]
    [InlineData("Tibialis anterior", 125)]
    [InlineData("Fibularis (peroneus) longus", 80)]
    [InlineData("Gastrocnemius (medial head)", 250)]
    [InlineData("Gastrocnemius (lateral head)", 145)]
    [InlineData("Soleus", 430)]
    [InlineData("Tibialis posterior", 95)]
    [InlineData("Flexor hallucis longus", 72)]
    public void AMuscleIsNearItsUsualSize(string label, double mean) => Assert.InRange(Millilitres(ShapedBody.Of(label + ", L")), 0.6 * mean, 1.3 * mean);

    /// <summary>What the pieces of a surface hold together: where they overlap, the room counts once.</summary>
    public static double Millilitres(Surface surface)
    {
        // The grid is fitted to the box, so small and large structures are sampled with the same
        // number of lines and a cell shrinks with the structure.
        Bounds box = surface.Extent();
        Vector2 step = box.Size.AsVector2() / Lines;
        double length = surface.Triangles.SelectMany(triangle => Hits(surface, triangle, box.Min.AsVector2(), step))
            .GroupBy(hit => hit.Line)
            .Sum(LengthInside);
        // Each line stands for a column with a base of one grid cell. A thousand cubic millimetres
        // make a millilitre.
        return length * step.X * step.Y / 1000;
    }

    /// <summary>
    /// Walks up one line and counts how many pieces it is in. With entries at 0 and 4 and exits at
    /// 6 and 10 it adds 4, 2 and 4, which makes 10; two pieces measured apart would give 6 + 6 =
    /// 12.
    /// </summary>
    private static double LengthInside(IEnumerable<Hit> line)
    {
        (double length, double last, int depth) = (0, 0, 0);
        foreach (Hit hit in line.OrderBy(hit => hit.Height))
        {
            // The stretch below this hit is judged by the depth before the hit, so the depth may
            // change only afterwards. Hits at equal height add nothing, whichever comes first.
            length += depth > 0 ? hit.Height - last : 0;
            depth += hit.Enters ? 1 : -1;
            last = hit.Height;
        }
        return length;
    }

    /// <summary>
    /// Works in grid units, where line (x, y) stands at the whole numbers x and y, and yields a hit
    /// for each line that passes through the triangle seen from above.
    /// </summary>
    private static IEnumerable<Hit> Hits(Surface surface, Triangle triangle, Vector2 origin, Vector2 step)
    {
        // Widening to double before multiplying keeps the products of two floats exact, which
        // matters for the signs of thin triangles.
        static double Cross(Vector2 u, Vector2 v) => (double)u.X * v.Y - (double)u.Y * v.X;

        // The lines are set off by odd shares of a step, so that none runs along the midplane or through a corner.
        Vector2 OnGrid(int vertex) => (surface.At(vertex).AsVector2() - origin) / step - new Vector2(0.4137f, 0.5711f);
        Vector2 a = OnGrid(triangle.A), b = OnGrid(triangle.B), c = OnGrid(triangle.C);
        Vector2 low = Vector2.Min(a, Vector2.Min(b, c)), high = Vector2.Max(a, Vector2.Max(b, c));
        // Twice the signed area seen from above. It is negative where the triangle faces down, and
        // there a line that climbs enters the solid.
        double area = Cross(b - a, c - a);
        // The cast to int may take in a line just outside the triangle, which the weights then
        // reject. The three weights are shares of the area that add up to 1, and they also blend
        // the corner heights into the height of the hit. A triangle seen edge-on has no area: its
        // weights are then not finite numbers, which throws nothing in floating point, and the
        // condition drops it.
        return
            from x in Enumerable.Range((int)low.X, (int)high.X - (int)low.X + 1)
            from y in Enumerable.Range((int)low.Y, (int)high.Y - (int)low.Y + 1)
            let spot = new Vector2(x, y)
            let towardA = Cross(b - spot, c - spot) / area
            let towardB = Cross(c - spot, a - spot) / area
            let towardC = Cross(a - spot, b - spot) / area
            where area != 0 && towardA >= 0 && towardB >= 0 && towardC >= 0
            select new Hit((x, y), towardA * surface.At(triangle.A).Z + towardB * surface.At(triangle.B).Z + towardC * surface.At(triangle.C).Z, area < 0);
    }

    /// <summary>
    /// Line is compared by value, so hits from different triangles on the same line fall into one
    /// group.
    /// </summary>
    private readonly record struct Hit((int X, int Y) Line, double Height, bool Enters);
}
