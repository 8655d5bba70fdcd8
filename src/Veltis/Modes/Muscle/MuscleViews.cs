/*
 * Adds the muscle part of the ViewLoader as extension methods. executeAction saves and halts the
 * history, runs an opening view and then loads the animation. The muscle subviews all pass through
 * ExecuteSubview, which parses the script and turns it for a lying body if needed; attachments and
 * details reach it by way of ExecutePinned, which puts the pins on afterwards. The bool results
 * tell the caller whether a view was shown, and MuscleDetailsManager changes its subview on that.
 */
namespace Veltis.Modes;

/// <summary>What the view loader does for muscles. It stands here because the loader must not know them.</summary>
public static class MuscleViews
{
    private const float OriginalSize = 942;

    extension(ViewLoader views)
    {
        /// <param name="replacementTimeline">Also says what is faded and selected; without it the action opens in its own way.</param>
        public void executeAction(ActionAnimationObject actObj, string? replacementTimeline = null)
        {
            Log.Message("called executeAction!");
            // A replacement that does not parse counts as none, so a damaged stored view still
            // opens the action.
            bool isReplaced = !string.IsNullOrEmpty(replacementTimeline) && TimelineScript.TryParse(replacementTimeline, out _);
            string opening = actObj.subviews.FirstOrDefault()?.Opening ?? "";
            // Without a usable opening the present camera is taken, so the view starts from where
            // the user is looking.
            if (opening == "" || !TimelineScript.TryParse(opening, out _)) opening = ObjectInspectionCamera.Required.GetCameraString();

            // The history stays, for Exit to come back to.
            var history = HistoryManager.Required;
            // If the history is halted already, as in the muscle view, its return point was saved
            // before and must not be overwritten.
            if (!history.IsHistoryHalted()) history.SaveCurrentActionTimelineForEasyLoad();
            history.HaltHistory(true);
            if (guiMenu.Required.currExtraScene != "") ExtraScenes.Required.Unload();
            ContentModes.Leave(ModeTraits.LiesOnTable);
            if (UniversalAppMaster.IsIPad()) SelectionFunctions.Required.ForceMultiSelect = false;
            ObjectInspectionCamera.Required.ResetParentRotation();
            views.executeCustomView(new(actObj.name, opening, -1, "", ""), isLandmark: MuscleDetailsManager.IsInMuscleView());

            // Loaded after the opening view has run; a replacement timeline comes last, so that
            // its camera, fading and selection have the final word.
            MuscleActionsControl.Required.loadAnimation(actObj);
            if (isReplaced) MuscleActionsControl.Required.DoActionTimeline(replacementTimeline!);
        }

        /// <summary>False, and nothing changes, when there is no action of this content id.</summary>
        public bool executeCustomAction(string actObjID, string customTimeline)
        {
            // Looked up before executeAction is called, since that would already halt the history
            // and leave other modes.
            if (MuscleActionsControl.Required.GetActionByName(actObjID) is not { } action) return false;
            views.executeAction(action, customTimeline);
            return true;
        }

        /// <summary>A structure without details adds nothing.</summary>
        public void readMuscleQuickviewsJSON(string muscleObjectID)
        {
            if (MuscleDetailsJSON.Of(muscleObjectID)?.fields is not { } details) return;
            // The direct index cannot miss: details were found through this same entry of the
            // list.
            string name = StructureManager.structureList[muscleObjectID].fields.name;
            QuickviewObject View(string timeline) => new(timeline, name, name) { originalSize = OriginalSize };
            // Replaces any earlier entry for this muscle, so repeated calls do not pile up.
            views.iapMuscleViews[muscleObjectID] = new()
            {
                attachments = View(details.attachmentsTimeline),
                nerves = View(details.innervationTimeline),
                blood = View(details.bloodSupplyTimeline),
                all = View(details.detailsTimeline),
            };
        }

        /// <summary>Null for a structure without details.</summary>
        internal MuscleView? ViewsOf(string muscleID)
        {
            // Reads the details anew at every call; the dictionary is then asked in a way that
            // gives null where nothing was added.
            views.readMuscleQuickviewsJSON(muscleID);
            return views.iapMuscleViews.GetValueOrDefault(muscleID);
        }

        public bool executeAttachmentsView(
            string objID, string replacementTimeline = "", string pinName = "", bool fromGAL = false,
                bool fromExploreMuscleButton = false) =>
            views.ExecutePinned(objID, views.ViewsOf(objID)?.attachments, replacementTimeline, pinName,
                fromGAL, fromExploreMuscleButton);

        public bool executeDetailsView(
            string objID, string replacementTimeline = "", string pinName = "", bool fromGAL = false,
                bool fromExploreMuscleButton = false) =>
            views.ExecutePinned(objID, views.ViewsOf(objID)?.all, replacementTimeline, pinName,
                fromGAL, fromExploreMuscleButton);

        internal bool ExecuteSubview(QuickviewObject? view, bool fromGAL, bool fromExploreMuscleButton)
        {
            // Tested before anything is run, so on false the present view stays.
            if (view == null || !TimelineScript.TryParse(view.timeline, out var script)) return false;
            if (fromGAL && !ARModeController.IsARModeOn())
            {
                Vector3 muscle = MuscleDetailsManager.GetChosenMuscleCenter();
                // The script is laid out around the centre of the chosen muscle, which must
                // therefore be set by now. In AR mode the script is left as it is.
                script = ObjectInspectionCamera.Required.AsLying(script, muscle, keepsPose: fromExploreMuscleButton);
            }
            // The changed timeline goes into a copy, so the stored view keeps its upright script
            // for the next call.
            return views.executeView(view with { timeline = script.ToString() });
        }

        private bool ExecutePinned(
            string objID, QuickviewObject? view, string replacementTimeline, string pinName, bool fromGAL, bool fromExploreMuscleButton)
        {
            // A missing view stays missing even with a replacement, so a structure without details
            // is still refused.
            if (view != null && replacementTimeline != "") view = view with { timeline = replacementTimeline };
            if (!views.ExecuteSubview(view, fromGAL, fromExploreMuscleButton)) return false;
            var pins = MusclePinsControl.Required;
            // After the view and not before, because the start of a view takes all pins down.
            pins.showPinsForMuscle(objID);
            // With the default "" no pin normally matches, and the pins appear with none selected.
            if (pins.allPins.Find(pin => pin.Name == pinName) is { } named) pins.setSelectedPin(named);
            return true;
        }
    }
}
