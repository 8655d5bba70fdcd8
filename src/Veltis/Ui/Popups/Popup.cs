namespace Veltis.Ui;

/// <summary>All that tells one popup from another; <see cref="PopupWindow.Open"/> makes a window of it.</summary>
public sealed record Popup(PopupID ID, string TitleTextID)
{
    /// <summary>The id of its entry on the back-button stack, if it has one.</summary>
    public string? BackStackID { get; init; }

    public string? BodyTextID { get; init; }

    /// <summary>Adds the elements below the body text.</summary>
    public Action<PopupCard>? Elements { get; init; }

    /// <summary>From left to right.</summary>
    public IReadOnlyList<PopupAnswer> Buttons { get; init; } = [];

    public PopupAnswer? UpperButton { get; init; }

    /// <summary>What a tap beside the card does; null when it does nothing.</summary>
    public PopupAnswer? Backdrop { get; init; } = PopupAnswer.Dismiss;

    public string BackdropColorID { get; init; } = "popup_fade_bg";

    /// <summary>What the back button does; when not set, the same as a tap beside the card.</summary>
    public PopupAnswer? Back { get; init; }

    /// <summary>Stands there at once, without sliding in.</summary>
    public bool InPlace { get; init; }

    public int Layer { get; init; } = UiLayers.Popups;
}

public enum PopupEnding { SlidesOut, Vanishes, LeftToAction }

/// <summary>One way of answering a popup: its action runs, the popup ends, and the report goes out.</summary>
/// <param name="TextID">The words on its button.</param>
/// <param name="Report">What the usage statistics learn of it: never anything that the user typed.</param>
public sealed record PopupAnswer(string TextID, Action<PopupWindow>? Action = null, EventHit? Report = null)
{
    public static readonly PopupAnswer Dismiss = new("cancel");

    /// <summary>Stands on the button in place of a UI text.</summary>
    public string? Words { get; init; }

    public bool Highlighted { get; init; }
    public PopupEnding Ending { get; init; }
}

/// <summary>The option that was chosen, such as "yes" or "save", and the text that was typed.</summary>
public sealed record PopupOptionSelected(string id = "", string inputFieldValue = "");
