namespace Veltis.Modes;

// From the colour under a tap to the highlighted and named landmark.
public abstract partial class LandmarkViews<TSelf, TView>
{
    /// <summary>The largest sum of the three channels' differences at which a pick is still a landmark's colour.</summary>
    public const float ColorTolerance = 0.135f;

    private TaskHandle? highlighting, waitingToSelect;
    private bool isLettingGo;

    /// <summary>The pick that was stored last; black while nothing is selected.</summary>
    public Color selectionColor { get; private set; } = Color.Black;

    /// <summary>The index of the row that was matched last; -1 for none.</summary>
    public int currentLandmarkID { get; private set; } = -1;

    public TableDataRecord? currentLandmarkData => currTableData.ElementAtOrDefault(currentLandmarkID);

    public IReadOnlyList<TableDataRecord> currTableData => currentView?.fields.Rows ?? [];

    /// <summary>The first row of a subview that has this colour; -1 for none.</summary>
    public static int Match(IEnumerable<TableDataRecord> rows, Color pick, string subview) => rows.ToList().FindIndex(row =>
        row.LiesIn(subview) && Vector3.Dot(Vector3.Abs(row.color.Rgb - pick.Rgb), Vector3.One) <= ColorTolerance);

    public Color GetCurrentLandmarkColor() => selectionColor;

    /// <summary>How far the highlight has risen toward that colour.</summary>
    public Color GetCurrentSelectionColor() => Paint?.CurrentSelectionColor ?? Color.Black;

    public ContentfulReferenceLinkJSON? GetDefinition() => currentLandmarkData?.definition;

    public void saveSelectionColor(Color color) => selectionColor = color.WithAlpha(1);

    void IPaintedView.SaveSelectionColor(Rgb pixel) => saveSelectionColor(pixel.ToColor());

    public void assignSelectionColor(bool fromLandmarkInSearch = false) => PerformSelect(fromLandmarkInSearch);

    /// <summary>Selects the region of the stored colour. The one that is highlighted already, black and white deselect.</summary>
    public void PerformSelect(bool fromLandmarkInSearch = false)
    {
        if (Paint is not { IsEmpty: false } paint) return;
        // A region that is still fading out has been let go, and may be taken again.
        bool isHeld = selectionColor == paint.TargetSelectionColor && !isLettingGo;
        isLettingGo = isHeld || selectionColor == Color.Black || selectionColor == Color.White;
        if (isLettingGo)
        {
            paint.ForgetLast();
            selectionColor = Color.Black;
        }
        else paint.Aim(selectionColor);
        currentLandmarkID = isLettingGo ? -1 : Match(currTableData, selectionColor, Subview);
        highlighting?.Stop();
        highlighting = StartTask(AnimateSelectionColor(GetCurrentSelectionColor(), selectionColor));
        InfoBox.Required.UpdateAfterSelectionChange();
    }

    /// <summary>Selects the landmark of this colour as soon as the map is painted.</summary>
    public void SelectFromSearch(Color color)
    {
        waitingToSelect?.Stop();
        waitingToSelect = StartTask(WaitThenSelect(color));
    }

    private void SetSelectionColor(Color color, float progress) => Paint?.Show(color, progress);

    private IEnumerator<Wait> WaitThenSelect(Color color)
    {
        yield return Wait.Until(() => finishedAssigningTextures);
        saveSelectionColor(color);
        SelectionFunctions.Required.SelectEvent(fromLandmarkInSearch: true);
    }

    private IEnumerator<Wait> AnimateSelectionColor(Color start, Color target)
    {
        var tuning = BodyHighlightManager.Required;
        float seconds = target == Color.Black ? tuning.fadeOutSpeed : tuning.fadeInSpeed;
        for (float elapsed = 0; elapsed < seconds; elapsed += Clock.Delta)
        {
            SetSelectionColor(Color.Lerp(start, target, elapsed / seconds), elapsed / seconds);
            yield return Wait.NextFrame;
        }
        SetSelectionColor(target, progress: 1);
    }
}
