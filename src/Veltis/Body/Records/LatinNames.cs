namespace Veltis.Body;

public static class LatinNames
{
    /// <summary>False where the name is the Latin one already, whether or not a side or a bracket follows: it would stand there twice.</summary>
    public static bool AddsTo(string name, string? latin) =>
        !string.IsNullOrEmpty(latin) && !new[] { ",", " (" }.Any(end => (name + ",").StartsWith(latin + end, StringComparison.OrdinalIgnoreCase));
}
