/*
 * Lays out a back button, a label and an on button in one row, and leaves the stepping to the
 * derived class. Clicks go straight to its two step methods, and a selection change calls its text
 * update. Nothing here refreshes the label after a click, so that falls to the step methods.
 */
namespace Veltis.Infobox;

/// <summary>A section that steps through a series: back, "3/7", on.</summary>
public abstract class CarouselControl<T> : InfoBoxSection<T> where T : CarouselControl<T>
{
    public Label text { get; private set; } = null!;
    public AnimatedButton previousButton { get; private set; } = null!;
    public AnimatedButton nextButton { get; private set; } = null!;

    private static float Height => InfoBoxRoom.Size(104, 96);

    /// <summary>
    /// The box relays selection changes also when nothing is selected, so this must cope with that.
    /// </summary>
    public abstract void UpdateText();

    public abstract void NextStepButton();

    public abstract void PreviousStepButton();

    public override float GetDesiredHeight() => Data.DesiredHeight;

    public override void UpdateFromSelectionChange() => UpdateText();

    protected override void Build()
    {
        Data.DesiredHeight = Height;
        var row = this.AddFill("Steps", "content_box_bg_special").Dock(Align.Top, Height).Row(Space.S, (Space.M, 0), Align.Center);
        previousButton = AddStepButton(row, "Previous Step", "chevron_left", PreviousStepButton, ButtonStyle.Secondary);
        // This gap and its twin after the label share the spare width, which keeps the label
        // between the buttons.
        row.AddChild("Gap").GrowWide();
        text = row.AddWords("Step", TextStyle.Strong).OneLine().Verbatim();
        row.AddChild("Gap").GrowWide();
        nextButton = AddStepButton(row, "Next Step", "chevron_right", NextStepButton, ButtonStyle.Primary);
    }

    private static AnimatedButton AddStepButton(UiComponent row, string name, string icon, Action onClick, ButtonStyle style)
    {
        var button = row.AddIconButton(icon, onClick, style).Sized(2 * Metrics.Touch, Height - 2 * Space.XS - 4);
        button.Object.Name = name;
        return button;
    }
}
