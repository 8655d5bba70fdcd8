/*
 * Paints one frame of a tubule and the vessel winding beside it, with particles that leave the one
 * for the other. Draw moves the view by cues and adds an inset of the wall; DrawWhole paints
 * ground, vessel, tubule and particles from back to front. Tubule and Vessel are courses read by a
 * position from 0 to 1, and the landmarks found on Tubule set both its width and the places where
 * particles leave.
 */
namespace Film.Drawings;

/// <summary>A nephron laid out flat, from its filter to the collecting duct, with the vessel that takes back what leaves it.</summary>
internal sealed class Nephron : IDrawing
{
    private const float Border = 290;

    private static readonly Vector2 Corpuscle = At(130, 150);

    private static readonly Course Tubule = new("170,150 225,146 262,92 320,74 350,130 322,200 362,246 424,214 440,130 484,84 540,116 "
        + "552,220 552,340 552,460 556,570 600,618 646,570 650,460 650,340 650,230 672,140 730,96 780,140 800,206 858,216 890,150 "
        + "944,120 1004,160 1020,260 1020,400 1020,560 1020,760");

    private static readonly Course Vessel =
        new("92,122 120,250 220,270 270,190 300,140 380,60 396,150 384,290 470,300 490,400 488,560 540,664 "
        + "640,676 740,640 840,630 915,590 938,500 936,400 950,310 1040,262 1160,250 1330,270");

    /// <summary>
    /// Near reads Tubule, and static fields are set in the order they are written, so this line
    /// must stay below Tubule. The landmarks are searched for, so they follow when the course is
    /// reshaped, as long as the points given here still lie near it.
    /// </summary>
    private static readonly float LoopStart = Near(552, 300), Bend = Near(600, 618), LoopEnd = Near(650, 250), DuctStart = Near(1004, 160);

    public void Draw(Brush brush, Moment t)
    {
        float winding = t.During("back", "loop", 1.8f), loop = t.During("loop", "duct", 1.8f), duct = t.During("duct", "urine", 1.8f);
        brush.Apart(() =>
        {
            // Each stage adds its own shift and zoom to the resting view, so overlapping stages
            // blend. With only winding at 1 the view centres on 410,202 at zoom 1.6.
            brush.Look(At(640, 362) + winding * At(-230, -160) + loop * At(-30, 100) + duct * At(230, 100),
                1 + 0.6f * winding + 0.45f * loop + 0.5f * duct);
            DrawWhole(brush, t);
        });
        // The product lets the inset appear after one cue and vanish around the next. DrawWall
        // works in the inset's own coordinates, with 0,0 at its centre.
        brush.Inset(At(960, 340), 265, At(522, 330), t.After("back: take", 0.7f, 0.5f) * (1 - t.After("loop", 0.5f, -0.5f)), () =>
            DrawWall(brush, t));
    }

    private static void DrawWhole(Brush brush, Moment t)
    {
        DrawGround(brush, t);
        DrawVessel(brush, t);
        DrawTubule(brush);
        DrawSolutes(brush, t);
        float salt = t.During("loop: pumps", "duct"), water = t.During("duct: draws", "urine");
        for (int i = 0; i < 12; i++)
        {
            // Steps of 0.618 spread the twelve phases evenly without a visible pattern. Salt sets
            // out rightwards from the limb at x = 650, and water leftwards from the duct at x =
            // 1020, arriving when u is 0.8.
            float u = Wrap(t.Now * 0.42f + i * 0.618f), y = 330 + 19 * i;
            Solutes.Draw(brush, Solute.Salt, At(650 + 130 * u, y + 30 * u * u), 5.4f, salt * Visit(u, 0.2f));
            Solutes.Draw(brush, Solute.Water, At(1020 - 84 * Ease(u, 0, 0.8f), y + 16 * u), 5.4f, water * Visit(u, 0.15f));
        }
        foreach (float y in new[] { 380, 470 })
        {
            brush.Arrow([At(672, y), At(734, y + 8)], salt, salt, 0.85f);
            brush.Arrow([At(1004, y + 30), At(948, y + 38)], water, water, 0.85f);
        }
        brush.Arrow(Points("1090,520 1090,630"), t.After("urine: urine"), t.After("urine: urine"), 1.3f);
    }

    /// <summary>The tubule's wall: filtrate above, its cells with their fringe, and blood below. Only the wastes stay behind.</summary>
    private static void DrawWall(Brush brush, Moment t)
    {
        brush.Wash(Circle(default, 280), Solutes.Filtrate.Lit);
        brush.Wash(Band(-280, 280, _ => 0, _ => 280), Tissue.Membrane.Lit);
        // Forty-one hairs, 14 apart, span -280 to 280. Only their tips sway; the roots stay at y =
        // -40, where the cells painted next cover them.
        brush.Fill(Enumerable.Range(-20, 41).Select(i => new[] { At(14 * i, -40), At(14 * i + 2 * Sin(t.Now + i), -76) }.Thick(5)),
            Tissue.Gut.Smooth, 5);
        brush.Lining(5, u => At(Mix(-280, 280, u), 70), u => At(Mix(-280, 280, u), -52), _ => Tissue.Gut);
        brush.Fill(Band(-340, 340, _ => 92, _ => 236), Tissue.Mucosa.Smooth, 7, shadow: 3);
        brush.Fill(Band(-340, 340, _ => 102, _ => 226), Tissue.Of(0xF8BCB0, 0xA03840, 0.2f), -44);
        // The wrap happens at x = 330 and -330, beyond the circle of 280 painted above.
        for (int i = 0; i < 5; i++)
            brush.RedCell(At(Wrap(i / 5f + t.Now * 0.1f) * 660 - 330, 178), 40, 0.6f + 0.2f * i, 0.3f * Sin(t.Now + i));
        for (int i = 0; i < 48; i++)
        {
            float u = Wrap(t.Now * 0.2f + Dice(i, 1)), x = Dice(i, 2, -170, 170), y = Dice(i, 3, -220, -110);
            // Indexes 0, 16 and 32 stay in the filtrate whatever their kind, so not quite
            // everything useful is seen to cross.
            bool stays = Solutes.Of(i) == Solute.Waste || i % 16 == 0;
            // The crossing path passes the fringe at y = -96 and the cell at 0, and ends in the
            // blood band, which spans 102 to 226.
            Vector2[] way = stays
                ? [At(-280, y), At(280, y)]
                : [At(x - 170, y), At(x - 30, -96), At(x, 0), At(x + 20, 116), At(x + 130, 140)];
            Solutes.Draw(brush, Solutes.Of(i), new Course(way.Curved())[u], 9, Visit(u));
        }
    }

    /// <summary>
    /// Tries 1000 evenly spaced positions and returns the nearest, so the answer is a multiple of
    /// 0.001 and at most 0.999. On a tie the earlier position wins.
    /// </summary>
    private static float Near(float x, float y) =>
        Enumerable.Range(0, 1000).MinBy(i => Vector2.Distance(Tubule[i / 1000f], At(x, y))) / 1000f;

    /// <summary>
    /// Half-width of the tubule: 28 at first, 18 down the loop, 25 after the bend and 36 in the
    /// duct. Each change is eased over a short stretch to avoid a step in the wall.
    /// </summary>
    private static float Outer(float u) =>
        28 - 10 * Ease(u, LoopStart - 0.01f, LoopStart + 0.02f) + 7 * Ease(u, Bend + 0.03f, Bend + 0.05f)
            + 11 * Ease(u, DuctStart - 0.02f, DuctStart + 0.03f);

    private static float Inner(float u) => Outer(u) * 0.62f;

    private static void DrawGround(Brush brush, Moment t)
    {
        brush.Wash(Band(-200, 1500, _ => -100, _ => 900), Tissue.Rgb(0xFBE9E2));
        brush.Wash(Band(-200, 1500, x => Border + 10 * Sin(x / 170), _ => 900), Tissue.Rgb(0xF0C8C0), 1, 10);
        float salty = t.After("loop: pumps", 3.5f);
        for (int i = 0; i < 130; i++)
        {
            // The square root crowds grains towards the bottom: a quarter of them fill the upper
            // half of the depth, and the rest lie below.
            var place = At(Mix(60, 1260, Wrap(i * 0.618f)), Mix(Border + 30, 730, Sqrt(i / 130f)));
            // Both Dice calls use the same index and seed, so each grain gets its own window, 0.3
            // long, in which to appear.
            Solutes.Draw(brush, Solute.Salt, place, 4.2f, 0.7f * Ease(salty, Dice(i, 1, 0, 0.7f), Dice(i, 1, 0.3f, 1)));
        }
    }

    private static void DrawVessel(Brush brush, Moment t)
    {
        brush.Cord(Points("-60,60 30,80 96,118").Curved(), Tissue.Artery, 15, shadow: 4);
        brush.Cord(Vessel.Line(), Tissue.Artery.Paler(0.15f), 11, 14, shadow: 4);
        // The clip is 0.6 wider than the cord at either end, so the tint reaches its edges but
        // does not spill onto the ground.
        brush.Within(Vessel.Tube(u => Mix(11.6f, 14.6f, u)), () =>
        {
            for (float u = 0.45f; u <= 1; u += 0.02f) brush.Glow(Vessel[u], 60, Tissue.Vein.Lit, 0.5f * Ease(u, 0.4f, 0.9f));
        });
        for (int i = 0; i < 70; i++)
        {
            float u = Wrap(i / 70f + t.Now * 0.014f);
            // The last value falls between 0.45 and 0.85, roughly where the vein tint above rises,
            // so cells and vessel change together.
            brush.RedCell(Vessel[u], 8, 0.9f, Vessel.Heading(u) + PI / 2, 0.7f, Ease(u, 0.85f, 0.45f));
        }
    }

    private static void DrawTubule(Brush brush)
    {
        brush.Fill([Circle(Corpuscle, 66), Tubule.Tube(Outer), Points("1030,220 1050,110 1110,-40").Curved().Thick(27)],
            Tissue.Urinary.Smooth, 14, shadow: 7);
        // The same three shapes as above, drawn narrower; what remains of the first fill is the
        // wall. Change both lists together.
        brush.Fill([Circle(Corpuscle, 58), Tubule.Tube(Inner), Points("1030,220 1050,110 1110,-40").Curved().Thick(16)],
            Solutes.Filtrate, -14);
        // The side -1 is skipped from 0.010 before DuctStart to 0.034 after it, which leaves a
        // mouth where the side branch joins.
        for (float u = 0.018f; u < 1; u += 0.0064f)
            foreach (int side in new[] { -1, 1 }.Where(side => side > 0 || Abs(u - DuctStart - 0.012f) > 0.022f))
            {
                brush.Line([Tubule[u, side * Inner(u)], Tubule[u, side * Outer(u)]], Tissue.Urinary.Shade, 1, 0.5f);
                // Half a step further on and at 0.81 of the outer width, midway between 0.62 and
                // 1, the nucleus sits in the middle of its cell.
                brush.Ball(Tubule[u + 0.0032f, side * 0.81f * Outer(u)], 0.085f * Outer(u), Tissue.Nucleus, 0.6f);
            }
        brush.Within(Tubule.Tube(Inner, DuctStart), () =>
        {
            for (float u = DuctStart + 0.04f; u <= 1; u += 0.012f)
                brush.Glow(Tubule[u], 70, Tissue.Rgb(0xF4C820), 0.6f * Ease(u, DuctStart, 0.97f));
        });
        for (int i = 0; i < 7; i++)
            brush.Cord(Oval(Corpuscle + At(-5, -3) + 19 * Toward(i * 2.4f), 21, 12, i * 2.4f), Tissue.Artery.Paler(0.1f), 5.5f, shadow: 2);
    }

    private static void DrawSolutes(Brush brush, Moment t)
    {
        const float away = 0.08f;
        for (int i = 0; i < 300; i++)
        {
            Solute kind = Solutes.Of(i);
            // Fate and chance depend only on i, so a particle repeats the same journey on each
            // lap. Exit's arms are tried in order: water with fate 0.6 misses the 0.52 arm and
            // leaves between LoopStart and Bend, while salt with that fate leaves between Bend and
            // LoopEnd. An exit of 2 is never reached, as u stays below 1.
            float u = Wrap(i / 300f + t.Now * 0.021f), exit = Exit(kind, Wrap(i * 0.618f), Dice(i, 2)), lane = Dice(i, 3, -0.6f, 0.6f);
            if (u > exit + away) continue;
            Vector2 place = Tubule[Min(u, exit), lane * Inner(u)];
            float gone = Share(u, exit, exit + away);
            // Only particles on their way out pay for the search along the vessel.
            if (gone > 0)
            {
                Vector2 from = place,
                    vessel = Enumerable.Range(0, 200).Select(j => Vessel[j / 200f]).MinBy(point => Vector2.Distance(point, from));
                // Salt from the rising limb goes into the surrounding tissue; the others head for
                // the nearest point of the vessel. The move ends at 0.7 of the way out and fading
                // starts at 0.8, so they are seen to arrive.
                place = Mix(from, kind == Solute.Salt && exit > Bend && exit < LoopEnd ? from + At(90, 20) : vessel, Ease(gone, 0, 0.7f));
            }
            Solutes.Draw(brush, kind, place, 5.4f, Ease(u, 0, 0.008f) * Ease(gone, 1, 0.8f));
        }
    }

    /// <summary>Where along the tubule something is taken back; beyond 1 it ends in the urine.</summary>
    private static float Exit(Solute kind, float fate, float chance) => (kind, fate) switch
    {
        (Solute.Waste, _) or (Solute.Water or Solute.Salt, > 0.96f) => 2,
        (Solute.Sugar, _) => Mix(0.04f, 0.6f * LoopStart, chance),
        (_, < 0.52f) => Mix(0.04f, LoopStart - 0.03f, chance),
        (Solute.Salt, _) => Mix(Bend + 0.04f, LoopEnd - 0.02f, chance),
        (_, < 0.68f) => Mix(LoopStart, Bend - 0.02f, chance),
        _ => Mix(DuctStart + 0.06f, 0.94f, chance),
    };
}
