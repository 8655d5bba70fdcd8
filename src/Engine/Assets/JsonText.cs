/*
 * Read walks the tokens of a UTF-8 text once and builds the tree through the recursive ReadValue;
 * Write goes down a tree the same way, with WriteList for arrays and objects. Numbers pass through
 * both as the text they were written in.
 */
using System.Text;
using System.Text.Json;

namespace Engine.Assets;

/// <summary>Between text and <see cref="Json"/>. Letters of every language are written as they are.</summary>
internal static class JsonText
{
    private static readonly JsonReaderOptions Options = new() { AllowTrailingCommas = true };

    public static Json? Read(ReadOnlySpan<byte> utf8)
    {
        // The reader takes a byte order mark for a syntax error, so a file saved with one would
        // otherwise give null.
        if (utf8.StartsWith(Encoding.UTF8.Preamble)) utf8 = utf8[Encoding.UTF8.Preamble.Length..];
        var reader = new Utf8JsonReader(utf8, Options);
        try
        {
            reader.Read();
            var root = ReadValue(ref reader, []);
            // Another token, or stray text on which the reader throws, means that the input wasn't
            // a single value. A lone "null" is valid and gives Json.None, not null.
            return reader.Read() ? null : root;
        }
        catch (Exception fault) when (fault is JsonException or InvalidOperationException)
        {
            // Empty or cut-off input ends here as a JsonException; GetString throws the other kind
            // for invalid UTF-8 or half a surrogate pair.
            return null;
        }
    }

    public static string Write(Json node, bool indented)
    {
        var text = new StringBuilder();
        Write(text, node, indented ? "\n" : "");
        return text.ToString();
    }

    /// <summary>
    /// Expects the reader on the first token of a value and leaves it on the last, which is what
    /// lets the loops call Read for the next member or item. The keys are shared by the whole tree.
    /// </summary>
    private static Json ReadValue(ref Utf8JsonReader reader, HashSet<string> keys)
    {
        switch (reader.TokenType)
        {
            case JsonTokenType.StartObject:
                var members = Json.Object();
                while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
                {
                    // Thousands of records repeat the same few keys.
                    string key = reader.GetString()!;
                    // Swaps a repeated key for the equal string already stored, so that the tree
                    // holds one copy.
                    if (!keys.Add(key)) keys.TryGetValue(key, out key!);
                    reader.Read();
                    // A duplicate key keeps its first place but takes the last value:
                    // {"a":1,"b":2,"a":3} reads as a 3, b 2.
                    members[key] = ReadValue(ref reader, keys);
                }
                return members;
            case JsonTokenType.StartArray:
                var items = Json.Array();
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) items.Add(ReadValue(ref reader, keys));
                return items;
            case JsonTokenType.String: return reader.GetString();
            // Keeping the digits unparsed means that 1.50 is written back as 1.50, without
            // rounding.
            case JsonTokenType.Number: return new Json(JsonKind.Number, Encoding.UTF8.GetString(reader.ValueSpan));
            case JsonTokenType.True or JsonTokenType.False: return reader.GetBoolean();
            default: return Json.None;
        }
    }

    private static void Write(StringBuilder text, Json node, string lineStart)
    {
        if (node.Kind == JsonKind.Text) Quote(text, node.Text);
        else if (node.Kind == JsonKind.Array) WriteList(text, "[]", node.Items.Select(item => ((string?)null, item)), lineStart);
        else if (node.Kind == JsonKind.Object) WriteList(text, "{}", node.Members.Select(m => ((string?)m.Key, m.Value)), lineStart);
        else text.Append(node.TextOrNull ?? "null");
    }

    /// <summary>
    /// The lineStart is a newline plus the indentation of the enclosing line, or "" for compact
    /// output, which also drops the blank after the colon.
    /// </summary>
    private static void WriteList(StringBuilder text, string brackets, IEnumerable<(string? Key, Json Value)> entries, string lineStart)
    {
        string inner = lineStart == "" ? "" : lineStart + "    ";
        bool first = true;
        text.Append(brackets[0]);
        foreach (var (key, value) in entries)
        {
            text.Append(first ? "" : ",").Append(inner);
            if (key != null) Quote(text, key).Append(inner == "" ? ":" : ": ");
            Write(text, value, inner);
            first = false;
        }
        // Without entries no line break is added, so an empty list stays "[]" even when indented.
        text.Append(first ? "" : lineStart).Append(brackets[1]);
    }

    private static StringBuilder Quote(StringBuilder text, string value)
    {
        text.Append('"');
        foreach (char c in value)
        {
            if (c is '"' or '\\') text.Append('\\').Append(c);
            else if (c == '\n') text.Append("\\n");
            else if (c < ' ') text.Append($"\\u{(int)c:x4}");
            else text.Append(c);
        }
        return text.Append('"');
    }
}
