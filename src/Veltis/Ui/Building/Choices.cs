namespace Veltis.Ui;

/// <summary>The words for controls that hold a value. The listener hears every change but those set without notice.</summary>
public static class Choices
{
    private const float Mark = 44, Knob = 42, Track = 8;

    /// <summary>A line with its words at the left and a switch at the right; the whole line takes the click.</summary>
    public static Toggle AddSwitch(this UiComponent parent, string textID, Action<bool>? onChange = null)
    {
        var toggle = parent.AddToggleRow(textID, onChange);
        toggle.AddText(textID).Filling();
        var track = toggle.AddFill("Track", "outline").Sized(88, 52).Rounded(Corners.Full);
        var knob = track.AddFill("Knob", "on_fill").Sized(52).Rounded(Corners.Full).Set(it => it.Inset = 5);
        var slide = new Tween(toggle, () => knob.Rect.X, x => knob.Rect.X = x);
        return toggle.Shown(on =>
        {
            track.colorID = on ? "accent_fill" : "outline";
            if (toggle.HasBegun) slide.To(on ? 18 : -18, Metrics.QuickSeconds);
            else slide.Jump(on ? 18 : -18);
        });
    }

    public static Toggle AddCheckbox(this UiComponent parent, string textID, Action<bool>? onChange = null)
    {
        var toggle = parent.AddToggleRow(textID, onChange);
        var box = toggle.AddFill("Box", "clear").Sized(Mark).Rounded(Metrics.SmallRadius);
        toggle.Check = box.AddIcon("check", "on_fill", Metrics.SmallIcon);
        toggle.AddText(textID).Filling();
        return toggle.Shown(on => box.Outlined(on ? "accent_fill" : "outline", 3).colorID = on ? "accent_fill" : "clear");
    }

    /// <summary>One of several: the options below one parent share a group.</summary>
    public static Toggle AddOption(this UiComponent parent, string textID, Action<bool>? onChange = null)
    {
        var toggle = parent.AddToggleRow(textID, onChange);
        toggle.Group = parent.Object.GetOrAdd<ToggleGroup>();
        // Screens lock the chosen option against a second click; it must not look unavailable for that.
        toggle.FadesWhenDisabled = false;
        var ring = toggle.AddFill("Ring", "clear").Sized(Mark).Rounded(Corners.Full);
        toggle.AddText(textID).Filling();
        return toggle.Shown(on => ring.Outlined(on ? "accent_fill" : "outline", on ? 13 : 3));
    }

    /// <summary>From 0 to 1 until told otherwise.</summary>
    public static Slider AddSlider(this UiComponent parent, string name, Action<float>? onChange = null, bool vertical = false)
    {
        var slider = parent.AddChild<ThemedSlider>(name).Blocking();
        int along = vertical ? 1 : 0;
        _ = vertical ? slider.Wide(Metrics.Touch).GrowTall() : slider.Tall(Metrics.Touch).GrowWide();
        var track = slider.AddFill("Track", "line").Rounded(Corners.Full).Span(along, 0, 1);
        track.Rect.SizeDelta = vertical ? new(Track, -Knob) : new(-Knob, Track);
        var fill = track.AddFill("Fill", "accent_fill").Stretch().Rounded(Corners.Full);
        var handle = track.AddFill("Handle", "on_fill").Sized(Knob).Rounded(Corners.Full).Outlined("accent_fill", 4).Raised(3);
        (slider.Vertical, slider.Fill, slider.Handle, slider.Target) = (vertical, fill.Rect, handle.Rect, handle);
        slider.Tints = StateTints.None;
        if (onChange != null) slider.ValueChanged.Add(onChange);
        return slider;
    }

    /// <summary>A text field of one line. Its frame is the child "Border", which takes the accent while the field has the focus.</summary>
    public static InputField AddField(this UiComponent parent, string name, string? placeholderTextID = null, string? icon = null)
    {
        var field = parent.AddInputField<PemrodTextCS>(name, TypeScale.Body).Tall(Metrics.Touch).GrowWide();
        field.Padding = new(icon == null ? Space.M : Space.M + Metrics.SmallIcon + Space.S, Space.S, Space.M, Space.S);
        ((PemrodTextCS)field.TextLabel.Localized(null)).colorID = "ink";
        ((PemrodTextCS)field.Placeholder.Localized(placeholderTextID)).colorID = "ink_soft";
        var border = field.AddFill("Border", "panel").Stretch().Rounded(Metrics.Radius).Outlined("outline");
        border.Object.SiblingIndex = 0;
        if (icon != null) field.AddIcon(icon, "ink_soft", Metrics.SmallIcon).At(Align.Left, Space.M);
        field.FadesWhenDisabled = true;
        field.FocusChanged.Add(focused => border.Outlined(focused ? "accent" : "outline", focused ? 4 : Metrics.Hairline));
        return field;
    }

    private static Toggle AddToggleRow(this UiComponent parent, string name, Action<bool>? onChange)
    {
        var ground = parent.AddBox(name, Color.Clear).Rounded(Metrics.Radius).AsListRow();
        var toggle = ground.Object.Add(new Toggle { Target = ground, FadesWhenDisabled = true });
        if (onChange != null) toggle.ValueChanged.Add(onChange);
        return toggle;
    }

    private static Toggle Shown(this Toggle toggle, Action<bool> show)
    {
        show(toggle.IsOn);
        toggle.LookChanged.Add(show);
        return toggle;
    }
}
