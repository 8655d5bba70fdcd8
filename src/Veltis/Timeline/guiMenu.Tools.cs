namespace Veltis.Timeline;

public sealed partial class guiMenu
{
    /// <summary>The stage and every widget follow the theme. What names no theme changes nothing.</summary>
    public void backgroundButton(string newBGColor)
    {
        if (Theme.All.Contains(newBGColor)) Theme.Current = newBGColor;
    }

    /// <summary>False when no web address is set, or nothing opens it.</summary>
    public bool RateUsButton() => DialogManager.OpenAppStoreReviewPage();
}
