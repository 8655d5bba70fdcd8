/*
 * Draws one contraction at two scales from a single number, half, the distance from the middle of
 * a unit to its disc. Draw works it out from the moment and hands it to DrawFibril for the small
 * striped band and to DrawUnit for the large unit and its two neighbours. The filaments keep their
 * lengths throughout, so a smaller half only makes them overlap more.
 */
namespace Film.Drawings;

/// <summary>A sarcomere between its neighbours, and above it the striped fibril that they are part of.</summary>
internal sealed class Sarcomere : IDrawing
{
    private const float Axis = 640, Thick = 270, Thin = 335, Pitch = 104, Top = 222;

    private static readonly Tissue Disc = Tissue.Of(0x9C78B8, 0x4C2C70, 0.5f);

    public void Draw(Brush brush, Moment t)
    {
        // Thin filaments reach 335 in from their disc, so their tips lie 490 - 335 = 155 from the
        // middle at first and 345 - 335 = 10 at the end. The thick ones stay 270 to either side.
        float shortened = t.After("slide: The filaments", 4, -1), half = Mix(490, 345, shortened), rowing = t.After("slide", 0.5f, -1);
        DrawFibril(brush, half);
        // The fan joins the fibril's middle unit to the large one. Its half / 5 is the 0.2 scale
        // in DrawFibril, so the two must change together.
        brush.Wash([At(Axis - half / 5, 122), At(Axis + half / 5, 122), At(Axis + half, Top - 26), At(Axis - half, Top - 26)],
            Brush.Accent, 0.1f);
        // Units stand 2 * half apart, so neighbours meet at a shared disc. The discs are drawn
        // after this loop and cover the ends of the thin filaments.
        for (int unit = -1; unit <= 1; unit++)
            brush.Faded(unit == 0 ? 1 : 0.4f, () =>
                brush.Placed(At(Axis + 2 * half * unit, Top), 1, 0, () => DrawUnit(brush, t, half, rowing)));
        foreach (int side in new[] { -1, 1 })
        {
            brush.Cord(Sampled(6, u => At(Axis + side * half + 9 * Cos(u * 6 * PI), Top + 3 * Pitch * u)), Disc, 9, shadow: 4);
            float sliding = t.After("slide: slide past");
            brush.Arrow([At(Axis + side * (half + 20), 586), At(Axis + side * (half - 130), 586)], sliding, sliding, 1.3f);
        }
        brush.Point(At(Axis - 130, Top + 1.5f * Pitch), 50, t.During("chain: Thick", "chain: thin"));
        brush.Point(At(Axis + 370, Top + Pitch), 50, t.During("chain: thin", "calcium"));
    }

    private static void DrawFibril(Brush brush, float half)
    {
        const float scale = 0.2f;
        Vector2[] fibril = Band(-40, 1320, _ => 40, _ => 122);
        brush.Fill(fibril, Filaments.Actin.Paler(0.45f), 40, shadow: 6);
        brush.Within(fibril, () =>
        {
            // At the shortest, units lie 2 * 345 * 0.2 = 138 apart, and six to a side still reach
            // beyond both ends of the band.
            for (int unit = -6; unit <= 6; unit++)
            {
                float x = Axis + 2 * half * unit * scale;
                brush.Within(Band(x - Thick * scale, x + Thick * scale, _ => 0, _ => 160), () =>
                    brush.Fill(Band(x - 150, x + 150, _ => 40, _ => 122), Filaments.Myosin, 40));
                // The pale zone that no thin filament reaches shrinks from 155 * 0.2 = 31 to 10 *
                // 0.2 = 2 on either side. The floor keeps its width above zero.
                float bare = Max(2, half - Thin) * scale;
                brush.Wash(Band(x - bare, x + bare, _ => 0, _ => 160), Brush.White, 0.22f);
                brush.Line([At(x + half * scale, 0), At(x + half * scale, 160)], Disc.Shade, 4, 0.85f);
            }
            for (float y = 46; y < 120; y += 7) brush.Line([At(0, y), At(1280, y)], Filaments.Myosin.Shade, 1, 0.13f);
        });
    }

    private static void DrawUnit(Brush brush, Moment t, float half, float rowing)
    {
        brush.Cord([At(0, 0.2f * Pitch), At(0, 2.8f * Pitch)], Disc.Paler(0.4f), 4);
        for (int row = 0; row <= 3; row++)
            foreach (int side in new[] { -1, 1 })
            {
                float y = row * Pitch, middle = y + Pitch / 2;
                for (int bead = 0; bead < 62; bead++)
                {
                    // Whole-number division puts beads 0 and 1 at one place, 2 and 3 at the next;
                    // the odd one is half a wave off, which makes two strands wind round each
                    // other. The last pair lies at 8 + 321 = 329.
                    float along = 8 + (Thin - 14) * (bead / 2) / 30;
                    brush.Ball(At(side * (half - along), y + 5.5f * Sin(along / 22 + bead % 2 * PI)), 7,
                        bead % 2 == 0 ? Filaments.Actin.Darker(0.2f) : Filaments.Actin);
                }
                // Four thin rows enclose three thick ones, so the last thin row has no thick
                // filament below it.
                if (row == 3) continue;

                // Titin, the spring that keeps the thick filament in the middle.
                brush.Line(Sampled(90, u => At(side * Mix(Thick, half, u), middle + 7 * Sin(u * Tau * 9) * Visit(u))),
                    Tissue.Nerve.Shade, 2, 0.7f);
                List<Vector2[]> heads = [];
                for (int i = 0; i < 12; i++)
                {
                    float x = 60 + 19 * i, up = i % 2 * 2 - 1;
                    (float reach, float swing) = Filaments.Stroke(Wrap(t.Now * 0.9f + Dice(i, row * 2 + side + 5)));
                    // At rest the tip stands 8 beyond x. When rowing, a swing from 0 to 1 takes it
                    // from 12 outside x to 12 inside, towards the middle, as the thin filaments
                    // move.
                    Vector2 root = At(side * (x - 14), middle + up * 8),
                        tip = At(side * (x + Mix(8, 12 - 24 * swing, rowing)), middle + up * (29 + 8 * reach * rowing));
                    heads.AddRange([new[] { root, tip }.Thick(2.6f), Oval(tip, 10, 6.5f, (tip - root).Angle())]);
                }
                brush.Fill(heads, Filaments.Myosin.Paler(0.1f), 6);
            }
        // The shafts come last so that they cover the roots of the heads, which sit 8 off the
        // axis.
        for (int row = 0; row < 3; row++)
            brush.Fill(new Course([At(-Thick, (row + 0.5f) * Pitch), At(Thick, (row + 0.5f) * Pitch)])
                .Tube(u => 7 + 6 * Visit(u, 0.15f), round: true), Filaments.Myosin, 12, shadow: 3);
    }
}
