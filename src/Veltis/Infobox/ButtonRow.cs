namespace Veltis.Infobox;

/// <summary>The words for the box's rows of buttons.</summary>
public static class ButtonRow
{
    public static float Height => InfoBoxRoom.Size(128, 92);

    private static float Inset => InfoBoxRoom.Size(12, 4);

    /// <summary>A row under a hairline.</summary>
    public static UiRect AddButtonRow(this UiComponent section, string colorID)
    {
        var row = section.AddFill("Buttons", colorID).Dock(Align.Top, Height).Row(4, (Inset + 4, 0), Align.Center);
        row.AddFill("Top Line", "line").Floating().Dock(Align.Top, Metrics.Hairline);
        return row.Rect;
    }

    /// <summary>Each takes the width of its words, which differ much between languages, and an equal share of the rest.</summary>
    public static AnimatedButton AddRowTool(this UiRect row, string icon, string textID, Action onClick, ButtonStyle? style = null)
    {
        var button = row.AddToolButton(icon, textID, onClick, style, InfoBoxRoom.Size(TypeScale.Caption, TypeScale.Caption - 2))
            .Tall(Height - 2 * Inset).AtLeast(width: Metrics.Touch);
        button.Element().FlexibleWidth = 1;
        button.Get<LinearGroup>()!.Padding = (Space.XS, 0);
        button.image!.Sized(InfoBoxRoom.Size(Metrics.Icon, 40));
        button.text!.AtLeast(width: 0);
        return button;
    }

    /// <summary>Makes a toggle whose owner says whether it is on: a click alone does not switch it.</summary>
    public static AnimatedButton Reflecting(this AnimatedButton button) => button.Toggling().Set(it => it.waitToGoToDownState = true);

    public static void Reflect(this AnimatedButton button, bool isOn, bool isOffered = true)
    {
        if (!isOffered) button.Disable();
        // A press that is going on shows its own look until it is let go.
        else if (button.IsActive() && button.IsOn() == isOn) return;
        else if (isOn) button.TurnOn();
        else button.TurnOff();
    }
}
