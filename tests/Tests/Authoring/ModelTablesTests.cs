using Authoring;
using Authoring.Models;

namespace Tests.Authoring;

public sealed class ModelTablesTests : RoadTest
{
    [Theory]
    [InlineData("body.tsv", "a\tUlna\t\tlaef\tboth\tbone", "\"kind\" can't be \"laef\", but for example leaf")]
    [InlineData("body.tsv", "a\tUlna\t65\tleaf\tboth\tbone", "\"parent\" can't be \"65\"")]
    [InlineData("body.tsv", "a\tUlna\t\tleaf\tbot\tbone", "\"sex\" can't be \"bot\", but for example both")]
    [InlineData("body.tsv", "a\tUlna\t\tleaf\tboth\tbnoe", "\"tissue\" can't be \"bnoe\", but for example bone")]
    [InlineData("muscles.tsv", "a\tUlan", "\"lies_on\" can't be \"Ulan\", but for example Ulna")]
    [InlineData("muscles.tsv", "b\tUlna", "\"id\" can't be \"b\"")]
    [InlineData("looks.tsv", "wall\tNoen", "\"detail\" can't be \"Noen\", but for example None")]
    public void AMisspeltCellOfACloseUpStopsTheBuildAndIsAnsweredWithTheNearest(string table, string row, string message)
    {
        const string Tree = "id\tlabel\tparent\tkind\tsex\ttissue\na\tUlna\t\tleaf\tboth\tbone", Looks = "tissue\tdetail\n";
        Write("body/body.tsv", Tree);
        Write("body/looks.tsv", Looks + "bone\tGrain");
        Write("models/arm/body.tsv", Tree);
        Write("models/arm/muscles.tsv", "id\tlies_on\na\tUlna");
        Write("models/arm/looks.tsv", Looks + "wall\tNone");
        BuildWith(new ModelTablesCheck());

        string path = "models/arm/" + table, header = File.ReadLines(Path.Combine(Scratch, "content", path)).First();
        Write(path, $"{header}\n{row}");
        string fault = Assert.Throws<FormatException>(() => BuildWith(new ModelTablesCheck())).Message;
        Assert.Contains(table + ":2: " + message, fault);
    }
}
