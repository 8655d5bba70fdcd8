namespace Veltis.Timeline;

public sealed partial class guiMenu
{
    /// <summary>The environment variable that holds the address of the program's review page.</summary>
    public const string ReviewPageSetting = "VELTIS_REVIEW_URL";

    /// <summary>The stage and every widget follow the theme. What names no theme changes nothing.</summary>
    public void backgroundButton(string newBGColor)
    {
        if (Theme.All.Contains(newBGColor)) Theme.Current = newBGColor;
    }

    /// <summary>False when no web address is set, or nothing opens it.</summary>
    public bool RateUsButton() => Uri.TryCreate(Environment.GetEnvironmentVariable(ReviewPageSetting), UriKind.Absolute, out var page)
        && page.Scheme is "https" or "http" && Host.Desktop.Open(page);
}
