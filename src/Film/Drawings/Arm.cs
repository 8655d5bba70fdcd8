/*
 * Draws an arm from the side whose forearm turns about a fixed elbow, with an inset of the stripes
 * inside the muscle. Draw reduces the time to one value, bent, from 0 to 1 and back, and the
 * angle, the skin outline, both muscles and the stripes follow from it. Forearm parts are written
 * in coordinates that start at the elbow and pass through OnForearm. DrawMuscle also returns a
 * point of its belly, to which Draw fastens the nerve and the inset.
 */
namespace Film.Drawings;

/// <summary>The arm from the side: the biceps shortens and thickens, and the forearm rises.</summary>
internal sealed class Arm : IDrawing
{
    private static readonly Vector2 Shoulder = At(470, 80), Elbow = At(480, 400);

    public void Draw(Brush brush, Moment t)
    {
        float bent = t.After("arm: the whole", 2.6f) * (1 - t.After("rest: relaxes", 2.2f, -0.5f)), angle = Mix(0.5f, -0.5f, bent);
        Vector2 OnForearm(Vector2 point) => Elbow + point.Turned(angle);
        Vector2[] Forearm(string points) => Points(points).Moved(OnForearm);
        Vector2[][] fingers = [.. Enumerable.Range(0, 4)
            .Select(i => Forearm($"318,{-14 + 9 * i} 372,{-18 + 13 * i} 408,{-34 + 14 * i} 414,{-62 + 15 * i}").Curved())];
        Vector2[] thumb = Forearm("306,-18 336,-46 366,-66").Curved();
        brush.Look(At(480, 325), 1.1f);
        // Upper arm, forearm, fingers and thumb go into one Fill as a single skin. The upper arm's
        // front points move out with bent to cover the thickening muscle.
        brush.Fill([
            Points("380,-40 500,-10 556,60 562,150").Concat([At(566 + 30 * bent, 240), At(540 + 16 * bent, 350), At(500, 440), At(432, 410),
                At(396, 260), At(380, 120)]).ToArray().Closed(),
            Forearm("-44,0 -10,-46 80,-54 190,-38 290,-27 350,-30 372,20 300,28 180,40 60,54 -20,44").Closed(),
            .. fingers.Select(finger => finger.Thick(14, 11)), thumb.Thick(19, 12)], Tissue.Skin.Paler(0.3f), 34, shadow: 8);

        // This muscle behind the bone thins from 30 to 24 as the arm bends, against the other one.
        // It is painted before the bones so that they lie over it.
        DrawMuscle(brush, Shoulder + At(-30, 20), OnForearm(At(-30, 16)) + At(-6, 0), 30 - 6 * bent, 26, Tissue.Muscle.Paler(0.25f));
        brush.Fill([new[] { Shoulder, Elbow }.Thick(17, 14), Circle(Shoulder + At(-4, -6), 36), Oval(Elbow, 25, 22)],
            Tissue.Bone, 16, shadow: 4);
        brush.Fill([Forearm("-26,18 30,20 290,12").Curved().Thick(14, 7), Circle(OnForearm(At(288, 12)), 10)], Tissue.Bone, 11, shadow: 3);
        brush.Fill([Forearm("28,-8 150,-14 286,-11").Curved().Thick(8, 12), Oval(OnForearm(At(30, -8)), 7, 13, angle)],
            Tissue.Bone, 10, shadow: 3);
        // Leaving out the tenth points makes gaps for the joints: the first bone takes points 1 to
        // 9, the next 11 to 19.
        foreach (Vector2[] finger in fingers.Append(thumb))
            for (int i = 0; i + 10 < finger.Length; i += 10) brush.Cord(finger[(i + 1)..(i + 10)], Tissue.Bone, 4.5f);
        for (int i = 0; i < 6; i++) brush.Fill(Circle(OnForearm(At(304 + 13 * (i / 3), -13 + 13 * (i % 3))), 6.5f), Tissue.Bone, 6);

        // Activity has its own fade, apart from bent, and governs the muscle's redness and the
        // nerve signals.
        float active = t.After("arm", 1) * (1 - t.After("rest: stop", 1));
        Vector2 middle = DrawMuscle(brush, Shoulder + At(30, -22), OnForearm(At(72, -14)), 26 + 14 * bent, -(22 + 16 * bent),
            Tissue.Muscle.Toward(Tissue.Artery, 0.55f * active));
        var nerve = new Course(new[] { At(400, -20), At(446, 110), At(486, 190), middle }.Curved());
        brush.Cord(nerve.Line(), Tissue.Nerve, 4, 2.5f, shadow: 2);
        for (int i = 0; i < 2; i++) brush.Glow(nerve[Wrap(t.Now * 1.1f + i / 2f)], 20, Tissue.Rgb(0xFFFAC0), active);
        brush.Inset(At(150, 300), 150, middle + At(6, 34), 1, () => DrawStripes(brush, bent));
    }

    /// <summary>Answers the middle of its belly.</summary>
    private static Vector2 DrawMuscle(Brush brush, Vector2 origin, Vector2 insertion, float girth, float bow, Tissue muscle)
    {
        var axis = new Course([origin, insertion]);
        // The sine is zero at both ends, so the bow never pulls the muscle off its attachments.
        var line = new Course(axis.Line(0, 1, u => bow * Sin(PI * u)));
        // The tendons keep lengths of 56 and 62 however short the line gets, so the belly takes up
        // the shortening. On a line of 400 it runs from 0.14 to 0.845.
        float from = 56 / line.Length, to = 1 - 62 / line.Length;
        // Rounding can make the sine at the far end slightly negative, and a fractional power of
        // that would be NaN, hence the Max.
        float Girth(float u) => 6 + girth * Pow(Max(0, Sin(PI * Share(u, from, to))), 0.9f);
        brush.Cord(line.Line(), Tissue.Tendon, 6.5f, shadow: 3);
        brush.Fill(line.Tube(Girth, from, to), muscle, girth, shadow: 4);
        for (float fibre = -0.8f; fibre < 0.9f; fibre += 0.2f) brush.Line(line.Line(from, to, u => fibre * Girth(u)),
            muscle.Shade, 1.1f, 0.3f);
        foreach (float end in new[] { from, to }) brush.Glow(line[end], 16, Tissue.Tendon.Lit, 0.8f);
        return line[0.48f];
    }

    /// <summary>Fibrils: the dark bands keep their length, and the light ones between them shrink.</summary>
    private static void DrawStripes(Brush brush, float shortened)
    {
        // The dark bands stay 54 long, so the light gaps go from 98 - 54 = 44 to 69 - 54 = 15.
        float length = Mix(98, 69, shortened), width = 27 + 4 * shortened;
        for (int fibril = -3; fibril <= 3; fibril++)
        {
            Vector2[] outline = new[] { At(2 * width * fibril, -200), At(2 * width * fibril, 200) }.Thick(width - 1);
            brush.Fill(outline, Filaments.Actin.Paler(0.45f), width);
            brush.Within(Enumerable.Range(-2, 5).Select(unit => Band(-200, 200, _ => unit * length - 27, _ => unit * length + 27)), () =>
                brush.Fill(outline, Filaments.Myosin, width));
        }
        // Half units put these lines midway between the dark bands, which sit on whole units.
        for (float unit = -2.5f; unit < 3; unit++)
            brush.Line([At(-200, unit * length), At(200, unit * length)], Tissue.Nucleus.Shade, 3, 0.8f);
    }
}
