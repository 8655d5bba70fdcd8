using SkiaSharp;

namespace Veltis.Media;

/// <summary>Three beats of the ECG across its rectangle, with the usual letters at their waves.</summary>
public sealed class EcgTrace : PaintedGraphic, IThemed
{
    /// <summary>In millivolts, at the bottom. The highest wave reaches the top, and its letters stand above it.</summary>
    private const float Lowest = -0.55f;

    public const float LetterHeight = Space.L;

    private const float Thickness = 3.5f;

    private float[] millivolts = [];
    private float highest = 1;

    public void ApplyTheme() => Color = ColorManager.GetColor("ecg_trace");

    protected override void Wake()
    {
        base.Wake();
        (millivolts, BlocksPointer) = (HeartScene.LoadEcg(), false);
        ApplyTheme();
        highest = millivolts.DefaultIfEmpty(highest).Max();
        int r = Array.IndexOf(millivolts, highest);
        if (r <= 0) return;

        // The P wave is the highest point before the dip of Q, the T wave the highest after that of S.
        int Lowest(Range range) => Array.IndexOf(millivolts, millivolts[range].Min(), range.Start.Value);
        int Highest(Range range) => Array.IndexOf(millivolts, millivolts[range].DefaultIfEmpty().Max(), range.Start.Value);
        AddLetters("P", Highest(..Lowest(..r)));
        AddLetters("QRS", r);
        AddLetters("T", Highest(Lowest(r..)..));
    }

    protected override void Paint(SKCanvas canvas, Vector2 size, float scale)
    {
        int count = millivolts.Length * PlayableSceneController.TotalBeatCycles;
        if (count == 0) return;
        SKPoint At(int i) => new(size.X * scale * i / count, size.Y * scale * (1 - HeightOf(i % millivolts.Length)));
        using var pen = Pens.Round(Thickness * scale);
        using var builder = new SKPathBuilder();
        builder.MoveTo(At(0));
        for (int i = 1; i <= count; i++) builder.LineTo(At(i));
        using var path = builder.Detach();
        canvas.DrawPath(path, pen);
    }

    private float HeightOf(int sample) => (millivolts[sample] - Lowest) / (highest - Lowest);

    private void AddLetters(string letters, int sample)
    {
        if (sample < 0) return;
        float x = (1 + (float)sample / millivolts.Length) / PlayableSceneController.TotalBeatCycles, y = HeightOf(sample);
        this.AddWords(letters, TextStyle.Section with { Size = TypeScale.Caption - 2 }, letters).OneLine(TextAnchor.MiddleCenter)
            .Passive().At(Align.Bottom).Sized(Metrics.Touch, LetterHeight).Span(0, x, x).Span(1, y, y);
    }
}
