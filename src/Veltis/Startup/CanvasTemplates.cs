/*
 * Creates the tablet or phone canvas under the GUI object and registers it with
 * UniversalAppMaster. Both templates share Build, which collects the template paths of the marked
 * parts and leaves them to a CanvasInitializer. A task then holds back StructureManager until that
 * initializer reports that it is done.
 */
using System.Reflection;

namespace Veltis.Startup;

/// <summary>Puts up the canvas of the layout, with all that is marked as a <see cref="CanvasPartAttribute"/>.</summary>
[Order(WakeOrder.Canvas), MainScenePart]
public sealed class CanvasTemplates : Component
{
    public const string TabletPath = "universal_assets/prefabs/CanvasPrefabs/iPadCanvas/iPad Canvas";
    public const string PhonePath = "universal_assets/prefabs/CanvasPrefabs/iPhoneCanvas/iPhone Canvas";

    protected override void Begin()
    {
        var canvas = Templates.Instantiate(UniversalAppMaster.IsIPad() ? TabletPath : PhonePath, World.Find(Main_QX.GuiName));
        UniversalAppMaster.Required.SetCanvasObject(canvas);
        StartTask(createReferences());
    }

    [Template(TabletPath)]
    private static SceneObject Tablet() => Build("iPad Canvas", UniversalAppMaster.Tablet);

    [Template(PhonePath)]
    private static SceneObject Phone() => Build("iPhone Canvas", UniversalAppMaster.Phone);

    private static SceneObject Build(string name, string layout)
    {
        var canvas = new SceneObject(name).Add<UiCanvas>();
        canvas.Object.Add<ScalingManager>();
        var parent = canvas.AddChild("ParentObject").Stretch();
        // A part whose Only is null goes into both layouts; one marked for the phone is left out
        // on the tablet.
        var parts = Parts.All<CanvasPartAttribute>().Where(part => (part.Mark.Only ?? layout) == layout);
        canvas.Object.Add(new CanvasInitializer(parent.Object, [.. parts.Select(part => PathOf(part.Member))]));
        return canvas.Object;
    }

    /// <summary>
    /// The initializer works with paths, so a part without a TemplateAttribute stops the building
    /// of the canvas.
    /// </summary>
    private static string PathOf(MemberInfo builder) => builder.GetCustomAttribute<TemplateAttribute>()?.Path
        ?? throw new InvalidOperationException($"The canvas part in {builder.DeclaringType} is no template.");

    private static IEnumerator<Wait> createReferences()
    {
        // Initializing the structures earlier would run before the canvas parts are reported
        // ready.
        yield return Wait.Until(() => CanvasInitializer.Required.initialized);
        StructureManager.Initialize();
    }
}
