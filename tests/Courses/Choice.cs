using System.IO.Enumeration;

namespace Courses;

public static class Choice
{
    /// <summary>
    /// The leaves that a cell of a table names: labels of leaves or groups, with or without their side, parted by "|".
    /// "*" stands for any text, and "tissue:bone" for all leaves of a tissue.
    /// </summary>
    public static HashSet<BodyPart> Leaves(this BodyTables tables, string names)
    {
        HashSet<BodyPart> chosen = [];
        foreach (string name in Numbers.Parts(names, '|'))
        {
            HashSet<string> ids = [];
            foreach (BodyPart part in tables.Parts)
                if (ids.Contains(part.ParentId) || IsCalled(part, name))
                    ids.Add(part.Id);
            if (ids.Count == 0)
                throw new FormatException($"Nothing is called \"{name}\".");
            chosen.UnionWith(ids.Select(id => tables.ById[id]).Where(part => part.IsLeaf));
        }
        return chosen;
    }

    private static bool IsCalled(BodyPart part, string name) =>
        name.StartsWith("tissue:", StringComparison.Ordinal) ? name.AsSpan("tissue:".Length).SequenceEqual(part.Tissue)
        : FileSystemName.MatchesSimpleExpression(name, part.Label.TrimStart('^')) || FileSystemName.MatchesSimpleExpression(name, part.PlainLabel);
}
