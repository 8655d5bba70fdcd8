using System.Globalization;
using System.Xml;

namespace Veltis.Media;

/// <summary>A film of the catalogue. Its name is its id; packs and places count from 0.</summary>
public sealed class AnimationsObject : MenuObject
{
    public readonly string file, fullName;
    public readonly int pack;

    public AnimationsObject(string file, string name, string fullName, int pack, int index) =>
        (this.file, this.name, this.fullName, this.pack, this.index, category) =
            (file, name, fullName.Replace("[br]", "\n"), pack, index, $"aniPack_{pack}");
}

/// <summary>The catalogue of films in packs, beside those of the units. It is empty unless the content service has one.</summary>
[MainScenePart]
public sealed class AnimationsLoader : Singleton<AnimationsLoader>
{
    // A damaged number must not be able to ask for all the memory there is.
    private const int MostPacks = 1000;

    public List<AnimationsObject> animationsList { get; } = [];
    public Dictionary<string, AnimationsObject> animationsByID { get; } = [];
    public List<int> packCounts { get; } = [];
    public bool doneLoading { get; private set; }

    public void LanguageChange() => LoadAnimations(fromStartup: false);

    /// <param name="fromStartup">Also files the films under their structures for the search, which holds for all languages.</param>
    public void LoadAnimations(bool fromStartup)
    {
        doneLoading = false;
        StartTask(ReadWhenStructuresAre(fromStartup));
    }

    /// <summary>Reads a catalogue in its XML form.</summary>
    public void readAnimations(string xmlFileName, List<AnimationsObject> animations)
    {
        packCounts.Clear();
        try
        {
            using var reader = XmlReader.Create(new StringReader(Resources.LoadText(xmlFileName) ?? "<none/>"));
            while (reader.Read())
            {
                if (reader["short"] is { } name && int.TryParse(reader["pack"], CultureInfo.InvariantCulture, out int pack)
                    && Counted(reader["file"] ?? "", name, reader["full"] ?? "", pack) is { } film) animations.Add(film);
            }
        }
        catch (XmlException fault)
        {
            Resources.ReportFault($"The resource \"{xmlFileName}\" is damaged: {fault.Message}");
        }
        doneLoading = true;
    }

    public List<PemrodAsset> Search(string searchVal) =>
    [
        .. from film in animationsList
           where film.fullName.Contains(searchVal, StringComparison.OrdinalIgnoreCase)
           let byName = NameMatch.Of(film.name, searchVal)
           select Hit(film, byName == AppSearchPriority.None ? AppSearchPriority.AssetNameSomewhere : byName),
    ];

    public List<PemrodAsset> GetAssetsForPack(string pack) =>
        [.. animationsList.Where(film => $"{film.pack}" == pack).Select(film => Hit(film, AppSearchPriority.None))];

    protected override void Begin()
    {
        LocalizationManager.Required.languageChangeEvent.Add(this, LanguageChange);
        LoadAnimations(fromStartup: true);
    }

    private static PemrodAsset Hit(AnimationsObject film, AppSearchPriority priority) =>
        new() { type = VeltisAnimation.Type, system = $"{film.pack}", id = $"{film.index}", priority = priority };

    private IEnumerator<Wait> ReadWhenStructuresAre(bool fromStartup)
    {
        yield return Wait.Until(() => StructureManager.doneLoading);
        animationsList.Clear();
        animationsByID.Clear();
        packCounts.Clear();
        string path = "Contentful/animations/animations_" + LocalizationManager.Required.getLanguage();
        var list = new AnimationPackListJSON(Resources.LoadJsonIfAny(path));
        foreach (var fields in list.packs.SelectMany(pack => pack.animations).Select(entry => entry.fields))
        {
            if (Counted(fields.fileName, fields.id, fields.name, fields.pack) is not { } film) continue;
            animationsList.Add(animationsByID[film.name] = film);
            AppSearchManager.Instance().AddEntry(fields, VeltisAnimation.Type, $"{film.pack}", $"{film.index}", fromStartup);
        }
        doneLoading = true;
    }

    /// <summary>The next film of a pack, whose number counts from 1 here; null, after a warning, when there can be no such pack.</summary>
    private AnimationsObject? Counted(string file, string name, string fullName, int pack)
    {
        if (pack is < 1 or > MostPacks)
        {
            Log.Warning($"The animation \"{name}\" names the pack {pack}.");
            return null;
        }
        while (packCounts.Count < pack) packCounts.Add(0);
        return new(file, name.Replace(@"\n", "\n"), fullName.Replace(@"\n", "\n"), pack - 1, packCounts[pack - 1]++);
    }
}
