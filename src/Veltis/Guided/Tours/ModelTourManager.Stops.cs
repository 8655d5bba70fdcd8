namespace Veltis.Guided;

// Puts one stop on the screen. Whatever is wrong with a stop, nothing of the one before stays under its story.
public sealed partial class ModelTourManager
{
    /// <summary>Into another scene the camera comes from so many times as far away as it will stand.</summary>
    private const float Approach = 1.35f;

    /// <summary>A body that lies takes the whole width of a wide screen.</summary>
    private static readonly Vector2 TableStage = new(1.4f, 0.8f);

    /// <summary>Null for a stop that was made of a saved view.</summary>
    private Vector2? stageOfStop;

    private void PopulateWithContent()
    {
        var stop = CurrentTourStop!;
        (IsChangingStops, stageOfStop) = (true, stop.Stage);
        SelectionFunctions.Required.deselectAll(SelectionFunctions.DoNotUpdateContentBox, force: true);
        HistoryManager.Required.HaltHistory(false);
        GenderController.Required.Borrow(stop.Gender);
        StopStarting.Raise(stop);

        if (!TimelineScript.TryParse(stop.Timeline, out var script) || script.Count == 0)
        {
            Log.Warning($"The tour stop \"{stop.Id}\" has no view that can be played.");
            SlidingAlertManager.instance?.Show(new(LocalizationManager.Text("tour_stop_unreadable"), "alert_select_others"));
            ShowNothing();
        }
        else if (!BringInScene(stop, script)) ShowNothing();

        MainButtonsControl.Required.OpenStory();
        ContentModes.Changed.Raise();
    }

    /// <summary>False, after an alert, when there is no such scene.</summary>
    private bool BringInScene(ModelTourStop stop, TimelineScript script)
    {
        var scenes = ExtraScenes.Required;
        string scene = stop.Scene == ModelTourStop.None ? "" : stop.Scene;
        bool isFirst = m_previousIndex < 0, isNewPlace = isFirst || scene != scenes.Current;
        void Play() => PlayView(stop, scene, script, isNewPlace);

        if (!script.Has(TimelineCommand.Rotate)) ContentModes.Leave(ModeTraits.LiesOnTable);
        return isFirst && scene != "" ? scenes.Load(scene, Play) : scenes.Switch(scene, Play);
    }

    private void PlayView(ModelTourStop stop, string scene, TimelineScript script, bool isNewPlace)
    {
        string sex = GenderController.Required.getGender();
        script = GenderController.Required.ConvertTimelineToGender(script, sex);
        StopStaged.Raise(stop);
        SetOut(script, isNewPlace);
        ViewLoader.Required.executeCustomView(new(stop.Id, script.ToString(), 0, sex, scene));

        // After a change of sex the stop's own words tell what it shows.
        ViewLoader.Required.CurrentView = ViewLoader.Required.CurrentView with { timeline = stop.Timeline, gender = stop.Gender };
        HistoryManager.Required.TrackHistoryFromView(script);
    }

    /// <summary>
    /// Puts the camera where its flight begins. Within a scene it takes the short way round; where it stood in another scene means
    /// nothing in this one, and may be inside the model.
    /// </summary>
    private static void SetOut(TimelineScript script, bool isNewPlace)
    {
        if (script.FirstOrDefault(action => action.Command == TimelineCommand.CameraMove) is not { } move) return;
        var orbit = ObjectInspectionCamera.Required;
        var (here, goal) = (orbit.Pose, orbit.PoseOf(move));
        orbit.UpdateCamera(isNewPlace
            ? goal with { Distance = MathF.Min(goal.Distance * Approach, orbit.MaxDistanceFromPivot) }
            : here with { X = Angles.Nearest(here.X, goal.X), Y = Angles.Nearest(here.Y, goal.Y) });
    }

    private void ShowNothing()
    {
        guiMenu.Required.destroyExtraScenes();
        VisibilityFunctions.Required.hideAllSystems();
        CameraFunctions.Required.CameraStop();
        HistoryManager.Required.Clear();
        HistoryManager.Required.UpdateHistoryButtons();
        IsChangingStops = false;
    }
}
