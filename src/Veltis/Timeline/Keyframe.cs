namespace Veltis.Timeline;

/// <summary>The actions of a script that share a start time, with the objects that they name.</summary>
public sealed class Keyframe
{
    private readonly List<(TimelineCommand Command, SceneObject Target)> actions = [];

    private Keyframe(float startTime, Keyframe? previous)
    {
        StartTime = startTime;
        CameraMove = previous?.CameraMove;
        Disabled = previous is null ? [] : new(previous.Disabled);
    }

    public float StartTime { get; }

    /// <summary>Its own last camera action, else the one that it took over from the keyframe before it.</summary>
    public TimelineAction? CameraMove { get; private set; }

    public bool IsExact { get; private set; }

    public IReadOnlyList<(TimelineCommand Command, SceneObject Target)> Actions => actions;

    /// <summary>By structure id: what the script has switched off, which fading must not bring back.</summary>
    public Dictionary<string, SceneObject> Disabled { get; }

    /// <summary>In the order in which their start times first occur. The first always starts at 0.</summary>
    public static List<Keyframe> Of(TimelineScript script)
    {
        List<Keyframe> keyframes = [new(0, null)];
        foreach (TimelineAction action in script)
        {
            Keyframe? keyframe = keyframes.Find(candidate => candidate.StartTime == action.StartTime);
            if (keyframe is null)
                keyframes.Add(keyframe = new(action.StartTime, keyframes[^1]));
            keyframe.Add(action);
        }
        return keyframes;
    }

    /// <summary>Keeps <see cref="Disabled"/> in step with a command, while the script is read and again while it is played.</summary>
    public void NoteDisabled(TimelineCommand command, SceneObject target)
    {
        if (command == TimelineCommand.DisableRender)
            Disabled[UtilityFunctions.getID(target)] = target;
        else if (command == TimelineCommand.EnableRender)
            Disabled.Remove(UtilityFunctions.getID(target));
    }

    private void Add(TimelineAction action)
    {
        if (action.Command == TimelineCommand.CameraMove)
            CameraMove = action;
        IsExact |= action.Command == TimelineCommand.Exact;
        if (action.Reference is null)
            return;

        SceneObject? target = action.StructureId is { } id ? XMLFunctions.Required.FindOrComplain(id) : World.Find(action.Reference);
        if (target is null)
            return;

        TimelineCommand command = action.Command == TimelineCommand.EnableForShowAll ? TimelineCommand.EnableRender : action.Command;
        actions.Add((command, target));
        NoteDisabled(command, target);
    }
}
