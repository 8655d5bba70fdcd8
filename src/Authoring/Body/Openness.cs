namespace Authoring.Body;

/// <summary>Ambient occlusion: how much of its surroundings each point of a surface sees, from 0 to 255.</summary>
public static class Openness
{
    /// <summary>Nothing farther away than this, in millimetres, throws a shadow.</summary>
    public const float Reach = 22;

    /// <summary>Rays start this far above the surface, clear of its own triangles.</summary>
    public const float Lift = 0.4f;

    /// <summary>In millimetres: just off a face.</summary>
    private const float Above = 0.02f;

    /// <summary>A neighbour may be hidden by the user, so its shadow is kept lighter than one that a structure throws on itself.</summary>
    private const float NeighbourShadow = 0.5f;

    /// <summary>A face lies against the midplane within so many millimetres of it, and turned toward it by this cosine.</summary>
    private const float Midplane = 1.6f, Flat = 0.9f;

    private const int Rays = 24;

    /// <summary>Spread over the half sphere around +z, thicker toward the pole, as light counts for a matt surface.</summary>
    private static readonly Vector3[] Directions = [.. Enumerable.Range(0, Rays).Select(i =>
    {
        float radius = MathF.Sqrt((i + 0.5f) / Rays * 0.92f), angle = i * 2.399963f;
        return new Vector3(radius * MathF.Cos(angle), radius * MathF.Sin(angle), MathF.Sqrt(1 - radius * radius));
    })];

    /// <summary>
    /// Measures a surface among its neighbours. <paramref name="evenOut"/> keeps a buried structure from being dark all over. What
    /// <paramref name="goesOn"/> as a neighbour must be as bright as that where they meet, or a ring shows: it is not brightened by itself, nor
    /// darkened by the neighbour that its end is buried in.
    /// </summary>
    public static byte[] Measure(Surface surface, RayTree own, RayTree? neighbours, bool evenOut, bool goesOn = false)
    {
        float side = surface.Extent() is var box && (box.Min.X > -Midplane || box.Max.X < Midplane) ? box.Center.X : 0;

        // What is buried, as the ends of a tube are in the nodes that it joins, would darken what sticks out.
        bool IsBuried(Vector3 place) => (evenOut && own.Holds(place)) || (goesOn && neighbours!.Holds(place));
        float[] open = [.. surface.Points.Select(point =>
            !IsBuried(point.Position + point.Normal * Above) ? Measure(point, side, own, neighbours) : goesOn ? float.NaN : 1)];
        float brightest = 1;
        if (goesOn)
            Spread(surface, open);
        if (evenOut)
            open = Soften(surface, open);
        if (evenOut && !goesOn)
            brightest = MathF.Max(0.4f, open.Order().ElementAt(open.Length * 9 / 10));
        return Array.ConvertAll(open, value => (byte)(MathF.Min(1, value / brightest) * 255));
    }

    /// <summary>A copy of the surface with the shadow on each of its points.</summary>
    public static Surface Apply(Surface surface, byte[] openness)
    {
        Surface shaded = Surface.Join([surface]);
        for (int i = 0; i < openness.Length; i++)
            shaded.PointSpan[i].Shadow = 1 - openness[i] / 255f;
        return shaded;
    }

    private static float Measure(SurfacePoint point, float side, RayTree own, RayTree? neighbours)
    {
        Vector3 normal = point.Normal, u = normal.AnyPerpendicular(), v = Vector3.Cross(normal, u);
        Vector3 origin = point.Position + normal * Lift;
        float shadow = 0;

        // A face that lies against the midplane is seen only when the other half is taken away.
        if (MathF.Abs(point.Position.X) < Midplane && normal.X * MathF.Sign(side) < -Flat)
            neighbours = own;
        foreach (Vector3 local in Directions)
        {
            Vector3 direction = u * local.X + v * local.Y + normal * local.Z;
            float dark = Darkness(own.Cast(origin, direction, Reach));

            // No neighbour darkens it further than that.
            if (neighbours is not null && dark < NeighbourShadow)
                dark = MathF.Max(dark, Darkness(neighbours.Cast(origin, direction, Reach)) * NeighbourShadow);
            shadow += dark;
        }
        return 1 - shadow / Rays;
    }

    private static float Darkness(float distance) => 1 - distance * distance / (Reach * Reach);

    /// <summary>Gives each point without a value that of those around it.</summary>
    private static void Spread(Surface surface, float[] values)
    {
        for (int left = int.MaxValue; Array.FindAll(values, float.IsNaN).Length is > 0 and var count && count < left; left = count)
        {
            var sums = new Vector2[values.Length];
            foreach (Triangle triangle in surface.Triangles)
                for (int corner = 0; corner < 3; corner++)
                    for (int next = 1; next < 3; next++)
                        if (values[triangle[(corner + next) % 3]] is var value && !float.IsNaN(value))
                            sums[triangle[corner]] += new Vector2(value, 1);
            for (int i = 0; i < values.Length; i++)
                if (float.IsNaN(values[i]) && sums[i].Y > 0)
                    values[i] = sums[i].X / sums[i].Y;
        }
        for (int i = 0; i < values.Length; i++)
            if (float.IsNaN(values[i]))
                values[i] = 1;
    }

    /// <summary>Mixes each point with those around it, since one stray value would smear over all its triangles.</summary>
    private static float[] Soften(Surface surface, float[] values)
    {
        Vector2[] sums = Array.ConvertAll(values, value => new Vector2(value, 1) * 2);
        foreach (Triangle triangle in surface.Triangles)
        {
            var mean = new Vector2((values[triangle.A] + values[triangle.B] + values[triangle.C]) / 3, 1);
            for (int corner = 0; corner < 3; corner++)
                sums[triangle[corner]] += mean;
        }
        return Array.ConvertAll(sums, sum => sum.X / sum.Y);
    }
}
