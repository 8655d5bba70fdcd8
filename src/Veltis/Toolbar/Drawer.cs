namespace Veltis.Toolbar;

/// <summary>
/// What a button brings out, with buttons of its own: a tray, a panel, another set of the bar. The keyboard goes on in it, and at the
/// button once it has closed.
/// </summary>
public sealed class Drawer(Func<bool> isOpen, Func<Selectable, bool> holds)
{
    public Drawer(Func<bool> isOpen, UiComponent card) : this(isOpen, control => control.Object.IsWithin(card.Object)) { }

    public bool IsOpen { get; private set; }

    /// <summary>Up and Down go through it, and leave the body alone.</summary>
    public bool IsList { get; init; }

    /// <summary>What they do in a list that rolls under the ring: on by so many rows. Null where the ring moves.</summary>
    public Action<int>? Roll { get; init; }

    /// <summary>Null when it came by itself.</summary>
    internal Selectable? Opener { get; set; }

    public bool Holds(Selectable control) => holds(control);

    /// <summary>True when it has opened or closed.</summary>
    internal bool HasChanged() => IsOpen != (IsOpen = isOpen());
}
