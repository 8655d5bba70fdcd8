namespace Engine.Canvas;

/// <summary>Something that is drawn in a rectangle and can be hit by the pointer.</summary>
public abstract class Graphic : UiComponent
{
    public Color Color { get; set => SetLook(ref field, value); } = Color.White;

    /// <summary>Multiplies <see cref="Color"/>; a control shows its state with it.</summary>
    public Color Tint { get; set => SetLook(ref field, value); } = Color.White;

    /// <summary>Whether the pointer stops here. A fully transparent graphic still blocks.</summary>
    public bool BlocksPointer { get; set => SetLook(ref field, value); } = true;

    /// <summary>False for a sheet that only shields the UI behind it: on it the pointer counts as being on the 3D view.</summary>
    public bool CountsAsUi { get; set; } = true;

    /// <summary>Widens the pointer area beyond the rectangle, so that a small mark can be hit with a finger.</summary>
    public float HitMargin { get; set; }

    public float Alpha { get => Color.A; set => Color = Color with { A = value }; }

    private protected Vector4 ShownColor => Color.Vector * Tint.Vector;

    /// <summary>Adds the quads that show this graphic. It is also asked when it lies outside the clip.</summary>
    internal abstract void Emit(in Placement at, List<Quad> quads);
}
