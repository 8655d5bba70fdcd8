/*
 * Builds the player's scene in code and fits it to the screen. Wake calls Build once, which fills
 * the fields that the rest of the class uses. The picture stretches over the whole screen, while
 * subtitles and controls lie in a container that FitSafeArea keeps inside the safe area. FitScreen
 * then makes room for the bars, and runs again whenever the safe area is fitted or the clearing
 * tween moves.
 */
namespace Veltis.Media;

// While the player is open, the screen's long side has 2048 units.
public sealed partial class MoviePlayer
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/MoviePlayer";

    /// <summary>How far up the controls reach.</summary>
    public const float BarHeight = ScrubberHeight + ButtonSide + 2 * Space.S;

    private const float ButtonSide = 104, IconSide = 56, ScrubberHeight = 64, TopHeight = ButtonSide + 2 * Space.XS;

    private static readonly Color Glass = new(0.04f, 0.06f, 0.08f, 0.82f);

    /// <summary>The bars reach over the picture's edge, which would show through glass as a stripe.</summary>
    private static readonly Color BarGround = Color.Black;

    private Image screen = null!, playStateDisplayImage = null!;
    private UiRect containerRect = null!;
    private FadeGroup ui = null!;
    private Label title = null!, timestamp = null!;
    private Slider slider = null!;
    private Spinner spinner = null!;
    private SubtitlesDisplayer subtitle = null!;
    private AnimatedButton playPauseButton = null!, muteButton = null!, captionButton = null!;
    private FadeAnimation m_uiFadeAnimation = null!, playStateFade = null!;
    private ScaleAnimation scaleAnimation = null!, playStateScale = null!;
    private TranslateAnimation translateAnimation = null!;

    private UiRect Rect => Object.AsUi();

    /// <summary>
    /// A bare, hidden object; its children come from Build.
    /// </summary>
    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Template() =>
        new SceneObject("MoviePlayer").AsUi().Stretch().InLayer(UiLayers.Film).Hidden().Object.Add<MoviePlayer>().Object;

    /// <summary>The bars keep clear of the notches, but the picture behind them reaches up to the edge of the screen.</summary>
    private static void CoverNotches(UiComponent bar, Align edge)
    {
        // Negative edges reach outwards, out of the container: the top bar's ground gets -400 at
        // the left, top and right, and 0 towards the picture.
        const float far = 400;
        bar.AddBox("Ground", BarGround).Floating().Passive()
            .Stretch(new Edges(-far, edge == Align.Top ? -far : 0, -far, edge == Align.Bottom ? -far : 0));
    }

    private static AnimatedButton AddControl(UiComponent bar, string name, string icon, Action onClick)
    {
        var button = bar.AddPlainButton(name, onClick, ButtonStyle.OnFill).Sized(ButtonSide);
        return button.Showing(button.AddIcon(icon, null, IconSide), null);
    }

    private void Build()
    {
        // AnimateIn grows the player from its current scale, so the first opening starts from
        // nothing.
        Rect.LocalScale = Vector2.Zero;
        (scaleAnimation, translateAnimation) = (Object.Add<ScaleAnimation>(), Object.Add<TranslateAnimation>());
        var background = Rect.AddBox("Background", Color.Black).Stretch().OnClick(() => TogglePlayState(fromButton: false));
        background.Get<Button>()!.Target = null;
        screen = Rect.AddChild<Image>("Screen").Stretch().Passive();
        // Stays off until a film is prepared; Step and ShowUI return early while it is.
        screen.Enabled = false;
        spinner = Rect.AddSpinner().Hidden();

        var symbol = Rect.AddBox("Play State", Glass).Sized(4 * IconSide).Rounded(Corners.Full).Passive().Faded(0);
        playStateDisplayImage = symbol.AddIcon("play", "white", 2 * IconSide);
        (playStateFade, playStateScale) = (symbol.Object.Add<FadeAnimation>(), symbol.Object.Add<ScaleAnimation>());

        // The subtitles are a sibling of the controls, not a child, so they do not fade out with
        // them.
        containerRect = Rect.AddChild("Container").Stretch();
        subtitle = containerRect.AddChild<SubtitlesDisplayer>("Subtitle Line");
        ui = containerRect.AddChild<FadeGroup>("Controls").Stretch().Hidden();
        m_uiFadeAnimation = ui.Object.Add<MoviePlayerFadeAnimation>();
        BuildTop();
        BuildBottom();
    }

    private void BuildTop()
    {
        var top = ui.AddBox("Top", BarGround).Dock(Align.Top, TopHeight).Row(Space.M, new Edges(Space.XL, 0, Space.S, 0));
        CoverNotches(top, Align.Top);
        title = top.AddWords("Title", TextStyle.Heading with { ColorID = "white" }).Filling().Prefer(0, ButtonSide)
            .ShrinksTo(TypeScale.Body);
        AddControl(top, "Exit Film", "close", Exit);
    }

    private void BuildBottom()
    {
        var bottom = ui.AddBox("Bottom", BarGround).Dock(Align.Bottom, BarHeight).Column(0, (Space.M, Space.S));
        CoverNotches(bottom, Align.Bottom);
        slider = bottom.AddSlider("Scrubber").Tall(ScrubberHeight);
        slider.Fill!.Parent!.Get<PemrodImageCS>()!.colorID = "film_track";
        slider.Fill.AddFill("Played", "film_played").Stretch().Rounded(Corners.Full);
        // Grabbing pauses the film and releasing seeks, so both handlers are needed for a film to
        // go on after a drag.
        slider.Grabbed.Add(StartDrag);
        slider.Released.Add(EndDrag);
        var row = bottom.AddChild("Buttons").GrowWide().Row(Space.S);
        playPauseButton = AddControl(row, "Play or Pause", "play", () => TogglePlayState(fromButton: true));
        AddControl(row, "Restart", "refresh", Restart);
        timestamp = row.AddWords("Time", new(40, ColorID: "white")).OneLine().Filling();
        captionButton = AddControl(row, "Captions", "captions", ToggleClosedCaptions);
        muteButton = AddControl(row, "Mute", "speaker", ToggleMuteState);
    }

    private void FitSafeArea()
    {
        float scale = ScalingManager.GetModifiedScaleFactor();
        // Pixels become canvas units, measured from the lower left and upper right corners. With a
        // screen 1000 pixels high, a safe area that ends at 940 and a scale of 2, OffsetMax.Y is
        // -30.
        containerRect.SetOffsets(Screen.SafeArea.Min / scale, (Screen.SafeArea.Max - Screen.Size) / scale);
        FitScreen();
    }

    private void FitScreen()
    {
        // The picture is not inside the container, so the notch's share is added to each bar: an
        // OffsetMax.Y of -30 makes the top 30 units taller.
        float top = TopHeight - containerRect.OffsetMax.Y, bottom = BarHeight + containerRect.OffsetMin.Y;
        // When the black strips beside the film hold both bars, it keeps its full size. A 1920 by
        // 1080 film on 2048 by 1536 units is 1152 high and leaves strips of 192; if the taller bar
        // needs more than that, the picture shrinks by clearedShare.
        float share = StripBelowFilm() < Math.Max(top, bottom) ? clearedShare : 0;
        screen.Stretch(new Edges(0, share * top, 0, share * bottom));
    }

    /// <summary>While it has the whole screen.</summary>
    private float StripBelowFilm() =>
        screen.Moving is { } film ? Math.Max(0, (Rect.Height - Rect.Width * film.Height / film.Width) / 2) : 0;
}
