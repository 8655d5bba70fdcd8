using System.Globalization;

namespace Veltis.Body;

/// <summary>By name, with names that begin with a digit or a sign at the end.</summary>
public sealed class StructureSortComparerEditor : IComparer<StructureJSON>
{
    public int Compare(StructureJSON? x, StructureJSON? y)
    {
        var order = StringComparer.CurrentCulture;
        bool SortsLast(StructureJSON? record) => order.Compare(record?.fields.name, "A") < 0;
        return SortsLast(x) == SortsLast(y) ? order.Compare(x?.fields.name, y?.fields.name) : SortsLast(x).CompareTo(SortsLast(y));
    }
}

/// <summary>For Japanese and Chinese, whose order the records carry as a number.</summary>
public sealed class StructureSortAsianComparerEditor : IComparer<StructureJSON>
{
    public int Compare(StructureJSON? x, StructureJSON? y) => Place(x).CompareTo(Place(y));

    private static int Place(StructureJSON? record) =>
        int.TryParse(record?.fields.alphabeticalSortIndex, CultureInfo.InvariantCulture, out int place) ? place : 0;
}
