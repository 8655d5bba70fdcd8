namespace Veltis.Ui;

/// <summary>The colour ids of one element of a button. An empty <paramref name="Disabled"/> is the off colour, faded.</summary>
public readonly record struct StateColors(string Off, string OffPressed, string On, string OnPressed, string Disabled = "")
{
    public static StateColors Same(string id, string disabled = "") => new(id, id, id, id, disabled);
}

/// <summary>The colours of a button's ground and of the icon and words on it.</summary>
public sealed record ButtonStyle(StateColors Ground, StateColors Content)
{
    /// <summary>The one action that a screen leads to.</summary>
    public static readonly ButtonStyle Primary = Filled("accent_fill", "accent_pressed");

    /// <summary>An action that destroys something.</summary>
    public static readonly ButtonStyle Danger = Filled("bad_fill", "bad_pressed");

    /// <summary>Any other action; filled with the accent while on.</summary>
    public static readonly ButtonStyle Secondary = new(
        new("raised", "raised_pressed", "accent_fill", "accent_pressed", "raised"),
        new("ink", "ink", "on_fill", "on_fill", "ink_disabled"));

    /// <summary>For bars and lists: no ground until it is pressed or on.</summary>
    public static readonly ButtonStyle Quiet = new(
        new("clear", "raised_pressed", "accent_soft", "accent_soft"), new("ink", "ink", "accent", "accent", "ink_disabled"));

    /// <summary>Words in the accent colour.</summary>
    public static readonly ButtonStyle Link = Quiet with { Content = StateColors.Same("accent", "ink_disabled") };

    /// <summary>On a ground that is filled with a colour, or over a picture.</summary>
    public static readonly ButtonStyle OnFill = new(new("clear", "scrim", "scrim", "scrim"), StateColors.Same("on_fill"));

    private static ButtonStyle Filled(string ground, string pressed) =>
        new(new(ground, pressed, ground, pressed, "raised"), StateColors.Same("on_fill", "ink_disabled"));
}
