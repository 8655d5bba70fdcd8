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
        var resting = Camera.LensShift;

        foreach (string name in (string[])["femur", "mandible", "clavicle"])
        {
            string id = AnatomySearch.Instance.PerformSearch(name, null, out _)[0].id;
            AnatomySearchElement.GoToFunctionality(id, "", "");
            Seconds(1.2f);

            Rect shown = Outline(Structure(id));
            Assert.False(shown.Overlaps(InfoBox.Required.Rect.ScreenArea), name);
            Assert.False(shown.Grown(-1).Overlaps(ToolBar.Current.rect.ScreenArea), name);
            Assert.True(Screen.SafeArea.Contains(shown.Min) && Screen.SafeArea.Contains(shown.Max), name);
            Assert.True(Math.Max(shown.Width, shown.Height) > Math.Min(width, height) / 3, name);
        }

        Selecting.deselectAll();
        Seconds(0.6f);
        Assert.Equal(resting, Camera.LensShift);
    }

    [Fact]
    public void ALongAlertLeavesTheBarFree()
    {
        Screen.Set(768, 1024);
        Start();

        SlidingAlertManager.Required.FavoriteSavedAlert(string.Concat(Enumerable.Repeat("long ", 40)));
        Seconds(0.5f);

        Assert.False(SlidingAlertManager.Required.currentAlert!.Rect.ScreenArea.Grown(-1).Overlaps(ToolBar.Current.rect.ScreenArea));
    }
}
