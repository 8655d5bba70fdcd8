/*
 * Checks that one wrong row in a close-up's table stops the build with a message that names the
 * table and its line. Each case first builds a correct body with two close-ups, arm and hand, then
 * replaces one table of the arm and builds again, so the failure comes from the new row.
 */
using Authoring;
using Authoring.Models;

namespace Tests.Authoring;

public sealed class ModelTablesTests : RoadTest
{
    /// <summary>
    /// The cells after the label: an empty parent, then kind, sex and tissue. A same_as cell may be
    /// appended.
    /// </summary>
    private const string Bone = "\t\tleaf\tboth\tbone";

    [Theory]
    [InlineData("body.tsv", "a\tUlna\t\tlaef\tboth\tbone", "\"kind\" can't be \"laef\", but for example leaf")]
    [InlineData("body.tsv", "a\tUlna\t65\tleaf\tboth\tbone", "\"parent\" can't be \"65\"")]
    [InlineData("body.tsv", "a\tUlna\t\tleaf\tbot\tbone", "\"sex\" can't be \"bot\", but for example both")]
    [InlineData("body.tsv", "a\tUlna\t\tleaf\tboth\tbnoe", "\"tissue\" can't be \"bnoe\", but for example bone")]
    [InlineData("muscles.tsv", "a\tUlan", "\"lies_on\" can't be \"Ulan\", but for example Ulna")]
    [InlineData("muscles.tsv", "b\tUlna", "\"id\" can't be \"b\"")]
    [InlineData("looks.tsv", "wall\tNoen", "\"detail\" can't be \"Noen\", but for example None")]
    [InlineData("body.tsv", "000001\tUlna" + Bone + "\na\tUlna" + Bone, "the id 000001 is also that of")]
    [InlineData("body.tsv", "a\tUlna" + Bone + "\t000002", "a would be a copy of 000002, which is no structure")]
    [InlineData("body.tsv", "000002_arm\tUlna" + Bone + "\na\tUlna" + Bone, "000002_arm would be a copy of 000002")]
    [InlineData("facts.tsv", "letter\tD", "\"D\" is also the letter at")]
    [InlineData("facts.tsv", "letter\tAB", "\"AB\" is no letter")]
    public void AWrongCellOfACloseUpStopsTheBuildAndIsAnswered(string table, string row, string message)
    {
        const string Tree = "id\tlabel\tparent\tkind\tsex\ttissue\tsame_as\n", Ulna = "\tUlna" + Bone, Looks = "tissue\tdetail\n";
        Write("body/body.tsv", Tree + "000001" + Ulna);
        Write("body/looks.tsv", Looks + "bone\tGrain");
        Write("models/arm/body.tsv", Tree + "a" + Ulna);
        // The suffix marks a copy of 000001, which the body has. The case 000002_arm fails because
        // no 000002 exists.
        Write("models/hand/body.tsv", Tree + "000001_hand" + Ulna);
        Write("models/hand/facts.tsv", "fact\tvalue\nletter\tD");
        Write("models/arm/facts.tsv", "fact\tvalue\nletter\tA");
        Write("models/arm/muscles.tsv", "id\tlies_on\na\tUlna");
        Write("models/arm/looks.tsv", Looks + "wall\tNone");
        BuildWith(new ModelTablesCheck(), new CloseUpFactsStep());

        string path = "models/arm/" + table, header = File.ReadLines(Path.Combine(Scratch, "content", path)).First();
        Write(path, $"{header}\n{row}");
        string fault = Assert.Throws<FormatException>(() => BuildWith(new ModelTablesCheck(), new CloseUpFactsStep())).Message;
        Assert.Contains(table + ":2: " + message, fault);
    }
}
