namespace Veltis.Modes;

/// <summary>A muscle action as it is played.</summary>
public sealed record ActionAnimationObject(
    string name, string uID, string fileName, string region, string pointcache, int index,
    float dropShadowXScale, float dropShadowYScale, float dropShadowXPos, float dropShadowYPos, float dropShadowZPos)
{
    public string category => "muscle_actions";

    public List<ActionSubview> subviews { get; init; } = [];

    public Vector2 Stage { get; init; } = StageData.Usual;

    /// <summary>The name without the breaks that its author asked for on tiles.</summary>
    public string Title => name.Replace("[br]", " ").Replace("[hyphenbr]", "");

    public static ActionAnimationObject Of(MuscleActionJSONFields fields, int index) =>
        new(fields.name, fields.id, fields.fbxFileName, "", fields.pointCache, index, fields.dropShadowScaleX, fields.dropShadowScaleY,
            fields.dropShadowPositionX, fields.dropShadowPositionY, fields.dropShadowPositionZ)
        {
            subviews = [ActionSubview.Of(fields.timeline)],
            Stage = StageData.Read(fields.customData),
        };

    public Sprite? LoadThumbSprite() =>
        Sprite.Find($"universal_assets/thumbs/action/action_{MuscleActionsControl.Required.GetActionIndex(this) + 1}");
}

/// <summary>One set-up of the camera. Values and ids are joined by "|", and each of them may be empty.</summary>
public sealed record ActionSubview(string subviewName, string cameraPos, string fadedAnatomy, string arConfig)
{
    public ActionSubview(string cameraPos, string fadedAnatomy) : this("", cameraPos, fadedAnatomy, "") { }

    /// <summary>The script with which an action opens.</summary>
    public string Opening =>
        (cameraPos == "" ? "" : $"{{0|1|cameraMove|{cameraPos}}}") + (arConfig == "" ? "" : $"{{0||arconfig|{arConfig}}}");

    public static ActionSubview Of(string timeline) => new("", ValuesAfter("|c|", timeline), "", ValuesAfter("|arconfig|", timeline));

    private static string ValuesAfter(string command, string timeline) =>
        timeline.IndexOf(command, StringComparison.OrdinalIgnoreCase) is int start and >= 0
            ? timeline[(start + command.Length)..].Split('}')[0]
            : "";
}
