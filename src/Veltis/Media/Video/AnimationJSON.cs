/*
 * Reads a catalogue of films from JSON into nested arrays of packs, films and fields, once, while
 * the objects are constructed. AnimationsLoader flattens them and files a film by the pack number
 * in its own fields, not by the array that holds it.
 */
namespace Veltis.Media;

/// <summary>The file of the catalogue of films in one language.</summary>
public sealed class AnimationPackListJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public AnimationPackJSON[] packs { get; } = [.. entry["fields"]["packs"].Items.Select(pack => new AnimationPackJSON(pack))];
}

public sealed class AnimationPackJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public AnimationJSON[] animations { get; } = [.. entry["fields"]["animations"].Items.Select(film => new AnimationJSON(film))];
}

public sealed class AnimationJSON(Json entry) : ContentfulEntryJSON(entry)
{
    public AnimationJSONFields fields { get; } = new(entry["fields"]);
}

public sealed class AnimationJSONFields(Json json) : FindableJSONFields(json)
{
    /// <summary>From 1.</summary>
    public int pack { get; } = json["pack"].Int;

    public string fileName { get; } = json["fileName"].Text;
}
