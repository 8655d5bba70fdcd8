/*
 * Turns values into the text a journey shows, and reads such text back as a value of a wanted
 * type. Show picks the form by the value's runtime type and calls itself for the parts of vectors
 * and sequences; TryRead deals with null and quotes and leaves the rest to Read. Both directions
 * use the invariant culture, so the text does not change with the machine's settings.
 */
using System.Collections;
using System.Globalization;

namespace Drive;

/// <summary>The program's values as a journey writes them.</summary>
internal static class Values
{
    public const string None = "null";

    /// <summary>Fractions are rounded to three decimals.</summary>
    public static string Show(object? value) => value switch
    {
        null => None,
        string text => text,
        SceneObject target => target.Alive() ? target.Name : None,
        Component component => component.Alive() ? $"{component.GetType().Name} on {component.Object.Name}" : None,
        float or double => (Math.Round(Convert.ToDouble(value, CultureInfo.InvariantCulture), 3) + 0.0).ToString(CultureInfo.InvariantCulture),
        Vector2 v => $"({Show(v.X)}, {Show(v.Y)})",
        Vector3 v => $"({Show(v.X)}, {Show(v.Y)}, {Show(v.Z)})",
        IEnumerable items when value.ToString() == value.GetType().ToString() => $"[{string.Join(", ", items.Cast<object?>().Select(Show))}]",
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };

    /// <summary>
    /// The bare word is compared before quotes come off, so null gives a null value while "null" in
    /// quotes gives a string.
    /// </summary>
    public static bool TryRead(string text, Type type, out object? value)
    {
        var inner = Nullable.GetUnderlyingType(type);
        value = text == None ? null : Read(Words.Unquote(text), inner ?? type);
        // A null value counts as success only for the bare word and a type that can hold it: null
        // passes for int? and string but fails for int, as abc does.
        return value != null || (text == None && (inner != null || !type.IsValueType));
    }

    private static object? Read(string text, Type type)
    {
        if (type == typeof(string) || type == typeof(object)) return text;
        if (type == typeof(SceneObject)) return World.Find(text, includeInactive: true);
        if (type == typeof(Color)) return Color.TryParse(text, out var color) ? color : null;
        if (type.IsEnum) return Enum.TryParse(type, text, ignoreCase: true, out object? choice) ? choice : null;
        try
        {
            if (type.IsPrimitive) return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
            // Called inside the try, so a part that is no number ends as null. "(1, 2.5)" gives
            // two numbers, which only Vector2 accepts.
            float[] Numbers() => [.. text.Trim('(', ')').Split(',').Select(part => float.Parse(part, CultureInfo.InvariantCulture))];
            if (type == typeof(Vector2)) return Numbers() is [var x, var y] ? new Vector2(x, y) : null;
            if (type == typeof(Vector3)) return Numbers() is [var x, var y, var z] ? new Vector3(x, y, z) : null;
            if (type == typeof(Vector4)) return Numbers() is [var left, var bottom, var right, var top] ? new Vector4(left, bottom, right, top) : null;
            return null;
        }
        catch (Exception fault) when (fault is FormatException or OverflowException)
        {
            return null;
        }
    }
}
