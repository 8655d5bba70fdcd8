namespace Veltis.Ui;

/// <summary>
/// Gives the captions of a bar one size, the largest at which the longest fits its button. One that shrank alone would look as if it
/// counted less than its neighbours.
/// </summary>
public sealed class EvenCaptions(float size, float least) : UiComponent
{
    /// <summary>Between the words of two buttons.</summary>
    private const float Gap = 6;

    private readonly List<(Label Label, string Text, float Room)> captions = [];

    public void Add(AnimatedButton button) => captions.Add((((Label)button.text!).ShrinksTo(least), "", 0));

    // Words and room change with the language, the turns of the device and the tools on offer.
    protected override void LateStep()
    {
        bool changed = false;
        for (int i = 0; i < captions.Count; i++)
        {
            var label = captions[i].Label;
            var now = (label, label.Text, label.IsRunning ? RoomFor(label) : 0);
            changed |= now != captions[i];
            captions[i] = now;
        }
        if (!changed) return;
        float even = size;
        foreach (var (label, _, room) in captions.Where(caption => caption.Room > 0))
        {
            label.FontSize = size;
            even = Math.Min(even, size * room / Math.Max(1, label.PreferredWidth));
        }
        foreach (var (label, _, _) in captions) label.FontSize = Math.Max(least, even);
    }

    private static float RoomFor(Label label)
    {
        var button = label.Rect.Parent!;
        return button.Width - (button.Get<LinearGroup>()?.Padding.Sum(0) ?? 0) - Gap;
    }
}
