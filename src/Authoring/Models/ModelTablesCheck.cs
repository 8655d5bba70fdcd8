/*
 * Checks the tables of the body, the props and the close-ups against one another before any
 * ModelStep runs, since each of those needs this step. Run finds the model folders by their
 * body.tsv, then goes through each one's parts, looks and shape tables. The set of ids grows as
 * the parts are read and afterwards serves to check the shape rows, so the parts must come first.
 */
using Authoring.Records;

namespace Authoring.Models;

/// <summary>Stops the build where the tables of a model name what does not exist: a leaf would be missing, or grey, without a word.</summary>
public sealed class ModelTablesCheck : IBuildStep
{
    private const string Body = "body";

    /// <summary>Those that give shapes to leaves.</summary>
    private static readonly string[] Shapes = ["figures", "tubes", "muscles", "regions"];

    private static readonly string[] Kinds = ["leaf", "group"], Sexes = ["", BodyPart.BothSexes, "male", "female"];

    public IEnumerable<string> Inputs =>
        from folder in new[] { Body, "props/*", $"{CloseUpStep.Folder}/*" }
        from table in Shapes.Append(Body).Append("looks")
        select $"{folder}/{table}.tsv";

    public void Run(BuildContext build)
    {
        TableRow[] bodyLooks = Rows(build, Body, "looks");
        string[] trees = [.. Inputs.Where(input => input.EndsWith($"/{Body}.tsv", StringComparison.Ordinal)).SelectMany(input => build.Files(input))];
        foreach (string folder in trees.Select(tree => Path.GetDirectoryName(tree)!))
        {
            TableRow[] parts = Rows(build, folder, Body), looks = Rows(build, folder, "looks");
            // A model may use the body's tissues besides its own. The "" in the second set lets a
            // root have no parent.
            HashSet<string> tissues = [.. bodyLooks.Concat(looks).Select(row => row["tissue"])], above = [""];
            foreach (TableRow part in parts)
            {
                Spelling.Expect(part, "kind", part["kind"], Kinds);
                Spelling.Expect(part, "sex", part.Optional("sex"), Sexes);
                Spelling.Expect(part, "parent", part["parent"], above);
                if (part["kind"] == "leaf")
                    Spelling.Expect(part, "tissue", part["tissue"], tissues);
                // Added only after its own check, so a parent must stand in an earlier row than
                // its children.
                above.Add(part["id"]);
            }
            foreach (TableRow look in looks)
                Spelling.Expect(look, "detail", look["detail"], Enum.GetNames<DetailKind>());

            // "lies_on" names labels, not ids, parted by "|".
            HashSet<string> labels = [.. parts.Select(part => new BodyPart(part).PlainLabel)];
            foreach (TableRow shape in Shapes.SelectMany(table => Rows(build, folder, table)))
            {
                Spelling.Expect(shape, "id", shape["id"], above);
                foreach (string label in shape.Optional("lies_on").Split('|', StringSplitOptions.RemoveEmptyEntries))
                    Spelling.Expect(shape, "lies_on", label, labels);
            }
        }

        // Nor may a model take the ids of another.
        _ = new Structures(build);
    }

    private static TableRow[] Rows(BuildContext build, string folder, string table) =>
        [.. build.Files(Path.Combine(folder, table + ".tsv")).SelectMany(file => Table.Read(file).Rows)];
}
