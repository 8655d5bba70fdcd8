namespace Veltis.Body;

/// <summary>What the folder of a close-up says about it. Nothing is said about the body, nor about a scene that code builds.</summary>
public sealed class CloseUp
{
    private const string Path = ModelFiles.Folder + "close_ups";

    private static readonly string[] Columns = ["scene", "ending", "icon", "title", "letter", "buttons", "landmarks", "sense"];

    private static readonly CloseUp Other = new();
    private static Dictionary<string, CloseUp>? shipped;

    static CloseUp() => World.OnReset(() => shipped = null);

    /// <summary>By the scene's name.</summary>
    public static IReadOnlyDictionary<string, CloseUp> All => shipped ??= Read();

    /// <summary>What the ids of its copies of body structures end in, to be told apart from these; "" where it has none.</summary>
    public string IdEnding { get; private init; } = "";

    /// <summary>"" where it has none of its own.</summary>
    public string Icon { get; private init; } = "";

    /// <summary>The id of the view whose name stands over the info box; "" where that says what it does over the body.</summary>
    public string TitleView { get; private init; } = "";

    /// <summary>What stands for it in the older links.</summary>
    public char? Letter { get; private init; }

    /// <summary>What a tour shows of it makes no sense in pieces.</summary>
    public bool OnlyFadesInTours { get; private init; }

    /// <summary>Its bones lead to their landmarks.</summary>
    public bool HasBoneLandmarks { get; private init; } = true;

    /// <summary>A go-to may lead into it.</summary>
    public bool IsSense { get; private init; }

    public static CloseUp Of(string scene) => All.GetValueOrDefault(scene, Other);

    private static Dictionary<string, CloseUp> Read() =>
        Resources.LoadTableIfAny(Path, Columns)?.Rows.ToDictionary(row => row["scene"], row => new CloseUp
        {
            IdEnding = row["ending"],
            Icon = row["icon"],
            TitleView = row["title"],
            Letter = row["letter"] is [var letter] ? letter : null,
            OnlyFadesInTours = row["buttons"] == "fade",
            HasBoneLandmarks = row["landmarks"] != "no",
            IsSense = row["sense"] == "yes",
        }) ?? [];
}
