namespace Veltis.Ar;

// Views that open from an arrow on the floor: what stood there sinks into the surface, and the new one grows out of it.
public sealed partial class ARModeController
{
    public const string DuplicateEnding = "_duplicate";

    /// <summary>In metres: how far below the surface a model begins at least, and how far behind its arrow it stands.</summary>
    private const float LeastDrop = 0.05f, StepBack = 0.1f;

    private const float labActivityAnimateOutTime = 0.5f, LongestGrowth = 5, ArrowGap = 0.7f;

    private readonly Dictionary<string, ARArrowObject> arrowButtons = [];
    private float currentLabActivityAnimationTime, currentLabActivityAnimationDist = LeastDrop;
    private bool isOpeningLabActivity;
    private TaskHandle? opening;
    private SceneObject? cullingCube;

    /// <summary>As its arrow names it; "" for none.</summary>
    public string currentLabActivity { get; private set; } = "";

    public IReadOnlyDictionary<string, ARArrowObject> Arrows => arrowButtons;

    private bool IsGrowing => opening is { IsRunning: true };

    /// <param name="lab">The id of a view, and <see cref="DuplicateEnding"/> for a second arrow to the same.</param>
    public ARArrowObject AddArrow(string lab, Vector3 place)
    {
        RemoveArrow(lab);
        var arrow = arrowButtons[lab] = ARShapes.AddTo(arRoot!, lab).Add(new ARArrowObject(this, lab, ViewOf(lab)?.name ?? ""));
        arrow.Object.LocalPosition = place;
        UpdateArrowLayers();
        return arrow;
    }

    public void RemoveArrow(string key)
    {
        if (arrowButtons.Remove(key, out var arrow)) arrow.Object.Destroy();
    }

    public void RemoveArrows()
    {
        Log.Message("RemoveArrows");
        Array.ForEach([.. arrowButtons.Keys], RemoveArrow);
    }

    /// <summary>While a place is sought they stay in view without the body.</summary>
    public void UpdateArrowLayers()
    {
        if (noPlanesFoundYet || repositionModeOn) SetArrowsToRepositionLayer();
        else SetArrowsToViewLayer();
    }

    public void SetArrowsToRepositionLayer() => SetArrowsTo(ARShapes.ARLayer);

    public void SetArrowsToViewLayer() => SetArrowsTo(BodyLayers.Default);

    public void ResetCurrentLabActivity() => currentLabActivity = "";

    /// <summary>Nothing happens while another is on its way, nor for a name that no view has.</summary>
    public void OpenLabActivity(string lab, Vector3 anchorPosition)
    {
        if (!arModeOn || IsGrowing) return;
        if (ViewOf(lab) is { } view) opening = StartTask(ContinueOpenLabActivity(lab, view, anchorPosition));
        else Log.Warning($"There is no view for the lab activity \"{lab}\".");
    }

    /// <summary>Hides what lies below the surface there.</summary>
    public void CreateCullingCube(Vector3 anchorPosition)
    {
        DeleteCullingCube();
        cullingCube = Templates.Instantiate(ARShapes.CullingCubePath, arRoot)!;
        cullingCube.LocalPosition = anchorPosition - Vector3.UnitY * (cullingCube.LocalScale.Y / 2);
    }

    public void DeleteCullingCube()
    {
        if (cullingCube.Alive()) cullingCube.DestroyNow();
    }

    private static QuickviewObject? ViewOf(string lab) => ViewLoader.Required.viewsByID.GetValueOrDefault(lab.Replace(DuplicateEnding, ""));

    /// <summary>One for the first view of each list of lab activities, in a row to both sides of the body.</summary>
    private void PlaceArrows()
    {
        QuickviewObject[] views = [.. ViewLoader.Required.viewsByID.Values.Where(view => view is { labActivity: true, index: 0 })];
        foreach (var (i, view) in views.Index())
        {
            var aside = new Vector3((i / 2 + 1) * (i % 2 == 0 ? ArrowGap : -ArrowGap), 0, 0);
            AddArrow(view.id, lastBottomPosition + Vector3.Transform(aside, Angles.FromEuler(0, DeviceYaw, 0)));
        }
    }

    private void SetArrowsTo(int layer)
    {
        foreach (var arrow in arrowButtons.Values) arrow.ChangeLayer(layer);
    }

    private void EndLabActivities()
    {
        opening?.Stop();
        isOpeningLabActivity = false;
        RemoveArrows();
        ResetCurrentLabActivity();
    }

    private IEnumerator<Wait> ContinueOpenLabActivity(string lab, QuickviewObject view, Vector3 anchor)
    {
        bool isFirst = currentLabActivity == "";
        if (!isFirst) yield return Wait.For(ShrinkDown());
        MakeBodyInvisible();
        StopScanning();
        foreach (var other in arrowButtons.Values.Where(arrow => arrow.labActivityName != lab)) other.SetSelected(false, 0);

        bool isReady = false;
        (currentLabActivity, isOpeningLabActivity, bodyHasBeenPlaced) = (lab, true, true);
        guiMenu.Required.DoQuickviewStuff(view.System, view, report: () => isReady = true);
        DeactivatePositioningMode(fromLabActivity: true);
        Alerts.currentAlert?.Close();
        if (isFirst) PopupManager.Required.OpenARAdjustModelPopupWindow();

        // A view whose scene is damaged never opens; what was there grows again in its place.
        yield return Wait.NextFrame;
        yield return Wait.Until(() => isReady || (!ExtraScenes.Required.IsLoading && !SlidingScreens.AnyMoves));
        isOpeningLabActivity = false;
        if (!GetTargetConfig().overrideValues) FitToWhatIsShown();
        arrowButtons.GetValueOrDefault(lab)?.SetSelected(true, currentLabActivityAnimationDist);
        yield return Wait.For(GrowUp(anchor));
    }

    /// <summary>A brain alone would else hover at the height of the head.</summary>
    private void FitToWhatIsShown()
    {
        Bounds shown = Main_QX.Required.AllRenderers
            .Where(renderer => renderer.IsRunning && (GetARCullingMask() >> renderer.Object.Layer & 1) != 0)
            .Aggregate(Bounds.Empty, (box, renderer) => box.Including(renderer.Bounds));
        if (shown.IsEmpty) return;
        Override(ARPlacement.Around(shown, CloseUpMetres), labActivityAnimateOutTime, shown.Size.Y, new(new(shown.Size.X, shown.Size.Z)));
    }

    private IEnumerator<Wait> ShrinkDown()
    {
        Vector3 from = lastBottomPosition + totalManualTranslation;
        CreateCullingCube(from);
        Vector3 sunk = from - Vector3.UnitY * currentLabActivityAnimationDist;
        yield return Wait.For(Move(from, sunk, scale, GetMinScale().X, labActivityAnimateOutTime));
        DeleteCullingCube();
    }

    private IEnumerator<Wait> GrowUp(Vector3 anchor)
    {
        Vector3 away = (anchor - arCamera!.Device.Position) with { Y = 0 };
        Vector3 to = anchor + (away == default ? default : Vector3.Normalize(away) * StepBack);
        Vector3 from = to - Vector3.UnitY * currentLabActivityAnimationDist;
        CreateCullingCube(anchor);
        MoveBodyToNewBottomPosition(from);
        MakeBodyVisible();
        yield return Wait.For(Move(from, to, GetMinScale().X, ConfiguredScale, MathF.Min(currentLabActivityAnimationTime, LongestGrowth)));
        DeleteCullingCube();
    }

    private IEnumerator<Wait> Move(Vector3 from, Vector3 to, float fromScale, float toScale, float seconds)
    {
        for (float time = 0; time < seconds; time += Clock.Delta)
        {
            MoveBodyToNewBottomPosition(Vector3.Lerp(from, to, time / seconds));
            scale = float.Lerp(fromScale, toScale, time / seconds);
            yield return Wait.NextFrame;
        }
        MoveBodyToNewBottomPosition(to);
        scale = toScale;
    }
}
