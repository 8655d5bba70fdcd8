namespace Veltis.Search;

/// <summary>How a structure matches a query: at most one flag for its name and one for its Latin name. The greater sum ranks first.</summary>
[Flags]
public enum AnatomySearchPriority
{
    None = 0,
    LatinSomewhere = 1,
    LatinBeginning = 2,
    LatinMatching = 4,
    NameSomewhere = 8,
    NameBeginning = 16,
    NameMatching = 32,
}
