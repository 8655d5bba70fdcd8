using System.Runtime.InteropServices;

namespace Authoring.Body.Geometry;

/// <summary>Where a point stands over a surface: how high (negative inside), and which way is out.</summary>
public readonly record struct Footing(float Height, Vector3 Outward)
{
    /// <summary>The nearest triangle.</summary>
    public Facet Facet { get; init; }
}

/// <summary>A tree of boxes around the triangles of a surface, to find what a ray meets first.</summary>
public sealed class RayTree
{
    private const int LeafSize = 4;

    /// <summary>In millimetres: how far a wall is looked for, and so far under it a ray starts that shall not meet it.</summary>
    private const float WidestGirth = 200, Skin = 0.1f;

    private readonly Facet[] facets;
    private readonly List<Node> nodes = [];

    public RayTree(Surface surface)
    {
        facets = [.. surface.Triangles.Select(triangle => new Facet(surface, triangle))];
        Grow(0, facets.Length, new float[facets.Length]);
    }

    /// <summary>The distance to the first triangle along a unit direction, or <paramref name="limit"/> when none is nearer.</summary>
    public float Cast(Vector3 origin, Vector3 direction, float limit)
    {
        Vector3 inverse = Vector3.One / direction;
        ReadOnlySpan<Node> tree = CollectionsMarshal.AsSpan(nodes);
        for (int i = 0; i < tree.Length;)
        {
            ref readonly Node node = ref tree[i];
            if (!node.IsMet(origin, inverse, limit))
            {
                i = node.Skip;
                continue;
            }
            foreach (ref readonly Facet facet in facets.AsSpan(node.First, node.Count))
                limit = facet.Cast(origin, direction, limit);
            i++;
        }
        return limit;
    }

    /// <summary>Half of what lies between the wall nearest to a place and the one across; 0 far from any.</summary>
    public float GirthAt(Vector3 place) => Nearest(place, WidestGirth) is { } foot
        ? Cast(place - foot.Outward * (foot.Height + Skin), -foot.Outward, WidestGirth) / 2
        : 0;

    /// <summary>Whether a point lies inside: on the way out more faces are left than entered.</summary>
    public bool Holds(Vector3 point)
    {
        // Askew, so that it runs along no face and through no corner.
        Vector3 direction = new Vector3(0.37f, 0.23f, 0.9f).Unit(), inverse = Vector3.One / direction;
        int left = 0;
        ReadOnlySpan<Node> tree = CollectionsMarshal.AsSpan(nodes);
        for (int i = 0; i < tree.Length;)
        {
            ref readonly Node node = ref tree[i];
            bool isMet = node.IsMet(point, inverse, float.MaxValue);
            if (isMet)
                foreach (ref readonly Facet facet in facets.AsSpan(node.First, node.Count))
                    if (facet.Cast(point, direction, float.MaxValue) < float.MaxValue)
                        left += MathF.Sign(Vector3.Dot(Vector3.Cross(facet.U, facet.V), direction));
            i = isMet ? i + 1 : node.Skip;
        }
        return left > 0;
    }

    /// <summary>How a point stands to the nearest triangle, if there is one within reach.</summary>
    public Footing? Nearest(Vector3 point, float reach)
    {
        // Triangles that meet at the nearest edge or corner vote on which side is outside.
        const float Tie = 1e-3f;
        Vector3 way = default, outside = default;
        Facet nearest = default;
        ReadOnlySpan<Node> tree = CollectionsMarshal.AsSpan(nodes);
        if (tree[0].DistanceTo(point) > reach + Tie)
            return null;

        // With a good guess most boxes can be left out from the beginning.
        reach = MathF.Min(reach, GuessAt(point) + 4 * Tie);
        for (int i = 0; i < tree.Length; i++)
        {
            ref readonly Node node = ref tree[i];
            if (node.DistanceTo(point) > reach + Tie)
            {
                i = node.Skip - 1;
                continue;
            }
            foreach (ref readonly Facet facet in facets.AsSpan(node.First, node.Count))
            {
                Vector3 offset = point - facet.At(facet.SharesNearest(point));
                float distance = offset.Length();
                if (distance < reach - Tie)
                    (reach, way, outside, nearest) = (distance, offset, default, facet);
                if (distance < reach + Tie)
                    outside += Vector3.Cross(facet.U, facet.V).Unit();
            }
        }
        float side = Vector3.Dot(way, outside) < 0 ? -1 : 1;
        return outside == default ? null : new Footing(reach * side, reach > 0.01f ? way.Unit() * side : outside.Unit()) { Facet = nearest };
    }

    /// <summary>The distance to a triangle in the box that seems nearest to a point.</summary>
    private float GuessAt(Vector3 point)
    {
        ReadOnlySpan<Node> tree = CollectionsMarshal.AsSpan(nodes);
        int i = 0;
        while (tree[i].Skip > i + 1)
        {
            int second = tree[i + 1].Skip;
            i = tree[i + 1].DistanceTo(point) <= tree[second].DistanceTo(point) ? i + 1 : second;
        }
        float least = float.PositiveInfinity;
        foreach (ref readonly Facet facet in facets.AsSpan(tree[i].First, tree[i].Count))
            least = MathF.Min(least, Vector3.Distance(point, facet.At(facet.SharesNearest(point))));
        return least;
    }

    private void Grow(int first, int count, float[] keys)
    {
        Bounds box = Bounds.Empty;
        foreach (Facet facet in facets.AsSpan(first, count))
            box = box.Including(facet.Corner).Including(facet.Corner + facet.U).Including(facet.Corner + facet.V);
        int index = nodes.Count;
        nodes.Add(default);
        if (count > LeafSize)
        {
            Vector3 size = box.Size;
            int axis = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
            for (int i = first; i < first + count; i++)
                keys[i] = (facets[i].Corner * 3 + facets[i].U + facets[i].V)[axis];
            Array.Sort(keys, facets, first, count);
            Grow(first, count / 2, keys);
            Grow(first + count / 2, count - count / 2, keys);
        }
        nodes[index] = new Node(box, first, count > LeafSize ? 0 : count, nodes.Count);
    }

    /// <summary>Children follow their parent directly; <c>Skip</c> is the node after all of them.</summary>
    private readonly record struct Node(Bounds Box, int First, int Count, int Skip)
    {
        public float DistanceTo(Vector3 point) => Vector3.Distance(point, Vector3.ClampNative(point, Box.Min, Box.Max));

        /// <summary>Whether a ray, given by the inverse of its direction, runs through the box before the limit.</summary>
        public bool IsMet(Vector3 origin, Vector3 inverse, float limit)
        {
            Vector3 a = (Box.Min - origin) * inverse, b = (Box.Max - origin) * inverse;
            Vector3 near = Vector3.MinNative(a, b), far = Vector3.MaxNative(a, b);
            float enter = float.MaxNative(float.MaxNative(near.X, near.Y), float.MaxNative(near.Z, 0));
            return enter <= float.MinNative(float.MinNative(far.X, far.Y), float.MinNative(far.Z, limit));
        }
    }
}
