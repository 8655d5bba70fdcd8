/*
 * Gives the library and the search their tiles for muscle actions and for muscle attachments. A
 * click checks that the content exists and then hands the opening to MuscleActionsControl or
 * ContentLauncher, together with a callback that does the reporting. The tiles therefore report
 * nothing for content that is missing.
 */
namespace Veltis.Modes;

/// <summary>What the search has filed under a muscle comes without its record, which the registry then gives.</summary>
[TileKind(MuscleAction.Type), TileKind(MuscleActionsControl.HitType)]
public sealed class MuscleActionContent(string system, string id, ContentfulContent? record)
    : AssetContainerContent(system, id, record ?? MuscleActionLoader.instance?.GetContentWithID(id))
{
    /// <summary>
    /// Null until the first successful click; each such click converts the record again.
    /// </summary>
    public ActionAnimationObject? myAction { get; private set; }

    public override TileBadge Badge => TileBadge.Action;

    public override void OnClick()
    {
        // Data of another type is logged as an error, while missing data is passed over silently.
        // In both cases nothing opens.
        if (data is not MuscleAction record)
        {
            if (data != null) Log.Error($"Loading the wrong type ({data.GetType().Name}) of data as MuscleActionContent.");
            return;
        }
        myAction = record.ConvertToActionAnimationObject();
        // The reports are handed over as a callback, so it is Open that decides when they are
        // sent.
        MuscleActionsControl.Required.Open(myAction, report: () =>
        {
            guiMenu.Required.GoToScreenAnalytics();
            PemrodAnalyticsWrapper.doEventHit("Muscle Actions via Menu", record.Id, record.Title);
            ReportSearchHit("Search: Actions");
            PemrodAnalyticsWrapper.doEventHit("Assets via Menu", "Muscle Action: " + record.Id, record.Title);
        });
    }

    [LibraryPage(Order = 40)]
    private static MenuState Page() => new(MuscleAction.Type, "muscleactions") { Icon = TileBadge.Action.Icon };
}

/// <summary>Its id is the muscle's structure id.</summary>
[TileKind("muscle_iap")]
public sealed class MuscleAttachmentsContent(string system, string id) : AssetContainerContent(system, id)
{
    /// <summary>
    /// The sex is added to the name when the structure has one: "" adds nothing, Male adds the male
    /// text, and any other value the female one.
    /// </summary>
    public override string Title => StructureManager.GetStructureName(id) + Sex switch
    {
        "" => "",
        GenderController.Male => LocalizationManager.Text("malesearch"),
        _ => LocalizationManager.Text("femalesearch"),
    };

    public override Sprite? Thumbnail => Sprite.Find(MuscleDetailsManager.Icon);

    private string Sex => GenderController.Required.GetGenderOfObject(id);

    public override void OnClick()
    {
        // Without shipped details the click ends here, before anything is opened or counted.
        if (MuscleDetailsJSON.EntryIDOf(id) == null) return;
        ContentLauncher.Required.Open(new(Open)
        {
            Report = () =>
            {
                guiMenu.Required.GoToScreenAnalytics();
                ReportSearchHit("Search: Muscle Attachments");

                // A detail view counts as two uses.
                RateRegisterDialogBox.IncrementRateCounter();
            },
        });
    }

    private void Open()
    {
        guiMenu.Required.SetCameToSubviewFromMenu(true);
        // Done before entering, because EnterMuscleView looks the id up in the body as it stands
        // at that moment.
        GenderController.Required.Borrow(Sex);
        // The last false says that no action was open, so the entry saves the history's timeline
        // for the way back.
        MuscleDetailsManager.EnterMuscleView(MuscleDetailsManager.Attachments, id, false, false);
    }
}
