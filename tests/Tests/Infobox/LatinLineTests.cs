/*
 * Checks that the info box leaves out the Latin line where it would repeat the name, using the
 * first search hit in the given language.
 */
namespace Tests.Infobox;

public class LatinLineTests : InfoBoxTest
{
    [Theory]
    [InlineData("en", "mandible", true)]
    [InlineData("en", "atlas", false)]
    [InlineData("en", "cerebellum", false)]
    [InlineData("de", "musculus biceps brachii", false)]
    public void ALatinNameIsNotSaidTwice(string language, string name, bool hasLatinLine)
    {
        Speak(language);
        var hit = AnatomySearch.Instance.PerformSearch(name, null, out _)[0];

        Describe(hit.id);

        // Proves that a missing line is the box's choice and not a lack of data.
        Assert.NotEmpty(hit.latin);
        Assert.Equal(hasLatinLine, Names.latinText.Object.ActiveSelf);
    }
}
