/*
 * Builds one slide and lets the user zoom and move it. Create makes it hidden, with its labels as
 * children of the picture, so that scaling or moving content carries both. The gesture handlers
 * and the autoZoom tween end in ZoomIllustration or PanIllustration, which do nothing unless the
 * slide is active and input is allowed. Zoom, the position of content and lastInputPosition are
 * the state kept between gestures, and ResetSlide puts all three back.
 */
namespace Veltis.Media;

/// <summary>One slide in the viewer's strip: its picture, with the labels on it, which zoom and pan together.</summary>
public sealed class IllustrationSlide : UiComponent
{
    public const float MaximumZoom = 2;

    private const float ZoomSeconds = 0.3f, LeastShrink = 0.8f;

    /// <summary>
    /// Kept in pairs because ScaleLabels works out each size from the record, so rounding does not
    /// add up over repeated resizing.
    /// </summary>
    private readonly List<(IllustrationSlideLabel Record, Label Text)> labels = [];
    private readonly UiRect content;
    private readonly Tween autoZoom;
    private Vector2 lastInputPosition;

    private IllustrationSlide(UiRect root)
    {
        content = root.AddChild("Content").Stretch();
        Image = content.AddImage("Image").Passive().KeepAspect(AspectRatio);
        // Each step of the tween goes through the zoom method, so the pan follows and the point
        // last touched stays in place.
        autoZoom = new(this, () => Zoom, zoom => ZoomIllustrationToDesiredZoomLevel(lastInputPosition, zoom));
    }

    public IllustrationSlideData? Data { get; private set; }

    public Image Image { get; }

    public float AspectRatio { get; private set; } = Slideshow.ReferenceSize.X / Slideshow.ReferenceSize.Y;

    /// <summary>It takes zoom and pan; only the current slide in full screen does.</summary>
    public bool IsActive { get; set; }

    public float Zoom { get; private set; } = 1;

    public bool IsZoomed => Zoom != 1;

    public Vector2 Pan => content.AnchoredPosition;

    public IEnumerable<Label> Labels => labels.Select(label => label.Text);

    private bool TakesInput => IsActive && Slideshow.Required.SafeToHandleInput;

    /// <summary>
    /// Gestures are ignored until the tween is done. ZoomIllustration checks only TakesInput, since
    /// the tween itself calls it.
    /// </summary>
    private bool TakesGestures => TakesInput && !autoZoom.IsPlaying;

    public static IllustrationSlide Create(UiRect strip, IllustrationSlideData data)
    {
        var root = strip.AddChild("Slide").Hidden();
        var view = root.Object.Add(new IllustrationSlide(root) { Data = data });
        foreach (var label in data.Labels.Where(label => label.HasData)) view.labels.Add((label, view.AddLabel(label)));
        return view;
    }

    /// <summary>A picture is large, and is decoded only while its slide is in sight.</summary>
    public void SetImage(Sprite? sprite)
    {
        // The long side both ways on a phone, which may be turned.
        sprite?.Room = MaximumZoom * (Screen.IsLandscape ? Screen.Size : new(Screen.Height));
        Image.Sprite = sprite;
        if (Image.Picture is { } picture) Image.KeepAspect(AspectRatio = (float)picture.Width / picture.Height);
    }

    public void Resize(float width, float height) => Rect.SizeDelta = new(width, height);

    public void Reposition(float x, float y) => Rect.AnchoredPosition = new(x, y);

    /// <summary>The size that the picture takes in a view of this size.</summary>
    public Vector2 PictureSizeIn(Vector2 room) => MathF.Min(room.X, room.Y * AspectRatio) * new Vector2(1, 1 / AspectRatio);

    public void ScaleLabels(float scale)
    {
        foreach (var (record, text) in labels)
        {
            text.FontSize = MathF.Max(1, MathF.Round(scale * (record.BestFitFontSize ? record.MaxFontSize : record.FontSize)));

            // Words without spaces may break anywhere: smaller letters read better than a second line of one or two.
            float share = scale * Slideshow.ReferenceSize.X * (record.AnchorMax.X - record.AnchorMin.X) / text.PreferredWidth;
            // With a size of 30 and a share of 0.85 the letters shrink to 25. A share of 0.8 or
            // less leaves the size as it is.
            if (record.BestFitFontSize && share is > LeastShrink and < 1 && !text.Text.Contains(' '))
                text.FontSize = MathF.Max(1, MathF.Floor(text.FontSize * share));
            // Math.Clamp throws when its upper bound is below its lower one, which is why the
            // sizes above are kept at 1 or more.
            text.MinFontSize = record.BestFitFontSize ? Math.Clamp(record.MinFontSize, 1, text.FontSize) : 0;
        }
    }

    public void ResetSlide()
    {
        // A running tween would go on changing the zoom after the reset.
        autoZoom.Stop();
        (Zoom, content.LocalScale, content.AnchoredPosition, lastInputPosition) = (1, Vector2.One, default, default);
    }

    /// <summary>The point under the fingers stays where it is.</summary>
    public void ZoomIllustration(Vector2 zoomPos, float zoomAmount)
    {
        if (!TakesInput || zoomAmount == 0) return;
        float previous = Zoom;
        // Clamped before the ratio is taken, so a pinch outward at full zoom gives a ratio of 1
        // and moves nothing.
        content.LocalScale = new(Zoom = Math.Clamp(Zoom + zoomAmount, 1, MaximumZoom));
        Vector2 fromCentre = (zoomPos - Rect.ScreenArea.Center) / ScalingManager.ScaleFactor() / Slideshow.Required.ContentScale;
        // From zoom 1 to 2, with no pan and a finger 100 to the right of the centre, this moves
        // the content 100 to the left, which keeps the point under the finger.
        PanIllustration((Pan - fromCentre) * (Zoom / previous - 1));
    }

    public void ZoomIllustrationToDesiredZoomLevel(Vector2 zoomPos, float zoomLevel) => ZoomIllustration(zoomPos, zoomLevel - Zoom);

    public void PanIllustration(Vector2 amount)
    {
        if (!TakesInput) return;
        // Half of what the zoom adds to the view, each way: a view 1000 wide gives 500 at zoom 2.
        // At zoom 1 it is 0, so zooming out fully centres the picture.
        Vector2 limit = ScalingManager.ScaledScreenSize / Slideshow.Required.ContentScale * 0.5f * (Zoom - 1);
        content.AnchoredPosition = Vector2.Clamp(Pan + amount, -limit, limit);
    }

    public void DragHandler(Vector2 inputPos, Vector2 amount)
    {
        if (!TakesGestures) return;
        PanIllustration(amount * ControlValues.IllustrationDragSpeedModifier);
        lastInputPosition = inputPos;
    }

    /// <summary>
    /// Unlike a drag, it takes the amount unscaled, works during the tween and leaves
    /// lastInputPosition alone.
    /// </summary>
    public void PanHandler(Vector2 inputPos, Vector2 amount) => PanIllustration(amount);

    public void PinchZoomHandler(Vector2 zoomPos, float zoomValue)
    {
        if (TakesGestures) ZoomIllustration(lastInputPosition = zoomPos, zoomValue);
    }

    public void DoubleClickHandler(Vector2 inputPos)
    {
        if (!TakesGestures) return;
        // Zooming out keeps the earlier point. Any zoom other than 1, such as 1.3, goes back to 1.
        if (!IsZoomed) lastInputPosition = inputPos;
        autoZoom.To(IsZoomed ? 1 : MaximumZoom, ZoomSeconds);
    }

    protected override void Wake()
    {
        Controls.OnPinchZoomIllustration.Add(this, PinchZoomHandler);
        Controls.OnPan.Add(this, PanHandler);
    }

    // For authors: what K writes can be copied into a label's layout.
    protected override void Step()
    {
        if (!IsActive || !Inputs.WentDown(Key.K) || Inputs.TextFocus) return;
        foreach (var (record, _) in labels) Log.Message(record.Data.ToString());
    }

    private Label AddLabel(IllustrationSlideLabel label)
    {
        bool isBold = label.FontName.EndsWith("-Bold", StringComparison.Ordinal) || label.FontStyle is 1 or 3;
        var style = new TextStyle(label.FontSize, isBold ? FontWeight.SemiBold : FontWeight.Regular, null, label.FontStyle is 2 or 3);
        var text = Image.AddWords(label.Text, style, label.Text).Colored(label.Color);
        (text.Anchor, text.LineSpacing) = ((TextAnchor)Math.Clamp(label.Alignment, 0, (int)TextAnchor.LowerRight), label.LineSpacing);
        (text.Wrap, text.Overflow) =
            (label.HorizontalOverflow == 0, label.VerticalOverflow == 0 ? TextOverflow.Truncate : TextOverflow.Spill);
        // The label gets no size of its own: its anchors, as shares of the picture, set it, and
        // ScaleLabels counts on that for the width.
        var rect = text.Rect;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.SizeDelta) = (label.AnchorMin, label.AnchorMax, label.Pivot, default);
        (rect.AnchoredPosition, rect.Rotation, rect.LocalScale) = (label.AnchoredPosition, label.Rotation.Z, label.Scale.AsVector2());
        return text;
    }
}
