/*
 * Plays a loaded keyframe onto the scene: the camera move first, then the actions in script order,
 * and last the hiding of duplicate copies. Execute turns a command into a selection, a look or
 * both, then lays the user's own changes from visibilityHash and selectionHash over it. The
 * keyframes list must be filled beforehand; a frame outside it plays nothing.
 */
using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

public sealed partial class TimelineManagerFunctions
{
    private static VisibilityFunctions Visibility => VisibilityFunctions.Required;

    private static SelectionFunctions Selection => SelectionFunctions.Required;

    /// <summary>Plays one keyframe of the loaded script. Without a camera action the camera stays where it is.</summary>
    public void executeKeyframe(int frame)
    {
        if (keyframes.ElementAtOrDefault(frame) is { } keyframe)
        {
            lastExecutedFrame = frame;
            // The start time lengthens the move instead of delaying it: duration 1 at start time 2
            // gives an animation of 3.
            if (keyframe.CameraMove is { } move)
                CameraFunctions.Required.DoAnimation(Orbit.PoseOf(move), move.Duration + move.StartTime);
            // Checked lazily, just before each action; the first target no longer alive ends the
            // keyframe, and later actions are not played.
            foreach (var (command, target) in keyframe.Actions.TakeWhile(action => action.Target.Alive()))
                Execute(keyframe, command, target);
        }
        HideSecondCopies();
    }

    /// <summary>Puts the camera at once where a keyframe leaves it.</summary>
    public void executeKeyframeCamera(int frame)
    {
        if (keyframes.ElementAtOrDefault(frame)?.CameraMove is not { } move)
            return;

        Log.Message(move.Command.Word());
        CameraFunctions.Required.DoAnimation(Orbit.PoseOf(move), 0);
    }

    /// <summary>A structure that two systems hold must be drawn once.</summary>
    private static void HideSecondCopies()
    {
        foreach (SceneObject copy in SystemLoader.Required.DuplicateStructures.Values)
        {
            if (BodyHighlightManager.Required.IsVisible(copy) && SystemLoader.Required.CopyInUse(copy) != copy)
                Visibility.hideObjectByID(UtilityFunctions.getID(copy), force: true);
        }
    }

    private static void SetLook(string id, AlphaState look)
    {
        if (look == AlphaState.Shown)
            Visibility.showObjectByID(id, force: true);
        else if (look == AlphaState.Faded)
            Visibility.transparentObjectByID(id, force: true);
        else
            Visibility.hideObjectByID(id, force: true);
    }

    private void Execute(Keyframe keyframe, TimelineCommand command, SceneObject target)
    {
        string id = UtilityFunctions.getID(target);
        if (command.Selects() is { } selected)
        {
            SetSelected(id, selected);
            // Dropping the user's mark lets the script's selection stand. visibilityHash keeps its
            // entry, so for looks the user's choice wins.
            selectionHash.Remove(id);
        }

        // A structure already in Disabled is not faded back into view. This must be tested before
        // NoteDisabled takes in the present command.
        if (command.Look() is { } look && !(look == AlphaState.Faded && keyframe.Disabled.ContainsKey(id)))
        {
            if (keyframe.IsExact)
                Visibility.SetExactly(target, look);
            else
                SetLook(id, look);
        }

        keyframe.NoteDisabled(command, target);
        if (!keyframe.Disabled.ContainsKey(id))
            ReapplyUserChanges(id);
    }

    private void ReapplyUserChanges(string id)
    {
        // With code 2 stored, a structure that enableRender has just shown is hidden again here.
        if (visibilityHash.TryGetValue(id, out int code))
            SetLook(id, (AlphaState)code);
        if (selectionHash.TryGetValue(id, out int mark))
            SetSelected(id, mark == 1);
    }

    private static void SetSelected(string id, bool selected)
    {
        if (selected)
            Selection.selectObjectByID(id, SelectionFunctions.DoNotUpdateContentBox, force: true);
        else
            Selection.deselectObjectByID(id, force: true);
    }
}
