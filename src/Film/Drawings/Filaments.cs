namespace Film.Drawings;

/// <summary>The colours of the filaments, and the head of a myosin molecule.</summary>
internal static class Filaments
{
    public static readonly Tissue Myosin = Tissue.Of(0xD8584C, 0x741C28, 0.6f), Actin = Tissue.Of(0x78B0E4, 0x2C5494, 0.6f);

    /// <summary>One turn of a head's work: it takes hold by 0.15, swings until 0.45, lets go by 0.65 and is cocked again at 1.</summary>
    public static (float Reach, float Swing) Stroke(float phase) =>
        (Ease(phase, 0, 0.15f) * Ease(phase, 0.65f, 0.55f), Ease(phase, 0.2f, 0.45f) * Ease(phase, 0.95f, 0.72f));
}
