namespace Tests.Search;

/// <summary>The whole program with the search screen opened by its button.</summary>
public abstract class SearchScreenTest : ProgramTest
{
    protected SearchScreenTest() => OpenSearch();

    protected static AnatomySearchScreen Panel => AnatomySearchScreen.Required;

    protected static string[] HitNames => [.. Panel.Hits.Select(hit => hit.name)];

    protected static void OpenSearch()
    {
        Click("Bar/search");
        Seconds(0.6f);
    }

    protected static void Type(string text)
    {
        Send(new TextEvent(text));
        Frames();
    }
}
