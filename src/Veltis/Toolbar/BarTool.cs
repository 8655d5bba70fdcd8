namespace Veltis.Toolbar;

/// <summary>
/// What a feature hands to a bar. The bar asks its questions in every frame and shows the answers, so nobody switches a button by hand.
/// </summary>
/// <param name="TextID">The caption, and the name of the button's object.</param>
public sealed record BarTool(string TextID, string Icon, Action Press)
{
    /// <summary>No leaves the button out.</summary>
    public Func<bool> IsOffered { get; init; } = () => true;

    /// <summary>No greys it.</summary>
    public Func<bool> IsUsable { get; init; } = () => true;

    /// <summary>Makes it a toggle.</summary>
    public Func<bool>? IsOn { get; init; }

    /// <summary>For a toggle that is on while its panel is folded away.</summary>
    public Func<bool>? Pulses { get; init; }

    /// <summary>For a button whose icon changes.</summary>
    public Func<string>? IconNow { get; init; }
}

/// <summary>Keeps a button in step with its tool.</summary>
internal sealed class BarButton(BarTool tool, AnimatedButton button)
{
    private string icon = tool.Icon;

    public BarTool Tool => tool;
    public AnimatedButton Button => button;

    public void Follow()
    {
        bool atOnce = !button.HasBegun || !button.IsRunning;
        if (tool.IconNow?.Invoke() is { } now && now != icon) button.ShowIcon(icon = now);
        if (!tool.IsUsable())
        {
            if (button.IsActive()) button.Disable(atOnce);
            return;
        }

        // Under the finger it shows the press.
        if (button.IsPressed()) return;
        bool on = tool.IsOn?.Invoke() ?? false, pulses = tool.Pulses?.Invoke() ?? false;
        if (pulses != button.pulsesWhileOn)
        {
            button.pulsesWhileOn = pulses;
            // The colour that it pulses to is made for the words of a filled button.
            button.Styled(pulses ? ButtonStyle.Secondary : ButtonStyle.Quiet);
        }
        if (on && !button.IsOn()) button.TurnOn(atOnce);
        else if (!on && button.CurrentState is not AnimatedUpNormalState) button.TurnOff(atOnce);
    }
}
