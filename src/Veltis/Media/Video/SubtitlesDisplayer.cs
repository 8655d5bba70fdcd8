namespace Veltis.Media;

/// <summary>The subtitle line, on a backdrop that fits it. It makes way for the player's controls while they are shown.</summary>
public sealed class SubtitlesDisplayer : UiComponent
{
    private const float backdropEdgePadding = 28, bottomPositionPadding = 48, RaisedPosition = MoviePlayer.BarHeight + Space.L;
    private const float SideMargin = 2 * Space.L;
    private const int FontSize = 44, UprightFontSize = 54;

    /// <summary>Two lines with their backdrop.</summary>
    private const float RoomForAll = 3 * FontSize + bottomPositionPadding;

    private PemrodTextCS subtitle = null!;
    private Box backdrop = null!;
    private Tween shift = null!;
    private string m_currentText = "";
    private Vector2 fittedFor;

    /// <summary>"" clears the line. Setting the same text in every frame costs nothing.</summary>
    public void SetSubtitle(string text)
    {
        if (text == m_currentText) return;
        m_currentText = text;
        Fit();
    }

    public void ShiftUp(bool animate) => Shift(RaisedPosition, animate);

    /// <param name="belowFilm">The height of the strip under the film. What does not fit into it lies on the film, not on its edge.</param>
    public void ShiftDown(float belowFilm, bool animate) =>
        Shift(bottomPositionPadding + (belowFilm < RoomForAll ? belowFilm : 0), animate);

    public void ResetPosition() => shift.Jump(RaisedPosition);

    protected override void Wake()
    {
        this.Dock(Align.Bottom, 0, (SideMargin, 0));
        shift = new(this, () => Rect.Y, y => Rect.Y = y);
        backdrop = this.AddBox("Backdrop", new(0, 0, 0, 0.72f)).At(Align.Bottom, 0, -backdropEdgePadding / 2).Rounded(Metrics.Radius)
            .Passive();
        subtitle = this.AddWords("Subtitle", new(FontSize, ColorID: "white")).Dock(Align.Bottom, 0).Centered();
        subtitle.IsRichText = false;
        ResetPosition();
        Fit();
    }

    protected override void Step()
    {
        if (Rect.Size != fittedFor) Fit();
    }

    /// <summary>A shift that turns round half way takes only the time for the way that is left.</summary>
    private void Shift(float to, bool animate)
    {
        float share = Math.Abs(to - Rect.Y) / (RaisedPosition - bottomPositionPadding);
        if (animate) shift.To(to, share * AnimationHelper.moviePlayerUIfadeDuration);
        else shift.Jump(to);
    }

    private void Fit()
    {
        fittedFor = Rect.Size;
        backdrop.Enabled = subtitle.Enabled = m_currentText != "";
        if (m_currentText == "") subtitle.Text = "";
        else
        {
            subtitle.FontSize = Screen.IsLandscape ? FontSize : UprightFontSize;
            var fitted = LocalizationManager.Required.ModifyTextBasedOnCurrentLanguage(m_currentText, subtitle);
            (subtitle.Text, subtitle.Rect.Height) = (fitted.text, fitted.height);
            backdrop.Sized(subtitle.Layout.Width + 2 * backdropEdgePadding, fitted.height + backdropEdgePadding);
        }
    }
}
