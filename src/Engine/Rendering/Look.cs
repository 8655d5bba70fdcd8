namespace Engine.Rendering;

/// <summary>The pattern that a look draws on its surface. A mesh's grain draws any of them out into streaks.</summary>
public enum DetailKind
{
    None,

    /// <summary>Soft unevenness with fine pits.</summary>
    Grain,

    /// <summary>Ridges upon ridges with narrow dark creases between them: along a grain, bundles of fibres.</summary>
    Ridges,

    /// <summary>Smooth cushions with creases between them.</summary>
    Lobules,

    /// <summary>Ridges that lie level, one above the other.</summary>
    Strata,

    /// <summary>Broad blotches with little fine structure.</summary>
    Mottle,
}

/// <summary>A named surface: its colours, how it takes the light, and its fine pattern. Many renderers share one.</summary>
public sealed class Look(string name)
{
    private static int made;

    public static Look Plain { get; } = new("Plain");

    public string Name { get; } = name;

    /// <summary>What the finer looks of one tissue share: the name as far as the colon.</summary>
    public string Kind { get; } = name.Split(':')[0];

    /// <summary>The surface in full light. An alpha below 1 makes it glass of its own.</summary>
    public Color Color { get; init; } = new(0.8f, 0.8f, 0.8f, 1);

    /// <summary>The colour of vertices that blend away from the first; without one they keep the first.</summary>
    public Color? SecondTone { get; init; }

    /// <summary>What multiplies the colour in shade and in creases. A warm one reads as light that went through flesh.</summary>
    public Color Shade { get; init; } = new(0.45f, 0.45f, 0.48f, 1);

    /// <summary>The strength of highlights, 0..1.</summary>
    public float Shine { get; init; } = 0.15f;

    /// <summary>0 spreads highlights wide, 1 makes them small and sharp, as on a wet surface.</summary>
    public float Gloss { get; init; } = 0.3f;

    /// <summary>How far light creeps round into the shade, 0..1.</summary>
    public float Softness { get; init; } = 0.3f;

    /// <summary>How much neighbours of this look differ in shade, as a fraction of their brightness.</summary>
    public float Variation { get; init; }

    public DetailKind Detail { get; init; }

    /// <summary>The size of the pattern's largest features, in world units.</summary>
    public float DetailSize { get; init; } = 0.03f;

    /// <summary>How strongly the pattern colours the surface, 0..1.</summary>
    public float DetailContrast { get; init; }

    /// <summary>How strongly the pattern tilts the surface, 0..1.</summary>
    public float DetailRelief { get; init; }

    /// <summary>It is not seen itself, and hides what is drawn behind it afterwards.</summary>
    public bool OnlyHides { get; init; }

    public bool IsTranslucent => Color.A < 1;

    /// <summary>A place among all looks, so that everything of one look can be drawn in one go.</summary>
    internal int Order { get; } = Interlocked.Increment(ref made);
}
