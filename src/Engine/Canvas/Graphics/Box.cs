namespace Engine.Canvas;

/// <summary>A soft shadow below a box; <paramref name="Drop"/> moves it down.</summary>
public readonly record struct BoxShadow(Color Color, float Blur, float Drop = 0);

/// <summary>
/// A filled rectangle with round corners, border, shadow and gradient. Nothing is painted for it, so it may change every frame.
/// </summary>
public class Box : Graphic
{
    public Corners Radius { get; set => SetLook(ref field, value); }

    /// <summary>Draws the shape smaller than the rectangle by the same number of pixels on every side: for a knob in its track.</summary>
    public float Inset { get; set => SetLook(ref field, value); }

    /// <summary>The border lies inside the rectangle.</summary>
    public float BorderWidth { get; set => SetLook(ref field, value); }
    public Color BorderColor { get; set => SetLook(ref field, value); }
    public BoxShadow Shadow { get; set => SetLook(ref field, value); }

    /// <summary>When set, the fill runs from <see cref="Graphic.Color"/> at the top (or left) to this colour at the other end.</summary>
    public Color? GradientEnd { get; set => SetLook(ref field, value); }
    public bool GradientAcross { get; set => SetLook(ref field, value); }

    /// <summary>A film over the fill, which shows the pointer even on a transparent box.</summary>
    public Color Wash { get; set => SetLook(ref field, value); }

    internal override void Emit(in Placement at, List<Quad> quads)
    {
        var quad = Shape(at, Areas.OfSize(at.Size));
        EmitShadow(at, quad, quads);
        quad.Fill = Washed(ShownColor, at.Alpha);
        quad.FillEnd = GradientEnd is { } end ? Washed(end.Vector * Tint.Vector, at.Alpha) : quad.Fill;
        quad.GradientAcross = GradientAcross;
        quad.AddTo(quads);
    }

    /// <summary>The outline of a part of the rectangle, with the border and no fill.</summary>
    private protected Quad Shape(in Placement at, Rect part)
    {
        var quad = Quad.Covering(at, part, freeStanding: Radius != default);
        float inset = MathF.Round(Inset * at.Scale);
        (quad.ToScreen, quad.Size) = (Matrix3x2.CreateTranslation(inset, inset) * quad.ToScreen, quad.Size - new Vector2(2 * inset));
        quad.Radii = Radius.InPixels(at.Scale, quad.Size);
        if (BorderWidth <= 0) return quad;
        quad.BorderWidth = Math.Max(1, MathF.Round(BorderWidth * at.Scale));
        quad.Border = Quad.Premultiplied(BorderColor.Vector, at.Alpha);
        return quad;
    }

    private protected void EmitShadow(in Placement at, Quad shape, List<Quad> quads)
    {
        if (Shadow.Blur <= 0) return;
        shape.Fill = shape.FillEnd = Quad.Premultiplied(Shadow.Color.Vector, at.Alpha * Alpha);
        (shape.Blur, shape.Drop, shape.Border) = (Shadow.Blur * at.Scale, Shadow.Drop * at.Scale, default);
        shape.AddTo(quads);
    }

    private Vector4 Washed(Vector4 color, float alpha) =>
        Quad.Premultiplied(Wash.Vector, alpha) + Quad.Premultiplied(color, alpha) * (1 - Wash.A);
}
