namespace Veltis.Ui;

/// <summary>A banner that slides in at the bottom right, above the tool bar, and out again.</summary>
public sealed partial class SlidingAlert : UiComponent
{
    public const float animationTime = 0.35f;

    private const float Gap = 20;

    /// <summary>A narrower gap between the cards is no place for it. Two lines are as high as the strip.</summary>
    private const float LeastWidth = 400, StripHeight = 116;

    /// <summary>By how much it widens at a time, so as not to reach up to a card.</summary>
    private const float Widening = 40;

    /// <summary>On a phone that lies on its side it then stands below the info box, and not on the model beside it.</summary>
    private float mostWidth = UniversalAppMaster.IsIPhone() ? 600 : float.PositiveInfinity;

    private readonly Alert alert;
    private readonly Tween slide;
    private bool hugsPhoneBar, isLeaving;

    /// <summary>The right end of the gap where it stands, and that of the gap where it has arrived.</summary>
    private float? place, arrivedAt;

    /// <summary>Over the foot of an upright screen, in place of the usual height.</summary>
    private float? raisedTo;

    // From 0, in its place, to 1, beyond the edge of the screen.
    private float away = 1;

    private SlidingAlert(Alert alert) => (this.alert, hugsPhoneBar, slide) = (alert, alert.HugsPhoneBar, new(this, () => away, Place));

    /// <summary>Raised when it has slid out.</summary>
    internal Signal Left { get; } = new();

    public string GetAlertID() => alert.ID;

    public bool IsAnimating() => slide.IsPlaying;

    /// <summary>How much it takes above the bars while it is there, and 0 once it is on its way out.</summary>
    public float TakenHeight => isLeaving ? 0 : Rect.Height + Gap;

    /// <summary>Ignored during a slide, as a tap is.</summary>
    public void Close()
    {
        if (IsAnimating()) return;
        StopAllTasks();
        isLeaving = true;
        slide.To(1, animationTime, Left.Raise);
    }

    public void ActivateAndClose()
    {
        if (IsAnimating() || alert.IgnoresTaps) return;
        Close();
        alert.Action?.Invoke();
    }

    public void UpdateFromRotation()
    {
        Log.Message("SlidingAlert - Update From Rotation");
        (hugsPhoneBar, arrivedAt) = (false, null);
        slide.Finish();
    }

    internal static SlidingAlert Open(Alert alert, UiComponent parent)
    {
        // The rectangle ends at the screen's edge; the banner in it keeps a margin.
        var root = parent.AddChild("SlidingAlert").At(Align.BottomRight).Row(padding: new Edges(0, 0, Gap, 0))
            .With((PemrodContentSizeFitter fitter) => fitter.Horizontal = fitter.Vertical = FitMode.Preferred);
        var sliding = root.Object.Add(new SlidingAlert(alert));
        var banner = root.AddFill("Banner", alert.ColorID).Rounded(Metrics.Radius).Raised().AtLeast(height: Metrics.Touch)
            .Row(Space.S, new Edges(alert.Icon == null ? Space.L : Space.M, Space.M, Space.L, Space.M));
        if (!alert.IgnoresTaps) banner.OnClick(sliding.ActivateAndClose);
        if (alert.Icon != null) banner.AddIcon(alert.Icon, "on_fill");
        banner.AddWords("Message", new TextStyle(alert.FontSize, ColorID: "on_fill"), alert.Message).Aligned(TextAnchor.MiddleLeft);
        if (alert.Offer != null)
        {
            var words = banner.AddFill("Offer", "on_fill").Rounded(Metrics.Radius).Row(0, (Space.M, Space.XS))
                .AddWords("Words", TextStyle.Strong with { ColorID = alert.ColorID }, alert.Offer).OneLine();
            // On a phone the message wraps, and not the button.
            words.AtLeast(width: words.PreferredWidth);
        }
        if (alert.HasCloseButton) banner.AddIconButton("close", sliding.Close, ButtonStyle.Primary);

        sliding.Place(1);
        sliding.slide.To(0, animationTime, () => sliding.StartTask(sliding.WaitToAnimateOut()));
        return sliding;
    }

    // Bars come and go and the window changes its size, so the place is worked out anew in every frame.
    protected override void LateStep()
    {
        Place(away);
        // What has been opened since needs the place more.
        if (arrivedAt != null && !(place >= arrivedAt)) Close();
        arrivedAt ??= place;
    }

    private IEnumerator<Wait> WaitToAnimateOut()
    {
        if (alert.OnScreenTime <= 0) yield break;
        yield return Wait.Seconds(alert.OnScreenTime);
        Close();
    }

    private void Place(float share)
    {
        away = share;
        var ownWay = Screen.IsLandscape ? landscapeWay : portraitWay;
        float bottom = (Screen.IsLandscape ? null : raisedTo) ?? UsualBottom(), right = ScreenSize.X - ScreenRoom.Taken.Right, room = mostWidth;
        if (ownWay == null)
        {
            // What has just been opened stays free, be it the info box or a panel.
            var gap = ScreenRoom.WidestGap(bottom, bottom + StripHeight);
            place = gap.Right - gap.Left >= LeastWidth ? gap.Right : null;
            if (place != null)
            {
                (right, room) = (gap.Right, gap.Right - gap.Left - Gap);
                WidenBelowCards(bottom, room, gap);
            }
        }
        FitInto(room);
        var (begin, end) = ownWay ?? (new(ScreenSize.X + Rect.Width, bottom), new(right, bottom));
        Rect.AnchoredPosition = Vector2.Lerp(end, begin, away) - new Vector2(ScreenSize.X, 0);
    }

    /// <summary>A third line could stand on the buttons of the info box.</summary>
    private void WidenBelowCards(float bottom, float room, (float, float) gap)
    {
        FitInto(room);
        while (mostWidth < room && ScreenRoom.WidestGap(bottom, bottom + Rect.Height) != gap)
        {
            mostWidth += Widening;
            FitInto(room);
        }
    }

    private void FitInto(float room)
    {
        Get<PemrodContentSizeFitter>()!.MostWidth = Math.Min(mostWidth, room);
        UiCanvas.UpdateLayout();
    }

    private float UsualBottom()
    {
        float taken = ScreenRoom.Taken.Bottom, bar = ScreenRoom.BarsAt(ScreenEdge.Bottom);
        // On a screen that lies on its side, a notch at the bottom is gap enough.
        bool needsNoGap = Screen.IsLandscape ? taken > 0 && bar == 0 : hugsPhoneBar && bar > 0 && UniversalAppMaster.IsIPhone();
        return taken + (needsNoGap ? 0 : Gap);
    }
}
