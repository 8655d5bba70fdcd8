/*
 * Keeps one dot for each finger or mouse press, and brings dots and presses into line at every
 * step. Step first takes every dot as lifted; Follow moves the dots still pressed and strikes them
 * off that list, and FadeOut removes the rest. Turning the preference off therefore fades all dots
 * at the next step. For a capture the whole layer is made transparent instead.
 */
namespace Veltis.Services;

/// <summary>Shows a dot under every finger, and under the mouse while its left button is down, so that an audience can follow.</summary>
public sealed class ShowTaps : Singleton<ShowTaps>
{
    public const string PreferenceKey = "ShouldShowDots";

    private const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Show Taps";
    /// <summary>
    /// Keeps the mouse apart from the finger IDs in the same dictionary.
    /// </summary>
    private const int MouseID = int.MinValue;
    private const float DotSize = 64, FadeSeconds = 0.3f, Growth = 0.5f;

    private readonly Dictionary<int, UiRect> dotList = [];
    /// <summary>
    /// A copy of the keys, because FadeOut removes from dotList while the list is walked.
    /// </summary>
    private readonly List<int> lifted = [];

    public bool shouldShowDots
    {
        // Dots are shown until the user turns them off.
        get => Preferences.GetInt(PreferenceKey, 1) == 1;
        set => Preferences.SetInt(PreferenceKey, value ? 1 : 0);
    }

    /// <summary>Leaves the user's choice alone, so that a capture that fails cannot turn the dots off for good.</summary>
    public void DisableForScreenshot(bool val) => Object.AsUi().Faded(val ? 0 : 1);

    protected override void Begin() => ToolBar.Current.hiddenForCapture.Add(this, DisableForScreenshot);

    protected override void Step()
    {
        lifted.Clear();
        foreach (int id in dotList.Keys) lifted.Add(id);
        if (shouldShowDots)
        {
            for (int i = 0; i < Inputs.Touches.Count; i++)
            {
                if (Inputs.Touches[i] is { IsLifted: false } touch) Follow(touch.Id, touch.Position, touch.Phase == TouchPhase.Began);
            }
            // Only without touches, so that a finger that is also reported as the mouse gets one
            // dot.
            if (Inputs.Touches.Count == 0 && Inputs.IsHeld(MouseButton.Left))
                Follow(MouseID, Inputs.MousePosition, Inputs.WentDown(MouseButton.Left));
        }
        foreach (int id in lifted) FadeOut(id);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Overlays)]
    private static SceneObject Build() =>
        new SceneObject("Show Taps").AsUi().Stretch().InLayer(UiLayers.Pointers).Object.Add<ShowTaps>().Object;

    private void Follow(int id, Vector2 position, bool began)
    {
        // Only the start of a press makes a dot: a finger already down when the dots are turned on
        // stays without one.
        if (began && !dotList.ContainsKey(id))
            dotList[id] =
                Object.AsUi().AddFill("TapDot", "tap_dot").Sized(DotSize).Rounded(Corners.Full).Outlined("tap_dot_edge").Passive().Rect;
        if (!dotList.TryGetValue(id, out var dot)) return;
        dot.ScreenPosition = position;
        lifted.Remove(id);
    }

    private void FadeOut(int id)
    {
        // Taken out at once, so that a new press with the same ID gets its own dot while the old
        // one still fades.
        dotList.Remove(id, out var dot);
        // Halfway, at a share of 0.5, the dot has half its opacity and 1.25 times its size.
        new Clip(dot!).Add(0, 1, FadeSeconds, share => dot!.Faded(1 - share).LocalScale = new(1 + Growth * share))
            .Play(dot!.Object.Destroy);
    }
}
