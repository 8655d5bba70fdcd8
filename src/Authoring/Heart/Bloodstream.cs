namespace Authoring.Heart;

/// <summary>
/// The drops of blood in one half of the heart, from its rows of blood.tsv. Amounts are counted in the blood of one beat. Each lane holds
/// one drop for every such amount, so drops cross a valve only while blood does, and after a beat each stands where the one ahead stood.
/// </summary>
public sealed class Bloodstream
{
    /// <summary>What veins and atrium, the full ventricle, and the artery hold. A ventricle gives up three fifths of its blood.</summary>
    private const float InAtrium = 1.2f, InVentricle = 5f / 3, InArtery = 0.8f;

    /// <summary>The share of the artery's outflow that goes on between beats, as its wall recoils.</summary>
    private const float Recoil = 0.3f;

    /// <summary>In millimetres.</summary>
    private const float DropRadius = 0.85f, Clearance = 1.6f;

    /// <summary>The share of its first and last stretch over which a drop grows and fades.</summary>
    private const float Fading = 0.12f;

    private const int StepsInSpan = 5;

    private readonly Heartbeat beat;
    private readonly List<(MeasuredLine[] Stretches, float Lead, float Size)> lanes = [];

    public Bloodstream(IEnumerable<TableRow> routes, Heartbeat beat, SculptTable works)
    {
        this.beat = beat;
        var chance = new Random(1);
        foreach (TableRow route in routes)
        {
            Vector4[] line = Spindle.Line($"{route["atrium"]} {route["ventricle"]} {route["artery"]}", StepsInSpan);
            int inflow = (route.List("atrium", ' ').Length - 1) * StepsInSpan;
            int outflow = inflow + route.List("ventricle", ' ').Length * StepsInSpan;

            // Where the way is wide the blood is slow.
            float[] widths = Array.ConvertAll(line, knot => MathF.Pow(knot.W, 1.5f));
            for (int lane = 0; lane < route.Int("lanes"); lane++)
            {
                Vector4[] way = Lane(line, InBall(chance), works[route["room"]]);
                MeasuredLine Stretch(Range range) => new(way[range], widths[range]);
                MeasuredLine[] stretches = [Stretch(..(inflow + 1)), Stretch(inflow..(outflow + 1)), Stretch(outflow..)];
                lanes.Add((stretches, chance.NextSingle(), float.Lerp(0.8f, 1.15f, chance.NextSingle())));
            }
        }
    }

    public Surface At(int frame, Func<Vector3, Vector3> carried)
    {
        float[] borders = Borders(frame);
        float first = Borders(0)[^1], last = Borders(Heartbeat.Frames)[0];
        var surface = new Surface();
        foreach ((MeasuredLine[] stretches, float lead, float size) in lanes)
            for (float number = first + lead; number < last; number++)
            {
                int stretch = number > borders[1] ? 0 : number > borders[2] ? 1 : 2;
                float share = (borders[stretch] - number) / (borders[stretch] - borders[stretch + 1]);
                float grown = stretch == 0 ? Numbers.Ease(0, Fading, share) : stretch == 2 ? Numbers.Ease(1, 1 - Fading, share) : 1;
                AddDrop(surface, carried(stretches[stretch][share].AsVector3()), MathF.Max(DropRadius * size * grown, 0.01f));
            }
        return surface;
    }

    private static Vector3 InBall(Random chance)
    {
        Vector3 point;
        do point = new Vector3(chance.NextSingle(), chance.NextSingle(), chance.NextSingle()) * 2 - Vector3.One;
        while (point.Length() is > 1 or < 0.35f);
        return point;
    }

    private static Vector4[] Lane(Vector4[] line, Vector3 aside, Form room) => [.. line.Select((knot, i) =>
    {
        Vector3 heading = (line[Math.Min(i + 1, line.Length - 1)] - line[Math.Max(i - 1, 0)]).AsVector3().Unit();
        Vector3 place = knot.AsVector3() + aside.Across(heading) * knot.W;
        for (int round = 0; round < 3 && room.Distance(place) + Clearance is > 0 and float beyond; round++)
            place -= room.Slope(place).Unit() * beyond;
        return new Vector4(place, knot.W);
    })];

    private static void AddDrop(Surface surface, Vector3 place, float radius)
    {
        Vector4 Knot(float height, float width) => new(place + Vector3.UnitZ * (height * radius), width * radius);
        surface.AddSpindle([Knot(-1, 0), Knot(-0.47f, 0.92f), Knot(0.47f, 0.92f), Knot(1, 0)], 6);
    }

    /// <summary>The numbers of the drops that are just entering the veins, the ventricle and the artery, and leaving the artery.</summary>
    private float[] Borders(int frame)
    {
        float time = (float)frame / Heartbeat.Frames, ejected = beat.Ejected(frame), full = InVentricle - beat.Emptied[0];
        return [full + InAtrium + time, full + beat.Received(frame), ejected, float.Lerp(ejected, time, Recoil) - InArtery];
    }
}
