/*
 * Turns the traits of the modes that are on into yes-or-no answers, worked out anew at each read,
 * so a change of mode shows at the next one.
 */
namespace Veltis.Toolbar;

/// <summary>What the modes that are on allow the bars to offer.</summary>
public static class BarRules
{
    public static bool Search => Without(ModeTraits.OwnView | ModeTraits.Annotates);

    /// <summary>A close-up has no systems.</summary>
    public static bool Systems => Search && guiMenu.Required.currExtraScene == "";

    public static bool Sex => Without(ModeTraits.NoSexChange | ModeTraits.Annotates);
    public static bool History => Without(ModeTraits.NoHistory | ModeTraits.Annotates);
    public static bool Dissect => Search && Without(ModeTraits.NoMultiSelect);
    public static bool Notes => Without(ModeTraits.NoNotes);
    public static bool FullScreen => Without(ModeTraits.NoFullScreen);

    /// <summary>
    /// NoMultiSelect wins over everything; without it a tablet always qualifies, anything else only
    /// while a mode has MultiSelectOnPhone.
    /// </summary>
    public static bool MultiSelect =>
        Without(ModeTraits.NoMultiSelect) && (UniversalAppMaster.IsIPad() || ContentModes.Has(ModeTraits.MultiSelectOnPhone));

    private static bool Without(ModeTraits traits) => !ContentModes.Has(traits);
}
