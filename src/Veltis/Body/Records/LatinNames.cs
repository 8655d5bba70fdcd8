namespace Veltis.Body;

public static class LatinNames
{
    /// <summary>False where the name is the Latin one already, with or without a side after a comma: it would stand there twice.</summary>
    public static bool AddsTo(string name, string? latin) =>
        !string.IsNullOrEmpty(latin) && !(name + ",").StartsWith(latin + ",", StringComparison.OrdinalIgnoreCase);
}
