/*
 * Reads the view files block by block, plays the matching view in one or both sexes and judges
 * what is then on screen. FaultOf returns the first fault it finds as text, or null, and the test
 * gathers these so that one run reports them together. The checks read the live camera and
 * selection, so they only mean something after the view has played.
 */
using Authoring.Texts;

namespace Tests.Timeline;

/// <summary>Plays every view of content/views as a user opens it, and looks whether its subject can be seen.</summary>
public class AuthoredViewTests : ProgramTest
{
    /// <summary>Of the subject's outline. Ribs over the kidneys, or muscles over a nerve's course, may take the rest.</summary>
    private const float LeastUncovered = 0.4f;

    /// <summary>Of the screen's height.</summary>
    private const float LeastSize = 0.25f;

    private static readonly string Folder = Path.Combine(ProjectRoot, "content/views");

    public AuthoredViewTests() => Until(() => ViewLoader.Required.doneLoading);

    [Fact]
    public void WhatAViewSelectsOrFramesCanBeSeenInEachSex()
    {
        Assert.All(ViewLoader.Required.viewList, list => Assert.True(list.Value.Count >= 2, $"{list.Key} is nearly empty."));

        var faults = new List<string>();
        foreach (Block block in Block.Read(Directory.GetFiles(Folder, "*.txt").Order()))
        {
            // The prefixed ID is tried first, then the bare key; if neither exists the indexer
            // throws and ends the test.
            QuickviewObject view = ViewLoader.Required.viewsByID.GetValueOrDefault("view_" + block.Key)
                ?? ViewLoader.Required.viewsByID[block.Key];
            // A block that names neither a sex nor a scene is played in both sexes, any other
            // once, from the sex in force at that moment.
            string[] sexes = block["sex"] + block["scene"] == "" ? [GenderController.Male, GenderController.Female] : [Gender.getGender()];
            foreach (string sex in sexes)
            {
                Gender.setGender(sex, skipGenderTimelineSwitch: true);
                guiMenu.Required.DoQuickviewStuff(view.System, view);
                Seconds(1.5f);
                if (FaultOf(block) is { } fault) faults.Add($"{block.Key} ({Gender.getGender()}): {fault}");
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    private static string? FaultOf(Block block)
    {
        // With "select" lines the program's own selection is judged, not the text of the lines.
        var subject = block.Lines("select").Any() ? AuthoredSubject.Selected() : AuthoredSubject.FramedBy(block);
        if (ExtraScenes.Required.Current != block["scene"] || !subject.IsThere) return "its subject is not there";

        Rect outline = subject.Outline;
        if (outline.Min.X < 0 || outline.Min.Y < 0 || outline.Max.X > Screen.Width || outline.Max.Y > Screen.Height)
            return "it reaches beyond the screen";
        // The longer side decides, so a long thin nerve can pass: on a screen 1000 pixels high,
        // 300 by 20 is enough.
        if (MathF.Max(outline.Size.X, outline.Size.Y) < Screen.Height * LeastSize) return "it is too small";
        return subject.Uncovered is var uncovered and < LeastUncovered ? $"only {uncovered:P0} of it is uncovered" : null;
    }
}
