namespace Bench;

internal static class Report
{
    public static void Heading(string text) => Console.WriteLine($"\n{text}");

    /// <summary>A figure, and beside it its aim if it has one.</summary>
    public static void Line(string what, double value, string unit, double? most = null)
    {
        string verdict = most is null ? "" : $"at most {most}: {(value <= most ? "met" : "MISSED")}";
        Console.WriteLine($"  {what,-42}{value,10:0.##} {unit,-14}{verdict}".TrimEnd());
    }
}
