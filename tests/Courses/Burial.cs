namespace Courses;

/// <summary>What belongs in the fat under the skin has a muscle, tendon or retinaculum between itself and the skin for so many millimetres.</summary>
public sealed record Burial(Course Course, Solid Over, float Length, Vector3 Place)
{
    /// <summary>In millimetres: what is shorter only grazes a rim.</summary>
    private const float Shortest = 2.5f;

    /// <summary>In millimetres: nothing that covers a skin vein or nerve lies farther out than this.</summary>
    private const float Reach = 60;

    /// <summary>All that covers.tsv does not know, the longest first.</summary>
    public static Burial[] FindAll(Anatomy body) =>
    [
        .. body.Courses.Where(course => body.Covers.Know(course.Part)).AsParallel().AsOrdered().SelectMany(course => Of(course, body)).ToArray()
            .OrderByDescending(burial => burial.Length),
    ];

    public static IEnumerable<Burial> Of(Course course, Anatomy body)
    {
        Solid[] sheets = [.. body.Around(course, Reach).OfType<Solid>().Where(solid => solid.IsSheet)];
        var rays = RaysFrom(course, body);
        foreach (Solid sheet in sheets)
        {
            float length = 0;
            List<Vector3> places = [];
            for (int i = 0; i < rays.Length; i++)
                if (sheet.Covers(rays[i].From, rays[i].Outward, rays[i].Depth))
                {
                    length += (course.Stations[Math.Min(i + 1, rays.Length - 1)].Along - course.Stations[Math.Max(i - 1, 0)].Along) / 2;
                    places.Add(course.Stations[i].Place);
                }
            if (length > MathF.Max(Shortest, body.Covers.Allowed(course.Part, sheet.Part)))
                yield return new Burial(course, sheet, length, places[places.Count / 2]);
        }
    }

    private static (Vector3 From, Vector3 Outward, float Depth)[] RaysFrom(Course course, Anatomy body) =>
        [.. course.Stations.Select(station => RayFrom(station, course, body))];

    /// <summary>The way from a tube's axis to the nearest skin, under which the tube is pressed.</summary>
    public static (Vector3 From, Vector3 Outward, float Depth) RayFrom(Station station, Course course, Anatomy body)
    {
        const float Room = 0.3f;
        Outside skin = body.Obstacles.OfType<Outside>().Where(course.SharesABodyWith).MinBy(skin => skin.At(station.Place, Reach).Height)!;
        Vector3 outward = -skin.Inward(station.Place);
        float depth = skin.At(station.Place, Reach).Height, pressed = MathF.Max(station.Radius + Room - depth, 0);
        float sunk = Math.Clamp(station.Radius / 3, 0.1f, 0.6f) - pressed;
        return (station.Place + outward * sunk, outward, depth - sunk);
    }

    /// <summary>
    /// How far each station of the course must move to lie on what covers it, as far as the skin leaves room. Null where that is
    /// so far that it was laid there on purpose: covers.tsv lacks a row, or someone must lay it anew.
    /// </summary>
    public Vector3[]? Lifts(Anatomy body)
    {
        const float Slope = 0.35f, Gap = 0.2f, Highest = 8;
        var rays = RaysFrom(Course, body);
        float[] lifts = new float[rays.Length];
        for (int i = 0; i < rays.Length; i++)
            if (Over.Covers(rays[i].From, rays[i].Outward, rays[i].Depth))
            {
                (Vector3 from, Vector3 outward, float depth) = rays[i];
                float top = depth - Over.Cast(from + outward * depth, -outward, depth), radius = Course.Stations[i].Radius;
                lifts[i] = MathF.Min(top + radius + Gap, depth - radius) + Vector3.Dot(from - Course.Stations[i].Place, outward);
            }
        return lifts.Max() > Highest ? null : [.. rays.Select((ray, i) => ray.Outward * MathF.Max(0, Course.Stations.Select((station, k) => lifts[k] - Slope * MathF.Abs(station.Along - Course.Stations[i].Along)).Max()))];
    }

    public override string ToString() => $"{Course.Part.Label} runs under {Over.Part.Label} for {Length:0} mm at {Place.Text()}";
}
