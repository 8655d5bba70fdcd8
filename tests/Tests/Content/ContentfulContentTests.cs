/*
 * Checks a content record against its stored JSON, and how it answers searches, takes updates and
 * picks a thumbnail. Each test builds its own record, either from JSON or from plain values, and
 * reads the result from the record, from the JSON it generates or from its update event.
 */
namespace Tests.Content;

public class ContentfulContentTests
{
    [Fact]
    public void AnEntryIsReadAndWrittenInTheStoredLayout()
    {
        // The words are trimmed at their ends only: the double space within and the empty word
        // after the last bar survive. The null category is written as the text NULL, and the
        // thumbnail by the last part of its path.
        var record = new ContentfulContent(Json.Parse("""
            {"fields":{"customData":{"a":1},"associatedWords":" heart |Cardiac  muscle|","title":"","category":null,"id":"x"},
             "sys":{"contentType":{"sys":{"id":"quiz"}},"id":"e1"}}
            """)!) { MaleThumbnail = Thumbnail("thumbs/him") };

        var stored = record.GenerateJSON();

        Assert.Equal(Json.Parse("""
            {"sys":{"id":"e1","contentType":{"sys":{"id":"quiz"}}},"fields":{"id":"x","title":"","category":"NULL",
             "associatedWords":"heart|Cardiac  muscle|","maleThumbnail":"him","customData":"{\"a\":1}"}}
            """)!.ToString(), stored.ToString());
        // Custom data is written as a string that holds JSON, and reading must turn it back into
        // an object.
        Assert.Equal(1, new ContentfulContent(stored).CustomData!["a"].Int);
    }

    [Fact]
    public void EmptyValuesCountAsAbsent()
    {
        var record = new ContentfulContent("", null, "", "", null, "", null);

        Assert.Equal(new ContentfulContent().GenerateJSON().ToString(), record.GenerateJSON().ToString());
        Assert.Equal("NULL", record.Title);
        Assert.Empty(record.AssociatedWords);
        Assert.Null(new ContentfulEntryJSON().getContentfulEntryID());
        Assert.Null(new ContentfulReferenceLinkJSON(Json.Object()).getLinkEntryID());
    }

    /// <summary>
    /// The title is tried before the words, and the words in order. "The heart" stays at 64
    /// although a word matches in full, and "heart muscle" gives 512 before "heart" is reached.
    /// </summary>
    [Theory]
    [InlineData("Heart", "", 1024)]
    [InlineData("Heart valves", "", 512)]
    [InlineData("The heart", "heart", 64)]
    [InlineData("Valves", "aorta|heart muscle|heart", 512)]
    [InlineData("Valves", "aorta", 0)]
    public void TheFirstMatchGivesThePriorityOfANewHit(string title, string words, int priority)
    {
        var record = new ContentfulContent("quiz", "e1", "x", title, "", words, null);
        var before = record.PemrodAsset;

        Assert.Equal(priority > 0, record.SearchAgainstValue("HEART"));

        // A search replaces the asset even when it misses, and then the priority is 0.
        Assert.NotSame(before, record.PemrodAsset);
        Assert.Equal((priority, "e1", record), ((int)record.PemrodAsset.priority, record.PemrodAsset.id, record.PemrodAsset.data));
    }

    [Fact]
    public void AnUpdateTakesOnlyTheTexts()
    {
        var record = new ContentfulContent("quiz", "e1", "x", "Heart", "physiology", "beat", null);
        string? announced = null;
        // The handler runs during the update and sees the new title and words, but the old entry
        // id and category.
        record.onContentUpdated.Add(updated =>
            announced = $"{updated.Title} {updated.AssociatedWords[0]} {updated.SysId} {updated.Category}");

        record.UpdateContent(new("quiz", "e2", "x", "Herz", "pathology", "Puls", null));

        Assert.Equal("Herz Puls e1 physiology", announced);
    }

    [Theory]
    [InlineData("male", true, "health")]
    [InlineData("male", false, "male")]
    [InlineData("female", false, "main")]
    public void TheThumbnailSuitsSexAndHealthStore(string sex, bool hasHealthStore, string expected)
    {
        // The third picture is missing, so a female body falls back on the main one.
        var record = new ContentfulContent("", "", "", "", "", "", Thumbnail("main"), Thumbnail("male"), null, Thumbnail("health"));

        Assert.Equal(expected, record.GetThumbnail(sex, hasHealthStore)?.Name);
    }

    private static Sprite Thumbnail(string path) => Sprite.From(new Picture(1, 1), path);
}
