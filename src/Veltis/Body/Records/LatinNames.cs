namespace Veltis.Body;

public static class LatinNames
{
    /// <summary>False where the name begins with the Latin one, whatever follows, such as a side: it would stand there twice.</summary>
    public static bool AddsTo(string name, string? latin) =>
        !string.IsNullOrEmpty(latin) &&
        !(name.StartsWith(latin, StringComparison.OrdinalIgnoreCase) && !char.IsLetter(name.ElementAtOrDefault(latin.Length)));
}
