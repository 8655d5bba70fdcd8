/*
 * Turns short view texts into scripts with Read, runs them with Play, and checks what is visible,
 * faded or selected and where the camera stands. Faulty texts must already throw in Read, before
 * anything is played.
 */
using Authoring;
using Authoring.Texts;
using Authoring.Views;
using Tests.Body;

namespace Tests.Authoring;

/// <summary>Views as an author writes them, played by the real program on the real body.</summary>
public class ViewTests : ProgramTest
{
    /// <summary>
    /// Fading or selecting also shows a structure, as the third case has no "show:". In the last
    /// case the male femur is named and its female twin appears.
    /// </summary>
    [Theory]
    [InlineData("show: Tibia (leg), L; Fibula*g), L", TibiaLeft + " " + FibulaLeft, "", "")]
    [InlineData("show: Tibia (leg); Fibula (leg), L\nhide: Tibia (leg), L\nfade: " + FibulaLeft,
        TibiaRight + " " + FibulaLeft, FibulaLeft, "")]
    [InlineData("fade: Tibia (leg)\nselect: " + TibiaLeft, TibiaLeft + " " + TibiaRight, TibiaRight, TibiaLeft)]
    [InlineData("show: " + FemurMale, FemurFemale, "", "")]
    public void ItShowsFadesAndSelectsJustWhatItNames(string lines, string shown, string faded, string selected)
    {
        Play(Read(lines).Script());

        // Leaves of the other sex are left out, so the lists cover only the body on display.
        SceneObject[] present = [.. Leaves.Where(leaf => !BodyState.IsOfOtherSex(leaf))];
        Assert.Equal(shown.Split(' ').Order(), Ids(present.Where(Looks.IsVisible)).Order());
        Assert.Equal(faded, string.Concat(Ids(present.Where(Looks.IsFaded))));
        Assert.Equal(selected, string.Concat(Ids(present.Where(Looks.IsSelected))));
    }

    /// <summary>
    /// The numbers point from the body to the camera, with the front at -Z. For -135,30 the height
    /// is sin 30° = 0.5 and the two others are cos 30° × 0.707 ≈ 0.612 in size.
    /// </summary>
    [Theory]
    [InlineData("from: front", 0, 0, -1)]
    [InlineData("from: left", 1, 0, 0)]
    [InlineData("from: -135,30", -0.612f, 0.5f, 0.612f)]
    [InlineData("from: top\ntable: face up", 0, 0, -1)]
    [InlineData("from: top\ntable: face down", 0, 0, 1)]
    public void WhatItFramesFillsThePictureFromTheSideThatItNames(string lines, float x, float y, float z)
    {
        Play(Read($"show: Skeletal System\nframe: Skull\n{lines}").Script());

        Camera camera = ObjectInspectionCamera.Required.MainCamera;
        // The box around the skull's vertices on the screen. The whole skeleton is shown, so a
        // camera framing all of it would leave the skull too small.
        Bounds seen = LeavesOf("400000").SelectMany(leaf => leaf.Get<Renderer>()!.Mesh!.Vertices.ToArray())
            .Aggregate(Bounds.Empty, (box, vertex) => box.Including(camera.WorldToScreen(vertex.Position)));
        Assert.InRange(Vector3.Distance(-camera.Object.Forward, new Vector3(x, y, z)), 0, 0.06f);
        Assert.InRange(seen.Size.Y / Screen.Height, 0.7f, 0.83f);
        Assert.InRange(Vector2.Distance(seen.Center.AsVector2(), Screen.Size / 2), 0, 40);
    }

    [Theory]
    [InlineData("show: Skull; Wishbone", "view.txt:2: \"show:\" names \"Wishbone\"")]
    [InlineData("show: Left kidny", "view.txt:2: \"show:\" names \"Left kidny\", and nothing is called so. The nearest are: Kidney")]
    [InlineData("sex: male\nshow: Uterus", "view.txt:3: \"show:\" names \"Uterus\", and nothing male")]
    [InlineData("show: Skull\nhide: Axial skeleton", "view.txt:1: [view v] shows nothing")]
    [InlineData("show: Skull\nfrom: above", "view.txt:3: \"from:\" must be")]
    [InlineData("scene: ../body", "view.txt:2: \"scene:\" names no folder")]
    public void AFaultNamesItsLine(string lines, string message) =>
        Assert.StartsWith(message, Assert.Throws<FormatException>(() => Read(lines)).Message);

    private static StagedView Read(string lines) =>
        new ViewReader(FinishedBody.Build).Read(Block.Parse("[view v]\n" + lines, "view.txt").Single());

    private static void Play(string script)
    {
        Assert.True(ViewLoader.Required.executeView(new QuickviewObject(script, "v", "View")));
        // Lets time pass so that the checks see the view after its start.
        Seconds(1.5f);
    }
}
