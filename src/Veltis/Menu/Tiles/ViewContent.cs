/*
 * A menu tile that stands for one predefined view, which it finds by its id in the ViewLoader's
 * dictionary.
 */
namespace Veltis.Menu;

/// <summary>The tile of a predefined view.</summary>
[TileKind(ViewLoader.AssetType)]
public sealed class ViewContent(string s, string i) : AssetContainerContent(s, i)
{
    public override string Title => View?.name ?? "";

    public override Sprite? Thumbnail => View?.LoadThumbSprite();

    /// <summary>
    /// Looked up at each use, and null for an id the dictionary does not hold: the title is then
    /// empty and a click does nothing.
    /// </summary>
    private QuickviewObject? View => ViewLoader.Required.viewsByID.GetValueOrDefault(id);

    public override void OnClick()
    {
        if (View is not { } view) return;
        PemrodAnalyticsWrapper.doEventHit("Views via Menu", $"System: {system}, ID: {id}", view.name);
        ReportSearchHit("Search: Views");
        guiMenu.Required.DoQuickviewStuff(system, view);
    }

    /// <summary>Has the search find every view of the current language by its name, its words and its structures.</summary>
    internal static void FileAll()
    {
        var search = AppSearchManager.Instance();
        foreach (var view in ViewLoader.Required.viewsByID.Values)
        {
            // The hyphenated break has to go first: "Cardio-\nvascular" becomes "Cardiovascular",
            // where the second replacement alone would leave "Cardio- vascular". "Heart\nfront"
            // becomes "Heart front".
            foreach (string word in view.associatedWords.Prepend(view.Title.Replace("-\n", "").Replace('\n', ' ')))
                search.AddWord(word, ViewLoader.AssetType, view.System, view.id);
            foreach (string structure in view.associatedStructures) search.AddID(structure, ViewLoader.AssetType, view.System, view.id);
        }
    }
}
