namespace ContentService.Downloads;

public sealed partial class ContentfulDownloader
{
    public static OrderedDictionary<string, Json> MakeSysIDDictionaryFromList(IEnumerable<Json> objs)
    {
        var records = new OrderedDictionary<string, Json>();
        foreach (Json record in objs)
            records[IdOf(record)] = record;
        return records;
    }

    public static OrderedDictionary<string, Json> GetDictionaryOfContent(Json node) => MakeSysIDDictionaryFromList(node["items"].Items);

    /// <summary>The records that the links of a field name, in their order.</summary>
    /// <exception cref="DownloadFailure">One of them is not there.</exception>
    public static Json ReplaceLinksInArray(Json entry, string targetField, string locale, IReadOnlyDictionary<string, Json> dict) =>
        Json.Array(entry["fields"][targetField].Items.Select(link => Linked(IdOf(link), dict)));

    /// <summary>Reduces every link in a compact JSON text to its id.</summary>
    public static string FinalizeJSONString(string json) =>
        json.Replace("\"type\":\"Link\",", "").Replace("\"linkType\":\"Entry\",", "").Replace("\"linkType\":\"Asset\",", "");

    /// <summary>Puts a record in place of its link: of a whole field with the index -1, else of one item of it.</summary>
    public void LinkJSON(Json? entry, Json? jsonToLink, string fieldID, int index)
    {
        Json field = entry?["fields"][fieldID] ?? Json.None;
        if (entry is not { Exists: true })
            Error("LinkJSON - Failed: Entry JSON is null.");
        else if (jsonToLink is not { Exists: true })
            Error("LinkJSON - Failed: Link JSON is null.");
        else if (!entry["fields"].Exists)
            Error("LinkJSON - Failed: Entry JSON missing \"fields\" field.");
        else if (!field.Exists)
            Error($"LinkJSON - Entry JSON missing \"{fieldID}\" field within \"fields\" field.");
        else if (index == -1)
            entry["fields"][fieldID] = jsonToLink;
        else if (index >= 0 && index < field.Items.Count)
            field[index] = jsonToLink;
        else
            Error($"LinkJSON - Invalid index. Attempted to link to index \"{index}\" when only \"{field.Items.Count}\" exist.");
    }

    private static Json Linked(string id, IReadOnlyDictionary<string, Json> records) =>
        records.GetValueOrDefault(id) ?? throw new DownloadFailure($"The linked entry \"{id}\" is not among those listed.");

    /// <summary>The service leaves "fields" out of an entry that has none in the language asked for.</summary>
    private static Json FieldsOf(Json entry) => entry["fields"].Kind == JsonKind.Object ? entry["fields"] : entry["fields"] = Json.Object();

    /// <summary>The ids that are linked under a key anywhere in a tree, each once, in the order of the text.</summary>
    private static IEnumerable<string> IdsLinkedAs(string key, Json tree)
    {
        var ids = new List<string>();
        Walk(tree);
        return ids.Distinct();

        void Walk(Json node)
        {
            foreach (Json item in node.Items)
                Walk(item);
            foreach ((string name, Json value) in node.Members)
            {
                if (name == key)
                    ids.AddRange(value.Items.Append(value).Where(link => link["sys"].Exists).Select(IdOf));
                else if (value.Count > 0)
                    Walk(value);
            }
        }
    }

    /// <summary>Fetches the entries that a list field links, one by one. A link that leads nowhere stays.</summary>
    private async Task LinkEntries(Json entry, string field, string locale)
    {
        for (int i = 0; i < entry["fields"][field].Items.Count; i++)
            LinkJSON(entry, await GetEntryJSONFromContentful(entry["fields"][field][i], locale, Typed), field, i);
    }

    private async Task LinkAsset(Json entry, string field, string locale = English) =>
        LinkJSON(entry, await GetAssetJSONFromContentful(entry, field, locale, Plain), field, -1);

    /// <summary>
    /// Where the entry links an interface text, the text's id takes the link's place, under the name <paramref name="asField"/>.
    /// </summary>
    private async Task LinkTextId(Json entry, string linkField, string asField, string locale, string selection)
    {
        Json fields = entry["fields"];
        if (!fields[linkField].Exists)
            return;
        Json text = await RequiredEntry(fields[linkField], locale, selection);
        if (asField != linkField)
        {
            fields.Remove(linkField);
            fields.Remove(asField);
        }
        fields[asField] = text["fields"]["id"];
    }
}
