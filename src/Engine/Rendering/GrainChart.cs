using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>
/// Finds for every vertex the point at which its detail pattern is read, unless it brings one. Without grain that is the position itself.
/// With grain it is the surface squashed along its fibres, so that any even pattern is drawn out into streaks that
/// bend and fan out with them, at no cost to the shader. The squashed shape is a least-squares fit: over each
/// triangle the coordinates should hardly change along the fibres and keep their spacing across them.
/// </summary>
/// <remarks>Within, places have a fourth coordinate, which stays nought: the processor reads and writes them in half the time.</remarks>
public static class GrainChart
{
    /// <summary>What is left of a length along full grain.</summary>
    public const float Squash = 0.045f;

    /// <summary>Where fibres converge, following them matters this much more than keeping their spacing.</summary>
    private const float AlongWeight = 24;

    /// <summary>The share of a fibre's direction that lies in a triangle which cuts through it, and in one along which it runs.</summary>
    private const float FullyCut = 0.35f, FullyHeld = 0.7f;

    private const int MostIterations = 300;

    /// <summary>As a share of the error without any fit.</summary>
    private const float Tolerance = 3e-6f;

    /// <summary>How often the wishes are turned to suit what came out. A sheet that twists along its fibres has no chart that keeps its directions.</summary>
    private const int Turns = 8;

    /// <summary>
    /// A wish: over triangle A, B, C the corners' coordinates, weighted by Slope, should add up to Target.
    /// Each triangle has two, one along its fibres and one across.
    /// </summary>
    private readonly record struct Wish(int A, int B, int C, Vector3 Slope, Vector4 Target);

    public static Vector3[] Solve(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles)
    {
        var chart = new Vector4[vertices.Length];
        bool hasGrain = false;
        for (int i = 0; i < chart.Length; i++)
        {
            chart[i] = (vertices[i].Detail ?? vertices[i].Position).AsVector4();
            hasGrain |= vertices[i].Detail is null && vertices[i].Grain != Vector3.Zero;
        }
        if (!hasGrain)
            return Array.ConvertAll(chart, place => place.AsVector3());

        var wishes = new List<Wish>();
        for (int i = 0; i < triangles.Length; i += 3)
            AddWishes(wishes, vertices, triangles[i], triangles[i + 1], triangles[i + 2]);
        float goal = 0;
        Fit(chart, wishes, ref goal);
        for (int turn = 0; turn < Turns; turn++)
        {
            Turn(wishes, chart);
            Fit(chart, wishes, ref goal);
        }
        Centre(chart);
        return Array.ConvertAll(chart, place => place.AsVector3());
    }

    /// <summary>Its place means nothing, and near nought a <see cref="PackedVertex"/> keeps it most exactly.</summary>
    private static void Centre(Vector4[] chart)
    {
        Vector4 middle = chart.Aggregate((sum, place) => sum + place) / chart.Length;
        for (int i = 0; i < chart.Length; i++)
            chart[i] -= middle;
    }

    /// <summary>
    /// Only lengths and right angles matter to the pattern, so each triangle's wishes may face the way in which its chart lies across the
    /// fibres. Along them the chart is so short that its own direction means little: following that would fold it to and fro.
    /// </summary>
    private static void Turn(List<Wish> wishes, Vector4[] chart)
    {
        for (int i = 0; i < wishes.Count; i += 2)
        {
            (Wish along, Wish across) = (wishes[i], wishes[i + 1]);
            Vector4 newAcross = Gather(chart, across);
            if (newAcross.LengthSquared() < 1e-12f)
                continue;
            newAcross = Vector4.Normalize(newAcross);
            Vector4 newAlong = along.Target - newAcross * Vector4.Dot(along.Target, newAcross);
            wishes[i + 1] = across with { Target = newAcross * across.Target.Length() };
            if (newAlong.LengthSquared() > 1e-12f)
                wishes[i] = along with { Target = Vector4.Normalize(newAlong) * along.Target.Length() };
        }
    }

    private static void AddWishes(List<Wish> wishes, ReadOnlySpan<Vertex> vertices, int a, int b, int c)
    {
        Vector3 pa = vertices[a].Position, pb = vertices[b].Position, pc = vertices[c].Position;
        Vector3 normal = Vector3.Cross(pb - pa, pc - pa);
        float doubleArea = normal.Length();
        float longestSquared = MathF.Max((pb - pa).LengthSquared(), MathF.Max((pc - pb).LengthSquared(), (pa - pc).LengthSquared()));

        // A sliver has huge slopes and would outvote all its neighbours.
        if (doubleArea <= longestSquared * 0.002f)
            return;
        normal /= doubleArea;

        Vector3 grain = MeanGrain(vertices[a].Grain, vertices[b].Grain, vertices[c].Grain);
        float strength = MathF.Min(grain.Length(), 1);
        Vector3 axis = strength > 0 ? Vector3.Normalize(grain) : Vector3.Zero;
        Vector3 inPlane = axis - normal * Vector3.Dot(axis, normal);
        Vector3 along = Vector3.Normalize(inPlane.LengthSquared() > 1e-6f ? inPlane : pb - pa);

        // On a curved surface no flat triangle holds its fibres exactly. Only one that they clearly leave shows their ends.
        float held = Math.Clamp((inPlane.Length() - FullyCut) / (FullyHeld - FullyCut), 0, 1);
        float length = float.Lerp(1, Squash, strength * held * held * (3 - 2 * held));
        Add(along, length, 1 + AlongWeight * strength * inPlane.LengthSquared());
        Add(Vector3.Cross(normal, along), 1, 1);

        void Add(Vector3 direction, float length, float weight)
        {
            Vector3 side = Vector3.Cross(direction, normal) / doubleArea;
            var slope = new Vector3(Vector3.Dot(side, pc - pb), Vector3.Dot(side, pa - pc), Vector3.Dot(side, pb - pa));
            float scale = MathF.Sqrt(weight * doubleArea);
            wishes.Add(new Wish(a, b, c, slope * scale, (direction * (length * scale)).AsVector4()));
        }
    }

    private static Vector3 MeanGrain(Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 sum = a + (Vector3.Dot(a, b) < 0 ? -b : b);
        sum += Vector3.Dot(sum, c) < 0 ? -c : c;
        return sum == Vector3.Zero ? sum : Vector3.Normalize(sum) * ((a.Length() + b.Length() + c.Length()) / 3);
    }

    /// <summary>
    /// Conjugate gradients on the normal equations, scaled by their diagonal; x, y and z share one matrix. They end at an error that the first
    /// fit sets as the <paramref name="goal"/>.
    /// </summary>
    private static void Fit(Vector4[] chart, List<Wish> wishes, ref float goal)
    {
        var diagonal = new float[chart.Length];
        var residual = new Vector4[chart.Length];
        Array.Fill(diagonal, 1e-6f);
        foreach (Wish wish in wishes)
        {
            Spread(residual, wish, wish.Target - Gather(chart, wish));
            diagonal[wish.A] += wish.Slope.X * wish.Slope.X;
            diagonal[wish.B] += wish.Slope.Y * wish.Slope.Y;
            diagonal[wish.C] += wish.Slope.Z * wish.Slope.Z;
        }

        var direction = new Vector4[chart.Length];
        var response = new Vector4[chart.Length];
        float error = Error(residual, diagonal), carry = 0;
        goal = MathF.Max(goal, error * Tolerance);
        for (int iteration = 0; iteration < MostIterations && error > goal; iteration++)
        {
            for (int i = 0; i < chart.Length; i++)
                direction[i] = residual[i] / diagonal[i] + direction[i] * carry;
            float curvature = Respond(direction, response, wishes);
            if (curvature <= 0)
                return;

            float step = error / curvature, previous = error;
            for (int i = 0; i < chart.Length; i++)
            {
                chart[i] += direction[i] * step;
                residual[i] -= response[i] * step;
            }
            error = Error(residual, diagonal);
            carry = error / previous;
        }
    }

    private static float Respond(Vector4[] direction, Vector4[] response, List<Wish> wishes)
    {
        Array.Clear(response);
        float curvature = 0;
        foreach (ref readonly Wish wish in CollectionsMarshal.AsSpan(wishes))
        {
            Vector4 change = Gather(direction, wish);
            curvature += change.LengthSquared();
            Spread(response, wish, change);
        }
        return curvature;
    }

    private static float Error(Vector4[] residual, float[] diagonal)
    {
        float sum = 0;
        for (int i = 0; i < residual.Length; i++)
            sum += residual[i].LengthSquared() / diagonal[i];
        return sum;
    }

    private static Vector4 Gather(Vector4[] values, in Wish wish) =>
        (values[wish.B] - values[wish.A]) * wish.Slope.Y + (values[wish.C] - values[wish.A]) * wish.Slope.Z;

    private static void Spread(Vector4[] values, in Wish wish, Vector4 amount)
    {
        values[wish.A] += amount * wish.Slope.X;
        values[wish.B] += amount * wish.Slope.Y;
        values[wish.C] += amount * wish.Slope.Z;
    }
}
