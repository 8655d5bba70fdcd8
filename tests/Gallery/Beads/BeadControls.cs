/*
 * Adds a section to the info box with a back and a next button, which move BeadViewer one bead at
 * a time.
 */
namespace Gallery.Beads;

[InfoBoxPart(Name, Order = InfoBoxPartAttribute.Header + 1, SizedByMode = true)]
public sealed class BeadControls : InfoBoxSection<BeadControls>
{
    public const string Name = "Bead Controls";

    public override float GetDesiredHeight() => Data.DesiredHeight;

    public override void UpdateFromSelectionChange() { }

    protected override void Build()
    {
        // GetDesiredHeight only passes this on, so it must cover the single row built below.
        Data.DesiredHeight = ButtonRow.Height;
        var row = this.AddButtonRow("content_box_bg_special");
        row.AddRowTool("chevron_left", "back", () => BeadViewer.Required.StepBy(-1));
        row.AddRowTool("chevron_right", "next", () => BeadViewer.Required.StepBy(1));
    }
}
