/*
 * Draws a tuft of capillary loops inside a cut-open capsule that drains into a tubule on the
 * right. Draw lays the capsule down first, then the tuft, then the filtrate that leaves the loops,
 * follows the capsule wall and runs out through the tubule. The geometry is fixed in static
 * fields; blood and solutes are placed anew from the clock, with dice keyed by their index, so no
 * state is kept between frames. The inset enlarges the filter, in coordinates centred on itself.
 */
namespace Film.Drawings;

/// <summary>A knot of capillaries in its opened capsule. An inset shows the filter in their wall.</summary>
internal sealed class Glomerulus : IDrawing
{
    private const float Radius = 268;
    private const int Lobes = 9;

    private static readonly Vector2 Centre = At(560, 335), Inlet = At(350, 305), Outlet = At(350, 368);
    private static readonly Tissue Capillary = Tissue.Of(0xEC6C60, 0x8C1C28, 0.7f), Foot = Tissue.Of(0xF8E0C8, 0xB08468, 0.5f);
    private static readonly Course Afferent = new("-160,130 60,170 220,268 360,308"), Efferent = new("360,366 230,396 70,490 -160,540");
    private static readonly Course Tubule = new("780,335 900,340 1020,400 1150,500 1420,520");
    /// <summary>
    /// The order is from back to front: lobe 4 is drawn first and darkest, and lobes 3 and 5 come
    /// last. Static fields are set in the order they are written, so this one must stay below
    /// Centre, Inlet and Outlet, which Loop reads.
    /// </summary>
    private static readonly Course[] Loops = [.. new[] { 4, 0, 8, 2, 6, 1, 7, 3, 5 }.Select(Loop)];

    public void Draw(Brush brush, Moment t)
    {
        DrawCapsule(brush);
        DrawTuft(brush, t);
        DrawFiltrate(brush, t);
        float entering = t.During("knot", "knot: Its pressure"), leaving = t.After("large: stay");
        brush.Arrow(Points("60,108 160,150 240,212"), entering, entering, 1.2f);
        brush.Arrow(Points("240,448 160,496 70,544"), leaving, leaving, 1.2f);
        brush.Inset(At(1060, 205), 190, At(735, 262), t.After("small", 0.7f), () => DrawFilter(brush, t));
    }

    private static Course Loop(int lobe)
    {
        // Lobe 0 points to -1.85 radians, lobe 4 straight to the right and lobe 8 to 1.85, which
        // leaves the left side free for the two vessels.
        float angle = Mix(-1.85f, 1.85f, lobe / (Lobes - 1f));
        Vector2 Out(float turn, float far, int stop) =>
            Centre + far * Toward(angle + turn) + 14 * At(Dice(lobe, stop, -1), Dice(lobe, stop + 20, -1));
        Vector2 In(Vector2 pole, float turn, int stop) => Mix(pole, Out(turn, 100, stop), 0.55f);
        // The path leaves the inlet on one side of the lobe's angle, turns at a distance of about
        // 198 and comes back on the other side to the outlet.
        return new(new[]
        {
            Inlet, In(Inlet, -0.5f, 0), Out(-0.45f, 85, 1), Out(-0.1f, 128, 2), Out(-0.27f, 178, 3), Out(0, 198, 4), Out(0.26f, 176, 5),
            Out(0.3f, 120, 6), Out(0.3f, 56, 7), In(Outlet, 0.5f, 8), Outlet,
        }.Curved());
    }

    private static void DrawCapsule(Brush brush)
    {
        // Circle and tubule are filled as one shape, first the wall and then the hollow, so no
        // wall is left across the mouth of the tubule.
        brush.Fill([Circle(Centre, Radius + 20), Tubule.Tube(_ => 84)], Tissue.Membrane, 14, shadow: 10);
        brush.Fill([Circle(Centre, Radius), Tubule.Tube(_ => 46)], Solutes.Filtrate, -70);
        // The gap around angle 0 is where the tubule opens.
        var wall = new Course(Sampled(120, u => Centre + (Radius + 3) * Toward(Mix(0.27f, Tau - 0.25f, u))));
        for (int i = 0; i < 18; i++)
        {
            float middle = (i + 0.5f) / 18;
            brush.Fill(wall.Tube(u => 4 + 4 * Bump(u, middle, 0.02f), i / 18f, (i + 1) / 18f, round: true),
                Tissue.Mucosa.Paler(0.3f).Smooth, 6);
            brush.Fill(Oval(wall[middle], 11, 3.6f, wall.Heading(middle)), Tissue.Nucleus, 3, 0.7f);
        }
        foreach (int side in new[] { -1, 1 })
            brush.Lining(16, u => Tubule[Mix(0.065f, 1, u), 78 * side], u => Tubule[Mix(0.065f, 1, u), 44 * side], _ => Tissue.Gut);
    }

    private static void DrawTuft(Brush brush, Moment t)
    {
        void Cells(Course vessel, int count, float lane, int seed)
        {
            for (int i = 0; i < count; i++)
            {
                // Dividing by the length makes blood move at 70 units a second in long and short
                // vessels alike. Visit fades a cell near the ends, where it jumps back to the
                // start.
                float u = Wrap((float)i / count + Dice(seed, 1) + t.Now * 70 / vessel.Length);
                brush.RedCell(vessel[u, Dice(i, seed, -lane, lane)], 12, Dice(i, 2, 0.2f, 1.2f), vessel.Heading(u) + PI / 2,
                    0.85f * Visit(u, 0.04f));
            }
        }

        brush.Glow(Centre + At(-10, 8), 235, Capillary.Shade, 0.6f);
        foreach ((int i, Course loop) in Loops.Index())
        {
            brush.Cord(loop.Line(), Capillary.Darker(0.4f * (1 - i / (Lobes - 1f))), 18, shadow: 5);
            Cells(loop, 15, 3, i);
        }
        // Drawn after the loops, to cover their ends at the two poles. The wider vessel gets 26
        // cells and the narrower 18. Their lanes stop 15 short of the wall, and a cell is 12 in
        // radius, so it stays inside.
        foreach ((Course vessel, float radius) in new[] { (Afferent, 38f), (Efferent, 27f) })
        {
            brush.Fill(vessel.Tube(_ => radius, round: true), Capillary, radius, shadow: 6);
            Cells(vessel, (int)(radius * 0.7f), radius - 15, 50);
            for (float u = 0.22f; u < 0.8f; u += 0.07f)
                brush.Cord(new[] { vessel[u, -radius], vessel[u + 0.012f], vessel[u, radius] }.Curved(),
                    Tissue.Muscle.Smooth, 5, alpha: 0.55f);
        }
    }

    private static void DrawFiltrate(Brush brush, Moment t)
    {
        for (int i = 0; i < 104; i++)
        {
            // Each solute waits for its own share of 7 seconds and then repeats its trip. After
            // 3.5 seconds one with a roll of 0.3 is at 0.2, while one with 0.8 is still at -0.3
            // and is skipped.
            float age = t.Since("knot: forces") / 7 - Dice(i, 1), u = Wrap(age), angle = Dice(i, 2, -2.2f, 2.2f),
                lane = Dice(i, 3, -28, 28);
            if (age < 0) continue;
            // Keeps between 226 and 256 from the centre, inside the capsule's 268, while the angle
            // shrinks to 15 percent and so leads to the tubule's mouth.
            Vector2[] round = Sampled(4, share => Centre + (Mix(226, 250, Dice(i, 4)) + 6 * share) * Toward(angle * (1 - 0.85f * share)));
            var way = new Course(((Vector2[])[Centre + 185 * Toward(angle), .. round,
                .. Sampled(5, share => Tubule[0.16f + 0.7f * share, lane])]).Curved(4));
            Solutes.Draw(brush, Solutes.Of(i), way[Pow(u, 1.5f)], 6.5f, Ease(u, 0, 0.06f));
        }
    }

    /// <summary>Blood above, and under it the three layers: lining with pores, membrane, and the feet of the cells that clasp it.</summary>
    private static void DrawFilter(Brush brush, Moment t)
    {
        brush.Wash(Circle(default, 200), Solutes.Filtrate.Lit);
        brush.Fill(Band(-260, 260, _ => -300, _ => 14), Tissue.Of(0xF8BCB0, 0xC05858, 0.1f), -60);
        brush.Fill(Band(-200, 200, _ => 12, _ => 32), Tissue.Cartilage, 4);
        // Plates of lining and feet share these centres, 64 apart, so pores and slits line up
        // halfway between them, at 0, 64, 128 and so on.
        for (float x = -224; x < 230; x += 64)
        {
            brush.Cord([At(x - 15, 3), At(x + 15, 3)], Tissue.Mucosa.Smooth, 8);
            brush.Fill(Points("-22,2 0,0 22,2 18,22 0,32 -18,22").Closed().Moved(point => point + At(x, 32)), Foot, 12, shadow: 3);
        }
        for (int i = 0; i < 4; i++)
        {
            // Cells wrap at 280 from the centre, where even their near edge is outside the inset's
            // 190, so the jump is not seen.
            brush.RedCell(At(Wrap(i / 4f + t.Now * 0.07f) * 560 - 280, -112 + 14 * Sin(i * 2)), 58, 0.7f + 0.2f * i, 0.3f * Sin(t.Now + i));
            Vector2 protein = At(Wrap(i / 4f + t.Now * 0.05f) * 460 - 230, -26 - 34 * Abs(Sin(t.Now * 1.5f + i * 1.3f)));
            brush.Fill(Blob(protein, At(22, 19), i, 0.3f), Tissue.Nucleus.Paler(0.2f), 14, shadow: 2);
        }
        for (int i = 0; i < 24; i++)
        {
            float u = Wrap(t.Now * 0.24f + Dice(i, 5)), y = Mix(-110, 200, u);
            // The sideways scatter is 0 while y is within 36 of 25, which takes each solute
            // straight through a pore and the slit below it.
            Solutes.Draw(brush, Solutes.Of(i), At(64 * (i % 5 - 2) + Dice(i, 6, -50, 50) * Ease(Abs(y - 25), 36, 150), y), 7, Visit(u));
        }
    }
}
