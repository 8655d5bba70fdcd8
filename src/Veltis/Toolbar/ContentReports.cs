/*
 * Walks the tree below an object and returns text that names the parts lacking a definition, a
 * structure list entry or a sound. The first two reports share one walk and start each line with a
 * break, while the sound report recurses by itself and ends each line with one.
 */
namespace Veltis.Toolbar;

/// <summary>For authors, through a journey's <c>print</c>: what the structures below an object lack, one a line.</summary>
public static class ContentReports
{
    public static string FindObjectsWithoutDefinitions(SceneObject obj) => string.Concat(ChildrenFirst(obj)
        .Where(part => !LocalizationManager.Required.HasDefinition(UtilityFunctions.getID(part))).Select(part => "\n" + part.Name));

    public static string FindObjectsWithoutStructureLists(SceneObject obj) => string.Concat(ChildrenFirst(obj)
        .Select(part => UtilityFunctions.getID(part)).Where(id => !StructureManager.structureList.ContainsKey(id)).Select(id => "\n" + id));

    public static string determineAllMissingSounds(SceneObject obj)
    {
        bool isSpoken = PronunciationManager.doesSoundExistForObject(obj.Name) || obj.Name.Contains('@');
        // A rendered object ends the descent, so its children go unreported.
        if (obj.HasRenderer()) return isSpoken ? "" : obj.Name + "\n";
        return (isSpoken ? "" : $"THIS IS A DUMMY: {obj.Name}\n") + string.Concat(obj.Children.Select(determineAllMissingSounds));
    }

    /// <summary>
    /// A with children B and C gives B, C, A.
    /// </summary>
    private static IEnumerable<SceneObject> ChildrenFirst(SceneObject obj) =>
        obj.Children.SelectMany(ChildrenFirst).Concat(obj.Name == Main_QX.ComponentName ? [] : [obj]);
}
