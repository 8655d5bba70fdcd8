using System.Reflection;
using System.Text.RegularExpressions;
using Authoring;
using Authoring.Texts;

namespace Tests.Content;

public class UiTextTableTests : WorldTest
{
    private static readonly Table Texts = Table.Read(Path.Combine(ProjectRoot, "content", UiTextStep.Source));

    [Fact]
    public void EveryTextHasAllLanguagesWithTheSamePlaceholders()
    {
        static string Placeholders(string text) =>
            string.Join(' ', Regex.Matches(text, @"\{\d+\}|\|[xyz]|\[[^\]]+\]|</?[a-z]+[^>]*>").Select(match => match.Value).Order());

        Assert.Equal(LocalizationManager.supportedLanguages, Texts.Columns.Skip(1));
        Assert.Empty(
            from row in Texts.Rows
            from language in LocalizationManager.supportedLanguages
            where row[language] == "" || Placeholders(row[language]) != Placeholders(row["en"])
            select $"{row["id"]} ({language})");
    }

    /// <summary>Finds strings that are given to a localized text, or passed for a parameter whose name ends in "textID".</summary>
    [Fact]
    public void EveryTextIdInTheCodeExists()
    {
        const string Literal = """ *"(?<id>[^"]+)"(?! *\+)""", Argument = """(?:"[^"]*"|[^,()"]|\([^()]*\))*,\s*""";
        var patterns = TextIdParameters()
            .Select(parameter => $@"\b{parameter.Method}(?:<\w+>)?\((?:{Argument}){{{parameter.Position}}}{Literal}")
            .Concat([$@"\b(?:upText|downText|text)ID ?[=:]{Literal}", $@"uiTextHash\[{Literal}"]);
        var finder = new Regex(string.Join('|', patterns));

        var used = Directory.EnumerateFiles(Path.Combine(ProjectRoot, "src", "Veltis"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => finder.Matches(File.ReadAllText(file)).Select(match => match.Groups["id"].Value));

        Assert.Superset(new HashSet<string> { "selected_structure", "definition", "search_placeholder" }, used.ToHashSet());
        Assert.Empty(used.Except(Texts.Rows.Select(row => row["id"])));
    }

    [Theory]
    [InlineData("id\ten\nok\tOK\nok\tFine", "ui.tsv:3")]
    [InlineData("id\ten\nok\tOK\tstray", "ui.tsv:2")]
    [InlineData("id\ten\tde\nok\t\tOK", "ui.tsv:2")]
    public void AFaultyRowStopsTheBuild(string table, string where) => Assert.Contains(where, Assert.Throws<FormatException>(() => Build(table)).Message);

    [Fact]
    public void AnUntranslatedTextShipsInEnglish()
    {
        Build("id\ten\tde\nyes\tYes\tJa\nno\tNo");

        var shipped = new UITextListJSON(Json.Parse(File.ReadAllText(Path.Combine(Scratch, "Contentful/uiText/uiText_de.txt")))!);
        Assert.Equal([new("yes", "Ja"), new("no", "No")], shipped.fields.uiText.Select(text => text.fields));
    }

    private void Build(string table)
    {
        SafeFile.Write(Path.Combine(Scratch, UiTextStep.Source), table);
        new UiTextStep().Run(new BuildContext(Scratch, Scratch, Scratch));
    }

    /// <summary>A method counts only if no namesake takes another kind of string in the same place.</summary>
    private static IEnumerable<(string Method, int Position)> TextIdParameters() =>
        from type in typeof(LocalizationManager).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance)
        let receivers = method.IsDefined(typeof(System.Runtime.CompilerServices.ExtensionAttribute)) ? 1 : 0
        from parameter in method.GetParameters().Skip(receivers)
        where parameter.ParameterType == typeof(string) && !method.Name.Contains('<')
        group parameter by (method.Name, parameter.Position - receivers) into namesakes
        where namesakes.All(parameter => parameter.Name?.EndsWith("textID", StringComparison.OrdinalIgnoreCase) == true)
        select namesakes.Key;
}
