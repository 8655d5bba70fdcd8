namespace Veltis.Ui;

/// <summary>What one sliding alert says and does.</summary>
/// <param name="Message">Markup: names from outside must be escaped.</param>
public sealed record Alert(string Message, string ColorID, string? Icon = null)
{
    /// <summary>Seconds between its two slides; with 0 it stays until it is closed.</summary>
    public float OnScreenTime { get; init; } = 4;

    public int FontSize { get; init; } = TypeScale.Body;

    /// <summary>Runs when the alert is tapped.</summary>
    public Action? Action { get; init; }

    /// <summary>Says what the action does, on what looks like a button.</summary>
    public string? Offer { get; init; }

    public bool IgnoresTaps { get; init; }

    /// <summary>Closes it without running its action.</summary>
    public bool HasCloseButton { get; init; }

    public string ID { get; init; } = "";

    /// <summary>Stands directly on the tool bar of an upright phone.</summary>
    public bool HugsPhoneBar { get; init; }
}
