namespace Veltis.Timeline;

/// <summary>A view that ships with the program.</summary>
public record QuickviewObject(string timeline, string id, string name)
{
    public const string CategoryPrefix = "qv_";

    /// <summary>The extra scene that it needs; "" for the body.</summary>
    public string scene { get; init; } = "";

    /// <summary>"male", "female", or "" for either.</summary>
    public string gender { get; init; } = "";

    public float originalSize { get; init; }

    public Framing framing { get; init; } = Framing.None;

    /// <summary>The key of its list after <see cref="CategoryPrefix"/>; "" for a view that is in none.</summary>
    public string category { get; init; } = "";

    /// <summary>Its place in that list.</summary>
    public int index { get; init; } = -1;

    /// <summary>It is meant to be worked through in augmented reality.</summary>
    public bool labActivity { get; init; }

    /// <summary>What else it is found by.</summary>
    public IReadOnlyList<string> associatedWords { get; init; } = [];

    /// <summary>The ids of the structures that it is about.</summary>
    public IReadOnlyList<string> associatedStructures { get; init; } = [];

    public string System => category.StartsWith(CategoryPrefix, StringComparison.Ordinal) ? category[CategoryPrefix.Length..] : category;

    /// <summary>The name with the breaks that its author asked for.</summary>
    public string Title => name.Replace("[br]", "\n").Replace("[hyphenbr]", "-\n");

    public string thumbStr => $"universal_assets/thumbs/view/{category}_{index + 1}";

    /// <summary>Where there is no picture for both sexes, that of the present one.</summary>
    public Sprite? LoadThumbSprite() =>
        Sprite.Find(thumbStr) ?? Sprite.Find(thumbStr + (GenderController.Required.IsGenderMale() ? "_M" : "_F"));
}

/// <summary>The detail views of one muscle.</summary>
public sealed class MuscleView
{
    public QuickviewObject? attachments, nerves, blood, all;
}
