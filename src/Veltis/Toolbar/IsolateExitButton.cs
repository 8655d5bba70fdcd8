namespace Veltis.Toolbar;

/// <summary>The info box holds the switch of the isolate mode. While the box is away, this shows the mode and leads out.</summary>
public sealed class IsolateExitButton : Component
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Isolate Exit";

    private readonly AnimatedButton button;

    private IsolateExitButton(UiRect root) =>
        button = root.AddButton("isolatemode", IsolateStructureManager.ToggleIsolateMode, ButtonStyle.Primary, "close").FitWidth().Hidden();

    protected override void LateStep()
    {
        bool isNeeded = IsolateStructureManager.IsIsolateModeOn() && !InfoBoxPositioner.Required.IsInSight && InfoBoxModes.Selected == null;
        if (isNeeded) button.At(Align.Top, 0, -ScreenRoom.Taken.Top - Space.M);
        button.Object.SetActive(isNeeded);
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars + 1)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Isolate Exit").AsUi().Stretch();
        return root.Object.Add(new IsolateExitButton(root)).Object;
    }
}
