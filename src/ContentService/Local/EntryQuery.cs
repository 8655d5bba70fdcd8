/*
 * Turns the parameters of one request into a page of entries or assets. Page filters the entries
 * of the space, cuts out the part asked for, shapes each item with Show and adds through Included
 * what the items link to. The manages flag decides what is seen: with it the current fields, in
 * all locales unless one is named; without it the published fields, by default in the default
 * locale. Page does not refuse bad parameters itself, so IsValid has to be checked first.
 */
using System.Collections.Specialized;
using System.Globalization;

namespace ContentService.Local;

/// <summary>Answers a request for entries or assets: which of them, which of their fields, in which language.</summary>
internal sealed class EntryQuery(ContentSpace space, NameValueCollection query, bool manages)
{
    private const string FieldPrefix = "fields.", MatchSuffix = "[match]";
    private const int DefaultPageSize = 100;

    private readonly string locale = query["locale"] is { Length: > 0 } asked ? asked : manages ? Entry.AllLocales : Entry.DefaultLocale;
    private readonly string[] selection = (query["select"] ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);

    public int Limit => Number("limit", DefaultPageSize);

    /// <summary>
    /// Number gives -1 for a sign, a blank, an overflow or a repeated parameter, which arrives
    /// joined as "5,5", so one test for negatives catches them all.
    /// </summary>
    public bool IsValid => Limit >= 0 && Number("skip", 0) >= 0 && (locale == Entry.AllLocales || Entry.Locales.Contains(locale));

    public Json Page(bool ofAssets)
    {
        // An unknown id gives an empty page with a total of 0, not an error.
        IEnumerable<Entry> candidates = query["sys.id"] is not { } id ? space.Entries : space.Find(id) is { } named ? [named] : [];
        string? type = query["content_type"];
        string[] filters = [.. query.AllKeys.OfType<string>().Where(key => key.StartsWith(FieldPrefix, StringComparison.Ordinal))];
        // The Exists test hides from delivery requests the entries that have no published fields.
        Entry[] found = [.. candidates.Where(entry =>
            entry.IsAsset == ofAssets && (type == null || entry.ContentType == type) && FieldsOf(entry).Exists
            && filters.All(filter => Matches(entry, filter)))];

        int skip = Number("skip", 0);
        Entry[] items = [.. found.Skip(skip).Take(Limit)];
        // The total counts matches before paging, so that clients know when to stop: 250 matches
        // with skip 200 and limit 100 give 50 items and a total of 250.
        var page = Json.Object(("total", found.Length), ("skip", skip), ("limit", Limit), ("items", Json.Array(items.Select(Show))));
        if (Included(items) is { Count: > 0 } included)
        {
            Json Listed(bool assets) => Json.Array(included.Where(entry => entry.IsAsset == assets).Select(entry => Show(entry, [])));
            page["includes"] = Json.Object(("Entry", Listed(assets: false)), ("Asset", Listed(assets: true)));
        }
        return page;
    }

    public Json Show(Entry entry) => Show(entry, selection);

    /// <summary>
    /// A link ends the descent. Other nodes are searched through their items and members, so links
    /// deep inside arrays and objects are found too.
    /// </summary>
    private static IEnumerable<string> LinkedIds(Json node) => node["sys"]["type"].Text == "Link"
        ? [node["sys"]["id"].Text]
        : node.Items.Concat(node.Members.Select(member => member.Value)).SelectMany(LinkedIds);

    /// <summary>Negative for what is no number.</summary>
    private int Number(string key, int whenAbsent) => query[key] is not { } text ? whenAbsent
        : int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number
        : -1;

    private Json FieldsOf(Entry entry) => manages ? entry.Fields : entry.PublishedFields;

    private Json InLocale(Json values) => values.Has(locale) ? values[locale] : values[Entry.DefaultLocale];

    private bool Matches(Entry entry, string filter)
    {
        bool inPart = filter.EndsWith(MatchSuffix, StringComparison.Ordinal);
        string wanted = query[filter]!;
        // "fields.name[match]" loses seven characters at each end, which leaves "name".
        Json value = InLocale(FieldsOf(entry)[filter[FieldPrefix.Length..^(inPart ? MatchSuffix.Length : 0)]]);
        // Appending the value itself lets one test serve both a single text and a list, in which
        // one fitting item is enough.
        return value.Items.Append(value).Select(item => item.TextOrNull).OfType<string>()
            .Any(text => inPart ? text.Contains(wanted, StringComparison.OrdinalIgnoreCase) : text == wanted);
    }

    private Json Show(Entry entry, string[] selected)
    {
        bool Wants(string group, string name) => selected.Length == 0 || selected.Contains(group) || selected.Contains($"{group}.{name}");

        var sys = Json.Object(("id", entry.Id));
        if (!entry.IsAsset && Wants("sys", "contentType"))
            sys["contentType"] = Entry.LinkTo(entry.ContentType, "ContentType");
        if (manages && Wants("sys", "version"))
            sys["version"] = entry.Version;
        // With select=sys.id the answer ends here and holds only the id.
        if (selected.Length > 0 && !selected.Any(part => part.StartsWith("fields", StringComparison.Ordinal)))
            return Json.Object(("sys", sys));

        var fields = Json.Object();
        foreach ((string name, Json values) in FieldsOf(entry).Members)
            if (Wants("fields", name) && (locale == Entry.AllLocales ? values : InLocale(values)) is { Exists: true } value)
                fields[name] = value;
        return Json.Object(("sys", sys), ("fields", fields));
    }

    /// <summary>What the items link to, breadth first, as deep as was asked for.</summary>
    private List<Entry> Included(Entry[] items)
    {
        var included = new List<Entry>();
        // Starting from the page's own ids keeps its items out of the includes. As an id can be
        // added only once, circular links come to an end.
        HashSet<string> seen = [.. items.Select(item => item.Id)];
        Entry[] level = items;
        // If item A links B and B links C, include=2 yields B in the first round and C in the
        // second. An absent or malformed number gives no round.
        for (int depth = Number("include", 0); depth > 0 && level.Length > 0; depth--)
        {
            level = [.. level.SelectMany(entry => LinkedIds(FieldsOf(entry))).Where(seen.Add)
                .Select(space.Find).OfType<Entry>().Where(entry => FieldsOf(entry).Exists)];
            included.AddRange(level);
        }
        return included;
    }
}
