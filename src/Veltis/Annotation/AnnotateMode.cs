namespace Veltis.Annotation;

/// <summary>The time in which notes and strokes lie over the picture. The bars of both layouts work it through their own tools.</summary>
public sealed class AnnotateMode : Singleton<AnnotateMode>, IMode
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Annotation";

    private Matrix3x2 picture;
    private bool tookFullScreen;

    public bool IsOn { get; private set; }
    public ModeRank Rank => ModeRank.Overlay;
    public ModeTraits Traits => ModeTraits.Annotates | (IsDrawing ? ModeTraits.NoMultiSelect : ModeTraits.None);
    public string ScreenName => "Annotate Mode";

    /// <summary>Raised with <see cref="IsOn"/> when that has changed.</summary>
    public Signal<bool> switched { get; } = new();

    public bool HasUnsavedWork => Notes.ShouldPromptSaveOnClose() || Pen.IsActiveAndChanged();

    /// <summary>The part of the screen that the notes and strokes lie in, in pixels; null without any.</summary>
    public Rect? Written
    {
        get
        {
            var sheet = LineDrawer.Required.Object.AsUi().ToScreen;
            Vector2[] points =
            [
                .. Notes.GetTextboxes().Select(box => box.Rect.ScreenArea).SelectMany(area => (Vector2[])[area.Min, area.Max]),
                .. Notes.GetTextboxes().Select(box => box.leaderLine).Where(line => line.IsShown).Select(line => line.target.ScreenPosition),
                .. LineDrawer.Required.Strokes.SelectMany(stroke => stroke.Points).Select(point => Vector2.Transform(point, sheet)),
            ];
            return points.Length == 0 ? null
                : Rect.Between(points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max)).Grown(LineDrawer.lineWidth);
        }
    }

    public static bool IsDrawing => Pen.telestraterIsActive();

    /// <summary>Such a picture first fills the screen, so that it does not move under the notes later.</summary>
    public static bool IsOverFlatPicture => ContentModes.Has(ModeTraits.ZoomsPicture);

    private static TextboxManager Notes => TextboxManager.Required;
    private static TelestraterManager Pen => TelestraterManager.Required;
    private static PopupManager Popups => PopupManager.Required;

    public void Enter()
    {
        if (IsOn) return;
        IsOn = true;
        AssetStoreAnalytics.changeScreen(ScreenName);
        switched.Raise(true);
    }

    /// <summary>Without a question; <see cref="AskThenLeave"/> is for the user.</summary>
    public void Leave(bool replay)
    {
        if (!IsOn) return;
        IsOn = false;
        Notes.DestroyTextboxes();
        Pen.setActive(false);
        InfoBoxPositioner.Required.BringBack();
        if (tookFullScreen) ToolBar.Current.SetFullScreen(false);
        tookFullScreen = false;
        switched.Raise(false);
        if (replay) guiMenu.Required.GoToScreenAnalytics();
    }

    public void AskThenLeave() => ContentModes.WhenNothingIsLost(() => Leave(replay: true));

    public void AskAboutUnsavedWork(Action goOn) => Ask(() =>
    {
        Leave(replay: true);
        goOn();
    });

    public void AddNote()
    {
        FillScreenWithPicture();
        Notes.CreateTextbox().titleArea.Select();
    }

    public void ToggleDrawing()
    {
        if (Pen.IsActiveAndChanged())
        {
            // "No" is an answer about the strokes: notes that are not saved stay.
            Ask(() => Pen.setActive(false));
            return;
        }
        ToolBar.Report("Draw", on: !IsDrawing);
        if (!IsDrawing) FillScreenWithPicture();
        guiMenu.Required.drawButton();
    }

    public void SaveNote()
    {
        FillScreenWithPicture();
        NameAndSave(() => Leave(replay: true));
    }

    protected override void Wake()
    {
        ContentModes.Register(this);
        // Their lines point at a place in the picture.
        InputGate.Close(this, "notes", InputKinds.Model, when: () => Notes.IsActive());
    }

    protected override void Begin()
    {
        picture = PictureNow();
        ToolBar.Current.fullScreenChanged.Add(this, on =>
        {
            if (!on && tookFullScreen && IsOn) LeaveWithFullScreen();
        });
        Host.Closing.Add(this, () =>
        {
            // Whoever closes the window again while the question stands has given their answer.
            if (!IsOn || !HasUnsavedWork || Popups.IsOpen(PopupID.AnnotateWarning)) return;
            Host.QuitRequested = false;
            AskAboutUnsavedWork(Host.Quit);
        });
    }

    protected override void LateStep()
    {
        if (IsOn && !BarRules.Notes) Leave(replay: false);
        FollowPicture();
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Notes)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Annotation").AsUi().Stretch();
        var sheet = root.AddBox("BackgroundForDraw(Clone)", Color.Clear).Stretch().Passive().Set(it => it.CountsAsUi = false);
        sheet.Object.Add<LineDrawer>().Object.Add<TelestraterManager>();
        root.AddChild("Notes").Stretch().Object.Add<TextboxManager>();
        return root.Object.Add<AnnotateMode>().Object;
    }

    /// <summary>Goes on after "no", and after "yes" once the notecard is safe on the disk.</summary>
    private static void Ask(Action goOn) => Popups.OpenAnnotateWarningPopupWindow(answer =>
    {
        if (answer.id == "no") goOn();
        else if (answer.id == "yes") NameAndSave(goOn);
    });

    private static void NameAndSave(Action saved) => FavoritesManager.Required.AskToSaveNotecard(() =>
    {
        Notes.modifiedSinceLastSave = false;
        Pen.MarkAsUnchanged();
        saved();
    }, null);

    private void FillScreenWithPicture()
    {
        if (!IsOverFlatPicture) return;
        tookFullScreen = true;
        ToolBar.Current.SetFullScreen(true, keepToolbar: true);
    }

    // The picture must not shrink under notes that the user may yet want to keep.
    private void LeaveWithFullScreen()
    {
        if (HasUnsavedWork) FillScreenWithPicture();
        AskThenLeave();
    }

    /// <summary>
    /// From the picture, one unit high about its middle, to the canvas. It grows with the window's height, and what lies beside the body
    /// slides and shrinks it.
    /// </summary>
    private Matrix3x2 PictureNow()
    {
        var size = Object.AsUi().Size;
        var camera = ObjectInspectionCamera.Required.MainCamera;
        var (shift, zoom) = IsOverFlatPicture ? (Vector2.Zero, 1) : (camera.LensShift, camera.LensZoom);
        return Matrix3x2.CreateScale(size.Y * zoom) * Matrix3x2.CreateTranslation((Vector2.One + shift) * size / 2);
    }

    private void FollowPicture()
    {
        var now = PictureNow();
        if (now == picture || !Matrix3x2.Invert(picture, out var toPicture)) return;
        picture = now;
        Notes.Follow(toPicture * now);
        LineDrawer.Required.Follow(toPicture * now);
    }
}
