/*
 * Animates heads on a thick filament that drag a beaded thin filament to the left, two beads per
 * turn. Draw turns the narration cues into a running count of turns. DrawActin is shifted by the
 * whole turns plus an eased fraction, while DrawHead is posed by the fraction alone. The heads
 * take their pose from Filaments.Stroke, whose swing rises over the same 0.2 to 0.45 as the
 * filament's shift, so a head and the bead it holds move together.
 */
namespace Film.Drawings;

/// <summary>Myosin heads at work on an actin filament, very large.</summary>
internal sealed class CrossBridge : IDrawing
{
    /// <summary>
    /// A step is 116 units and the strands' wave repeats every 812. Step has to stay a whole number
    /// of beads, or the heads would meet gaps from the second turn on.
    /// </summary>
    private const float Bead = 58, Row = 200, Step = 2 * Bead, Twist = 14 * Bead;

    private static readonly Tissue Cord = Tissue.Of(0xF8E8C0, 0xA88850, 0.5f), Lock = Tissue.Of(0xB088CC, 0x583080, 0.5f);
    private static readonly Tissue Calcium = Tissue.Of(0x60D870, 0x1C7C34, 0.9f), Phosphate = Tissue.Of(0xFFD030, 0xB87808, 0.9f);

    public void Draw(Brush brush, Moment t)
    {
        (string Cue, float Phase)[] marks =
        [
            ("pull: takes", 0), ("pull: and swings", 0.19f), ("pull: along", 0.45f), ("fuel", 0.47f), ("fuel: frees", 0.55f),
                ("fuel: Splitting", 0.68f),
            ("fuel: next", 1),
        ];
        float turns = t.Through(marks) + Max(0, t.Since("fuel: next")) / 2.2f;
        // At 1.5 turns this is 232 and at 2.1 turns still 232, so nothing jumps where one turn
        // ends and the next begins.
        float pulled = Step * (Floor(turns) + Ease(Wrap(turns), 0.2f, 0.45f));
        DrawActin(brush, t, pulled);
        for (int strand = 0; strand < 5; strand++)
            brush.Cord(Graph(-40, 1320, x => 530 + 19 * strand + 5 * Sin(x / 70 + strand * 2)),
                Filaments.Myosin.Darker(0.1f + 0.05f * strand), 17, shadow: 3);
        // These come to 358 and 880. DrawHead takes 10 off for the tip, which leaves 348 and 870,
        // the centres of beads 6 and 15 in the near strand.
        foreach (float x in new[] { 14 * Bead + 10 - Twist / 2 - Bead, 14 * Bead + 10 + Bead })
            DrawHead(brush, x, Wrap(turns));
        float pulling = t.During("pull: pulling", "fuel");
        brush.Arrow(Points("760,76 540,76"), pulling, pulling, 1.5f);
    }

    private static void DrawActin(Brush brush, Moment t, float pulled)
    {
        float uncovered = t.After("calcium: uncovers", 1.6f);
        for (int strand = 0; strand < 2; strand++)
            for (int i = -1; i < 31; i++)
            {
                Vector2 place =
                    At((i + 0.5f * (1 - strand)) * Bead - pulled, Row + (strand * 2 - 1) * 22 + 5 * Sin(i * Tau / 14 + strand * PI));
                brush.Fill(Blob(place, new(32), i + 40 * strand, 0.06f),
                    strand == 0 ? Filaments.Actin.Darker(0.25f) : Filaments.Actin, 30, shadow: 3);
                if (strand == 1) brush.Fill(Oval(place + At(0, 17), 13, 9),
                    Tissue.Of(0x284C94, 0x101C48).Toward(Phosphate, Bump(uncovered, 0.8f, 0.5f)), -7);
            }

        // Tropomyosin lies over the binding sites until calcium on the troponin rolls it aside.
        float Cover(float x) => Row + Mix(38, -2, uncovered) + 5 * Sin((x + pulled) / Bead * Tau / 14 + PI);
        // Adding pulled to x gives back the bead number, so the cord's wave travels with the near
        // strand. Its mean height goes from 238, level with the sites, to 198.
        brush.Cord(Graph(-40, 1320, Cover), Cord, 10, shadow: 4);
        for (int i = 0; i < 5; i++)
        {
            float x = 170 + Twist / 2 * i - pulled, bound = t.After("calcium: calcium", 1.6f, 0.15f * i - 0.5f);
            Vector2 seat = At(x, Cover(x) - 8);
            brush.Fill([Oval(seat, 26, 16, -0.3f), Circle(seat + At(14, -16), 16), Circle(seat + At(-20, 4), 13)], Lock, 14, shadow: 4);
            brush.Ball(Mix(At(x - 60 + 40 * i, -30), seat + At(16, -30), bound), 11, Calcium);
        }
        for (int i = 0; i < 14; i++)
            brush.Ball(At(Mix(40, 1240, Wrap(i * 0.618f)), Mix(-40, Dice(i, 1, 30, 110), t.After("calcium: releases", 1.6f, Dice(i, 2))))
                + 14 * Drift(i, t.Now * 0.6f), 9, Calcium, 0.8f);
    }

    private static void DrawHead(Brush brush, float x, float phase)
    {
        (float reach, float swing) = Filaments.Stroke(phase);
        Vector2 hinge = At(x - 80, 450 - 16 * reach), tip = At(x - Step * swing - 10, Mix(305, 247, reach));
        float lean = (tip - hinge).Angle();
        // The head is outlined with its tip at 0,0 and y growing back toward the hinge; this turns
        // and moves such points into the picture.
        Vector2 On(Vector2 point) => tip + point.Turned(lean + PI / 2);
        foreach (int strand in new[] { -1, 1 })
        {
            var tail = new Course(new[] { At(x - 380, 530), At(x - 220, 508), At(x - 120, 478), hinge }.Curved());
            brush.Cord(tail.Line(0, 1, u => 6 * strand * Sin(u * 16)), Filaments.Myosin, 9, shadow: 3);
        }
        Vector2[] head = Points("0,2 26,4 44,34 42,78 18,116 -14,118 -38,84 -44,36 -26,4").Closed().Moved(On);
        brush.Fill([head, new[] { hinge, On(At(0, 100)) }.Thick(13, 18)],
            Filaments.Myosin.Paler(0.08f) with { Relief = Relief.Mottle }, 34, shadow: 7);
        Vector2 pocket = On(At(16, 66));
        brush.Fill(Oval(pocket, 20, 14, lean), Filaments.Myosin.Darker(0.4f), -10);

        // ATP comes with three phosphates. One is split off as the head is cocked, and the rest leaves after the next pull.
        float coming = Ease(phase, 0.455f, 0.55f), leaving = Ease(phase, 0.25f, 0.44f),
            split = phase < 0.45f ? 1 : Ease(phase, 0.68f, 0.76f);
        // The two cases meet at 0.45, where the old fuel has faded out and the new has not yet
        // appeared. When the phase wraps from 1 to 0, both put the fuel in the pocket with its
        // phosphate split off, so the change does not show.
        Vector2 fuel = pocket + (phase < 0.45f ? leaving * At(130, 70) : (1 - coming) * At(190, 50));
        float shown = phase < 0.45f ? 1 - leaving : Ease(coming, 0, 0.3f);
        brush.Glow(pocket, 90, Phosphate.Lit, 0.8f * Bump(phase, 0.74f, 0.08f));
        brush.Fill(Sampled(6, u => fuel + 15 * Toward(u * Tau)), Tissue.Of(0xFF9830, 0xB04C08, 0.7f), 7, shown);
        for (int i = 1; i <= 3; i++) brush.Ball(fuel + At(6 + 15 * i, 0) + (i == 3 ? split * At(14, 14) : default), 9, Phosphate, shown);
    }
}
