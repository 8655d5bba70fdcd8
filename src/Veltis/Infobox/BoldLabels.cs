/*
 * Puts the label words of a description, or a whole heading, into bold for the current language.
 * An instance maps a language code to one string of labels separated by bars, which is split and
 * applied to the text label by label. The definitions area passes its text through this before
 * showing it, and disease rows take their titles from the heading helper.
 */
namespace Veltis.Infobox;

/// <summary>Sets the words that open the parts of a description, such as "Origin:", in bold.</summary>
public sealed class BoldLabels(Dictionary<string, string> labelsByLanguage)
{
    public static readonly BoldLabels Definitions = new(new()
    {
        ["en"] = "Origin:|Branches:|Distribution:|Insertion:|Innervation:|Action:|Blood supply:|Attachment:|Articulation:|Passage:|"
            + "Location:|Brodmann area:|Brodmann areas:|Function:",
        ["de"] = "Ursprung:|Äste:|Verlauf:|Ansatz:|Innervation:|Funktion:|Blutversorgung:|Gelenkverbindung mit:|Durchtritt von:|Ort:|"
            + "Brodmann-Areal:|Brodmann-Areale:",
        ["es"] = "Origen:|Ramas:|Distribución:|Inserción:|Inervación:|Acción:|Irrigación:|Articulación:|Estructuras que lo atraviesan:|"
            + "Ubicación:|Área de Brodmann:|Áreas de Brodmann:|Función:",
        ["fr"] = "Origine :|Branches :|Distribution :|Insertion :|Innervation :|Action :|Alimentation sanguine :|Site de fixation pour :|"
            + "Articulation :|Passage :|Emplacement :|Aire de Brodmann :|Aires de Brodmann :|Fonction :",
        ["it"] = "Origine:|Rami:|Distribuzione:|Inserzione:|Innervazione:|Azione:|Apporto ematico:|Punto di attacco:|Articolazione:|"
            + "Passaggio:|Ubicazione:|Area di Brodmann:|Aree di Brodmann:|Funzione:",
    });

    /// <summary>
    /// Each label here is also in the longer set, so tagging one text with both sets would nest the
    /// tags.
    /// </summary>
    public static readonly BoldLabels Landmarks = new(new()
    {
        ["en"] = "Attachment:|Articulation:|Passage:",
        ["de"] = "Ursprung:|Ansatz:|Gelenkverbindung mit:|Durchtritt von:",
        ["es"] = "Inserción:|Articulación:|Estructuras que lo atraviesan:",
        ["fr"] = "Site de fixation pour :|Articulation :|Passage :",
        ["it"] = "Punto di attacco:|Articolazione:|Passaggio:",
    });

    /// <summary>The markup of a heading. The Japanese and Chinese fonts have one weight, so there it must ask for bold itself.</summary>
    public static string Heading(string text) =>
        LocalizationManager.Required.UsingAsianLanguage() ? $"<b>{RichText.Escape(text)}</b>" : RichText.Escape(text);

    /// <summary>
    /// Null gives an empty string, and a language without labels leaves the text unchanged. A label
    /// must match exactly, including the space before a French colon, and is tagged wherever it
    /// occurs. Case matters too: it keeps "Azione:" from matching inside "Innervazione:".
    /// </summary>
    public string AddBoldTagsToSpecialText(string? text) =>
        (labelsByLanguage.GetValueOrDefault(LocalizationManager.Required.currentLanguage)?.Split('|') ?? [])
            .Aggregate(text ?? "", (result, label) => result.Replace(label, $"<b>{label}</b>"));
}
