/*
 * Builds a title with a fold arrow above a hidden body, and shows or hides that body on a tap. The
 * body's visibility is itself the open state, so no separate flag can drift from it.
 */
namespace Veltis.Infobox;

/// <summary>The name of a disease, which a tap opens to its explanation.</summary>
/// <param name="toggled">Told after a tap has changed the row's height.</param>
public sealed class DiseaseRow(NIHItem item, bool isFirst, Action<DiseaseRow> toggled) : UiComponent
{
    private const float Inset = Space.S;

    private UiRect body = null!;
    private Label explanation = null!;
    private RotationAnimation arrow = null!;

    public NIHItem Item => item;

    public bool IsOpen => body.Object.ActiveSelf;

    /// <summary>
    /// Does not call the toggled callback, so the list can reopen rows after a refresh without
    /// scrolling to each.
    /// </summary>
    public void SetOpen(bool open, bool animate)
    {
        body.Object.SetActive(open);
        arrow.Turn(open, animate);
        // The text is fitted to the row's width less the inset on both sides, so the row must have
        // been laid out before it opens.
        var settings = explanation.SettingsFor(Rect.Width - 2 * Inset);
        if (open) explanation.Text = LocalizationManager.Required.ModifyLanguageEndings(item.explanation, settings);
    }

    protected override void Wake()
    {
        this.Column();
        if (!isFirst) this.AddFill("Divider", "line").Floating().Dock(Align.Top, Metrics.Hairline, (Inset, 0)).Passive();
        var title = this.AddPlainButton("Title", Tap).Row(Space.S, (Inset, Space.S + 2)).AtLeast(height: Metrics.Touch - Space.XS);
        title.AddWords("Name", InfoBoxRoom.BodyText with { Weight = FontWeight.SemiBold }, BoldLabels.Heading(item.disease))
            .ShrinksTo(TypeScale.Caption - 4).Filling();
        arrow = title.AddFoldArrow();
        body = this.AddChild("Body").Column(0, new Edges(Inset, 4, Inset, Space.M)).Hidden();
        explanation = body.AddWords("Explanation", InfoBoxRoom.BodyText).Set(text => text.LineSpacing = 1.06f);
    }

    private void Tap()
    {
        // The row changes first, because the callback reads its open state and measures its new
        // height.
        SetOpen(!IsOpen, animate: true);
        toggled(this);
    }
}
