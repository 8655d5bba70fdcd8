using System.Globalization;

namespace Veltis.Modes;

/// <summary>A region of the body as a stack of slices.</summary>
public sealed class CrossSection
{
    /// <summary>The name is a text id.</summary>
    public string id = "", name = "", timeline = "", axis = "", gender = "", bottomFlip = "", topFlip = "";

    public List<CrossSectionSlice> slices = [];

    public CrossSection() { }

    public CrossSection(CrossSection other)
    {
        (id, name, timeline, axis, gender) = (other.id, other.name, other.timeline, other.axis, other.gender);
        (bottomFlip, topFlip, slices) = (other.bottomFlip, other.topFlip, other.slices.ConvertAll(slice => new CrossSectionSlice(slice)));
    }

    /// <exception cref="FormatException">A slice has no number.</exception>
    public CrossSection(CrossSectionJSONFields fields)
    {
        (id, name, timeline, axis, gender) = (fields.id, fields.name, fields.timeline, fields.axis, fields.gender);
        (bottomFlip, topFlip) = (fields.bottomFlipName, fields.topFlipName);
        slices = [.. fields.slices.Select(slice => new CrossSectionSlice(slice.fields))];
    }
}

public sealed class CrossSectionSlice
{
    public string id = "", bottomTimeline = "", topTimeline = "", gender = "";

    /// <summary>As it is shown, with its number in front.</summary>
    public string name = "";

    /// <summary>From 1.</summary>
    public int num = -1;

    public CrossSectionSlice() { }

    public CrossSectionSlice(CrossSectionSlice other) => (id, name, bottomTimeline, topTimeline, gender, num) =
        (other.id, other.name, other.bottomTimeline, other.topTimeline, other.gender, other.num);

    public CrossSectionSlice(CrossSectionSliceJSONFields fields)
    {
        (id, name, gender) = (fields.id, fields.name, fields.gender);
        (bottomTimeline, topTimeline) = (fields.bottomTimeline, fields.topTimeline);
        if (!int.TryParse(fields.sliceNumber, CultureInfo.InvariantCulture, out num))
            throw new FormatException($"The slice \"{id}\" has \"{fields.sliceNumber}\" for its number.");
    }

    public string Unnumbered => name.TrimStart("0123456789".ToCharArray()) is ['.', .. var rest] ? rest.Trim() : name;

    public string Timeline(bool fromBottom) => fromBottom ? bottomTimeline : topTimeline;
}

public sealed class CrossSectionContainer
{
    public List<CrossSection> sections = [];

    /// <summary>Reads the XML form, in which no list ships. Null when the resource holds no such list.</summary>
    public static CrossSectionContainer? Load(string path)
    {
        try
        {
            using var reader = System.Xml.XmlReader.Create(new StringReader(Resources.LoadText(path) ?? ""));
            return new System.Xml.Serialization.XmlSerializer(typeof(CrossSectionContainer)).Deserialize(reader) as CrossSectionContainer;
        }
        catch (InvalidOperationException)
        {
            return null;
        }
    }

    public CrossSection? getCrossSectionByID(string? csID) => sections.Find(section => section.id == csID);
}

/// <summary>What a tile, a link or the last session asks to have opened.</summary>
public sealed class CrossSectionObject : MenuObject
{
    public CrossSection crossSection;

    /// <summary>From 1; 0 names no slice, and opens the first.</summary>
    public int sliceNum;

    public CrossSectionObject(CrossSection crossSection, int index, int sliceNum = 0) =>
        (this.crossSection, this.index, this.sliceNum, name, category) =
        (crossSection, index, sliceNum, crossSection.name, CrossSectionManager.AssetType);

    public CrossSectionObject(CrossSectionObject other) : this(new CrossSection(other.crossSection), other.index, other.sliceNum) { }

    public void OnClick() => CrossSectionManager.Required.DoCrossSectionStuff(this);
}
