/*
 * Shows a stone's whole course in one view of the organs and two round insets. Draw first reduces
 * the moment to a State of place, size, damming and cramp, and the painters of the organs, the
 * drainage and the ureter read it, so their pictures agree. The organs go first, the hollow system
 * over them and the stone on top. DrawGrowth and DrawUreter then show the stone close up, each in
 * coordinates centred on its inset, and share DrawStone with the main view.
 */
namespace Film.Drawings;

/// <summary>A kidney, its ureter and the bladder, cut open. A stone grows, sticks, dams up the urine and passes.</summary>
internal sealed class Stone : IDrawing
{
    /// <summary>Places along the stone's way.</summary>
    private const float Entrance = 0.2f, Narrows = 0.6f, Exit = 0.86f;

    /// <summary>
    /// Pelvis is the point that swelling pushes away from, Bladder the one that the bladder's inner
    /// outlines shrink towards.
    /// </summary>
    private static readonly Vector2 Pelvis = At(392, 176), Bladder = At(520, 600);
    private static readonly Vector2[] Kidney =
        Points("340,24 396,38 420,86 404,126 392,160 404,204 420,246 396,298 338,312 272,276 240,200 242,118 280,52").Closed();
    private static readonly Vector2[] Papillae = Points("362,92 322,104 300,146 298,192 320,234 362,250");
    /// <summary>
    /// Only 0.1 to 0.89 of this line is drawn as a tube. The rest guides the stone: it starts
    /// beside a papilla and ends inside the bladder.
    /// </summary>
    private static readonly Course Way = new("326,228 356,200 396,184 432,212 446,270 446,360 436,440 428,510 438,572 470,606 516,632");
    private static readonly Tissue Mineral = Tissue.Of(0xB88C50, 0x543414, 0.5f, Relief.Grain),
        Crystal = Tissue.Of(0xF4E4BC, 0x9C7C44, 0.9f);

    public void Draw(Brush brush, Moment t)
    {
        float pushed = t.Between("waves", "waves: stuck");
        // The four legs add up to the whole way: 0.2 + 0.4 + 0.26 + 0.14 = 1. Taking the sine from
        // pushed turns the second leg into three shoves with a halt after each; its slope is never
        // negative, so the stone does not slip back. A twelfth of the time, for instance, gives
        // 0.083 - 0.053 = 0.03 of that leg.
        var stone = new State(
            Place: Entrance * t.After("loose: washed", 3, -0.5f) + (Narrows - Entrance) * (pushed - Sin(pushed * Tau * 3) / (Tau * 3))
                + (Exit - Narrows) * t.After("passes: finally", 1.8f, -0.6f) + (1 - Exit) * t.After("passes: bladder", 1.6f),
            Size: 0.35f * t.After("crystals: crystals", 2) + 0.65f * Ease(t.Between("grows", "loose")),
            Dammed: t.After("dam", 4) * (1 - t.After("passes: bladder", 3)),
            Cramp: t.During("colic", "passes", 1));
        float near = 1 - t.After("loose: ureter", 2.4f), over = t.After("passes: bladder", 2.5f, 0.5f);
        float zoom = 1 + 1.05f * near - 0.08f * over;
        // The view starts at (360, 172), moves right to (470, 172) once the urine is concentrated,
        // draws back to (640, 352) and ends at (490, 382). Zoom goes with it from 2.05 to 1 and
        // then 0.92.
        Vector2 focus = Mix(At(640, 352), At(470, 172), near) - At(110, 0) * (1 - t.After("crystals: concentrated", 1.2f))
            + At(-150, 30) * over;
        // The camera applies only inside Apart, so the insets after it can be placed straight on
        // the screen.
        brush.Apart(() =>
        {
            brush.Look(focus, zoom);
            DrawOrgans(brush, stone);
            DrawDrainage(brush, t, stone);
            // The turn follows the place, so the stone rolls as it moves and rests when it sticks.
            DrawStone(brush, Way[stone.Place], 10 * stone.Size, 9 * stone.Place);
            float pain = stone.Cramp * (0.55f + 0.45f * Sin(t.Now * 3));
            for (float u = 0.1f; u < Narrows; u += 0.1f) brush.Glow(Way[u], 80, Tissue.Rgb(0xFF3020), 0.3f * pain);
            float rising = t.During("dam: backs", "colic");
            brush.Arrow(Points("388,420 404,380 408,326"), rising, rising, 1.2f);
        });
        // Repeats by hand what Look does, with the focus landing at (640, 360), so that each inset
        // points at the stone. Change the two together.
        Vector2 onScreen = (Way[stone.Place] - focus) * zoom + At(640, 360), inset = At(960, 330);
        // Both insets use the same spot; the first has its span up to "loose", and the second
        // comes in after it.
        brush.Inset(inset, 255, onScreen, t.During("crystals: its minerals", "loose"), () => DrawGrowth(brush, t));
        brush.Inset(inset, 255, onScreen, t.After("loose: millimeters", 0.8f) * (1 - t.After("passes: bladder")), () =>
            DrawUreter(brush, t, stone));
    }

    private static void DrawOrgans(Brush brush, State stone)
    {
        // The vessels come before the kidney, which covers their inner ends.
        brush.Cord(Points("400,134 456,124 548,122").Curved(), Tissue.Artery.Paler(0.2f), 8, 9);
        brush.Fill([Points("512,-60 510,200 520,340 490,396 400,462").Curved().Thick(19, 13),
            Points("519,320 530,370 570,418 660,468").Curved().Thick(13), Points("400,152 456,150 510,160").Curved().Thick(11, 13)],
            Tissue.Vein.Paler(0.25f), 16);
        Vector2[][] arteries =
        [
            Points("552,-60 552,180 544,330").Curved().Thick(17, 15), Points("544,330 490,394 380,456").Curved().Thick(13, 11),
            Points("544,330 586,394 680,456").Curved().Thick(13, 11),
        ];
        brush.Fill(arteries, Tissue.Artery.Paler(0.2f), 14, shadow: 3);
        // White glows fade out the vessels where they are cut off.
        foreach (Vector2 end in Points("376,464 684,458")) brush.Glow(end, 64, Brush.White);
        // Full damming moves a point 7 percent further from the pelvis, so one 100 away shifts by
        // 7.
        Vector2 Swollen(Vector2 point) => point + (point - Pelvis) * 0.07f * stone.Dammed;
        brush.Fill(Kidney.Moved(Swollen), Tissue.Kidney, 14, shadow: 7);
        brush.Fill(Kidney.Moved(point => Swollen(Mix(point, At(335, 168), 0.05f))), Tissue.Kidney.Paler(0.22f), 2);
        brush.Fill(Blob(At(364, 170), At(42, 62), 2), Tissue.Kidney.Darker(0.5f), -10);
        foreach (Vector2 papilla in Papillae)
        {
            float angle = (papilla - At(366, 171)).Angle();
            // Takes a point from the papilla's own frame, where x runs outwards, into the kidney.
            // Damming pushes the tip at x 0 outwards by up to 9 but leaves x 40 in place, which
            // blunts the cone.
            Vector2 On(Vector2 point) => Swollen(papilla + At(point.X + 9 * stone.Dammed * Ease(point.X, 40, 0), point.Y).Turned(angle));
            brush.Fill(Points("-5,0 2,-9 36,-23 44,-10 44,10 36,23 2,9").Closed().Moved(On), Tissue.Kidney.Darker(0.35f).Smooth, 5);
            for (float fan = -18; fan <= 18; fan += 4.5f) brush.Line([On(At(2, fan / 4)), On(At(40, fan))], Tissue.Mucosa.Lit, 0.7f, 0.55f);
        }
        brush.Cord(Points("600,590 628,540 634,480").Curved(), Tissue.Urinary, 8);
        brush.Glow(At(636, 484), 44, Brush.White);
        brush.Fill([BladderOutline(0), Points("520,650 520,730").Thick(18)], Tissue.Muscle.Paler(0.2f), 16, shadow: 6);
    }

    /// <summary>
    /// Inward is the share of the way to the middle: 0 gives the wall, 0.12 the lining and 0.18 the
    /// urine.
    /// </summary>
    private static Vector2[] BladderOutline(float inward) =>
        Points("520,528 590,544 612,596 574,646 520,672 466,646 428,596 450,544").Closed().Moved(point => Mix(point, Bladder, inward));

    private static void DrawDrainage(Brush brush, Moment t, State stone)
    {
        // Half the width of the way. It narrows from 15 in the pelvis to 3 past 0.24; damming adds
        // 7 upstream of the stone only. With the stone stuck at 0.6, the bore is 10 at 0.4 but
        // about 3 at 0.8. Max takes the larger of the bulge round the stone and the travelling
        // wave, which dies away as the urine is dammed.
        float Bore(float u) =>
            3 + 12 * Ease(u, Entrance + 0.04f, 0.1f) + 7 * stone.Dammed * Ease(u, stone.Place + 0.01f, stone.Place - 0.04f)
            + Max(7 * Bump(u, stone.Place, 0.04f) * Ease(u, 0.15f, Entrance),
                2.5f * Bump(Wrap(u * 2.5f - t.Now * 0.3f), 0.5f, 0.2f) * (1 - stone.Dammed));
        // Builds the same spaces with any wall: 5 for the coat, then 0 for the urine within it.
        Vector2[][] Hollows(float wall) =>
        [
            Way.Tube(u => Bore(u) + wall, 0.1f, Exit + 0.03f, round: true),
            .. Papillae.SelectMany(papilla =>
            {
                // The cup's middle moves from 7 inside the papilla's point to 7 beyond it as the
                // damming grows. Normalize needs a papilla that does not lie on (366, 171) itself.
                Vector2 outward = Vector2.Normalize(papilla - At(366, 171)), cup = papilla + outward * (14 * stone.Dammed - 7);
                // Papillae above y 170 drain through the upper branch at 146, the others through
                // the lower one at 194.
                Vector2[] neck = new[] { Pelvis, Mix(At(358, papilla.Y < 170 ? 146 : 194), cup, 0.3f), cup }.Curved();
                return new[]
                {
                    neck.Thick(11 + wall + 10 * stone.Dammed, 4 + wall + 7 * stone.Dammed),
                    Oval(cup, 12 + wall + 5 * stone.Dammed, 4 + wall + 10 * stone.Dammed, outward.Angle() + PI / 2),
                };
            }),
        ];
        brush.Fill(Hollows(5), Tissue.Urinary.Smooth.Toward(Tissue.Mucosa, 0.5f * stone.Dammed), 5, shadow: 2);
        brush.Fill(BladderOutline(0.12f), Tissue.Mucosa, 3);
        // The urine is filled in one call, after the bladder's lining, so that cups, ureter and
        // bladder read as one space.
        brush.Fill([.. Hollows(0), BladderOutline(0.18f), Points("520,650 520,730").Thick(4)], Tissue.Urine, -12);
    }

    private static void DrawStone(Brush brush, Vector2 centre, float radius, float turn)
    {
        // Nothing is drawn until the stone has some size; at the start its radius is 0.
        if (radius < 0.5f) return;
        // The roughness is picked by the point's number, so the outline keeps its shape while it
        // turns. The remainder gives a point at u = 1 the same roughness as the first, which
        // closes the outline.
        brush.Fill(Sampled(30, u => centre + Toward(u * Tau + turn) * radius * Dice((int)Round(u * 30) % 30, 7, 0.8f, 1.12f)), Mineral,
            0.8f * radius, shadow: 0.06f * radius);
        // Only the insets show crystals, as the main view's stone has a radius of 10 at most. The
        // square root spreads them evenly over the face, and they fade in between radius 20 and
        // 30.
        for (int i = 0; i < 26 && radius > 20; i++)
        {
            Vector2 place = centre + radius * 0.85f * Sqrt(i / 26f) * Toward(i * 2.4f + turn);
            DrawCrystal(brush, place, radius * Dice(i, 1, 0.13f, 0.22f), i + turn,
                Mineral.Smooth.Toward(Crystal, Dice(i, 2, 0.1f, 0.6f)), Ease(radius, 20, 30));
        }
    }

    /// <summary>A flat pyramid, as calcium oxalate forms them.</summary>
    private static void DrawCrystal(Brush brush, Vector2 centre, float size, float turn, Tissue tissue, float alpha)
    {
        // Four facets a quarter turn apart, each lit by the way it faces, make the flat square
        // look raised.
        for (int face = 0; face < 4; face++)
        {
            float angle = turn + face * PI / 2;
            Vector2[] facet = [centre, centre + size * Toward(angle - PI / 4), centre + size * Toward(angle + PI / 4)];
            brush.Wash(facet, tissue.Under(Tissue.Lighting(0.62f * Toward(angle))), alpha);
            brush.Line([facet[1], facet[2]], tissue.Shade, 1, 0.6f * alpha);
        }
    }

    private static void DrawGrowth(Brush brush, Moment t)
    {
        brush.Fill(Circle(default, 300), Tissue.Urine.Paler(0.35f), -120);
        Vector2[] papilla = Points("-330,330 -250,200 -130,110 0,84 130,110 250,200 330,330").Curved();
        brush.Fill(papilla, Tissue.Kidney.Paler(0.25f), 40, shadow: 6);
        for (float x = -110; x <= 110; x += 22) brush.Line([At(x, 112 + x * x / 520), At(x * 2.1f, 280)], Tissue.Kidney.Shade, 3, 0.25f);
        float radius = 24 * t.After("crystals: crystals", 2, 0.8f) + 66 * Ease(t.Between("grows", "loose"));
        // The centre rises as the stone grows, so its foot stays on the papilla: with radius 24 it
        // is at about 96, with 90 at about 106.
        Vector2 centre = At(0, 92 - 0.85f * radius);
        for (int i = 0; i < 40; i++)
        {
            // Every crystal has its own delay for forming and for joining, so they do not move in
            // step.
            float formed = t.After("crystals: form", 1.4f, Dice(i, 3, 0, 1.2f)), joined = t.After("grows", 1.8f, Dice(i, 4, -1.6f, 3));
            Vector2 place =
                Mix(At(0, 60) + Dice(i, 5, 110, 270) * Toward(-PI * Wrap(i * 0.618f)) + 12 * Drift(i, t.Now * 0.4f), centre, joined);
            // Three specks close in on one place and fade while the crystal grows there, so one
            // seems to turn into the other.
            for (int j = 0; j < 3; j++)
                brush.Ball(place + 22 * (1 - formed) * Drift(3 * i + j, t.Now), 4, j == 0 ? Tissue.Tendon : Mineral.Smooth, 1 - formed);
            // Over the last fifth of its way a crystal fades, since the stone takes its place.
            DrawCrystal(brush, place, 15 * formed, i + 0.3f * t.Now, Crystal, formed * Ease(joined, 1, 0.8f));
        }
        DrawStone(brush, centre, radius, 0);
    }

    /// <summary>The view travels with the stone, so it is the wall that passes.</summary>
    private static void DrawUreter(Brush brush, Moment t, State stone)
    {
        // The strength drops at both ends of the cycle, so the wave's jump from -40 back to -420
        // is not seen.
        float wave = Mix(-420, -40, Wrap(t.Now * 0.55f)), strength = Visit(Wrap(t.Now * 0.55f), 0.25f);
        // The squeeze acts above the stone only: in full above -120, and not at all from -50 down.
        float Squeeze(float y) => Bump(y, wave, 90) * strength * Ease(y, -50, -120);
        // The larger of the room round the stone and the open tube above it. At y 0 the first is
        // 30 + 34 + 8 = 72, the radius of the stone drawn below, so the wall fits it closely; far
        // below it only 8 is left. The inner Max keeps the root from negative numbers.
        float Bore(float y) => Max(Sqrt(Max(0, 1 - y * y / 9000)) * 30 * Bump(y, 0, 130) + 34 * Bump(y, 0, 130) + 8,
            (30 + 52 * stone.Dammed) * Ease(y, 60, -90) * (1 - Squeeze(y) * (0.85f - 0.4f * stone.Dammed)));
        // Band runs along x, so the coordinates are swapped to stand the tube upright.
        Vector2[] Tube(Func<float, float> wall) =>
            Band(-300, 300, y => Bore(y) + wall(y), y => -Bore(y) - wall(y)).Moved(point => At(point.Y, point.X));
        float Muscle(float y) => 38 + (14 + 12 * stone.Cramp) * Squeeze(y);
        brush.Fill(Circle(default, 300), Tissue.Fat.Paler(0.55f).Smooth, 4);
        brush.Fill(Tube(y => Muscle(y) + 28), Tissue.Membrane.Smooth, 14, shadow: 8);
        brush.Fill(Tube(y => Muscle(y) + 16), Tissue.Muscle.Darker(0.3f).Smooth, 4);
        for (int i = 0; i < 28; i++)
        {
            // Moves the muscle cells up as the stone's place grows and wraps them within -300 to
            // 300, so a few cells serve for an endless wall.
            float y = Wrap(i / 28f - stone.Place * 2.4f) * 600 - 300;
            foreach (int side in new[] { -1, 1 })
                brush.Fill(Oval(At(side * (Bore(y) + 15 + Muscle(y) / 2), y), Muscle(y) / 2 - 1, 10),
                    Tissue.Muscle.Smooth.Toward(Tissue.Artery, Squeeze(y)), 9);
        }
        brush.Fill(Tube(_ => 15), Tissue.Mucosa.Smooth.Toward(Tissue.Inflamed, stone.Dammed), 6);
        brush.Fill(Tube(_ => 0), Tissue.Mucosa.Darker(0.4f).Smooth, -10);
        // Urine fills only the part above y 0; the stone, drawn next, hides the straight edge.
        brush.Within(Band(-200, 200, _ => -300, _ => 0), () => brush.Fill(Tube(_ => 0), Tissue.Urine, -30));
        DrawStone(brush, At(0, 2 * stone.Cramp * Sin(t.Now * 3.5f)), 72, 9 * stone.Place);
    }

    /// <summary>
    /// Place is a share of Way, and the others run from 0 to 1. Draw multiplies Size by 10 for the
    /// radius in the main view.
    /// </summary>
    private readonly record struct State(float Place, float Size, float Dammed, float Cramp);
}
