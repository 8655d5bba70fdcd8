using System.Globalization;

namespace Veltis.Core;

public static class QXHelperFunctions
{
    /// <summary>1 when the second dotted version is the later one, -1 when the first is. Only as many parts count as the first has.</summary>
    public static int LaterVersionNumber(string first, string second)
    {
        static int Number(string part) => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : 0;

        string[] others = second.Split('.');
        foreach ((int i, string part) in first.Split('.').Index())
        {
            int order = i < others.Length ? Number(others[i]).CompareTo(Number(part)) : -1;
            if (order != 0)
                return order;
        }
        return 0;
    }
}
