namespace Engine.Canvas;

/// <summary>The quads that show the UI now, and the part of the screen in which they differ from those last drawn.</summary>
internal sealed class CanvasFrame
{
    private List<Quad> previous = [];
    private int version = -1;

    public List<Quad> Quads { get; private set; } = [];

    /// <summary>Grows with every change until the one who draws empties it.</summary>
    public Rect Damage { get; set; }

    /// <summary>Lays out and paints what is due. Costs next to nothing when nothing is.</summary>
    public void Refresh()
    {
        foreach (ref readonly var quad in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Quads))
            if (((quad.Source as RenderTexture)?.Version ?? (quad.Source as MovingPicture)?.Version) is { } now
                && now != quad.SourceVersion)
                DisplayList.Invalidate();
        DisplayList.Current();
        if (version == DisplayList.Version) return;
        (previous, Quads) = (Quads, previous);
        DisplayList.Emit(Quads);
        version = DisplayList.Version;
        NoteDifferences();
    }

    private void NoteDifferences()
    {
        int before = previous.Count, now = Quads.Count;
        while (before > 0 && now > 0 && previous[before - 1] == Quads[now - 1]) (before, now) = (before - 1, now - 1);
        for (int i = 0; i < Math.Max(before, now); i++)
        {
            if (i < before && i < now && previous[i] == Quads[i]) continue;
            if (i < before) Damage = Damage.Including(previous[i].Bounds);
            if (i < now) Damage = Damage.Including(Quads[i].Bounds);
        }
    }
}
