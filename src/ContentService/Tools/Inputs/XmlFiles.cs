using System.Xml;
using System.Xml.Linq;

namespace ContentService.Tools.Inputs;

/// <summary>The team's XML files come from outside, so document types and external references stay off.</summary>
public static class XmlFiles
{
    public static XmlReader Open(string file) =>
        XmlReader.Create(File.OpenRead(file), new XmlReaderSettings { DtdProcessing = DtdProcessing.Prohibit, CloseInput = true });

    /// <exception cref="FormatException">It is no well-formed XML.</exception>
    public static XElement Read(string file)
    {
        try
        {
            using XmlReader reader = Open(file);
            return XElement.Load(reader, LoadOptions.PreserveWhitespace | LoadOptions.SetLineInfo);
        }
        catch (XmlException fault)
        {
            throw new FormatException($"{file}:{fault.LineNumber}: {fault.Message}", fault);
        }
    }

    public static string InnerXml(this XElement element) =>
        string.Concat(element.Nodes().Select(node => node.ToString(SaveOptions.DisableFormatting)));

    /// <summary>For a file that is named by what another file says.</summary>
    public static string Named(string folder, string name) =>
        ContentFolder.IsPlainName(name)
            ? Path.Combine(folder, name + ".xml")
            : throw new FormatException($"\"{name}\" cannot name a file.");
}
