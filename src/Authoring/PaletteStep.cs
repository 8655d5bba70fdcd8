namespace Authoring;

/// <summary>Joins the colour tables of all features into the one palette that ships, the shared colours first.</summary>
public sealed class PaletteStep : IBuildStep
{
    private const string Folder = "ui", Shared = "palette.tsv";
    private static readonly string[] Columns = ["id", "white", "grey", "black"];

    public IEnumerable<string> Inputs => [Folder];

    public void Run(BuildContext build)
    {
        List<string> lines = [string.Join('\t', Columns)];
        HashSet<string> all = [], shared = [];
        foreach (string file in build.Files(Folder, "*.tsv").OrderBy(file => Path.GetFileName(file) != Shared))
        {
            // A feature may not lean on another's colours: which comes first would hang on the files' names.
            HashSet<string> known = Path.GetFileName(file) == Shared ? shared : [.. shared];
            foreach (TableRow row in Table.Read(file).Rows)
            {
                Check(row, known);
                if (!all.Add(row["id"])) throw new FormatException($"{row.Where}: the id \"{row["id"]}\" is used twice.");
                known.Add(row["id"]);
                lines.Add(string.Join('\t', Columns.Select(column => row[column])));
            }
        }
        build.Write("universal_assets/palette.tsv", string.Join('\n', lines) + "\n");
    }

    private static void Check(TableRow row, HashSet<string> known)
    {
        var cells = Columns.Skip(1).Select(theme => row[theme] == "" ? row["white"] : row[theme]);
        if (cells.FirstOrDefault(cell => !Color.TryParse(cell, out _) && !known.Contains(cell)) is { } bad)
            throw new FormatException($"{row.Where}: \"{bad}\" is neither a colour, nor a shared id, nor one further up.");
    }
}
