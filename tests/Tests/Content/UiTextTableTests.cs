/*
 * Guards the tables of interface texts from three sides. The tables in the content folder are read
 * directly to compare the languages of each row. IDs used by the program are gathered from its
 * source text and by reflection, then looked up among ShippedIds, which reads the shipped English
 * list. Small tables passed to Build show how the build treats faults and gaps.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Authoring.Texts;
using Tests.Authoring;

namespace Tests.Content;

public class UiTextTableTests : RoadTest
{
    /// <summary>
    /// Read once and shared, since xUnit makes a new instance of the class for each test case.
    /// </summary>
    private static readonly Table[] Tables =
        [.. Directory.GetFiles(Path.Combine(ProjectRoot, "content", UiTextEntries.Source), "*.tsv", SearchOption.AllDirectories).Select(Table.Read)];

    private static IEnumerable<TableRow> Rows => Tables.SelectMany(table => table.Rows);

    [Fact]
    public void EveryTextHasAllLanguagesWithTheSamePlaceholders()
    {
        // Sorting lets a translation change the order but not the set: "{0} of {1}" and "{1} von
        // {0}" both give "{0} {1}". Counted are numbered braces, "|x" to "|z", square brackets and
        // tags.
        static string Placeholders(string text) =>
            string.Join(' ', Regex.Matches(text, @"\{\d+\}|\|[xyz]|\[[^\]]+\]|</?[a-z]+[^>]*>").Select(match => match.Value).Order());

        // The first column holds the ID. The others must be the supported languages in the same
        // order, so the lookups by language below find their column.
        Assert.All(Tables, table => Assert.Equal(LocalizationManager.supportedLanguages, table.Columns.Skip(1)));
        Assert.Empty(
            from row in Rows
            from language in LocalizationManager.supportedLanguages
            where row[language] == "" || Placeholders(row[language]) != Placeholders(row["en"])
            select $"{row["id"]} ({language})");
    }

    /// <summary>Finds strings that are given to a localized text, or passed for a parameter whose name ends in "textID".</summary>
    [Fact]
    public void EveryTextIdInTheCodeExists()
    {
        // Literal skips a string followed by "+", which is only the beginning of an ID. Argument
        // matches one argument with its comma, including strings and one level of parentheses, so
        // that commas inside those do not count as separators.
        const string Literal = """ *"(?<id>[^"]+)"(?! *\+)""", Argument = """(?:"[^"]*"|[^,()"]|\([^()]*\))*,\s*""";
        // Position says how many arguments to skip: for a parameter at position 1 of a method
        // Show, the pattern finds "ok" in Show(x, "ok"). The receiver of an extension method is
        // not counted, as calls write it before the dot.
        var patterns = TextIdParameters()
            .Select(parameter => $@"\b{parameter.Method}(?:<\w+>)?\((?:{Argument}){{{parameter.Position}}}{Literal}")
            .Concat([$@"\b(?:upText|downText|text)ID ?[=:]{Literal}", $@"uiTextHash\[{Literal}"]);
        // The group "id" occurs in each alternative. .NET treats groups of the same name as one,
        // so the value can be read whichever alternative matched.
        var finder = new Regex(string.Join('|', patterns));

        var used = Directory.EnumerateFiles(Path.Combine(ProjectRoot, "src", "Veltis"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(file => finder.Matches(File.ReadAllText(file)).Select(match => match.Groups["id"].Value));

        // If the patterns stopped matching, the check below would pass on an empty list. These
        // three IDs must therefore be found.
        Assert.Superset(new HashSet<string> { "selected_structure", "definition", "search_placeholder" }, used.ToHashSet());
        Assert.Empty(used.Except(ShippedIds()));
    }

    /// <summary>A kind of content registers these in a short form that no search finds.</summary>
    [Fact]
    public void EveryPageOfTheLibraryAndEveryBadgeHasItsText()
    {
        // Non-public members are included, so a private page or badge is checked as well. Pages
        // are invoked without target or arguments, so a method with the attribute must take no
        // parameters.
        const BindingFlags Static = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static;
        Type[] types = typeof(TileBadge).Assembly.GetTypes();
        var pages = types.SelectMany(type => type.GetMethods(Static)).Where(method => method.IsDefined(typeof(LibraryPageAttribute)))
            .Select(page => ((MenuState)page.Invoke(null, null)!).DisplayTitleID).ToList();
        var badges = types.SelectMany(type => type.GetFields(Static)).Where(field => field.FieldType == typeof(TileBadge))
            .Select(badge => ((TileBadge)badge.GetValue(null)!).TextID).ToList();

        // Both lists must hold something, or the last check would prove nothing.
        Assert.NotEmpty(pages);
        Assert.NotEmpty(badges);
        Assert.Empty(pages.Concat(badges).Except(ShippedIds()));
    }

    [Theory]
    [InlineData("id\ten\nok\tOK\nok\tFine", "ui.tsv:3")]
    [InlineData("id\ten\nok\tOK\tstray", "ui.tsv:2")]
    [InlineData("id\ten\tde\nok\t\tOK", "ui.tsv:2")]
    public void AFaultyRowStopsTheBuild(string table, string where) => Assert.Contains(where, Assert.Throws<FormatException>(() => Build(table)).Message);

    [Fact]
    public void AnUntranslatedTextShipsInEnglish()
    {
        // The row for "no" ends before the German column. It must still appear in the German file,
        // with the English text.
        Build("id\ten\tde\nyes\tYes\tJa\nno\tNo");

        var shipped = new UITextListJSON(Shipped("uiText/uiText_de"));
        Assert.Equal([new("yes", "Ja"), new("no", "No")], shipped.fields.uiText.Select(text => text.fields));
    }

    /// <summary>Those of the tables, and those that a kind of content brings along.</summary>
    private static IEnumerable<string?> ShippedIds() =>
        new UITextListJSON(Resources.LoadJson("Contentful/uiText/uiText_en")!).fields.uiText.Select(text => text.fields.id);

    private void Build(string table)
    {
        Write("texts/ui.tsv", table);
        BuildWith(new UiTextEntries());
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
