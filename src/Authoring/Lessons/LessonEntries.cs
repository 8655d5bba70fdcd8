using Authoring.Views;

namespace Authoring.Lessons;

/// <summary>
/// The base of the kinds of content that are authored as blocks in a folder, show views of the models and have thumbnails.
/// </summary>
public abstract class LessonEntries(params string[] sources) : EntryStep
{
    public override IEnumerable<string> Inputs => [.. sources, Buckets.Source, ViewReader.TwinsTable];

    public override bool Needs(IBuildStep other) => other is ModelStep;

    protected sealed override IEnumerable<Entry> Read(BuildContext build)
    {
        var lessons = new LessonContext(build);
        Entry[] entries = [.. Read(Block.Read(sources.SelectMany(source => build.Files(source, "*.txt"))), lessons)];
        Photo.Order(build, Name, lessons.Photos);
        return [.. entries, .. lessons.Assets];
    }

    protected abstract IEnumerable<Entry> Read(List<Block> blocks, LessonContext lessons);

    /// <summary>From an author's "a, b" to the program's "a|b"; absent when there are none.</summary>
    protected static Json SearchWords(string words) =>
        words.Split([',', '，', '、'], StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries) is { Length: > 0 } each
            ? string.Join('|', each)
            : null;

    /// <summary>Sets the title and the search words from the lines "title | words".</summary>
    protected static Entry Titled(Entry entry, Block block, string titleField = "title") => entry
        .WithEach(titleField, language => block.Parts(language, "title | search words?")[0])
        .WithEach("associatedWords", language => SearchWords(block.Parts(language, "title | search words?")[1]));

    /// <summary>Sets what the program must have loaded before it plays the view's script.</summary>
    protected static Entry Staged(Entry entry, StagedView view, bool besideInfoBox) => Staged(entry, view, view.Script(besideInfoBox));

    /// <summary>The same for a mode that fits its subject into the room beside the info box, and must know its size for that.</summary>
    protected static Entry OnStageOfItsOwn(Entry entry, StagedView view)
    {
        var (script, stage) = view.OnStageOfItsOwn();
        return Staged(entry, view, script).With("customData", StageData(stage));
    }

    protected static Json StageData(Vector2 stage) => Json.Object(("stage", Json.Array(MathF.Round(stage.X, 2), MathF.Round(stage.Y, 2))));

    private static Entry Staged(Entry entry, StagedView view, string script) =>
        entry.With("timeline", script).With("gender", view.Sex).With("scene", view.Scene == "" ? "none" : view.Scene);
}

/// <summary>What the reader of a kind of lessons works with, and the pictures that it has asked for.</summary>
public sealed class LessonContext(BuildContext build)
{
    private readonly Dictionary<string, Block> owners = [];

    public BuildContext Build => build;
    public Buckets Buckets { get; } = new(build);
    public ViewReader Views { get; } = new(build);
    public List<Photo> Photos { get; } = [];
    public List<Entry> Assets { get; } = [];

    /// <summary>The entry of a block. Saved items and shared links name it by its id, which no second block may give.</summary>
    public Entry EntryOf(Block block, string contentType, string id) =>
        owners.TryAdd(id, block) ? Entries.Named(contentType, id) : throw block.Fault($"is also the key at {owners[id].Where}");

    /// <summary>Has the view drawn into a folder below "Contentful", and answers the link to it.</summary>
    public Json Thumbnail(StagedView view, string folder, Entry owner)
    {
        string fileName = owner.Id + ".png";
        Photos.Add(view.Photo($"Contentful/{folder}/thumbnails/{fileName}"));
        Assets.Add(Entries.Asset(fileName));
        return Assets[^1].Link;
    }
}
