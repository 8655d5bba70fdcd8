/*
 * Ties the table of looks to the structures in the body table, in both directions, and checks how
 * a tissue and a label pick a look.
 */
namespace Tests.Body;

public class TissueLooksTests : WorldTest
{
    [Fact]
    public void EveryStructureHasALookAndEveryFinerLookAStructure()
    {
        HashSet<Look> worn = [.. Table.Read(Path.Combine(ProjectRoot, "content/body/body.tsv")).Rows
            .Where(row => row["tissue"] != "").Select(row => TissueLooks.For(row["tissue"], row["label"]))];

        Assert.Empty(Complaints);
        // Only looks with a colon in their name must be worn by some structure.
        Assert.Empty(TissueLooks.All.Except(worn).Select(look => look.Name).Where(name => name.Contains(':')).ToArray());
    }

    [Fact]
    public void ALabelChoosesTheFinerLookAndAnUnknownTissueIsOnlyAWarning()
    {
        Assert.True(TissueLooks.For("eye", "Cornea, L").IsTranslucent);
        Assert.False(TissueLooks.For("eye", "Sclera, L").IsTranslucent);
        Assert.Same(Look.Plain, TissueLooks.For("chitin"));
        Assert.Single(Complaints);
    }
}
