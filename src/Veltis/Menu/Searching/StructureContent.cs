/*
 * Turns a structure's system and id into a tile of one line: the name with a mark for its sex, an
 * icon, the Latin name and the start of the definition. UpdateDisplay fills the tile when it first
 * comes near the view and reaches UpdateText through its base; after a change of language
 * UpdateText runs alone. SensesStructureContent reuses this but reads system as the name of a
 * close-up, so it overrides Sex and Scene. StructureContentElement builds the parts that are
 * filled.
 */
namespace Veltis.Menu;

/// <summary>The tile of a structure of the body: its name, its Latin name and the first sentence of its definition.</summary>
[TileKind(Type)]
public class StructureContent(string s, string i) : AssetContainerContent(s, i)
{
    public const string Type = "structure";

    public override string Title => StructureManager.GetStructureName(id) + SexMark;

    /// <summary>
    /// A value other than "" and Male gets the female mark.
    /// </summary>
    protected string SexMark => Sex switch
    {
        "" => "",
        GenderController.Male => LocalizationManager.Text("malesearch"),
        _ => LocalizationManager.Text("femalesearch"),
    };

    /// <summary>
    /// Looked up on first use and then kept, so the title and the icon work from the same answer.
    /// </summary>
    protected virtual string Sex => field ??= GenderController.Required.SexToShow(id);

    /// <summary>The close-up that it lies in; "" for the body.</summary>
    protected virtual string Scene => "";

    protected virtual string Icon => Scene != "" ? SystemIcons.ForCloseUp(Scene) : SystemIcons.ForSystem(system, Sex);

    public static string FirstSentence(string definition, bool asian)
    {
        // The full stop must be followed by a space or a line break, so "2.5 cm" does not end a
        // sentence. Replacing two characters by two keeps the positions valid for the uncut text:
        // "Long bone.\nIn the thigh." gives 9, and the cut at 10 returns "Long bone.". The Asian
        // stop needs nothing after it. Without an end the whole text is returned.
        int end = asian ? definition.IndexOf('。') : definition.Replace(".\n", ". ").IndexOf(". ", StringComparison.Ordinal);
        return end < 0 ? definition : definition[..(end + 1)];
    }

    public override void OnClick()
    {
        Announce();
        SearchScreen.Report("Search: Structures");
        guiMenu.Required.DoSensesStructureViewStuff(id, Scene, frame: shown => AnatomySearchElement.Zoom(shown));
    }

    public override void UpdateDisplay(SceneObject tileObject)
    {
        base.UpdateDisplay(tileObject);
        // True when exactly one of the words occurs. A system that names both, or neither, gets
        // the button colour; white leaves an icon's own colours as they are.
        bool hasOwnColors = system.Contains("arteries") != system.Contains("veins");
        tileObject.Get<StructureContentElement>()?.ShowIcon(Icon, hasOwnColors ? "white" : "button");
    }

    public override void UpdateText(SceneObject tileObject)
    {
        base.UpdateText(tileObject);
        if (tileObject.Get<StructureContentElement>() is not { } tile) return;
        var texts = LocalizationManager.Required;
        string record = id.TrimStart('@'), definition = texts.HasDefinition(record) ? texts.readDefinition(record) ?? "" : "";
        string? latin = StructureManager.GetStructureLatinName(id);
        tile.ShowLatin(LatinNames.AddsTo(StructureManager.GetStructureName(id) ?? "", latin) ? latin : null);
        // Markup goes first, so that a tag after the full stop cannot hide the sentence's end.
        // Line breaks that remain become spaces, since the label has one line.
        tile.definitionText.Text = FirstSentence(RichText.Strip(definition), texts.UsingAsianLanguage()).Replace('\n', ' ');
    }

    protected virtual void Announce() => Log.Message("Structure Clicked");
}

/// <summary>The same for a structure of a close-up, whose name stands in place of the system.</summary>
[TileKind(Type)]
public sealed class SensesStructureContent(string s, string i) : StructureContent(s, i)
{
    /// <summary>
    /// Hides the inherited constant, so the attribute above files this class under "sense" and not
    /// "structure".
    /// </summary>
    public new const string Type = "sense";

    protected override string Sex => "";
    /// <summary>
    /// Being filled, it makes Icon choose the close-up's icon and OnClick open that close-up.
    /// </summary>
    protected override string Scene => system;

    protected override void Announce()
    {
        Log.Message("Senses Structure Clicked");
        AssetStoreAnalytics.changeScreen("Senses Structure View");
        Log.Message($"Senses Structure Clicked: Id = {id}, System = {system}");
        if (system.Contains("tooth") || system.Contains("dental")) Log.Message("Dental Structure clicked, System: " + system);
    }
}

/// <summary>A tile that is one line of a list.</summary>
public sealed class StructureContentElement : AssetContainerContentElement
{
    private PemrodImageCS icon = null!;

    public Label latinText { get; private set; } = null!;
    public Label definitionText { get; private set; } = null!;

    public void SetBGToggle(bool toggleColor) => plate.colorID = toggleColor ? "clear" : "panel";

    public void ShowIcon(string path, string colorID) => (icon.Sprite, icon.colorID) = (Icons.Get(path), colorID);

    /// <summary>Without a Latin name its line takes no room.</summary>
    public void ShowLatin(string? name)
    {
        latinText.Text = name ?? "";
        latinText.Object.SetActive(latinText.Text != "");
    }

    /// <summary>
    /// Replaces the base's layout without calling it, so plate, button, image and title must all be
    /// set here: the base class and the contents use them.
    /// </summary>
    protected override void Build()
    {
        bool tablet = UniversalAppMaster.IsIPad();
        plate = this.AddFill("Button", "panel").Stretch((Inset, 0)).Rounded(Metrics.Radius).Row(Space.M, (Space.M, 0));
        button = plate.Object.Add(new Button { Target = plate, Tints = StateTints.None });
        // The icon also serves as the base's image. These contents pass no record, so there is no
        // picture to load, and the base leaves the icon alone when the tile is disabled.
        image = icon = plate.AddIcon(null, "button", tablet ? Metrics.LargeIcon : Metrics.Icon);
        var words = plate.AddChild("Words").Column(tablet ? 2 : 0).GrowWide();
        // On a phone this is the column itself, which puts the Latin name on a line below the
        // title instead of beside it.
        var names = tablet ? words.AddChild("Names").Row(Space.M) : words;
        title = names.AddWords("Title", tablet ? TextStyle.Strong : TextStyle.Strong with { Size = 26 }).Verbatim().OneLine();
        latinText = names.AddLatin("Latin", tablet ? 26 : 22).OneLine();
        definitionText = words.AddWords("Definition", TextStyle.Soft with { Size = tablet ? 26 : 22 }).Verbatim().OneLine();
    }
}
