namespace Courses;

/// <summary>unmended.tsv: crossings that are no anatomy, but for which no way round has been found. None may grow.</summary>
public sealed class Unmended(Anatomy body)
{
    /// <summary>In millimetres: a little reshaping of a neighbour is no new fault.</summary>
    private const float Slack = 5;

    private const string Head = """
        # Crossings that are not anatomy and that tools/ease cannot mend, mostly where the neighbours overlap one another and leave no way.
        # Written by "tools/ease --accept". Make room or lay the tube by hand, and the row goes.
        what	lies_in	mm	deepest_at

        """;

    private readonly Dictionary<(string, string), float> known = body.Tables.Rows("unmended").ToDictionary(row => (row["what"], row["lies_in"]), row => row.Float("mm"));

    public bool Has(Crossing crossing) => known.TryGetValue(crossing.Names, out float length) && crossing.Length < length + Slack;

    public void ReplaceBy(IEnumerable<Crossing> crossings) => SafeFile.Write(Path.Combine(body.Folder, "unmended.tsv"), Head + string.Concat(crossings
        .GroupBy(crossing => crossing.Names, (_, sides) => sides.MaxBy(crossing => crossing.Length)!)
        .OrderBy(crossing => $"{crossing.Names}", StringComparer.Ordinal)
        .Select(crossing => $"{crossing.Names.Tube}\t{crossing.Names.Other}\t{crossing.Length:0}\t{crossing.Place.Text()}\n")));
}
