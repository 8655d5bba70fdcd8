/*
 * Draws the tile for a structure's landmark view, or for one landmark in it, and opens that view
 * on a click. The base class reads the row from the system text and builds title, Latin name and
 * text from the record that a subclass finds for the id and Row. Each subclass ties this to one
 * manager, which supplies the record, the icon and the launch.
 */
namespace Veltis.Modes;

/// <summary>The tile of a structure's landmark view or, where its system is the index of a row, of one landmark in it.</summary>
public abstract class LandmarksContent(string s, string i) : StructureContent(s, i)
{
    /// <summary>
    /// A tile without a record shows only the structure's name, and one with a record shows
    /// "landmark: structure" or the landmark alone. The brackets keep SexMark at the end in all
    /// three cases.
    /// </summary>
    public override string Title => (Landmark is not { } landmark ? StructureName
        : NamesStructure ? $"{landmark.name}: {StructureName}"
        : landmark.name) + SexMark;

    /// <summary>-1 for the whole view.</summary>
    protected int Row => int.TryParse(system, out int row) ? row : -1;

    protected abstract TableDataRecord? Landmark { get; }

    protected abstract override string Icon { get; }

    /// <summary>The name of a landmark alone would not say what it lies on.</summary>
    protected virtual bool NamesStructure => true;

    private string StructureName => StructureManager.GetStructureName(id) ?? "";

    public override void UpdateText(SceneObject tileObject)
    {
        base.UpdateText(tileObject);
        // The base has to run first, because the text set below replaces what it may have written.
        if (tileObject.Get<StructureContentElement>() is not { } tile) return;
        tile.ShowLatin(Landmark?.latin);
        // A missing or empty text leaves the tile's definition as the base call left it.
        if (Landmark?.text is { Length: > 0 } text)
            tile.definitionText.Text = FirstSentence(text, LocalizationManager.Required.UsingAsianLanguage());
    }
}

[TileKind(Type)]
public sealed class BonyLandmarksContent(string s = "", string i = "") : LandmarksContent(s, i)
{
    public new const string Type = "landmark";

    protected override TableDataRecord? Landmark => LandmarkManager.Required.RowOf(id, Row);
    protected override string Icon => LandmarkManager.Icon;
    protected override bool NamesStructure => false;

    public override void OnClick()
    {
        Log.Message("BonyLandmark Clicked");
        LandmarkManager.Required.Launch(id, Row, () => ReportSearchHit("Search: Bony Landmarks"));
    }
}

[TileKind(Type)]
public sealed class GenericLandmarksContent(string s = "", string i = "") : LandmarksContent(s, i)
{
    public new const string Type = "genericLandmark";

    protected override TableDataRecord? Landmark => Views.RowOf(id, Row);
    protected override string Icon => Views.GetContentSearchSpritePath(id);
    protected override bool NamesStructure => !Views.IsBone(id);

    /// <summary>The name of a skin says its sex already.</summary>
    protected override string Sex => Views.IsDermatome(id) ? "" : base.Sex;

    /// <summary>
    /// Fetched at each use, so the tile holds no reference to the manager.
    /// </summary>
    private static GenericLandmarkManager Views => GenericLandmarkManager.Required;

    public override void OnClick()
    {
        Log.Message("GenericLandmark Clicked");
        // Row is -1 when the system text is no number, which asks for the whole view.
        Views.Launch(id, Row, () => ReportSearchHit("Search: Bony Landmarks"));
    }
}

[TileKind(Type)]
public sealed class DentalLandmarksContent(string s = "", string i = "") : LandmarksContent(s, i)
{
    public new const string Type = "dentalLandmark";

    protected override TableDataRecord? Landmark => DentalDetailsManager.Required.RowOf(id, Row);
    protected override string Icon => DentalDetailsManager.Icon;

    public override void OnClick()
    {
        Log.Message("DentalLandmark Clicked");
        AssetStoreAnalytics.changeScreen("Dental Landmarks View");
        DentalDetailsManager.Required.Launch(id, Row, () => ReportSearchHit("Search: Dental Landmarks"));
    }
}
