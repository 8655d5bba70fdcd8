using Courses;

namespace Tests.Body;

/// <summary>Where vessels, nerves and ducts run. After something has been reshaped, tools/ease moves them out of its way.</summary>
public class CourseTests : WorldTest
{
    private static readonly Lazy<Anatomy> Whole = new(() => new Anatomy(ProjectRoot));

    [Fact]
    public void NothingCrossesWhatItDoesNotInLife()
    {
        var unmended = new Unmended(Whole.Value);
        AssertNone(Crossing.FindAll(Whole.Value).Where(crossing => !unmended.Has(crossing)).Select(crossing => $"{crossing}; run tools/ease"));
    }

    [Fact]
    public void TheRelationsThatCoursesExamineHold() => AssertNone(new Relations(Whole.Value).Broken());

    [Fact]
    public void BranchesSpringFromTheirTrunks() => AssertNone(Branching.WrongForks(Whole.Value).Concat(Branching.LooseTubes(Whole.Value)));

    [Theory]
    [InlineData("Sciatic nerve, L", "tube 92,-48,700,2 92,-48,560,2", "Biceps femoris (long head)")]
    [InlineData("Renal vein, L", "tube -14,-123,1015,2 7,-124,1015,2 30,-124,1015,2", "Aorta, descending (abdominal)")]
    [InlineData("Vagus nerve, L", "tube 6,-123,1285,1 12,-108,1304,1 19,-88,1305,1", "Aortic arch")]
    public void ATubeLaidThroughSomethingIsFound(string label, string path, string crossed) =>
        Assert.Contains(crossed, Crossed(Lay(label, path)));

    [Fact]
    public void ANerveSunkInAMuscleIsEasedOutOfIt()
    {
        Course nerve = Lay("Sciatic nerve, L", "tube 86,-64,740,2 84,-46,690,2 86,-62,645,2");
        Assert.Contains("Biceps femoris (long head)", Crossed(nerve));
        nerve.Move(new Detour(nerve, Whole.Value, rightOfWay: false, firmness: 1).Find()!);
        Assert.Empty(Crossed(nerve));
    }

    private static Course Lay(string label, string path) => Course.Parse(Whole.Value.Tables.Parts.Single(part => part.Label == label), 0, path)!;

    private static IEnumerable<string> Crossed(Course course) =>
        Neighbour.Of(course, Whole.Value, 0).Select(Crossing.Find).OfType<Crossing>().Select(crossing => crossing.Names.Other);

    private static void AssertNone(IEnumerable<string> faults)
    {
        string all = string.Join('\n', faults);
        Assert.True(all == "", all);
    }
}
