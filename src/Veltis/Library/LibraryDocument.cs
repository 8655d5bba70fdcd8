using System.Reflection;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using System.Xml.Schema;

namespace Veltis.Library;

/// <summary>
/// The XML of an entry's file: an element for each public field, those of the base classes first. It is the form that the platform's
/// serialiser writes; that one takes longer to start than this takes to read a thousand files.
/// </summary>
internal static class LibraryDocument
{
    private const string ListItem = "string";

    /// <summary>Far more than the longest tour needs.</summary>
    private const int MostBytes = 32 << 20;

    /// <summary>An entry has three. The time that a tree takes to read grows with the square of its levels.</summary>
    private const int MostLevels = 20;

    private static readonly Dictionary<Type, FieldInfo[]> fieldsOfKinds = [];

    private static readonly XmlWriterSettings Writing = new()
    {
        Encoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false),
        Indent = true,
        NewLineChars = "\n",
    };

    /// <summary>Without what XML cannot hold: control characters, and halves of surrogate pairs.</summary>
    public static string Writable(string text)
    {
        var kept = new StringBuilder(text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            bool inPair = char.IsSurrogatePair(text, i) || (i > 0 && char.IsSurrogatePair(text, i - 1));
            if (inPair || XmlConvert.IsXmlChar(text[i])) kept.Append(text[i]);
        }
        return kept.ToString();
    }

    public static byte[] Write(LibraryEntry entry) => Encode(new(entry.GetType().Name,
        new XAttribute(XNamespace.Xmlns + "xsi", XmlSchema.InstanceNamespace),
        new XAttribute(XNamespace.Xmlns + "xsd", XmlSchema.Namespace),
        FieldsOf(entry.GetType()).Select(field => ElementOf(field.Name, field.GetValue(entry)))));

    /// <summary>The file with one value changed. All else stays as the file has it, also what this version does not know.</summary>
    public static byte[] Changed(string path, string field, object value)
    {
        var root = Load(path);
        if (root.Element(field) is { } old) old.ReplaceWith(ElementOf(field, value));
        else root.Add(ElementOf(field, value));
        return Encode(root);
    }

    /// <summary>Fills an empty entry from its file.</summary>
    /// <exception cref="XmlException">The file is damaged, or no entry at all.</exception>
    public static void Read(string path, LibraryEntry entry)
    {
        var root = Load(path);
        bool isEntry = false;
        foreach (var field in FieldsOf(entry.GetType()))
        {
            if (root.Element(field.Name) is not { } element) continue;
            field.SetValue(entry, ValueOf(element, field.FieldType));
            isEntry = true;
        }
        if (!isEntry) throw new XmlException("It holds nothing of a library entry.");
    }

    private static XElement Load(string path)
    {
        // Another running program may replace or delete the file meanwhile.
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        if (file.Length > MostBytes) throw new XmlException("It is far too long.");
        using var reader = new ShallowReader(file);
        var root = XElement.Load(reader);
        root.Nodes().OfType<XText>().Remove();
        return root;
    }

    private static byte[] Encode(XElement root)
    {
        var bytes = new MemoryStream();
        using (var writer = XmlWriter.Create(bytes, Writing)) root.Save(writer);
        return bytes.ToArray();
    }

    private static XElement? ElementOf(string name, object? value) => value switch
    {
        null => null,
        "" => new(name),
        string text => new(name, Writable(text)),
        List<string> texts => new(name, texts.Select(text => ElementOf(ListItem, text))),
        int or bool => new(name, value),
        _ => throw new NotSupportedException($"The field {name} is of a type that library files cannot hold."),
    };

    private static object ValueOf(XElement element, Type type)
    {
        try
        {
            if (type == typeof(int)) return (int)element;
            if (type == typeof(bool)) return int.TryParse(element.Value, out int number) ? number != 0 : (bool)element;
            return type == typeof(string) ? element.Value : element.Elements(ListItem).Select(item => item.Value).ToList();
        }
        catch (Exception fault) when (fault is FormatException or OverflowException)
        {
            throw new XmlException($"<{element.Name}> holds no value of its kind.");
        }
    }

    private sealed class ShallowReader : XmlTextReader
    {
        public ShallowReader(Stream file) : base(file) => (DtdProcessing, Normalization) = (DtdProcessing.Prohibit, true);

        public override bool Read()
        {
            bool hasMore = base.Read();
            return Depth <= MostLevels ? hasMore : throw new XmlException("Its elements lie too deep.");
        }
    }

    private static FieldInfo[] FieldsOf(Type kind)
    {
        if (fieldsOfKinds.TryGetValue(kind, out var known)) return known;
        var own = kind.GetFields(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly);
        var inherited = kind.BaseType is { } parent ? FieldsOf(parent) : [];
        return fieldsOfKinds[kind] = [.. inherited, .. own.OrderBy(field => field.MetadataToken)];
    }
}
