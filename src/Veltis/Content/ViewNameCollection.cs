using System.Xml;
using System.Xml.Linq;

namespace Veltis.Content;

public sealed record ViewNameObject(string system, string id, string value);

/// <summary>The names of views, or the prompts of quizzes, in the older XML form.</summary>
public sealed class ViewNameCollection
{
    public List<ViewNameObject> names { get; init; } = [];

    /// <summary>Null when the resource is missing, damaged or another kind of file.</summary>
    public static ViewNameCollection? Load(string path)
    {
        if (Resources.LoadText(path) is not { } xml) return null;
        try
        {
            if (XDocument.Parse(xml).Element("namesfile") is not { } root) return null;
            var items = root.Elements("names").Elements("item");
            return new() { names = [.. items.Select(item => new ViewNameObject(Text(item, "system"), Text(item, "id"), item.Value))] };
        }
        catch (XmlException fault)
        {
            Resources.ReportFault($"The names in \"{path}\" could not be read: {fault.Message}");
            return null;
        }
    }

    /// <param name="path">A file, not a resource.</param>
    public void Save(string path)
    {
        var items = names.Select(name =>
            new XElement("item", new XAttribute("system", name.system), new XAttribute("id", name.id), name.value));
        SafeFile.Write(path, $"{new XDeclaration("1.0", "utf-8", null)}\n{new XElement("namesfile", new XElement("names", items))}\n");
    }

    private static string Text(XElement item, string attribute) => item.Attribute(attribute)?.Value ?? "";
}
