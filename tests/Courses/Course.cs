/*
 * Models a tube as a curve through a few knots, sampled into closely spaced stations that distance
 * queries and detours work on. Parse builds a course from a table row and MirrorAs derives its
 * mirror image. Lay turns knots into stations, boxes and extent; the constructor, Move and the
 * update of an image go through it, so these stay in agreement. ToString writes the current knots
 * back in the form that Parse reads.
 */
using System.Globalization;

namespace Courses;

/// <summary>A point on the axis of a tube, so many millimetres from its start.</summary>
public readonly record struct Station(Vector3 Place, float Radius, float Along = 0)
{
    public Station Toward(Station next, float share) =>
        new(Vector3.Lerp(Place, next.Place, share), float.Lerp(Radius, next.Radius, share), float.Lerp(Along, next.Along, share));
}

public static class Places
{
    /// <summary>As the tables write it, in whole millimetres.</summary>
    public static string Text(this Vector3 place) => $"{(int)MathF.Round(place.X)},{(int)MathF.Round(place.Y)},{(int)MathF.Round(place.Z)}";
}

/// <summary>One tube of tubes.tsv, or its mirror image.</summary>
public sealed class Course : Obstacle
{
    private const int StationsPerStretch = 8;

    private readonly string kind;
    private Bounds[] stretches = [];

    /// <summary>Which station each knot is.</summary>
    private int[] knotStations = [];

    private Course(BodyPart part, int index, string kind, Station[] knots) : base(part)
    {
        Index = index;
        this.kind = kind;
        // Must be set before Lay, which spaces the stations by Step and so by Girth. Move leaves
        // it as it is. At least one knot is needed, as Average throws on none.
        Girth = knots.Average(knot => knot.Radius);
        Lay(knots);
    }

    /// <summary>Its place among the parts of its row.</summary>
    public int Index { get; }

    /// <summary>The mean radius. The thicker of two tubes has the right of way.</summary>
    public float Girth { get; }

    /// <summary>The distance that the stations keep at most.</summary>
    public float Step => Math.Clamp(1.1f + 0.6f * Girth, 1.5f, 3);

    public Station[] Knots { get; private set; } = [];
    /// <summary>
    /// Lay puts a new array here instead of changing the old one. Easing compares the references to
    /// tell whether a course was moved after its detour was sought.
    /// </summary>
    public Station[] Stations { get; private set; } = [];
    public float Length => Stations[^1].Along;
    public bool HasMoved { get; private set; }

    /// <summary>Arteries and veins fork as trees do. Nerves and lymph vessels also form plexuses, where many meet.</summary>
    public bool IsInTree => Family is "artery" or "vein";

    /// <summary>
    /// Set on the original by MirrorAs, while Original is set on the image. Move carries a change
    /// over to Image but not back, so moves belong on the original.
    /// </summary>
    public Course? Image { get; private set; }
    public Course? Original { get; private set; }

    /// <summary>What its start and its end lie in: its trunk, or the tube that it goes on as.</summary>
    public List<Obstacle>[] Hosts { get; } = [[], []];

    public static Course? Parse(BodyPart part, int index, string text) => Numbers.Parts(text, ' ') is [("tube" or "fine") and string kind, .. string[] points]
        ? new Course(part, index, kind, [.. Numbers.Groups(points, 4).Select(numbers => new Station(numbers.VectorAt(0), numbers[3]))])
        : null;

    public Course MirrorAs(BodyPart image) => Image = new Course(image, Index, kind, Mirror(Knots, image)) { Original = this };

    public Station End(int end) => end == 0 ? Stations[0] : Stations[^1];

    public float FromEnd(int end, Station station) => end == 0 ? station.Along : Length - station.Along;

    public int NearestStation(Vector3 point) => Enumerable.Range(0, Stations.Length).MinBy(i => Vector3.DistanceSquared(Stations[i].Place, point));

    public Vector3 Heading(int station) => (Stations[Math.Min(station + 1, Stations.Length - 1)].Place - Stations[Math.Max(station - 1, 0)].Place).Unit();

    /// <summary>The place that answers to one of the original's.</summary>
    public Vector3 Reflect(Vector3 place) => Original is null ? place : place with { X = Part.MirrorSum - place.X };

    /// <summary>
    /// The height is the distance from the axis less the radius there: with a radius of 2, a point
    /// 3 mm off gives 1 and one 0.5 mm off gives -1.5, inside. When nothing is nearer than reach,
    /// the answer is reach with no direction.
    /// </summary>
    public override Footing At(Vector3 point, float reach)
    {
        var nearest = new Footing(reach, default);
        for (int stretch = 0; stretch < stretches.Length; stretch++)
        {
            // Once the best height is negative the limit is 0, so boxes that hold the point are
            // still searched for a deeper place.
            if (Vector3.Distance(point, stretches[stretch].ClosestPoint(point)) > MathF.Max(nearest.Height, 0))
                continue;
            for (int i = stretch * StationsPerStretch; i < Math.Min((stretch + 1) * StationsPerStretch, Stations.Length - 1); i++)
            {
                Station from = Stations[i], to = Stations[i + 1];
                float share = ShareAlong(point, from.Place, to.Place);
                Vector3 way = point - Vector3.Lerp(from.Place, to.Place, share);
                float height = way.Length() - float.Lerp(from.Radius, to.Radius, share);
                if (height < nearest.Height)
                    nearest = new Footing(height, way.Unit());
            }
        }
        return nearest;
    }

    /// <summary>Moves each station, and finds few knots whose curve passes through them. Knots that stay where they are are kept.</summary>
    public void Move(Vector3[] offsets)
    {
        Station[] wanted = [.. Stations.Select((station, i) => station with { Place = station.Place + offsets[i] })];
        List<int> chosen = [.. knotStations.Where(i => i == 0 || i == wanted.Length - 1 || offsets[i].Length() < 0.1f)];
        // The worst station is never among the chosen ones, so BinarySearch answers the complement
        // of where it belongs: with 0, 8 and 16 chosen, 11 goes in at index 2. The list stays
        // sorted, as WorstFit needs, and the loop ends at the latest when every station is chosen.
        while (WorstFit(wanted, chosen) is int worst)
            chosen.Insert(~chosen.BinarySearch(worst), worst);
        Lay([.. chosen.Select(i => new Station(Vector3.Round(wanted[i].Place * 10) / 10, MathF.Round(wanted[i].Radius, 2)))]);
        Image?.Lay(Mirror(Knots, Image.Part));
        HasMoved = true;
    }

    /// <summary>
    /// Adding 0 turns a negative zero in X into a plain 0, so that no minus sign is written. The
    /// invariant culture keeps decimal points distinct from the commas between numbers.
    /// </summary>
    public override string ToString() => kind + string.Concat(Knots.Select(knot =>
        string.Create(CultureInfo.InvariantCulture, $" {knot.Place.X + 0f:0.##},{knot.Place.Y:0.##},{knot.Place.Z:0.##},{knot.Radius:0.##}")));

    private static Station[] Mirror(Station[] knots, BodyPart image) =>
        [.. knots.Select(knot => knot with { Place = knot.Place with { X = image.MirrorSum - knot.Place.X } })];

    /// <summary>
    /// The tiny addend keeps coinciding ends from giving 0 / 0; the share is then 0. Clamping stays
    /// on the segment: from 0 to 10, a point at 12 gives 1, not 1.2.
    /// </summary>
    private static float ShareAlong(Vector3 point, Vector3 from, Vector3 to) =>
        Math.Clamp(Vector3.Dot(point - from, to - from) / (Vector3.DistanceSquared(from, to) + 1e-9f), 0, 1);

    /// <summary>A place on the curve that the mesher sweeps through these knots.</summary>
    private static Station OnSpan(Station[] knots, int span, float share)
    {
        Station from = knots[span], to = knots[span + 1];
        // The first and last spans lack a neighbour, so the line is prolonged by its own length:
        // from 0 to 4 puts the point before at -4.
        Vector3 before = span > 0 ? knots[span - 1].Place : 2 * from.Place - to.Place;
        Vector3 after = span + 2 < knots.Length ? knots[span + 2].Place : 2 * to.Place - from.Place;
        return new Station(Numbers.CatmullRom(before, from.Place, to.Place, after, share), float.Lerp(from.Radius, to.Radius, share));
    }

    /// <summary>The station that the curve through the chosen ones misses most, if it misses any.</summary>
    private int? WorstFit(Station[] wanted, List<int> chosen)
    {
        const int Pieces = 10;
        Station[] knots = [.. chosen.Select(i => wanted[i])];
        (float Miss, int? Station) worst = (0.25f + 0.08f * Girth, null);
        for (int span = 0; span + 1 < knots.Length; span++)
        {
            Station[] curve = [.. Enumerable.Range(0, Pieces + 1).Select(piece => OnSpan(knots, span, (float)piece / Pieces))];
            for (int i = chosen[span] + 1; i < chosen[span + 1]; i++)
            {
                float miss = Enumerable.Range(0, Pieces).Min(piece => Miss(wanted[i], curve[piece], curve[piece + 1]));
                // The worst miss starts at what is tolerated, 0.41 mm for a Girth of 2, so null
                // means that all stations fit.
                if (miss > worst.Miss)
                    worst = (miss, i);
            }
        }
        return worst.Station;
    }

    /// <summary>
    /// An error in radius counts double: 0.2 mm too thin weighs as much as 0.4 mm off the axis.
    /// </summary>
    private static float Miss(Station wanted, Station from, Station to)
    {
        float share = ShareAlong(wanted.Place, from.Place, to.Place);
        return MathF.Max(
            Vector3.Distance(wanted.Place, Vector3.Lerp(from.Place, to.Place, share)),
            2 * MathF.Abs(wanted.Radius - float.Lerp(from.Radius, to.Radius, share)));
    }

    private void Lay(Station[] knots)
    {
        List<Station> stations = [knots[0] with { Along = 0 }];
        knotStations = new int[knots.Length];
        for (int span = 0; span + 1 < knots.Length; span++)
        {
            // Knots 10 mm apart at a Step of 1.7 get 6 steps. Coinciding knots still get one, so
            // that each knot has a station of its own.
            int steps = Math.Max(1, (int)MathF.Ceiling(Vector3.Distance(knots[span].Place, knots[span + 1].Place) / Step));
            for (int step = 1; step <= steps; step++)
            {
                Station next = OnSpan(knots, span, (float)step / steps);
                stations.Add(next with { Along = stations[^1].Along + Vector3.Distance(stations[^1].Place, next.Place) });
            }
            knotStations[span + 1] = stations.Count - 1;
        }
        Knots = knots;
        Stations = [.. stations];
        // Neighbouring boxes share a station, so that no segment falls between them, and At must
        // divide them alike: 17 stations make two boxes, 0 to 8 and 8 to 16.
        stretches = [.. Enumerable.Range(0, (stations.Count + StationsPerStretch - 2) / StationsPerStretch).Select(stretch => stations
            .Skip(stretch * StationsPerStretch).Take(StationsPerStretch + 1)
            .Aggregate(Bounds.Empty, (box, station) => box.Including(Bounds.Around(station.Place, new Vector3(2 * station.Radius)))))];
        Extent = stretches.Aggregate(Bounds.Empty, (box, stretch) => box.Including(stretch));
    }
}
