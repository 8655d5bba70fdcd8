/*
 * Builds one line of the dial: a rate, with a heart at its left that can be empty, half or full.
 * Built has to run before the other methods, since it makes the text and the heart they work on.
 * ShowHeartIcon ends in onHeartIconAnimationComplete whether the heart grows or appears at once,
 * so a caller can wait for the same signal in both cases.
 */
using System.Globalization;

namespace Veltis.Media;

/// <summary>
/// The order is a measure: ShowHeartIcon divides a style by Full to get the share of the heart that
/// is filled.
/// </summary>
public enum HeartIconStyle { Empty, Half, Full }

/// <summary>One rate on the dial. A heart beside it marks a rate of the user's own.</summary>
public sealed class DialOption : UiComponent
{
    private const float IconSize = 24, IconSeconds = 0.25f;

    private PemrodTextCS m_text = null!;
    private ScaleAnimation m_heartIconScaleAnimation = null!;
    private UiRect m_heartIconFill = null!;

    public Signal onHeartIconAnimationComplete { get; } = new();

    public int BPM
    {
        get;
        set
        {
            field = value;
            SetText(value.ToString(CultureInfo.InvariantCulture));
        }
    }

    /// <summary>Null without a heart.</summary>
    public HeartIconStyle? HeartIcon { get; private set; }

    public void SetText(string text) => m_text.Text = text;

    public void SetHeight(float height) => this.Tall(height);

    public void Highlight() => m_text.colorID = "dial_highlight";

    public void Unhighlight() => m_text.colorID = "button_text";

    public void ShowHeartIcon(HeartIconStyle style, bool animate)
    {
        HeartIcon = style;
        // With a size of 24, Empty gives 24 * 0 / 2 = 0, Half 12 and Full 24. IconSize is a float
        // and comes first, so nothing is lost to whole-number division.
        m_heartIconFill.Width = IconSize * (int)style / (int)HeartIconStyle.Full;
        m_heartIconScaleAnimation.Object.SetActive(true);
        m_heartIconScaleAnimation.Rect.LocalScale = animate ? default : Vector2.One;
        if (animate) m_heartIconScaleAnimation.Show(0, 1, IconSeconds);
        else onHeartIconAnimationComplete.Raise();
    }

    public void HideHeartIcon()
    {
        HeartIcon = null;
        m_heartIconScaleAnimation.Hidden().Stop();
    }

    internal DialOption Built()
    {
        m_text = this.AddWords("Rate", TextStyle.Strong).OneLine(TextAnchor.MiddleCenter).Stretch().Passive();
        m_heartIconScaleAnimation = this.AddChild<ScaleAnimation>("Heart").At(Align.Left, 4).Sized(IconSize).Hidden();
        m_heartIconScaleAnimation.onAnimationComplete.Add(_ => onHeartIconAnimationComplete.Raise());
        m_heartIconScaleAnimation.AddIcon("heart", "health_data_icon_foreground", IconSize);
        m_heartIconFill = m_heartIconScaleAnimation.AddChild("Fill").At(Align.Left).Sized(IconSize).Masked();
        // The full heart keeps its size inside the mask, so a narrower mask cuts it off at the
        // right instead of squeezing it.
        m_heartIconFill.AddIcon("heart_full", "health_data_icon_foreground", IconSize).At(Align.Left);
        return this;
    }
}
