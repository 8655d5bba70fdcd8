using Engine.Audio;

namespace Veltis.Body;

/// <summary>Builds the camera with its light, and the components that turn input into its motion.</summary>
public static class CameraRig
{
    public const string Name = "Main Camera Parent";
    public const string KeyLightName = "Key light";
    public const string GlassBodyCameraName = "Glass Body Camera";

    /// <summary>How far the body reaches from the middle of the first view, sideways and down, in screen heights.</summary>
    public const float BodyHalfWidth = 0.16f, BodyHalfHeight = 0.425f;

    /// <summary>From the largest distance this shows the whole body with room for the tool bar below the feet.</summary>
    private const float FieldOfView = 35;
    private const float FarClip = 100;

    /// <summary>The rig must stay at the origin, unscaled: panning measures its speed from there.</summary>
    public static SceneObject Build() => World.Build(() =>
    {
        var rig = new SceneObject(Name) { SurvivesLoads = true };
        rig.Add<Controls>();
        rig.Add<UIDetection>();

        var camera = new SceneObject("Main Camera", rig);
        camera.Add(new Camera { FieldOfView = FieldOfView, FarClip = FarClip, Clear = ClearMode.DepthOnly, Bloom = { Enabled = true } });
        camera.Add<ObjectInspectionCamera>();
        camera.Add<CameraFunctions>();
        camera.Add<PostProcessController>();
        camera.Add<SoundPlayer>();
        new SceneObject(KeyLightName, camera).Add<Light>();

        // Drawn first: it paints the background, and the outline of the body behind an extra scene.
        var glass = new SceneObject(GlassBodyCameraName, camera);
        glass.Add(new Camera { FieldOfView = FieldOfView, FarClip = FarClip, Depth = -1, Clear = ClearMode.SolidColor })
            .CullingMask = 1 << BodyLayers.Scenery;
        glass.Add<StageBackground>();
        return rig;
    });
}
