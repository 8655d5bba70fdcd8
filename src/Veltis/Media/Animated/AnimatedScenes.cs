namespace Veltis.Media;

/// <summary>Gives every close-up that has a motion its controller, unless its builder has given it one of its own.</summary>
[MainScenePart]
public sealed class AnimatedScenes : Component
{
    protected override void Begin() => ExtraScenes.Required.Attached.Add(this, root =>
    {
        if (root.Get<Motion>() is { } motion && root.Get<AnimationSceneController>() == null) root.Add(new AnimatedSceneController(motion));
    });
}
