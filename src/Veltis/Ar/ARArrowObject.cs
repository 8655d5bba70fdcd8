/*
 * Shows one arrow with its caption and turns a tap on it into a call to the mode. Wake builds
 * both; Step then spins the arrow and keeps the caption at the point on the screen above it. The
 * caption hangs under the AR button's marks and not under the arrow, so it has to be hidden and
 * destroyed separately. A tap must pass a distance test and a wait to the end of the frame before
 * the activity opens.
 */
namespace Veltis.Ar;

/// <summary>A spinning arrow on the floor, with the name of the lab activity that a tap on it opens.</summary>
public sealed class ARArrowObject(ARModeController mode, string labActivityName, string title) : Component
{
    private const float animationTime = 0.5f, Metres = 0.2f, DegreesInSecond = 50, CaptionWidth = 230;

    private Renderer arrowObj = null!;
    private PemrodImageCS caption = null!;

    public string labActivityName { get; } = labActivityName;

    /// <summary>Its activity is the open one.</summary>
    public bool isSelected { get; private set; }

    /// <summary>In pixels; Z is negative behind the camera.</summary>
    public Vector3 OnScreen => ScreenPointAt(Metres / 2);

    private Clip Fading => field ??= new(this);

    /// <summary>Selected, it rises by so many metres, fades and goes; else it fades in.</summary>
    public void SetSelected(bool val, float distance)
    {
        isSelected = val;
        // With a distance the fade starts from the present visibility, say from 0.4 to 0; without
        // one it starts from the opposite end, 1 if selected and 0 if not.
        Fading.Clear().Add(distance != 0 ? arrowObj.Visibility : val ? 1 : 0, val ? 0 : 1, animationTime, SetAlphaOnChildren);
        if (val) Fading.Add(Object.LocalPosition, Object.LocalPosition + Vector3.UnitY * distance, animationTime, place =>
            Object.LocalPosition = place);
        // isSelected is already true while the arrow fades, so a tap in that time opens nothing.
        Fading.Play(val ? () => mode.RemoveArrow(labActivityName) : null);
    }

    public void ChangeLayer(int layer) => UtilityFunctions.setLayer(Object, layer);

    public void SetAlphaOnChildren(float alpha)
    {
        arrowObj.Visibility = alpha;
        caption.Faded(alpha);
    }

    protected override void Wake()
    {
        arrowObj = ARShapes.AddTo(Object, "Arrow", ARShapes.Arrow, Metres);
        caption = ARButton.Required.Marks.AddFill("Lab Activity", "panel_glass").Rounded(Metrics.SmallRadius).Passive()
            .At(Align.BottomLeft).Pivoted(Align.Bottom).Wide(CaptionWidth).Column(0, Space.XS).FitHeight().Hidden();
        caption.AddWords("Title", TextStyle.Caption with { ColorID = "ink" }, title.Replace("[br]", " ")).Centered().Passive();
        Controls.OnClick.Add(this, Tapped);
    }

    protected override void Step()
    {
        arrowObj.Object.LocalEuler += new Vector3(0, DegreesInSecond * Clock.Delta, 0);
        Vector3 top = ScreenPointAt(Metres * 1.1f);
        // The caption is drawn on the canvas, so the camera's mask is tested by hand: for layer 9,
        // a mask of 512 shifted by 9 leaves 1, and the caption shows.
        caption.Object.SetActive(top.Z > 0 && (mode.GetARBodyCamera().CullingMask >> Object.Layer & 1) != 0);
        caption.Rect.ScreenPosition = top.AsVector2();
    }

    protected override void OnDisabled()
    {
        if (caption.Alive()) caption.Hidden();
    }

    protected override void Removed()
    {
        if (caption.Alive()) caption.Object.Destroy();
    }

    private Vector3 ScreenPointAt(float height) => mode.GetARBodyCamera().WorldToScreen(Object.ToWorldPoint(Vector3.UnitY * height));

    private void Tapped(Vector2 tap)
    {
        // The reach is the distance on the screen between the arrow's foot and the point 0.1 above
        // it, so it shrinks as the arrow gets farther away. At 60 pixels, a tap 50 from the upper
        // point counts and one at 70 does not.
        float reach = Vector2.Distance(OnScreen.AsVector2(), ScreenPointAt(0).AsVector2());
        if (IsRunning && caption.Object.ActiveSelf && !UIDetection.InputOverUI && Vector2.Distance(tap, OnScreen.AsVector2()) <= reach)
            StartTask(OpenUnlessOnBody());
    }

    // The pick of the same tap tells whether the body stands before the arrow.
    private IEnumerator<Wait> OpenUnlessOnBody()
    {
        Log.Message("ARArrowObject - OnMouseDown()");
        var selection = SelectionFunctions.Required;
        Log.Message("ARArrowObject - is Mouse down on Body?: " + selection.IsBodyPartBeingSelected());
        yield return Wait.EndOfFrame;
        if (!isSelected && !selection.IsBodyPartBeingSelected())
        {
            Log.Message("ARROW PRESSED!");
            mode.OpenLabActivity(labActivityName, Object.LocalPosition);
        }
        Log.Message("ARArrowObject - is Mouse down on Body now?: " + selection.IsBodyPartBeingSelected());
    }
}
