/*
 * Checks the lab mode, in which the body lies on a table face up or face down. A script that turns
 * the rig switches the mode on, and the Prone and Supine buttons then flip the body. The tests let
 * a flip run, press into it, open other views during it or go through isolation and back.
 * AssertLies then compares what the lab says with where table and body really are.
 */
using Tests.Timeline;

namespace Tests.Modes;

public class LabTableTests : TimelineTest
{
    /// <summary>
    /// The two turns also differ in how the command is written, rotate and r, and both must work.
    /// </summary>
    private const string FaceUp = "{0||rotate|0|90|268}", FaceDown = "{0||r|0|270|272}", Bones = "{0||e|~000755}";

    private static GrossAnatomyLabManager Lab => GrossAnatomyLabManager.Required;
    private static TableObject Table => TableObject.Required;

    [Theory]
    [InlineData(FaceUp, true)]
    [InlineData(FaceDown, false)]
    public void AScriptThatTurnsTheRigLaysTheBodyDown(string turn, bool faceUp)
    {
        Open(Front + turn + Bones);
        Seconds(1);

        AssertLies(faceUp);
        Assert.Equal((faceUp, !faceUp),
            (GrossAnatomyLabControl.Required.supineButton.IsOn(), GrossAnatomyLabControl.Required.proneButton.IsOn()));
    }

    [Fact]
    public void TheFlipTakesTwoSecondsHeedsNoPressAndOutlastsAnUndo()
    {
        var hits = new List<string>();
        Open(Front + FaceUp + Bones);
        Seconds(1);
        // Gives the undo at the end a step to take back.
        Tap(TibiaLeft);
        Seconds(1);
        AnalyticsClient.Logged.Add(Lab, hit => hits.Add(hit.ToString()));

        Click("Prone");
        Seconds(0.7f);
        // The lab already tells the new side while the flip is still under way.
        Assert.Equal((false, 0f, true), (Lab.isFaceUp(), Table.table.LocalPosition.Y, Table.IsFlipping()));
        // Pressed during the flip, so it must do nothing and log nothing. With 0.7 + 1.5 seconds
        // the first flip is then past its end.
        Click("Supine");
        Seconds(1.5f);
        AssertLies(faceUp: false);
        Assert.Equal(["Gross Anatomy Lab Controls | Prone |"], hits);

        Press(Key.Z);
        Seconds(1);
        AssertLies(faceUp: false);
    }

    [Fact]
    public void TheTableOutlastsAnIsolationWithADetailViewInIt()
    {
        const string Biceps = "400863";
        guiMenu.Required.OpenQuickview("view_cadaver_face_up");
        Seconds(2);
        Visibility.showObjectByID(Biceps);
        Selecting.selectObjectByID(Biceps);
        // Taken after the biceps is shown, so the comparison at the end also proves that it stays
        // visible.
        string[] before = Visible;
        IsolateStructureManager.ActivateIsolateMode();
        Seconds(1);
        MuscleDetailsManager.EnterMuscleView("attachments", Biceps, inGALView: true, fromMuscleActions: false);
        Seconds(2);
        // Leaves the detail view only. Isolation must still be on after this and is ended
        // separately.
        MuscleDetailsManager.Required.Leave(replay: true);
        Seconds(2);
        AssertLies(faceUp: true);
        Assert.True(IsolateStructureManager.IsIsolateModeOn());

        IsolateStructureManager.DeactivateIsolateMode(resetHistory: true);
        Seconds(2);
        AssertLies(faceUp: true);
        Assert.Equal(before, Visible);
    }

    [Theory]
    [InlineData(0.2f)]
    [InlineData(1)]
    public void OtherContentStandsUprightEvenWhenItOpensDuringAFlip(float after)
    {
        Open(Front + FaceUp + Bones);
        Seconds(1);
        Click("Prone");
        // Both times fall within the two seconds that a flip takes.
        Seconds(after);

        guiMenu.Required.DoQuickviewStuff("skeletal", new(Front + Bones, "upright", "Upright"));
        // Longer than the rest of the flip, so one that went on would show in the rotation.
        Seconds(2.5f);

        Assert.Equal((false, false, Vector3.Zero), (Lab.IsModeOn(), Table.Object.ActiveSelf, Orbit.GetParentRotation()));
        Assert.Equal(0, GrossAnatomyLabControl.Required.GetDesiredHeight());
    }

    private static void AssertLies(bool faceUp)
    {
        Assert.True(Lab.IsModeOn() && Table.Object.ActiveSelf && !Table.IsFlipping());
        Assert.Equal(faceUp, Lab.isFaceUp());

        // As the camera has it, the table's top looks up and lies below the body's middle.
        var rig = Orbit.Object.Parent!;
        Assert.True(rig.ToLocalPoint(Table.table.Position).Y < -0.4f);
        // Looks at the body itself, not at the lab's word for it: the structure's middle is above
        // the rig's origin when the body lies face up, and not above it when face down.
        Assert.Equal(faceUp, rig.ToLocalPoint(VisibilityFunctions.BoundsOf(Structure("001161")).Center).Y > 0);
    }
}
