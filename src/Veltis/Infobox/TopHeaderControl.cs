namespace Veltis.Infobox;

/// <summary>The title strip: says what the box is about, and puts the box aside or fetches it back when it is tapped.</summary>
[InfoBoxPart(InfoBoxState.TopHeader, Order = InfoBoxPartAttribute.Header, SizedByMode = true)]
public sealed class TopHeaderControl : InfoBoxSection<TopHeaderControl>
{
    private bool isStale;

    public Label textObj { get; private set; } = null!;

    private static float Height => InfoBoxRoom.Size(72, 54);

    public override float GetDesiredHeight() => Data.DesiredHeight;

    public override void UpdateFromSelectionChange() => UpdateText();

    public void UpdateText() => textObj.Text = Title();

    public void OnButtonPressed()
    {
        InfoBoxPositioner.Required.AdjustBoxDragPosition();
        InfoBox.Report("Top Header Control");
    }

    protected override void Build()
    {
        Data.DesiredHeight = Height;
        var strip = this.AddFill("Background", "info_box_header").Dock(Align.Top, Height).OnClick(OnButtonPressed);
        strip.Row(Space.XS + 4, new Edges(Space.M, 0, TextInset, 0));
        var arrow = strip.AddIcon("chevron_right", "info_box_title", Metrics.SmallIcon);
        textObj = strip.AddWords("Title", new(TypeScale.Body - 3, FontWeight.SemiBold, "info_box_title"))
            .OneLine().ShrinksTo(TypeScale.Caption - 2).Verbatim().GrowWide();
        var grip = strip.AddChild("Drag Handle").Row(6);
        for (int i = 0; i < 3; i++) grip.AddFill("Ridge", "info_box_drag").Sized(3, 24).Rounded(Corners.Full).Faded(0.7f);

        // The arrow points where a tap would send the box.
        var positioner = InfoBoxPositioner.Required;
        positioner.moved.Add(this, aside =>
            arrow.Rect.Rotation = positioner.CurrentState is { transitioning: false } && aside > 2 / 3f ? 180 : 0);

        // A close-up bears the title of its view, which comes late after a change of language.
        ViewLoader.Required.onLoaded.Add(this, UpdateText);
        // Letting go of another structure than the one that is described changes their number alone.
        SelectionFunctions.Required.selectionEdited.Add(this, () => isStale = true);
    }

    protected override void LateStep()
    {
        base.LateStep();
        if (isStale) UpdateText();
        isStale = false;
    }

    private static string Title() =>
        ContentModes.Naming.OfType<IInfoBoxSource>().Select(source => source.Title).FirstOrDefault(title => title != null)
        ?? SceneTitle()
        ?? SelectionTitle();

    /// <summary>The box describes one structure, while its buttons act on all that are selected.</summary>
    private static string SelectionTitle() => SelectionFunctions.Required.NumberChosen is > 1 and var count
        ? string.Format(LocalizationManager.Text("selected_structures"), count)
        : LocalizationManager.Text("selected_structure");

    private static string? SceneTitle() =>
        ViewLoader.Required.viewsByID.GetValueOrDefault(CloseUp.Of(guiMenu.Required.currExtraScene).TitleView)?.Title;
}
