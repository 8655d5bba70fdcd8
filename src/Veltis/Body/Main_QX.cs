namespace Veltis.Body;

/// <summary>The body's root and the questions that every gesture asks first.</summary>
[Order(WakeOrder.BodyTables), MainScenePart]
public sealed class Main_QX : Singleton<Main_QX>
{
    public const string BodyName = "Body", AnatomyName = "Anatomy", GuiName = "GUI";

    /// <summary>The root of the body scene. The systems, and any extra scene, hang directly below it.</summary>
    public const string ComponentName = "component";

    private static readonly string[] KeptRoots = [BodyName, GuiName, CameraRig.Name];

    public SceneObject FullBody => Object;
    public Vector3 InitBodyPosition { get; set; }
    public Quaternion InitBodyRotation { get; set; }

    /// <summary>The body's renderers; while an extra scene is registered, that scene's instead.</summary>
    public Renderer[] AllRenderers { get => XMLFunctions.instance?.getExtraRenderers() ?? field; set; } = [];

    /// <summary>A tap hides what it hits.</summary>
    public bool MultiHideMode { get; set; }

    /// <summary>A tap fades what it hits.</summary>
    public bool MultiFadeMode { get; set; }

    /// <summary>May a gesture act on the model now?</summary>
    public static bool SafeToHandleInput() =>
        InputGate.Lets(InputKinds.Gestures)
            && (UIDetection.CanUseKeyboard || UIDetection.CanUseMouse || (Controls.IsTouchDown() && UIDetection.CanUseTouch));

    /// <summary>May the wheel zoom now?</summary>
    public static bool SafeToHandleScroll() => InputGate.Lets(InputKinds.Wheel) && UIDetection.SafeForScroll;

    public static bool IsAnnotating() => ContentModes.Has(ModeTraits.Annotates);

    protected override void Wake()
    {
        foreach (var root in World.Roots.Where(root => KeptRoots.Contains(root.Name))) root.SurvivesLoads = true;
        (InitBodyPosition, InitBodyRotation) = (FullBody.Position, FullBody.Rotation);
    }
}
