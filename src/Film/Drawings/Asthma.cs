/*
 * Draws an airway in cross-section and lengthwise while it tightens, swells, fills with mucus and
 * is then eased. Draw turns the time into one Airway value, and both views take their measures
 * from it, so they stay in step. The cross-section is painted about its own origin through Placed,
 * from the outer wall inwards to the lining and then the pollen and mast cells. The lengthwise
 * view uses the coordinates of the whole picture and adds the moving air and the trapped air in
 * the sacs.
 */
namespace Film.Drawings;

/// <summary>A small airway, cut across on the left and lengthwise, with its air sacs, on the right.</summary>
internal sealed class Asthma : IDrawing
{
    /// <summary>
    /// Surface puts this many waves into the lining, and the vessels and mast cells are spaced by
    /// the same count. Their fractions of a fold stay meaningful only while all of them share it.
    /// </summary>
    private const int Folds = 9;
    private const float Duct = 985;

    private static readonly Vector2 Centre = At(370, 335);
    private static readonly Tissue Mucus = Tissue.Of(0xE6E6A0, 0x94A048, 0.9f, Relief.Mottle), Pollen = Tissue.Of(0xE8B030, 0x946010, 0.3f);

    public void Draw(Brush brush, Moment t)
    {
        // Relief comes in two steps: the first brings 0.7 of it, the second the remaining 0.3.
        float eased = Ease(t.Between("eases: relaxes", "eases: again") * 0.7f + 0.3f * t.After("eases: again", 1.5f));
        // Relief is uneven by design of the factors: tightness and trapping go to zero, but a
        // quarter of the swelling and 0.08 of the mucus remain. The mucus has cleared that far
        // once eased reaches 0.7.
        var airway = new Airway(t.After("muscle: tightens", 3) * (1 - eased), t.After("swell: swells", 3) * (1 - 0.75f * eased),
            t.After("mucus: thick", 3.2f) * (1 - 0.92f * Ease(eased, 0, 0.7f)), Ease(t.Between("mucus", "eases")) * (1 - eased));
        float near = t.After("react", 1.8f, -1) * (1 - t.After("muscle", 1.6f, -0.4f));
        brush.Look(Mix(At(640, 360), Centre + At(0, -130), near), 1 + 1.5f * near);
        brush.Placed(Centre, 1, 0, () =>
        {
            DrawWall(brush, airway);
            DrawLining(brush, t, airway);
            DrawTrigger(brush, t, airway);
            float squeeze = t.During("muscle: tightens", "swell");
            for (int i = 0; i < 4; i++)
                brush.Arrow([Toward(PI / 4 + i * PI / 2) * (airway.Outer + 100), Toward(PI / 4 + i * PI / 2) * (airway.Outer + 26)],
                    squeeze, squeeze, 1.2f);
        });
        DrawLengthwise(brush, t, airway);
    }

    private static void DrawWall(Brush brush, Airway airway)
    {
        brush.Fill(Blob(default, new(airway.Outer + 18), 3, 0.012f, lobes: 20), Tissue.Membrane, 18, shadow: 10);
        brush.Fill(Circle(default, airway.Outer), Tissue.Muscle.Darker(0.35f), 4);
        Tissue muscle = Tissue.Muscle.Smooth.Toward(Tissue.Artery, 0.45f * airway.Tight);
        for (int row = 0; row < 3; row++)
        {
            // The ring between Inner and Outer is shared by three rows. It grows from 32 to 50 as
            // the muscle tightens, so a row goes from about 10.7 to 16.7.
            float thickness = (airway.Outer - airway.Inner) / 3, radius = airway.Inner + thickness * (row + 0.5f);
            // A cell spans 1.08 of its ninth, so its tips overlap the neighbours', and the shift
            // of 0.45 staggers the rows.
            Course[] cells = [.. Enumerable.Range(0, 9)
                .Select(i => new Course(Sampled(16, u => radius * Toward((i + row * 0.45f + u * 1.08f) * Tau / 9))))];
            brush.Fill(cells.Select(cell => cell.Tube(u => 0.62f * thickness * Sin(PI * u))), muscle, 0.55f * thickness);
            foreach (Course cell in cells) brush.Wash(Oval(cell[0.5f], 10, 2.6f, cell.Heading(0.5f)), Tissue.Nucleus.Shade, 0.5f);
        }
        brush.Fill(Circle(default, airway.Inner), Tissue.Gut.Paler(0.2f).Toward(Tissue.Inflamed, 0.55f * airway.Swollen), 5);
        for (int i = 0; i < Folds; i++)
        {
            // The lining lies furthest out at 0.75 of a fold, so 0.72 puts the vessels close to
            // the outward bends.
            float angle = (i + 0.72f) * Tau / Folds;
            Vector2 place = Toward(angle) * Mix(airway.Inner, airway.Foot(angle), 0.42f);
            brush.Fill(Oval(place, 10 + 5 * airway.Swollen, 6 + 5 * airway.Swollen, angle + PI / 2),
                i % 3 == 0 ? Tissue.Vein : Tissue.Artery, -6);
        }
    }

    private static void DrawLining(Brush brush, Moment t, Airway airway)
    {
        Vector2[] lumen = Sampled(240, u => Toward(u * Tau) * airway.Surface(u * Tau));
        brush.Wash(Sampled(240, u => Toward(u * Tau) * airway.Foot(u * Tau)), Tissue.Mucosa.Shade);
        brush.Fill(lumen, Mucus, -14);
        // Without mucus the opening follows the lining 6 units inside it. At full mucus it becomes
        // an uneven hole of radius about 25, unrelated to the folds.
        float Open(float angle) => Mix(airway.Surface(angle) - 6, 25 + 7 * Sin(2 * angle + 1) + 4 * Sin(3 * angle), airway.Slime);
        brush.Fill(Sampled(240, u => Toward(u * Tau) * Min(Open(u * Tau), airway.Surface(u * Tau) - 5)), Gases.Space, -0.6f * Open(0));
        for (int i = 0; i < 216; i++)
        {
            // The lag of 0.35 from one hair to the next makes the beat travel round the ring. It
            // dies away as the mucus rises to 1.
            float angle = i * Tau / 216, sway = 0.022f * Sin(t.Now * 5 - i * 0.35f) * (1 - airway.Slime);
            brush.Line([Toward(angle) * airway.Surface(angle), Toward(angle + sway) * (airway.Surface(angle) - 11 + 3 * airway.Tight)],
                Tissue.Mucosa.Shade, 1.1f, 0.5f);
        }
        Tissue cell = Tissue.Mucosa.Paler(0.2f).Toward(Tissue.Inflamed, 0.4f * airway.Swollen);
        // One cell in six, starting with number 2, has the colour of mucus, which makes nine of
        // the 54.
        brush.Lining(54, u => Toward(u * Tau) * airway.Foot(u * Tau), u => Toward(u * Tau) * airway.Surface(u * Tau),
            u => (int)(u * 54) % 6 == 2 ? Mucus.Paler(0.2f) : cell);
    }

    /// <summary>Pollen settles on the lining, and the mast cells under it let their grains go.</summary>
    private static void DrawTrigger(Brush brush, Moment t, Airway airway)
    {
        for (int i = 0; i < Folds; i++)
        {
            // At a quarter of a fold the sine in Surface peaks, so the grains and mast cells sit
            // where the lining stands furthest into the airway.
            float angle = (i + 0.25f) * Tau / Folds, landed = t.After("trigger: pollen", 2.6f, Dice(i, 1, 0, 1.2f)),
                gone = 1 - t.After("mucus", 2);
            // The grain's spikes reach 14 from its middle, so stopping 17 short leaves 3 units
            // between it and the lining.
            Vector2 grain = Mix(60 * Drift(i, t.Now * 0.4f), Toward(angle) * (airway.Surface(angle) - 17), landed);
            float shown = t.After("trigger", 0.8f, Dice(i, 2, 0, 1)) * gone;
            // Two folds in three receive pollen. The absolute sine gives twelve spikes round the
            // outline.
            if (i % 3 != 1) brush.Fill(Sampled(72, u => grain + Toward(u * Tau + i) * (10 + 4 * Pow(Abs(Sin(u * Tau * 6)), 3))),
                Pollen, 10, shown, shadow: 2);

            Vector2 place = Toward(angle) * Mix(airway.Inner, airway.Foot(angle), 0.5f);
            float size = 11 + 3 * airway.Swollen, released = t.After("react: release", 2.8f, Dice(i, 3, -0.3f, 0.3f));
            brush.Glow(place, 48, Tissue.Rgb(0xB070E0), 0.5f * Bump(released, 0.5f, 0.5f));
            brush.Fill(Blob(place, new(size), i), Tissue.WhiteCell.Toward(Tissue.Nucleus, 0.3f), size, shadow: 2);
            for (int j = 0; j < 12; j++)
            {
                // Four granules stay in the cell at full strength. The other eight fly out with
                // released and fade once the muscle squeezes.
                float flown = j < 4 ? 0 : released;
                brush.Ball(place + Toward(j * 2.4f) * (Dice(j, i, 2, 8) + flown * Dice(j, i + 9, 16, 44)), 2.4f + flown,
                    Tissue.Nucleus.Darker(0.2f), j < 4 ? 1 : 1 - t.After("muscle: squeezes", 1.5f));
            }
        }
    }

    private static void DrawLengthwise(Brush brush, Moment t, Airway airway)
    {
        // Trapped air enlarges the sacs and leaves less room for breathing: the base size goes
        // from 0.92 to 1.16, and the swing drops from 0.09 to 0.027.
        float breath = 0.5f - 0.5f * Cos(t.Now * Tau / 4),
            size = 0.92f + 0.09f * breath * (1 - 0.7f * airway.Trapped) + 0.24f * airway.Trapped;
        Vector2 middle = At(Duct, 350 + 112 * size);
        // The seven outer sacs leave a gap at the top, where the duct enters. The middle is entry
        // 0, making eight places for air.
        Vector2[] sacs = [middle, .. Enumerable.Range(0, 7).Select(i => middle + 96 * size * Toward(-0.75f + i * (PI + 1.5f) / 6))];
        // This is 1 above y = 300 and 0 below 400, so tightening and mucus act on the airway and
        // leave the duct near the sacs unchanged.
        float Narrowing(float y) => Ease(y, 400, 300);
        // The ripple repeats after 56 and pinches at y = 20, 76 and so on. The muscle bundles
        // below are placed with the same start and step, so changing one means changing the other.
        float Outer(float y) => Mix(44, 82 - 15 * airway.Tight, Narrowing(y)) - 4 * airway.Tight * Narrowing(y) * Cos((y - 20) * Tau / 56);
        float Inner(float y) => Mix(34, 52 - 20 * airway.Tight - 12 * airway.Swollen,
            Narrowing(y)) - 3 * airway.Tight * Narrowing(y) * Cos((y - 20) * Tau / 56);
        // The floor of 4 keeps a passage open. At y = 20 with everything at 1, Inner is 17, and
        // zero noise leaves 17 - 3 - 9.75 = 4.25, so a little more noise would take it lower. The
        // air balls subtract 4 from this, and the floor keeps their spread from turning negative.
        float Open(float y) => Max(4, Inner(y) - 3 - 13 * airway.Slime * Narrowing(y) * (0.75f + 0.35f * Noise(y / 40)));
        // The band is built along x and its axes are then swapped, so it runs down the page about
        // Duct.
        Vector2[] Tube(Func<float, float> half, float end) =>
            Band(-60, end, y => half(y), y => -half(y)).Moved(point => At(Duct + point.Y, point.X));

        brush.Fill([.. sacs.Select(sac => Circle(sac, 57 * size)), Circle(middle, 100 * size)],
            Tissue.Lung with { Relief = Relief.Mottle }, 14, shadow: 8);
        brush.Fill(Tube(Outer, 400), Tissue.Gut.Paler(0.2f).Toward(Tissue.Inflamed, 0.55f * airway.Swollen), 12);
        brush.Fill(Tube(y => Inner(y) + 9, 390), Tissue.Mucosa.Toward(Tissue.Inflamed, 0.5f * airway.Swollen), 5);
        brush.Fill(Tube(Inner, 390), Mucus, -10);
        // The tube ends at 450, inside the air of the middle chamber, so the passage and sacs join
        // without a wall between them.
        brush.Fill([Tube(Open, 450), .. sacs.Select(sac => Circle(sac, 47 * size)), Circle(middle, 84 * size)], Gases.Space, -26);
        foreach (Vector2 sac in sacs) brush.Fill(Circle(sac, 40 * size), Gases.Space.Toward(Tissue.Lung, 0.25f), -30, 0.75f);
        for (float y = 20; y < 330; y += 56)
            foreach (float side in new[] { -1, 1 })
                brush.Fill(Oval(At(Duct + side * (Outer(y) - 6), y), 21, 9 + 5 * airway.Tight, PI / 2),
                    Tissue.Muscle.Toward(Tissue.Artery, 0.45f * airway.Tight), 10, shadow: 2);

        // The speed of the air changes with the attack. Travelled receives it as a function of the
        // moment, because multiplying the current speed by the time would make the balls jump
        // whenever it changed.
        float way = t.Travelled(then => Sin(then.Now * Tau / 4) * Mix(0.5f, 0.14f, then.During("muscle: tightens", "eases: opens", 3)));
        for (int i = 0; i < 34; i++)
        {
            float u = Wrap(i / 34f + way), y = Mix(-20, 440, u);
            brush.Ball(At(Duct + Dice(i, 1, -1) * (Open(y) - 4), y), 5, Gases.Fresh, Visit(u, 0.06f));
        }
        // The first 16 balls, two to a sac, are fresh and dim to 0.4. The other 48 are stale and
        // appear in turn as trapping grows: i = 16 over 0 to 0.14, i = 63 over 0.84 to 0.98.
        for (int i = 0; i < 64; i++)
            brush.Ball(sacs[i % 8] + 22 * size * Toward(i / 8 * 2.4f + i) + 12 * Drift(i, t.Now * 0.6f), 5,
                i < 16 ? Gases.Fresh : Gases.Stale,
                i < 16 ? 1 - 0.6f * airway.Trapped : Ease(airway.Trapped, (i - 16) / 56f, (i - 8) / 56f));

        // Breathing out suffers more than breathing in: at full tightness weak is 0.45, so the
        // inward arrow is 67.5 long and the outward one, using the square, about 30.
        float flow = Sin(t.Now * Tau / 4), weak = 1 - 0.55f * airway.Tight;
        brush.Arrow([At(Duct + 135, 110), At(Duct + 135, 110 + 150 * weak)], Ease(flow, 0.1f, 0.5f), 1, 1.4f * weak);
        brush.Arrow([At(Duct + 135, 110 + 150 * weak * weak), At(Duct + 135, 110)], Ease(-flow, 0.1f, 0.5f), 1,
            1.4f * Max(0.4f, weak * weak));
    }

    /// <summary>
    /// The four amounts run from 0 to 1, and the radii build on each other: Outer gives Inner,
    /// Inner gives Surface, and Surface gives Foot. With all at 0 they are 262, 230 and about 166
    /// for the lining; with all at 1 they are 224, 174 and about 80. A change to Outer therefore
    /// moves the whole section.
    /// </summary>
    private readonly record struct Airway(float Tight, float Swollen, float Slime, float Trapped)
    {
        public float Outer => 262 - 38 * Tight;

        /// <summary>Where the muscle ends. It thickens as it shortens.</summary>
        public float Inner => Outer - 32 - 18 * Tight;

        /// <summary>
        /// The outer edge of the lining cells, which follows the folds because it is measured from
        /// Surface.
        /// </summary>
        public float Foot(float angle) => Surface(angle) + 32 + 3 * Swollen;

        /// <summary>The lining cannot shrink, so it is thrown into folds.</summary>
        public float Surface(float angle) =>
            Inner - 64 - 30 * Swollen - (3 + 15 * Tight) * Sin(Folds * angle) * (1 + 0.25f * Sin(2 * angle));
    }
}
