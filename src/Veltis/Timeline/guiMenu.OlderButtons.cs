namespace Veltis.Timeline;

// What the menus before the present bars were bound to.
public sealed partial class guiMenu
{
    public const string Maximized = "MAX", Minimized = "MIN";

    private const string FirstList = "skeletal";

    public string screenMode { get; set; } = Maximized;

    /// <summary>The list of animations is open, in place of a list of views.</summary>
    public bool animationsFlag { get; private set; }

    public void quarrowButton()
    {
        var views = ViewLoader.Required;
        Log.Message("PRESSED QUARROW BUTTON!");
        Log.Message("SETTING QUICKVIEWSSELECTION! " + views.lastQuickviewsSelection);
        (animationsFlag, views.quickviewsSelection) = (false, views.lastQuickviewsSelection);
    }

    public void bodyButton() => (animationsFlag, ViewLoader.Required.quickviewsSelection) = (false, "");

    public void animationsButton() => (animationsFlag, ViewLoader.Required.quickviewsSelection) = (true, FirstList);

    /// <summary>Whether the present touch or click belongs to the interface rather than to the model.</summary>
    public bool checkTouch() => screenMode != Minimized && (Controls.IsTouchDown() || Inputs.IsHeld(MouseButton.Left))
        && (UIDetection.InputOverUI || !InputGate.Lets(InputKinds.Gestures) || ContentModes.Has(ModeTraits.Annotates));
}
