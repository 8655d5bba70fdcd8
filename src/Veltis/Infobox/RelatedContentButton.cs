namespace Veltis.Infobox;

/// <summary>The line that unfolds the related content. It is there whenever there is some.</summary>
[InfoBoxPart("Related Content", Order = InfoBoxPartAttribute.Definitions + 50)]
public sealed class RelatedContentButton : FoldingSection<RelatedContentButton>
{
    private RotationAnimation arrow = null!;
    private Label count = null!;
    private bool hasItems;

    private static RelatedContentControl Row => RelatedContentControl.Required;

    // The row says what there is.
    public override void UpdateFromSelectionChange() { }

    public void ButtonPressed()
    {
        if (Row.IsOn()) Row.CloseFromButton(force: false);
        else Row.OpenFromButton(force: false);
    }

    internal void Offer(int items)
    {
        if (items > 0) count.Text = items.ToString();
        hasItems = items > 0;
        Resize();
    }

    internal void Resize()
    {
        if (DefinitionsAndDiseasesControl.StoryNeedsRoom && Row.IsOn()) Row.Close(force: false);
        // A low screen has no room for this line, a text and the buttons at the foot, which are needed more.
        bool makesWay = DefinitionsAndDiseasesControl.StoryNeedsRoom
            || InfoBoxRoom.IsLow && !Row.IsOn() && (DefinitionsAndDiseasesControl.instance?.IsOn() == true
                || VisibilityButtonsControl.instance?.LacksRoom(Data.DesiredHeight - Data.TargetHeight) == true);
        MoveTo(hasItems && !makesWay ? Data.DesiredHeight : 0, force: false);
    }

    internal void Point(bool open, bool animate) => arrow.Turn(open, animate);

    protected override void Build()
    {
        Data.DesiredHeight = InfoBoxRoom.Size(76, 56);
        var line = this.AddPlainButton("Related Content", ButtonPressed).Dock(Align.Top, Data.DesiredHeight).Row(Space.S, (TextInset, 0));
        this.AddFill("Top Line", "line").Dock(Align.Top, Metrics.Hairline).Passive();
        var style = InfoBoxRoom.BodyText with { Size = TypeScale.Body - 3 };
        line.AddText("related_content", style with { Weight = FontWeight.SemiBold }).OneLine().Filling();
        count = line.AddWords("Count", style with { ColorID = "ink_soft" }).OneLine();
        arrow = line.AddFoldArrow();
    }
}
