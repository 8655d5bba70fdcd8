namespace Veltis.Annotation;

/// <summary>Makes the notes and keeps their list. It sits on the layer that holds them.</summary>
public sealed class TextboxManager : Singleton<TextboxManager>
{
    private const float CascadeStep = 64;

    /// <summary>The share of the screen's height that lies under the chin of a standing body.</summary>
    private const float UnderTheHead = 0.79f;

    private readonly List<Textbox> textboxes = [];

    public bool modifiedSinceLastSave { get; set; }

    public bool IsActive() => textboxes.Count > 0;

    public int GetTextboxCount() => textboxes.Count;

    public IReadOnlyList<Textbox> GetTextboxes() => textboxes;

    public bool ShouldPromptSaveOnClose() => modifiedSinceLastSave && textboxes.Exists(box => !box.markForDeletion && box.HasText);

    public bool InteractingWithTextbox() => textboxes.Exists(box => box.isInteracting);

    public Textbox CreateTextbox()
    {
        modifiedSinceLastSave = true;
        bool isPhone = UniversalAppMaster.IsIPhone();
        var box = Templates.Instantiate(isPhone ? Textbox.PhonePath : Textbox.Path, Object)!.Get<Textbox>()!;
        box.leaderLine.MoveBesideBox();
        box.Rect.AnchoredPosition = isPhone ? Object.AsUi().Size - new Vector2(410, 10) : new(20, 680);
        if (isPhone) KeepOffHeadAndInfoBox(box.Rect);
        box.KeepInSight();

        // A new note must not hide one that has not been moved yet.
        for (int tries = 0; tries < textboxes.Count && textboxes.Exists(other => Coincide(other, box)); tries++)
            box.UpdatePosition(PixelsOf(isPhone ? -CascadeStep : CascadeStep), PixelsOf(isPhone ? -CascadeStep : CascadeStep));
        textboxes.Add(box);
        return box;
    }

    public void DestroyTextboxes() => textboxes.ForEach(box => box.markForDeletion = true);

    public void DeleteTextboxes()
    {
        for (int i = textboxes.Count - 1; i >= 0; i--)
        {
            if (!textboxes[i].markForDeletion) continue;
            textboxes[i].Object.Destroy();
            textboxes.RemoveAt(i);
        }
    }

    /// <summary>Carries notes and the ends of their lines along with the picture.</summary>
    internal void Follow(Matrix3x2 change)
    {
        foreach (var box in textboxes) box.Follow(change);
    }

    protected override void Begin() =>
        ToolBar.Current.hiddenForCapture.Add(this, captures => textboxes.ForEach(box => box.PrepareForCapture(captures)));

    protected override void Step() => DeleteTextboxes();

    /// <summary>A phone has no free corner: the head or the info box is there.</summary>
    private static void KeepOffHeadAndInfoBox(UiRect note)
    {
        note.Y = UnderTheHead * ScalingManager.ScaledScreenHeight();
        if (InfoBoxPositioner.instance is not { IsInSight: true } infoBox) return;
        infoBox.MinimizeInfoBox();
        note.X = Math.Min(note.X, infoBox.LeftEdgeAt(infoBox.GetMinimumOpenScreenPosition()) - note.Width - Space.XL);
    }

    private static bool Coincide(Textbox a, Textbox b) =>
        Vector2.Distance(a.Rect.AnchoredPosition, b.Rect.AnchoredPosition) < CascadeStep / 2;

    private float PixelsOf(float units) => units * Object.AsUi().PixelsPerUnit;
}
