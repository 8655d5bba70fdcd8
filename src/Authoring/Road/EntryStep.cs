using System.Text;
using ContentService.Local;

namespace Authoring.Road;

/// <summary>
/// Reads one kind of authored content into entries, which the downloads then turn into shipped files. To add to an entry that
/// another step makes, give an entry of the same id with just those fields: their lists are joined.
/// </summary>
public abstract class EntryStep : IBuildStep
{
    public const string Folder = "entries";

    /// <summary>The code outside this tool that shapes entries and content files.</summary>
    internal static readonly string Libraries = $"{typeof(Entry).Module.ModuleVersionId} {typeof(Json).Module.ModuleVersionId}";

    public string Name => GetType().Name;

    public abstract IEnumerable<string> Inputs { get; }

    public virtual string Circumstances => Libraries;

    /// <summary>From 0 to 99. Where several steps add to one list, such as a bucket's, the lower rank comes first.</summary>
    protected virtual int Rank => 50;

    public virtual bool Needs(IBuildStep other) => false;

    public virtual bool TakesLong => false;

    public virtual bool Uses(string result) => true;

    public void Run(BuildContext build)
    {
        // A file for each content type, so that a download runs again only when one of its own types has changed.
        foreach (var type in Read(build).GroupBy(entry => entry.ContentType))
            build.HandOn($"{Folder}/{type.Key}/{Rank:00}-{Name}.json", Encoding.UTF8.GetBytes(ContentSpace.Serialize(type)));
    }

    internal static bool IsEntry(string result) => result.StartsWith($"{BuildContext.WorkFolder}/{Folder}/", StringComparison.Ordinal);

    internal static bool Holds(string result, string contentType) =>
        result.StartsWith($"{BuildContext.WorkFolder}/{Folder}/{contentType}/", StringComparison.Ordinal);

    /// <summary>What the needed steps have made.</summary>
    internal static ContentSpace Received(BuildContext build)
    {
        var space = new ContentSpace();
        space.AddFiles(build.HandedOn(Folder));
        return space;
    }

    /// <summary>An asset whose file a download fetches. Most assets only name a file that ships by another way.</summary>
    protected static Entry Media(BuildContext build, string fileName, byte[] bytes)
    {
        build.HandOn($"{Folder}/{ContentSpace.MediaFolder}/{fileName}", bytes);
        return Entries.Asset(fileName);
    }

    /// <exception cref="FormatException">The content is wrong; the message names file and line.</exception>
    protected abstract IEnumerable<Entry> Read(BuildContext build);
}
