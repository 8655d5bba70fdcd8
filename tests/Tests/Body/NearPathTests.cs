using Authoring.Body;
using Authoring.Body.Geometry;

namespace Tests.Body;

/// <summary>What near.tsv draws takes the place of the leaf's tubes: a branch that it leaves out vanishes as soon as one comes near.</summary>
public class NearPathTests
{
    /// <summary>In millimetres: how far a tube may be moved for the look from near, and how much of it may be missing, such as a root within its trunk.</summary>
    private const float Moved = 5, Stretch = 15;

    public static TheoryData<string> Redrawn => [.. Tables.Rows("near").Select(row => row["id"]).Where(id => Tables.ById[id].IsOfNetwork && Tables.PathsOf(id) != "")];

    private static BodyTables Tables => BodyTreeTests.Tables;

    [Theory]
    [MemberData(nameof(Redrawn))]
    public void EveryBranchIsStillThereFromNear(string id)
    {
        Knot[][] near = TubesOf(Tables.Rows("near").Single(row => row["id"] == id)["paths"]);
        Assert.All(TubesOf(Tables.PathsOf(id)), tube => Assert.True(
            tube.Zip(tube.Skip(1)).Where(step => !near.Any(other => IsBeside((step.First.Place + step.Second.Place) / 2, other)))
                .Sum(step => Vector3.Distance(step.First.Place, step.Second.Place)) < Stretch,
            $"{Tables.ById[id].Label}: near.tsv leaves out the tube from {tube[0].Place} to {tube[^1].Place}."));
    }

    private static Knot[][] TubesOf(string paths) =>
        [.. Numbers.Parts(paths, ';').Select(TubePath.Parse).OfType<TubePath>().Select(path => path.Knots)];

    private static bool IsBeside(Vector3 place, Knot[] tube) =>
        tube.Zip(tube.Skip(1)).Any(step => Vector3.Distance(step.First.NearestTo(place, step.Second).Place, place) < Moved);
}
