using System.Runtime.InteropServices;

namespace Engine.Rendering;

/// <summary>What one camera has to draw. It is gathered anew for every frame and knows whether anything differs.</summary>
internal sealed class DrawList
{
    private readonly List<DrawItem> items = [];
    private readonly List<long> solidKeys = [], glassKeys = [];
    private readonly List<int> solid = [], glass = [], shining = [];
    private readonly HashSet<string> walls = [], standingWalls = [];

    public ref readonly DrawItem this[int index] => ref CollectionsMarshal.AsSpan(items)[index];

    public IEnumerable<DrawItem> All => items;

    /// <summary>The view that it was last arranged for.</summary>
    public Viewpoint Viewpoint { get; private set; }

    /// <summary>The solid items in view, those of one look together.</summary>
    public ReadOnlySpan<int> Solid => CollectionsMarshal.AsSpan(solid);

    /// <summary>The see-through items in view, by queue and then from far to near.</summary>
    public ReadOnlySpan<int> Glass => CollectionsMarshal.AsSpan(glass);

    /// <summary>The solid items that are drawn once more over the glass; none while nothing in view is faded.</summary>
    public ReadOnlySpan<int> Shining => CollectionsMarshal.AsSpan(shining);

    /// <summary>
    /// A point at distance z has the depth X + Y / z. The range hugs what is in view, not the camera's clip planes,
    /// so a near plane of 0.01 costs no precision until something really comes that close.
    /// </summary>
    public Vector2 DepthRange { get; private set; }

    /// <summary>Whether a room is closed all around, so that it is dark inside: no wall is hidden or faded.</summary>
    public bool IsRoomClosed { get; private set; }

    /// <summary>Notes the state of every renderer that the mask shows. True if that differs from the last time.</summary>
    public bool Gather(int layerMask)
    {
        Span<float> lighting = stackalloc float[32];
        Light.SumByLayer(lighting);

        walls.Clear();
        standingWalls.Clear();
        int count = 0;
        bool changed = false;
        foreach (Renderer renderer in Renderer.All)
        {
            if (renderer.Wall is { } missing)
                walls.Add(missing);
            if (!renderer.IsShownBy(layerMask))
                continue;
            DrawItem item = renderer.Describe(lighting[renderer.Object.Layer]);
            if (renderer.Wall is { } wall && !item.IsGlass)
                standingWalls.Add(wall);
            if (count == items.Count)
                items.Add(default);
            ref DrawItem known = ref CollectionsMarshal.AsSpan(items)[count++];
            if (known == item)
                continue;
            known = item;
            changed = true;
        }
        bool isClosed = walls.Count > 0 && standingWalls.Count == walls.Count;
        changed |= count < items.Count || isClosed != IsRoomClosed;
        IsRoomClosed = isClosed;
        items.RemoveRange(count, items.Count - count);
        return changed;
    }

    /// <summary>Leaves out what lies outside the view and sorts the rest.</summary>
    public void Arrange(in Viewpoint viewpoint)
    {
        Viewpoint = viewpoint;
        solidKeys.Clear();
        glassKeys.Clear();
        float nearest = float.MaxValue, farthest = viewpoint.Near;
        for (int index = 0; index < items.Count; index++)
        {
            ref readonly DrawItem item = ref this[index];
            Bounds seen = item.Renderer.OwnBounds.Transformed(item.World * viewpoint.View);
            (Vector3 center, Vector3 reach) = (seen.Center, seen.Size / 2);
            if (!viewpoint.Sees(center, reach))
                continue;
            nearest = MathF.Min(nearest, center.Z - reach.Z);
            farthest = MathF.Max(farthest, center.Z + reach.Z);

            // Late queues lie outermost. Solid, they go first, and what they cover is never shaded.
            if (item.IsGlass)
            {
                int queue = item.ShinesThrough && item.Tint.A == 1 ? Renderer.LastQueue : item.Queue;
                glassKeys.Add(Key(queue, 1 - Math.Clamp(center.Z / viewpoint.Far, 0, 1), index));
            }
            else
                solidKeys.Add(Key(Renderer.LastQueue - item.Queue, item.Look.Order % 4096 / 4096f, index));
        }
        Sort(solidKeys, solid);
        Sort(glassKeys, glass);
        ChooseShining();

        float far = MathF.Min(viewpoint.Far, farthest * 2 + 1);
        float near = MathF.Max(viewpoint.Near, MathF.Min(nearest, far) * 0.9f);
        DepthRange = new Vector2(far + near, -2 * far * near) / (far - near);
    }

    private void ChooseShining()
    {
        shining.Clear();
        bool anyIsFaded = false;
        foreach (int index in glass)
            anyIsFaded |= this[index].Tint.A < 1;
        if (!anyIsFaded)
            return;
        foreach (int index in solid)
        {
            if (this[index].ShinesThrough)
                shining.Add(index);
        }
    }

    private static long Key(int queue, float place, int index) => (long)queue << 49 | (long)(place * (1 << 24)) << 24 | (long)index;

    private static void Sort(List<long> keys, List<int> indices)
    {
        keys.Sort();
        indices.Clear();
        foreach (long key in keys)
            indices.Add((int)(key & 0xFFFFFF));
    }
}
