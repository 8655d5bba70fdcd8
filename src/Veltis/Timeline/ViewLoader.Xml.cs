/*
 * Reads views out of XML, with the script taken from each element's text. One reader appends to a
 * system's list through Add; the other rebuilds the muscle table, whose entries gather several
 * views each. Both get their elements from ViewElements, which yields none for a missing or
 * malformed file.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Veltis.Timeline;

// Lists of views in the older XML form. None ships.
public sealed partial class ViewLoader
{
    /// <summary>The names are those that were read for the system before.</summary>
    public void readQuickviews(string fileName, string system)
    {
        foreach (var view in ViewElements(fileName, "id"))
        {
            string id = Attribute(view, "id");
            Add(system, new(view.Value, id, LocalizationManager.Required.viewNameHash[system][id])
            {
                scene = Attribute(view, "scene"),
                gender = Attribute(view, "gender"),
            });
        }
    }

    public void readMuscleQuickviews(string fileName)
    {
        // Cleared before the file is read, so a damaged file leaves the table empty.
        iapMuscleViews.Clear();
        foreach (var element in ViewElements(fileName, "short"))
        {
            // A line break typed in an XML attribute is read as a space, so the text spells it as
            // backslash and n.
            string Words(string name) => Attribute(element, name).Replace("\\n", "\n");
            // The short name serves as the id. An unreadable size becomes 0.
            var view = new QuickviewObject(element.Value, Words("short"), Words("full"))
            {
                gender = Attribute(element, "gender"),
                originalSize = float.TryParse(Attribute(element, "size"), CultureInfo.InvariantCulture, out float size) ? size : 0,
            };
            // Elements with the same id share one entry; a repeated type replaces the earlier
            // view.
            iapMuscleViews.TryAdd(Attribute(element, "id"), new());
            var muscle = iapMuscleViews[Attribute(element, "id")];
            switch (Attribute(element, "type"))
            {
                case "attachments": muscle.attachments = view; break;
                case "nerves": muscle.nerves = view; break;
                case "blood": muscle.blood = view; break;
                case "all": muscle.all = view; break;
            }
        }
    }

    private static string Attribute(XElement element, string name) => element.Attribute(name)?.Value ?? "";

    /// <summary>
    /// Picks elements at any depth that carry the mark attribute, even an empty one.
    /// </summary>
    private static XElement[] ViewElements(string fileName, string mark)
    {
        if (!Resources.Exists(fileName) || Resources.LoadText(fileName) is not { } xml) return [];
        try
        {
            return [.. XDocument.Parse(xml).Descendants().Where(element => element.Attribute(mark) != null)];
        }
        catch (XmlException fault)
        {
            Resources.ReportFault($"The views in \"{fileName}\" could not be read: {fault.Message}");
            return [];
        }
    }
}
