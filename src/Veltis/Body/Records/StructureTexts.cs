using System.Text.RegularExpressions;

namespace Veltis.Body;

/// <summary>The definition and the diseases of a structure, in the current language.</summary>
public static partial class StructureTexts
{
    private static readonly string[] LineBreakCodes = [Constants.LINE_BREAK_CODE, "[Br]", "［br］", "［Br］"];

    /// <summary>The entry that is shown where neither a structure nor a group above it has a definition.</summary>
    public const string defaultDefinitionID = "40MhjAkBnWYu4mmI4WU04G";

    /// <summary>The name that both of a pair have in common.</summary>
    public static string WithoutSide(string name) => Side().Replace(name, "");

    /// <summary>
    /// The structure's own definition, else that of the nearest group that has one. Null for an unknown structure or a missing file.
    /// </summary>
    /// <param name="landmarkEntryID">The definition of a landmark on the structure, which takes the place of its own.</param>
    public static string? readDefinition(this LocalizationManager texts, string objID, string? landmarkEntryID = null)
    {
        string? entryID = landmarkEntryID is { Length: > 0 } ? landmarkEntryID : DefinitionEntryOf(objID);
        if (entryID == null && XMLFunctions.Required.Find(objID) is { } obj) entryID = NearestDefinitionEntry(obj) ?? defaultDefinitionID;
        if (entryID == null || Resources.LoadJson("Contentful/definitions/" + entryID) is not { } file) return null;

        string text = new DefinitionJSON(file).fields.text.ReturnStringForLocale(texts.currentLanguage);
        return LineBreakCodes.Aggregate(text, (result, code) => result.Replace(code, "\n"));
    }

    /// <summary>The default definition does not count. Of a close-up that is not loaded, only a piece's own is known.</summary>
    public static bool HasDefinition(this LocalizationManager texts, string objID) =>
        DefinitionEntryOf(objID) != null || (XMLFunctions.Required.Find(objID) is { } obj && NearestDefinitionEntry(obj) != null);

    /// <summary>
    /// The structure's own diseases, then those that its groups declare for all their members, each once; or else those of its pieces.
    /// Null for a structure without a record, and for a system without diseases.
    /// </summary>
    public static List<NIHItem>? readNIH(this LocalizationManager texts, SceneObject obj)
    {
        if (RecordOf(obj) is not { } own || (own.fields.nihDiseases.Length == 0 && obj.Parent?.Name == Main_QX.ComponentName)) return null;

        var rows = new OrderedDictionary<string, NIHItem>();
        foreach (var record in UtilityFunctions.Lineage(obj).Select(RecordOf).OfType<StructureJSON>())
        {
            string? structure = record.getContentfulEntryID();
            foreach (var disease in record.fields.nihDiseases.Select(NIHDiseaseJSON.CreateFromLink).OfType<NIHDiseaseJSON>())
            {
                if (record == own || disease.HasStructure(structure, checkForAppliesToAllChildren: true))
                    rows.TryAdd(disease.getContentfulEntryID() ?? "", disease.CreateNIHItem(structure));
            }
        }
        return rows.Count > 0 ? [.. rows.Values] : [.. DiseasesOfPieces(obj)];
    }

    [GeneratedRegex(@"(, [^,]+|（[左右]）)$")]
    private static partial Regex Side();

    private static IEnumerable<NIHItem> DiseasesOfPieces(SceneObject group) => group.SelfAndDescendants()
        .Select(RecordOf).OfType<StructureJSON>().SelectMany(piece => piece.fields.nihDiseases).DistinctBy(link => link.getLinkEntryID())
        .Select(NIHDiseaseJSON.CreateFromLink).OfType<NIHDiseaseJSON>().Select(disease => disease.CreateNIHItem(null));

    private static StructureJSON? RecordOf(SceneObject obj) =>
        StructureManager.structureList.GetValueOrDefault(guiMenu.Required.TextIDOf(obj.Name));

    private static string? DefinitionEntryOf(string objID) =>
        StructureManager.structureList.GetValueOrDefault(objID)?.fields.definition?.getLinkEntryID() is { Length: > 0 } id ? id : null;

    private static string? NearestDefinitionEntry(SceneObject obj) =>
        UtilityFunctions.Lineage(obj).Select(step => DefinitionEntryOf(UtilityFunctions.getID(step))).FirstOrDefault(id => id != null);
}
