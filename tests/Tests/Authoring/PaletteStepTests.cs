/*
 * Checks that a feature's palette may build on its own and the shared colours but not on another
 * feature's. The quiz row fails by taking the shared id ink again, by naming heart's dial, or by
 * the malformed "#12".
 */
using Authoring;

namespace Tests.Authoring;

public sealed class PaletteStepTests : RoadTest
{
    [Theory]
    [InlineData("ink\t#111111", "used twice")]
    [InlineData("pin\tdial", "neither a colour")]
    [InlineData("pin\tink\t#12", "neither a colour")]
    public void AFeatureMayUseTheSharedColoursButNotAnothers(string row, string fault)
    {
        const string Header = "id\twhite\tgrey\tblack\n";
        Write("ui/palette.tsv", Header + "ink\t#000000");
        Write("ui/heart.tsv", Header + "dial\tink\nneedle\tdial");
        Write("ui/quiz.tsv", Header + row);

        string message = Assert.Throws<FormatException>(() => BuildWith(new PaletteStep())).Message;
        Assert.Contains("quiz.tsv:2", message);
        Assert.Contains(fault, message);
    }
}
