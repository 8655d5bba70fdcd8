/*
 * Builds and fills one row of the hit list. AddTo makes the row with empty parts; Initialize then
 * gives it a hit and can do so again for another, as the constructor fixes nothing that depends on
 * the hit. UpdateDisplay derives what is seen from that hit, the typed words and the present state
 * of the scene. It also settles OffersAdd, which decides what a press on the row does.
 */
using System.Globalization;

namespace Veltis.Search;

/// <summary>A row of the search screen. It offers to add its structure while that is hidden, and otherwise to go to it.</summary>
public sealed partial class AnatomySearchElement : UiComponent
{
    public const float Height = 128;
    private const float ActionWidth = 140, SystemIconSize = 56;
    private const int SmallestName = 18;

    private readonly PemrodImageCS background, icon, sexIcon, actionIcon;
    private readonly PemrodTextCS objectName, latinName, actionText;
    private bool isShaded;
    private string query = "";

    private AnatomySearchElement(PemrodImageCS row)
    {
        background = row.Row(Space.S, new Edges(Space.M, 6, Space.S, 6)).OnClick(ButtonPressed);
        background.With((Button button) => button.Tints = StateTints.None);
        icon = row.AddIcon(null, null, SystemIconSize);
        var names = row.AddChild("Names").GrowWide().Column(0, new Edges(Space.XS, 0, 0, 0), Align.Left);
        objectName = names.AddWords("Name").ShrinksTo(SmallestName).Set(label => label.LineSpacing = 0.9f);
        latinName = names.AddLatin("Latin", TypeScale.Caption).OneLine().ShrinksTo(SmallestName).Tall(34);
        sexIcon = row.AddIcon(null, "ink_soft", Metrics.SmallIcon);
        var action = row.AddChild("Action").Wide(ActionWidth).Column(2, default, Align.Center);
        actionIcon = action.AddIcon(null, "accent", Metrics.SmallIcon);
        actionText = action.AddWords("Offer", TextStyle.Caption with { ColorID = "accent" }).OneLine(TextAnchor.MiddleCenter);
    }

    public AnatomySearchResult? searchResult { get; private set; }

    /// <summary>
    /// Stored by UpdateDisplay and not worked out on reading, so a press does what the label says
    /// even if the structure was shown or hidden since.
    /// </summary>
    public bool OffersAdd { get; private set; }

    /// <summary>This is the row that Enter chooses.</summary>
    public bool IsMarked
    {
        get;
        set
        {
            // Paints on every set, also when the value stays the same: Initialize changes the
            // shading first and relies on this to bring it out.
            field = value;
            background.colorID = value ? "accent_soft" : isShaded ? "list_row_shaded" : "panel";
        }
    }

    public static AnatomySearchElement AddTo(UiRect list)
    {
        var row = list.AddFill("Result", "panel");
        return row.Object.Add(new AnatomySearchElement(row));
    }

    /// <param name="typed">Stands out in the name.</param>
    public void Initialize(AnatomySearchResult result, bool backgroundState, string typed = "", bool marked = false)
    {
        (searchResult, isShaded, query) = (result, backgroundState, typed);
        IsMarked = marked;
        UpdateDisplay();
    }

    public void UpdateDisplay()
    {
        if (searchResult is not { } hit) return;
        (objectName.Text, latinName.Text) = (Emphasised(hit.name), hit.latin);
        latinName.Object.SetActive(LatinNames.AddsTo(hit.name, hit.latin));

        string sex = hit.gender != "" ? hit.gender : GenderController.Required.getGender();
        icon.Sprite = Sprite.Load(hit.scene != "" ? SystemIcons.ForCloseUp(hit.scene) : SystemIcons.ForSystem(hit.SystemsKey, sex));
        // White leaves the picture its own colours. That takes a structure of the body with
        // exactly one system; one with two systems, or one in a close-up, gets the soft ink.
        icon.colorID = hit is { scene: "", systems: [var only] } && SystemIcons.HasOwnColors(only) ? "white" : "ink_soft";

        // Choosing it will change the body, which should not come as a surprise.
        sexIcon.Object.SetActive(hit.IsOfOtherSex);
        if (hit.IsOfOtherSex) sexIcon.Sprite = Icons.Get(hit.gender);

        // An id without a structure counts as hidden. A group is on show only when all its pieces
        // are: with one of five hidden, the row offers to add.
        OffersAdd = StructureOf(hit.id) is not { } structure || !IsOnShow(structure);
        (actionIcon.Sprite, actionText.Text) = (Icons.Get(OffersAdd ? "plus" : "show"), LocalizationManager.Text(OffersAdd ? "add" : "Show Me"));
    }

    /// <summary>Parts of the throat exist in two systems, of which only one copy is ever shown.</summary>
    private static bool IsOnShow(SceneObject structure) => structure.HasRenderer()
        ? VisibilityFunctions.Required.IsObjectVisible(SystemLoader.Required.CopyInUse(structure))
        : structure.Children.All(IsOnShow);

    /// <summary>
    /// Places are found in the raw name and each piece is escaped by itself, so the bold marks
    /// survive. "ART" in "Femoral artery" gives start 8 and length 3: "Femoral ", "art", "ery".
    /// </summary>
    private string Emphasised(string name)
    {
        const CompareOptions Leniently = CompareOptions.IgnoreCase | CompareOptions.IgnoreNonSpace;
        // The matched length can differ from the query's, since accents written as separate
        // characters are skipped.
        int start = CultureInfo.InvariantCulture.CompareInfo.IndexOf(name, query, Leniently, out int length);
        // Covers an empty query and also no match, where start is -1 and the slices below would
        // throw.
        if (length == 0) return RichText.Escape(name);
        return $"{RichText.Escape(name[..start])}<b>{RichText.Escape(name.Substring(start, length))}</b>{RichText.Escape(name[(start + length)..])}";
    }
}
