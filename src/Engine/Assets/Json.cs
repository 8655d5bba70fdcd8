using System.Globalization;
using System.Text;

namespace Engine.Assets;

/// <summary><see cref="None"/> stands for both null and absent.</summary>
public enum JsonKind { None, Bool, Number, Text, Array, Object }

/// <summary>
/// A forgiving JSON tree: whatever is absent or of another kind reads as "", 0, false or empty, at any depth. Keys keep their
/// order, and one node may sit in several places.
/// </summary>
public sealed class Json
{
    public static readonly Json None = new(JsonKind.None);
    private static readonly Json True = new(JsonKind.Bool, "true"), False = new(JsonKind.Bool, "false");

    // The text of a scalar, a List<Json>, or an OrderedDictionary<string, Json>.
    private readonly object? content;

    internal Json(JsonKind kind, object? content = null) => (Kind, this.content) = (kind, content);

    public JsonKind Kind { get; }
    public bool Exists => Kind != JsonKind.None;

    /// <summary>A text, or a number or truth value as it was written.</summary>
    public string Text => TextOrNull ?? "";

    public string? TextOrNull => content as string;
    public double Double => double.TryParse(Text, NumberStyles.Float, CultureInfo.InvariantCulture, out double value) ? value : 0;
    public float Float => (float)Double;
    public int Int => (int)Double;
    public bool Bool => Text.Equals("true", StringComparison.OrdinalIgnoreCase);
    public IReadOnlyList<Json> Items => content as List<Json> ?? (IReadOnlyList<Json>)[];
    public IEnumerable<KeyValuePair<string, Json>> Members => Map ?? Enumerable.Empty<KeyValuePair<string, Json>>();
    public int Count => Map?.Count ?? Items.Count;

    private OrderedDictionary<string, Json>? Map => content as OrderedDictionary<string, Json>;
    private OrderedDictionary<string, Json> RequiredMap => Map ?? throw new InvalidOperationException("Only an object has members.");
    private List<Json> RequiredList => content as List<Json> ?? throw new InvalidOperationException("Only an array has items.");

    /// <summary>A replaced key keeps its place; a new one goes last.</summary>
    public Json this[string key]
    {
        get => Map?.GetValueOrDefault(key) ?? None;
        set => RequiredMap[key] = value;
    }

    public Json this[int index]
    {
        get => index >= 0 && index < Items.Count ? Items[index] : None;
        set => RequiredList[index] = value;
    }

    public static implicit operator Json(string? text) => text == null ? None : new(JsonKind.Text, text);
    public static implicit operator Json(bool value) => value ? True : False;
    public static implicit operator Json(int value) => Number(value);
    public static implicit operator Json(float value) => Number(value);
    public static implicit operator Json(double value) => Number(value);

    public static Json Object(params ReadOnlySpan<(string Key, Json Value)> members)
    {
        var node = new Json(JsonKind.Object, new OrderedDictionary<string, Json>(members.Length));
        foreach (var (key, value) in members) node[key] = value;
        return node;
    }

    public static Json Array(params IEnumerable<Json> items) => new(JsonKind.Array, items.ToList());

    /// <summary>Null when the text is not whole, well-formed JSON.</summary>
    public static Json? Parse(string text) => Parse(Encoding.UTF8.GetBytes(text));

    public static Json? Parse(ReadOnlySpan<byte> utf8) => JsonText.Read(utf8);

    /// <summary>Also true for a key whose value is null.</summary>
    public bool Has(string key) => Map?.ContainsKey(key) == true;

    public void Add(Json item) => RequiredList.Add(item);

    public bool Remove(string key) => RequiredMap.Remove(key);

    public override string ToString() => ToString(indented: false);

    public string ToString(bool indented) => JsonText.Write(this, indented);

    private static Json Number<T>(T value) where T : INumber<T> =>
        T.IsFinite(value) ? new(JsonKind.Number, value.ToString(null, CultureInfo.InvariantCulture)) : None;
}
