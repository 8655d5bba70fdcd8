namespace Engine.Rendering;

/// <summary>The glow around what shines: highlights and tinted surfaces.</summary>
public sealed record Bloom
{
    public bool Enabled { get; set; }

    /// <summary>In percent of the light that passes the threshold.</summary>
    public float Intensity { get; set; } = 25;

    /// <summary>The brightness at which glowing begins; 1 is plain white.</summary>
    public float Threshold { get; set; } = 1.2f;

    /// <summary>How far the glow reaches: each step doubles it.</summary>
    public float Diffusion { get; set; } = 5;

    /// <summary>How gently glowing begins below the threshold, 0..1.</summary>
    public float SoftKnee { get; set; }

    /// <summary>Adds the wide haze of a dusty lens.</summary>
    public float DirtIntensity { get; set; }
}
