/*
 * Runs the look commands on one bone, and in one test on the whole skeleton, and compares the
 * drawn tint, visibility, pick colour and animation state with what the last command calls for.
 * Takes measures from whatever tint is drawn when it is called, so successive calls form a chain
 * in which the end of one change is the start of the next. Time passes through Seconds and Frames,
 * so a check placed directly after a command sees the picture before it has moved on.
 */
namespace Tests.Selection;

public sealed class AppearanceTests : ProgramTest
{
    private static readonly Color Highlight = Color.FromBytes(0, 224, 255);

    private static SceneObject Tibia => Structure(TibiaLeft);
    private static Renderer Drawn => Tibia.Get<Renderer>()!;

    [Fact]
    public void EachChangeTakesItsTimeAndEndsInItsLook()
    {
        Takes(0.2f, () => Looks.SelectObject(Tibia), Highlight);
        Takes(0.3f, () => Looks.SuppressObjectSelection(Tibia), Color.Lerp(Color.White, Highlight, 0.5f));
        Takes(0.3f, () => Looks.RestoreObjectSelection(Tibia), Highlight);
        Takes(0.2f, () => Looks.FadeObject(Tibia), Highlight.WithAlpha(0.5f));
        Takes(0.2f, () => Looks.DeselectObject(Tibia), Color.White.WithAlpha(0.5f));
        // Hiding ends at an alpha of 0.3 and not at 0, because the renderer is then switched off.
        // Showing starts from that tint, so half way through its 0.5 seconds the alpha is 0.65.
        Takes(0.2f, () => Looks.HideObject(Tibia), Color.White.WithAlpha(0.3f));
        Assert.False(Drawn.Visible);
        Takes(0.5f, () => Looks.ShowObject(Tibia), Color.White);
        Assert.True(Drawn.Visible);
    }

    [Fact]
    public void AChangeThatIsTakenBackGoesOnFromWhereItStands()
    {
        Looks.HideObject(Tibia);
        Seconds(0.1f);
        var halfWay = Drawn.Tint;
        // Picking ends as soon as hiding begins, while the bone is still partly drawn.
        Assert.Null(Drawn.PickColor);

        var look = Tibia.Get<BodyAppearanceController>()!;
        look.StopAnimating();
        // Longer than the 0.2 seconds that hiding takes, so an animation still running would have
        // moved the tint.
        Seconds(0.3f);
        Assert.Equal((halfWay, false), (Drawn.Tint, look.IsAnimating()));

        Looks.ShowObject(Tibia);
        // Read with no frame in between: showing must start at the tint that stands, without a
        // jump.
        Assert.Equal(halfWay, Drawn.Tint);
        Seconds(0.6f);

        Assert.Equal((true, Color.White), (Drawn.Visible, Drawn.Tint));
        Assert.NotNull(Drawn.PickColor);
    }

    [Fact]
    public void AStructureThatIsSwitchedOffMidWayComesBackInTheLookOfItsState()
    {
        Looks.FadeObject(Tibia);
        Frames(2);
        Tibia.Parent!.SetActive(false);
        Tibia.Parent.SetActive(true);

        // No time passes after the parent is switched on again, so the fade must be complete at
        // once and not resume.
        Assert.Equal(0.5f, Drawn.Tint.A);
    }

    [Fact]
    public void AnyRunOfCommandsSettlesInTheLookOfTheLastState()
    {
        // The fixed seed makes the run repeatable. In each of 60 frames a bone has one chance in
        // six of a command, whose second argument is true one time in four.
        var random = new Random(5);
        Action<SceneObject, bool>[] commands =
            [Looks.SelectObject, Looks.DeselectObject, Looks.SuppressObjectSelection, Looks.RestoreObjectSelection,
             Looks.ShowObject, Looks.FadeObject, Looks.HideObject];
        var bones = LeavesOf(Skeleton);
        for (int frame = 0; frame < 60; frame++, Frames())
        {
            foreach (var bone in bones.Where(_ => random.Next(6) == 0)) commands[random.Next(commands.Length)](bone, random.Next(4) == 0);
        }
        // Outlasts the slowest change, the 0.5 seconds of showing.
        Seconds(0.6f);

        Assert.All(bones.Select(bone => bone.Get<BodyAppearanceController>()!), look =>
            Assert.Equal((look.DetermineTargetColor(), look.IsVisible(), false),
                (look.Renderer.Tint, look.Renderer.Visible, look.IsAnimating())));
    }

    [Fact]
    public void TheHighlightIsPaleUntilTheLastGestureEndsEvenIfInputIsBlockedByThen()
    {
        var look = Tibia.Get<BodyAppearanceController>()!;
        Selecting.selectObject(Tibia);
        Controls.StartRotateEvent();
        Controls.StartPanEvent();
        // The pan is still going on, so the end of the rotation alone must not restore the
        // highlight.
        Controls.EndRotateEvent();
        Assert.Equal(BodyAppearanceColorState.Suppressed, look.colorState);
        Assert.True(Selecting.isSelected(Tibia));

        InputGate.Close(Selecting, "menu");
        Controls.EndPanEvent();

        Assert.Equal(BodyAppearanceColorState.Selected, look.colorState);
    }

    [Fact]
    public void APaintedStructureGetsItsOwnLookBackAndKeepsItsState()
    {
        var own = Drawn.Look;
        Looks.FadeObject(Tibia, force: true);
        (Drawn.Look, Drawn.ShowsMap) = (Look.Plain, true);

        Looks.ResetShader(Tibia);

        Assert.Equal((own, false, 0.5f), (Drawn.Look, Drawn.ShowsMap, Drawn.Tint.A));
    }

    private static void Takes(float seconds, Action change, Color end)
    {
        var start = Drawn.Tint;
        change();
        Seconds(seconds / 2);
        // Half way, the tint must lie midway between start and end, which only an even change
        // meets. The end is compared exactly, after one more frame.
        Assert.Equal(0, Vector4.Distance(Color.Lerp(start, end, 0.5f).Vector, Drawn.Tint.Vector), 0.01f);
        Seconds(seconds / 2);
        Frames();
        Assert.Equal(end, Drawn.Tint);
    }
}
