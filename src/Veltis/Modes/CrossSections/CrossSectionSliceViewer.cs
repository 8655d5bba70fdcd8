namespace Veltis.Modes;

/// <summary>The panel with the picture of the open slice, as a scan or as a cut cadaver.</summary>
public sealed partial class CrossSectionSliceViewer : Singleton<CrossSectionSliceViewer>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Cross Section Slice Viewer";
    public const string ControlsCategory = "Cross sections Controls";

    private const string ViewerCategory = "Cross Section Viewer";
    private const float FlipDelay = 0.5f, HalfFlip = 1;

    /// <summary>By the plane: the ids of the title, and of the sides of the body that lie left and right in the picture.</summary>
    private static readonly Dictionary<string, (string Title, string Left, string Right)> Views = new()
    {
        ["axial"] = ("xs_inferior", "xs_side_right", "xs_side_left"),
        ["coronal"] = ("xs_anterior", "xs_side_right", "xs_side_left"),
        ["sagittal"] = ("xs_from_left", "xs_side_front", "xs_side_back"),
    };

    private SliceImage? image;
    private TaskHandle? flipping;

    /// <summary>The scan is shown, not the cadaver. The choice outlasts the slice.</summary>
    public bool ctLoaded { get; private set; } = true;

    public string lastImage { get; private set; } = "";

    public bool IsActive => Object.ActiveSelf;

    public Picture? ShownPicture => picture.Picture;

    private static string SliceID =>
        VeltisCrossSectionManager.Required.CurrentSlice?.Id ?? CrossSectionManager.Required.GetCurrentSlice()?.id ?? "";

    /// <summary>It comes collapsed, as an icon at the edge, unless it is there already.</summary>
    public void Open()
    {
        ShowText(ctAnimatedButton.text!, SliceImage.ScanLabelFor(SliceID));
        if (!IsActive)
        {
            Object.SetActive(true);
            viewerOpen = false;
            UpdateFromRotation();
            PlayScanBoxInAnimation();
        }
        LoadImage();
    }

    /// <summary>The same, and where there is room beside the model it slides out at once: the two are meant to be compared.</summary>
    public void OpenBeside()
    {
        bool comesIn = !IsActive;
        Open();
        if (comesIn && (Screen.IsLandscape || UniversalAppMaster.IsIPad())) Slide(expands: true);
    }

    public void Close()
    {
        UnloadImage();
        Object.SetActive(false);
        (sliceParent.LocalScale, dragging, comesBack, hasHinted, Covered) = (Vector2.One, false, false, false, default);
    }

    public void ToggleVisibility()
    {
        if (IsActive) Close();
        else Open();
    }

    public void UpdateImage()
    {
        if (IsActive) LoadImage();
    }

    public void Flip(bool flipToBottom)
    {
        flipping?.Stop();
        flipping = StartTask(PerformFlip());
    }

    public void CTScanButton() => ShowLook(scan: true);

    public void CadaverButton() => ShowLook(scan: false);

    public void CTCadaverToggle() => ShowLook(!ctLoaded);

    public void LanguageChange()
    {
        var view = Views.GetValueOrDefault(SliceStack.instance?.Plane ?? "", Views["axial"]);
        ShowText(topTitle, view.Title);
        ShowText(leftSide, view.Left);
        ShowText(rightSide, view.Right);
    }

    protected override void Begin()
    {
        OrientationManager.Required.onOrientationChange.Add(this, _ => UpdateFromRotation());
        ScreenRoom.Changed.Add(this, UpdateFromRotation);
        ScreenRoom.Float(collapsablePanel);
        ToolBar.Current.Drawers.Add(new(() => IsActive && viewerOpen, collapsablePanel));
        SelectionFunctions.Required.selectionEdited.Add(this, SelectPins);
    }

    private static void ShowText(Component label, string textID)
    {
        var words = label.Object.Get<UITextCS>()!;
        words.upTextID = words.downTextID = textID;
        words.UpdateData();
    }

    /// <summary>Seen from the side a turning picture only narrows, whichever way it turns.</summary>
    private IEnumerator<Wait> PerformFlip()
    {
        yield return Wait.Seconds(FlipDelay);
        for (float time = 0; time < 2 * HalfFlip; time += Clock.Delta)
        {
            sliceParent.LocalScale = new(MathF.Abs(MathF.Cos(MathF.PI / 2 * time / HalfFlip)), 1);
            if (time < HalfFlip && time + Clock.Delta >= HalfFlip) LoadImage();
            yield return Wait.NextFrame;
        }
        sliceParent.LocalScale = Vector2.One;
    }

    private void ShowLook(bool scan)
    {
        ReflectLook();
        if (scan == ctLoaded) return;
        ctLoaded = scan;
        PemrodAnalyticsWrapper.doEventHit(ControlsCategory, scan ? "CS: CT Scan" : "CS: Cadaver");
        LoadImage();
    }

    private void ReflectLook()
    {
        ctAnimatedButton.Reflect(ctLoaded);
        cadaverAnimatedButton.Reflect(!ctLoaded);
    }

    /// <summary>Without an image the panel stays empty.</summary>
    private void LoadImage()
    {
        UnloadImage();
        lastImage = SliceImage.NameFor(SliceID, GenderController.Required.getGender());
        image = SliceID == "" ? null : SliceImage.Load(lastImage);
        picture.Sprite = ctLoaded ? image?.Scan : image?.Cadaver;
        cadaverAnimatedButton.Object.SetActive(image?.Cadaver != null);
        ReflectLook();
        InitPinButtons();
        LanguageChange();
    }

    private void UnloadImage()
    {
        (image, picture.Sprite) = (null, null);
        foreach (var (_, look) in pins) look.Rect.Parent!.Object.DestroyNow();
        pins.Clear();
    }
}
