/*
 * Checks that the picture makes way for the boxes laid over it: a structure that was searched for
 * must lie clear of the info box and the bar. The camera does this with its lens shift and zoom,
 * which the tests read once the movement has had time to end. The program is not started by the
 * constructor, because each test first sets the size of the screen.
 */
namespace Tests.Search;

public class SearchFramingTests() : ProgramTest(start: false)
{
    private static Camera Camera => ObjectInspectionCamera.Required.MainCamera;

    [Theory]
    [InlineData(390, 844, UniversalAppMaster.Phone)]
    [InlineData(844, 390, UniversalAppMaster.Phone)]
    [InlineData(768, 1024, UniversalAppMaster.Tablet)]
    [InlineData(900, 720, UniversalAppMaster.Tablet)]
    public void WhatIsFoundIsShownWholeAndClearOfTheInfoBox(int width, int height, string device)
    {
        Screen.Set(width, height);
        Host.Options = Host.Options with { Device = device };
        Start();
        // The shift with nothing selected, to which the camera must return at the end.
        var resting = Camera.LensShift;

        foreach (string name in (string[])["femur", "mandible", "clavicle"])
        {
            string id = AnatomySearch.Instance.PerformSearch(name, null, out _)[0].id;
            AnatomySearchElement.GoToFunctionality(id, "", "");
            Seconds(1.2f);

            Rect shown = Outline(Structure(id));
            Assert.False(shown.Overlaps(InfoBox.Required.Rect.ScreenArea), name);
            // The outline is shrunk by one on each side, so that merely touching the bar does not
            // count as overlapping.
            Assert.False(shown.Grown(-1).Overlaps(ToolBar.Current.rect.ScreenArea), name);
            Assert.True(Screen.SafeArea.Contains(shown.Min) && Screen.SafeArea.Contains(shown.Max), name);
            // Keeps the picture from making way by becoming tiny: on 390 by 844 the longer side
            // must exceed 130.
            Assert.True(Math.Max(shown.Width, shown.Height) > Math.Min(width, height) / 3, name);
        }

        Selecting.deselectAll();
        Seconds(0.6f);
        Assert.Equal(resting, Camera.LensShift);
    }

    /// <summary>On the table the box stands in the picture's middle third.</summary>
    [Theory, InlineData("view_cadaver_face_up"), InlineData("view_skeleton")]
    public void UndoAndRedoAlsoMoveThePictureThatMadeWay(string view)
    {
        Screen.Set(1280, 800);
        Start();
        void Rest() => Seconds(2);
        guiMenu.Required.OpenQuickview(view);
        Rest();
        (Vector2, float) Lens() => (Camera.LensShift, Camera.LensZoom);
        AnatomySearchElement.GoToFunctionality(AnatomySearch.Instance.PerformSearch("clavicle", null, out _)[0].id, "", "");
        Rest();
        var (history, found) = (HistoryManager.Required, Lens());
        history.Undo();
        Rest();
        history.Redo();
        Rest();
        // Undo followed by redo must restore shift and zoom exactly, not only the selection.
        Assert.Equal(found, Lens());
        history.Refresh();
        Rest();
        var opened = Lens();

        guiMenu.Required.OpenQuickview(view);
        Rest();
        // Refreshing has to lead to the same lens as opening the view anew, with nothing left over
        // from the structure found.
        Assert.Equal(Lens(), opened);
    }

    [Fact]
    public void ALongAlertLeavesTheBarFree()
    {
        Screen.Set(768, 1024);
        Start();

        // Forty times five characters make a text of 200, far longer than a line.
        SlidingAlertManager.Required.FavoriteSavedAlert(string.Concat(Enumerable.Repeat("long ", 40)));
        Seconds(0.5f);

        Assert.False(SlidingAlertManager.Required.currentAlert!.Rect.ScreenArea.Grown(-1).Overlaps(ToolBar.Current.rect.ScreenArea));
    }
}
