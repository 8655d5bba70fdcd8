/*
 * Measures where a course runs inside another structure for longer than allowed. FindAll asks Find
 * about the neighbours of each course that have a finite allowance, then merges the results for
 * each pair of parts. Find relies on Measure, which walks the stations and, where nothing is
 * allowed and the way inside is short, turns to FindHole for sheets or FindCut for tubes. Detour
 * uses Find too, to learn whether a neighbour is crossed at all.
 */
namespace Courses;

/// <summary>
/// A vessel, nerve or duct lies in another structure for so many millimetres, deepest at a place. Through a thin sheet the way is short:
/// there it counts that it <paramref name="Pierces"/> it.
/// </summary>
public sealed record Crossing(BodyPart Tube, BodyPart Other, float Length, float Depth, Vector3 Place, bool Pierces = false)
{
    /// <summary>In millimetres: what is shorter only grazes a facet.</summary>
    private const float Shortest = 3.1f;

    private const float Reach = 8;

    /// <summary>The tubes that would have to give way.</summary>
    public IReadOnlyList<Course> Courses { get; private init; } = [];

    /// <summary>The same for both sides and both sexes.</summary>
    public (string Tube, string Other) Names => (Tube.PlainLabel, Other.Tissue == "skin" ? "Skin" : Other.PlainLabel);

    /// <summary>All crossings that passages.tsv does not know, the longest first.</summary>
    public static Crossing[] FindAll(Anatomy body) =>
    [
        .. body.Courses.AsParallel().AsOrdered()
            .SelectMany(course => Neighbour.Of(course, body, 0).Where(neighbour => float.IsFinite(neighbour.Allowed)).Select(Find))
            .OfType<Crossing>().ToArray()
            .GroupBy(crossing => (crossing.Tube, crossing.Other))
            .Select(pair => pair.MaxBy(crossing => crossing.Depth)! with
            {
                // Two crossings of 5 and 4 mm in one pair become one of 9 mm, while depth, place
                // and Pierces come from the deepest.
                Length = pair.Sum(crossing => crossing.Length),
                Courses = [.. pair.SelectMany(crossing => crossing.Courses)],
            })
            .OrderByDescending(crossing => crossing.Length),
    ];

    /// <summary>
    /// Where one tube lies in another, either may give way, so both are listed; where it pierces,
    /// only the piercing course is.
    /// </summary>
    public static Crossing? Find(Neighbour neighbour) =>
        Measure(neighbour) is { } crossing ? crossing with { Courses = neighbour.Other is Course other && !crossing.Pierces ? [neighbour.Course, other] : [neighbour.Course] } : null;

    private static Crossing? Measure(Neighbour neighbour)
    {
        (Course course, Obstacle other) = (neighbour.Course, neighbour.Other);
        (float Height, Vector3 Place) deepest = (float.MaxValue, default);
        float length = 0;
        for (int i = 0; i < course.Stations.Length; i++)
        {
            Station station = course.Stations[i];
            if (!other.Extent.Contains(station.Place) || !neighbour.Counts(station))
                continue;
            float height = other.At(station.Place, Reach).Height;
            if (height >= neighbour.LowestBeside)
                continue;
            // Each station stands for half the way to either neighbour: with stations at 0, 2, 4
            // and 6 mm and the middle two inside, the length is 2 + 2 = 4. An end station has one
            // side only.
            length += (course.Stations[Math.Min(i + 1, course.Stations.Length - 1)].Along - course.Stations[Math.Max(i - 1, 0)].Along) / 2;
            if (height < deepest.Height)
                deepest = (height, station.Place);
        }
        // Even with nothing allowed, the way must exceed 3.1 mm to count here; shorter ones go on
        // to the searches for a piercing.
        return length > MathF.Max(neighbour.Allowed, Shortest) ? new Crossing(course.Part, other.Part, length, -deepest.Height, deepest.Place)
            : neighbour is { Allowed: 0, Other: Solid { IsSheet: true } sheet } ? FindHole(neighbour, sheet)
            : neighbour is { Allowed: 0, Other: Course tube } ? FindCut(neighbour, tube)
            : null;
    }

    /// <summary>Where a thin tube runs straight through another. The way is so short that it may pass between two stations.</summary>
    private static Crossing? FindCut(Neighbour neighbour, Course tube)
    {
        const float Step = 0.3f;
        Course course = neighbour.Course;
        if (course.Girth > tube.Girth)
            return null;
        (float Height, Station At) deepest = default;
        // The deepest height starts at 0, so only points inside the tube can replace it.
        for (int i = 0; i + 1 < course.Stations.Length; i++)
        {
            Station from = course.Stations[i], to = course.Stations[i + 1];
            float length = to.Along - from.Along;
            // At answers its reach when nothing is nearer, so one call tells whether the tube is
            // at least a whole segment away from the start.
            if (!tube.Extent.Overlaps(Bounds.Around((from.Place + to.Place) / 2, new Vector3(length))) || tube.At(from.Place, length).Height >= length)
                continue;
            for (float along = 0; along < length; along += Step)
            {
                // A segment of 1.7 mm is sampled at 0, 0.3 and so on up to 1.5; its end is the
                // start of the next one.
                Station here = from.Toward(to, along / length);
                float height = tube.At(here.Place, 1).Height;
                if (height < neighbour.Lowest && height < deepest.Height && neighbour.Counts(here))
                    deepest = (height, here);
            }
        }
        // The length is not measured but taken as the width of the piercing tube: a radius of 0.5
        // gives 1 mm.
        return deepest.Height < 0 ? new Crossing(course.Part, tube.Part, 2 * deepest.At.Radius, -deepest.Height, deepest.At.Place, Pierces: true) : null;
    }

    private static Crossing? FindHole(Neighbour neighbour, Solid sheet)
    {
        Course course = neighbour.Course;
        // The first hole between two stations that both count ends the search. Its depth is given
        // as 0, and ToString leaves length and depth out for a piercing.
        for (int i = 0; i + 1 < course.Stations.Length; i++)
            if (neighbour.Counts(course.Stations[i]) && neighbour.Counts(course.Stations[i + 1]) && sheet.HoleOf(course.Stations[i], course.Stations[i + 1]) is { } hole)
                return new Crossing(course.Part, sheet.Part, 2 * course.Stations[i].Radius, 0, hole, Pierces: true);
        return null;
    }

    public override string ToString() => Pierces ? $"{Tube.Label} pierces {Other.Label} at {Place.Text()}" :
        $"{Tube.Label} lies in {(Other.Tissue == "skin" ? "the skin" : Other.Label)} for {Length:0} mm, {Depth:0.0} mm deep at {Place.Text()}";
}
