namespace Film.Painting;

/// <summary>All that the drawings paint with, so that they have one look: one light, one line, one arrow.</summary>
internal sealed class Brush(SKCanvas canvas)
{
    public static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear), Smaller = new(SKFilterMode.Linear, SKMipmapMode.Linear);
    public static readonly Vector3 Accent = Tissue.Rgb(0x0B7484), White = Vector3.One;

    private const float Unseen = 0.004f;

    private static readonly Vector3 Dusk = Tissue.Rgb(0x3A1820);

    /// <summary>A shaded body with an edge rounded over <paramref name="depth"/> pixels; a hollow when that is below 0.</summary>
    public void Fill(Vector2[] outline, Tissue tissue, float depth, float alpha = 1, float shadow = 0) =>
        Fill([outline], tissue, depth, alpha, shadow);

    /// <summary>The outlines melt into one body.</summary>
    public void Fill(IEnumerable<Vector2[]> outlines, Tissue tissue, float depth, float alpha = 1, float shadow = 0)
    {
        if (alpha < Unseen) return;
        using var path = PathOf(outlines, closed: true);
        using var shader = Shading.Shader(canvas, path, tissue, depth);
        if (shader == null) return;
        if (shadow > 0) Placed(At(0.35f, 0.6f) * shadow, 1, 0, () => Wash(path, Dusk, 0.3f * alpha, 0.7f * shadow));

        // Under the body, so that only the outer edge of outlines that overlap is seen.
        using var edge = Pen(tissue.Shade * 0.85f, 0.55f * alpha * alpha * alpha, 2);
        canvas.DrawPath(path, edge);
        using var paint = Paint(White, alpha);
        paint.Shader = shader;
        canvas.DrawPath(path, paint);
    }

    /// <summary>A round cord, vessel or fibre.</summary>
    public void Cord(Vector2[] line, Tissue tissue, float radius, float? endRadius = null, float alpha = 1, float shadow = 0) =>
        Fill(line.Thick(radius, endRadius), tissue, Max(radius, endRadius ?? 0), alpha, shadow);

    /// <summary>The open end of a tube that has been cut off.</summary>
    public void Mouth(Course tube, float radius, Tissue tissue)
    {
        Fill(Oval(tube[1], radius, 0.42f * radius, tube.Heading(1) + PI / 2), tissue.Paler(0.35f).Smooth, 2);
        Fill(Oval(tube[1], radius - 4, 0.42f * radius - 3, tube.Heading(1) + PI / 2), tissue.Darker(0.5f).Smooth, -0.4f * radius);
    }

    /// <summary>A vessel that is cut off at its end.</summary>
    public void Vessel(string through, Tissue tissue, float radius, float endRadius)
    {
        var tube = new Course(through);
        Fill(tube.Tube(u => Mix(radius, endRadius, u)), tissue, radius, shadow: 4);
        Mouth(tube, endRadius, tissue);
    }

    /// <summary>A flat colour, with a soft edge when it is blurred.</summary>
    public void Wash(Vector2[] outline, Vector3 colour, float alpha = 1, float blur = 0)
    {
        using var path = PathOf([outline], closed: true);
        Wash(path, colour, alpha, blur);
    }

    public void Line(Vector2[] line, Vector3 colour, float width = 1.5f, float alpha = 1, float blur = 0)
    {
        if (alpha < Unseen) return;
        using var path = PathOf([line], closed: false);
        using var pen = Pen(colour, alpha, width, blur);
        canvas.DrawPath(path, pen);
    }

    public void Glow(Vector2 centre, float radius, Vector3 colour, float alpha = 1)
    {
        if (alpha < Unseen) return;
        using var paint = Paint(White, alpha);
        using var shader = SKShader.CreateRadialGradient(new(centre.X, centre.Y), radius,
            [Colour(colour, 1), Colour(colour, 0.8f), Colour(colour, 0.25f), Colour(colour, 0)], SKShaderTileMode.Clamp);
        paint.Shader = shader;
        canvas.DrawCircle(centre.X, centre.Y, radius, paint);
    }

    public void Ball(Vector2 centre, float radius, Tissue tissue, float alpha = 1) => Stamp(tissue.Ball(), centre, radius, 0, alpha);

    public void Stamp(SKImage image, Vector2 centre, float radius, float angle = 0, float alpha = 1)
    {
        if (alpha < Unseen || radius <= 0) return;
        using var paint = Paint(White, alpha);
        Placed(centre, radius, angle, () => canvas.DrawImage(image, new SKRect(-1, -1, 1, 1), Smaller, paint));
    }

    /// <summary>It grows along its line as <paramref name="grown"/> goes from 0 to 1.</summary>
    public void Arrow(Vector2[] through, float alpha = 1, float grown = 1, float size = 1)
    {
        var way = new Course(through.Curved());
        float head = 24 * size / way.Length, tip = Mix(head * 1.2f, 1, grown);
        Vector2[] outline =
        [
            .. way.Line(0, tip - head, u => -size * Mix(2.5f, 6, u / tip)), way[tip - head, -15 * size], way[tip],
            way[tip - head, 15 * size], .. way.Line(tip - head, 0, u => size * Mix(2.5f, 6, u / tip)),
        ];
        Line([.. outline, outline[0]], White, 5, alpha * 0.9f);
        Wash(outline, Accent, alpha);
    }

    /// <summary>Marks a place, or frames what is seen through a lens.</summary>
    public void Ring(Vector2 centre, float radius, float alpha = 1)
    {
        Line(Circle(centre, radius), White, 9, alpha * 0.9f);
        Line(Circle(centre, radius), Accent, 4, alpha);
    }

    /// <summary>A ring that closes in on what is being named.</summary>
    public void Point(Vector2 centre, float radius, float shown) => Ring(centre, radius * (1.35f - 0.35f * shown), shown);

    /// <summary>A round picture of its own, drawn about (0, 0), with a line to the place that it magnifies.</summary>
    public void Inset(Vector2 centre, float radius, Vector2? place, float alpha, Action draw) => Faded(alpha, () =>
    {
        if (place is { } from)
        {
            Line([from + 14 * Vector2.Normalize(centre - from), centre], Accent, 2.5f);
            Ring(from, 14);
        }
        Wash(Circle(centre + At(3, 6), radius + 2), Dusk, 0.22f, 8);
        Wash(Circle(centre, radius), White);
        Within(Circle(centre, radius), () => Placed(centre, 1, 0, draw));
        Ring(centre, radius);
    });

    /// <summary>Lets the drawing fade into the ground from one point to another, where the body goes on unshown.</summary>
    public void FadeOut(Vector2 from, Vector2 to)
    {
        using var paint = Paint(White, 1);
        using var shader = SKShader.CreateLinearGradient(new(from.X, from.Y), new(to.X, to.Y),
            [Colour(White, 0), Colour(White, 0.3f), Colour(White, 0.8f), Colour(White, 1)], SKShaderTileMode.Clamp);
        paint.Shader = shader;
        Vector2 along = Vector2.Normalize(to - from) * 2000, across = along.Turned(PI / 2);
        using var beyond = PathOf([[from + across, from + across + along, from - across + along, from - across]], closed: true);
        canvas.DrawPath(beyond, paint);
    }

    public void Placed(Vector2 origin, float scale, float angle, Action draw)
    {
        canvas.Save();
        canvas.Translate(origin.X, origin.Y);
        canvas.RotateRadians(angle);
        canvas.Scale(scale);
        draw();
        canvas.Restore();
    }

    /// <summary>From here on <paramref name="focus"/> is in the middle of the picture.</summary>
    public void Look(Vector2 focus, float zoom, float angle = 0)
    {
        canvas.Translate(Reel.Width / 2, Reel.Height / 2);
        canvas.RotateRadians(angle);
        canvas.Scale(zoom);
        canvas.Translate(-focus.X, -focus.Y);
    }

    /// <summary>Undoes a <see cref="Look"/> that is made inside it.</summary>
    public void Apart(Action draw) => Placed(default, 1, 0, draw);

    public void Within(Vector2[] outline, Action draw) => Within([outline], draw);

    public void Within(IEnumerable<Vector2[]> outlines, Action draw) => Apart(() =>
    {
        using var path = PathOf(outlines, closed: true);
        canvas.ClipPath(path, antialias: true);
        draw();
    });

    public void Faded(float alpha, Action draw)
    {
        if (alpha < Unseen) return;
        using var paint = Paint(White, alpha);
        _ = alpha < 1 ? canvas.SaveLayer(paint) : canvas.Save();
        draw();
        canvas.Restore();
    }

    private static SKColor Colour(Vector3 colour, float alpha) => (SKColor)new SKColorF(colour.X, colour.Y, colour.Z, alpha).Clamp();

    private static SKPaint Paint(Vector3 colour, float alpha, float blur = 0) => new()
    {
        IsAntialias = true,
        Color = Colour(colour, alpha),
        MaskFilter = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur) : null,
    };

    private static SKPaint Pen(Vector3 colour, float alpha, float width, float blur = 0)
    {
        SKPaint pen = Paint(colour, alpha, blur);
        (pen.IsStroke, pen.StrokeWidth, pen.StrokeCap, pen.StrokeJoin) = (true, width, SKStrokeCap.Round, SKStrokeJoin.Round);
        return pen;
    }

    private static SKPath PathOf(IEnumerable<Vector2[]> lines, bool closed)
    {
        using var path = new SKPathBuilder();
        foreach (Vector2[] line in lines)
        {
            // Outlines that ran opposite ways round would cancel where they overlap.
            float area = line.Select((point, i) => Vector2.Cross(point, line[(i + 1) % line.Length])).Sum();
            path.AddPoly(Array.ConvertAll(area < 0 ? line.Backward() : line, point => new SKPoint(point.X, point.Y)), closed);
        }
        return path.Detach();
    }

    private void Wash(SKPath path, Vector3 colour, float alpha, float blur)
    {
        if (alpha < Unseen) return;
        using var paint = Paint(colour, alpha, blur);
        canvas.DrawPath(path, paint);
    }
}
