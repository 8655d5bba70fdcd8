/*
 * Checks how scene objects turn, attach to parents and inherit their active state. Expected
 * vectors are worked out by hand for a left-handed world in which yaw turns the forward axis
 * towards positive x.
 */
namespace Tests.Engine.Scene;

public class PlacementTests : WorldTest
{
    /// <summary>
    /// In the last row the roll leaves the forward axis alone, the pitch of 30 tips it to (0, -0.5,
    /// 0.866) and the yaw of 180 reverses z.
    /// </summary>
    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]
    [InlineData(90, 0, 0, 0, -1, 0)]
    [InlineData(30, 180, 45, 0, -0.5, -0.866)]
    public void AnglesTurnTheForwardAxisInALeftHandedWorld(float x, float y, float z, float toX, float toY, float toZ) =>
        AssertNear(new(toX, toY, toZ), new SceneObject("a") { Euler = new(x, y, z) }.Forward);

    [Fact]
    public void TheRollComesBeforeTheYaw()
    {
        // The roll of 270 takes up to (1, 0, 0), and the yaw of 90 then takes that to (0, 0, -1).
        var rig = new SceneObject("rig") { Euler = new(0, 90, 270) };
        AssertNear(new(0, 0, -1), rig.Up);
        AssertNear(new(0, -1, 0), rig.Right);
    }

    [Theory]
    [InlineData(0, 90, 268)]
    [InlineData(90, 40, 10)]
    [InlineData(-20, 370, 0)]
    public void AnglesReadBackAsSetAndDerivedOnesMeanTheSameTurn(float x, float y, float z)
    {
        var set = new SceneObject("set") { Euler = new(x, y, z) };
        var derived = new SceneObject("derived") { Euler = Angles.ToEuler(set.Rotation) };

        // Angles come back exactly as set, even 370. Derived ones may differ in number, so only
        // their axes are compared.
        Assert.Equal(new(x, y, z), set.Euler);
        AssertNear(set.Forward, derived.Forward);
        AssertNear(set.Up, derived.Up);
    }

    /// <summary>
    /// Without keepWorld, (1, 0, 0) becomes a local position: doubled, turned to (0, 0, -2) and
    /// raised by 3.
    /// </summary>
    [Theory]
    [InlineData(true, 1, 0, 0)]
    [InlineData(false, 0, 3, -2)]
    public void ReparentingKeepsTheWorldPlacementOrTheLocalFrame(bool keepWorld, float x, float y, float z)
    {
        var parent = new SceneObject("parent") { Position = new(0, 3, 0), Euler = new(0, 90, 0), LocalScale = new(2) };
        var child = new SceneObject("child") { Position = new(1, 0, 0) };
        child.SetParent(parent, keepWorld);
        AssertNear(new(x, y, z), child.Position);

        parent.Position += Vector3.UnitX;
        AssertNear(new(x + 1, y, z), child.Position);
        // An object cannot be placed below its own child.
        Assert.Throws<InvalidOperationException>(() => parent.SetParent(child));
    }

    [Fact]
    public void TheEffectiveActiveFlagFollowsAncestorsAndMoves()
    {
        var (off, on) = (new SceneObject("off"), new SceneObject("on"));
        var leaf = new SceneObject("leaf", new SceneObject("group", off));
        off.SetActive(false);
        Assert.True(leaf.ActiveSelf && !leaf.ActiveInHierarchy);
        Assert.Null(World.Find("leaf"));

        // Moving the group is enough to make the leaf active again.
        leaf.Parent!.SetParent(on);
        leaf.Name = "renamed";
        Assert.Same(leaf, World.Find("renamed"));
        Assert.Same(leaf, on.Child("group/renamed"));
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f, $"{actual} is not {expected}");
}
