namespace Veltis.Guided;

/// <summary>A prepared view with the story that the info box tells about it.</summary>
public class ModelTourStop : TourStop
{
    public const string Type = "modelTourStop";

    /// <summary>As a scene, the body; as a type of health data, no type.</summary>
    public const string None = "none";

    public ModelTourStop() : this(Json.None) => ContentTypeID = Type;

    public ModelTourStop(Json entry) : base(entry)
    {
        var fields = entry["fields"];
        StoryText = fields["storyText"].TextOrNull?.Trim() ?? Absent;
        (Timeline, System, Gender) = (fields["timeline"].Text, fields["system"].Text, fields["gender"].Text);
        Scene = fields["scene"].Text is { Length: > 0 } scene ? scene : None;
        HasBreadcrumbTrail = Flag(fields["breadcrumbEnabled"], absent: true);
        HasGenderToggle = Flag(fields["genderToggleEnabled"], absent: true);
        IgnoreContentSearch = fields["ignoreContentSearch"].Bool;
        Index = fields["stopIndex"].Exists ? fields["stopIndex"].Int : Unplaced;
        HealthDataType = fields["healthDataType"].TextOrNull ?? None;
        HealthData = fields["healthData"].TextOrNull is { Length: > 0 } reading ? new(reading) : null;
    }

    public string StoryText
    {
        get => CustomData?["android"]["info_text_id"].TextOrNull is { } textID ? LocalizationManager.Text(textID) : field;
        set;
    }

    public string Timeline { get; set; }
    public string System { get; set; }

    /// <summary>"" where either sex will do.</summary>
    public string Gender { get; set; }

    public string Scene { get; set; }
    public string HealthDataType { get; set; }
    public bool HasBreadcrumbTrail { get; set; }
    public bool HasGenderToggle { get; set; }
    public bool IgnoreContentSearch { get; set; }

    /// <summary>The reading of the heart rate that was saved with the stop, if any.</summary>
    public HealthDataResults? HealthData { get; set; }

    public bool AsksHeartRate => HealthDataTypes.GetIdentifier(HealthDataType) != Media.HealthDataType.None;

    /// <summary>Half the width and height that the subject takes, in halves of the picture's height; null where nobody has said.</summary>
    public Vector2? Stage => StageData.Find(CustomData);

    /// <summary>A stop of the kind that the entry names; null for an entry of any other type.</summary>
    public static ModelTourStop? Read(Json entry) => entry["sys"]["contentType"]["sys"]["id"].Text switch
    {
        Type => new ModelTourStop(entry),
        BeatingHeartTourStop.Type => new BeatingHeartTourStop(entry),
        _ => null,
    };

    /// <summary>A stop of a view alone, which no registry knows and which tells no story.</summary>
    /// <param name="scene">"" for the body.</param>
    public static ModelTourStop Showing(string title, string timeline, string gender, string scene) =>
        new() { Title = title, StoryText = "", Timeline = timeline, Gender = gender, Scene = scene == "" ? None : scene };

    /// <summary>A copy of the stop on screen with all that the user has set since it began, but for the view and the sex.</summary>
    public virtual ModelTourStop AsShownNow()
    {
        var copy = Copy();
        if (AsksHeartRate) copy.HealthData = HealthDataManager.instance?.CurrentHealthData ?? new();
        return copy;
    }

    /// <summary>A stop of the same kind and the same tour that can be changed without harm to the registered one.</summary>
    public ModelTourStop Copy()
    {
        var copy = this is BeatingHeartTourStop ? new BeatingHeartTourStop(GenerateJSON()) : new ModelTourStop(GenerateJSON());
        copy.AssociatedTour = AssociatedTour;
        return copy;
    }

    public override Json GenerateJSON() => With(base.GenerateJSON(),
        ("storyText", StoryText), ("timeline", Timeline), ("system", System), ("gender", Gender), ("scene", Scene),
        ("breadcrumbEnabled", HasBreadcrumbTrail), ("genderToggleEnabled", HasGenderToggle), ("ignoreContentSearch", IgnoreContentSearch),
        ("stopIndex", Index), ("healthDataType", HealthDataType), ("healthData", HealthData?.ToJSON()),
        ("modelTourReferenceId", (AssociatedTour as ContentfulContent)?.Id ?? Absent));

    /// <summary>Takes the texts only: the view stays that of this stop.</summary>
    public override void UpdateContent(ContentfulContent? updatedContent)
    {
        if (updatedContent is ModelTourStop newer)
        {
            StoryText = newer.StoryText;
            base.UpdateContent(newer);
        }
        else if (updatedContent != null)
            Log.Warning($"Something went wrong when updating the ModelTourStop's content.\nThe newer record is no stop.\n{Id}");
    }

    protected static bool Flag(Json value, bool absent) => value.Exists ? value.Bool : absent;

    protected static Json With(Json entry, params ReadOnlySpan<(string Key, Json Value)> fields)
    {
        foreach (var (key, value) in fields)
        {
            if (value.Exists) entry["fields"][key] = value;
        }
        return entry;
    }
}
