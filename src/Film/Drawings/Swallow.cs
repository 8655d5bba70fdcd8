/*
 * Draws a swallow as a cut through the head, with the moving parts led by one Gulp that Draw
 * computes from the moment. Positions along the mouth and gullet are shares of Roof, and Gulp.Gap
 * tells how far the opposite wall lies from it, so the tongue and the wall behind the larynx make
 * way for the food by the same rule. The head is painted first, then the throat's hollow, the
 * mouth and the larynx, and the food and breath go on top.
 */
namespace Film.Drawings;

/// <summary>The head cut through its middle, facing left, while a mouthful is swallowed.</summary>
internal sealed class Swallow : IDrawing
{
    /// <summary>Places along the roof of the food's way: where the tongue ends, and where the larynx begins.</summary>
    private const float TongueRoot = 0.56f, Larynx = 0.62f;

    /// <summary>The palate, the back wall of the throat and that of the gullet. All that moves is measured from it.</summary>
    private static readonly Course Roof = new("424,292 462,262 520,250 590,254 655,276 700,328 716,400 720,480 724,560 732,660 742,790");

    private static readonly Vector2[] Profile =
        Points("410,-60 388,40 396,84 356,146 324,194 338,216 376,226 372,258 362,282 386,300 386,300 366,318 "
        + "384,352 376,394 392,434 444,452 516,466 562,494 578,552 596,624 604,800 604,800 930,800 930,800 "
        + "900,580 906,420 960,280 994,110 970,-60").Closed();

    private static readonly Tissue Cavity = Tissue.Of(0xB05C68, 0x501828, 0.3f, Relief.Mottle), Flesh = Tissue.Gut.Paler(0.2f);

    public void Draw(Brush brush, Moment t)
    {
        // Falls from 1 to 0 when the airway opens again and so brings the tongue, palate, larynx
        // and lid back to rest together.
        float over = 1 - t.After("squeeze: the airway", 1);
        // The steps of Food add up to 0.14 + 0.17 + 0.06 + 0.06 + 0.2 + 0.55 = 1.18, beyond the
        // 1.1 at which the mouthful has faded out. A change to one step moves the food at all
        // later cues.
        var gulp = new Gulp(
            Food: 0.14f + 0.17f * t.After("tongue: pushes", 2.6f) + 0.06f * t.After("palate", 4) + 0.06f * t.After("larynx", 5)
                + 0.2f * t.After("squeeze", 2.8f) + 0.55f * t.After("squeeze: into", 2.6f, -0.4f),
            Pressing: t.After("tongue: presses", 1.2f) * over, Palate: t.After("palate: rises", 1.4f) * over,
            Lift: t.After("larynx: lifts", 1.4f) * over, Lid: t.After("larynx: folds", 1.4f, -0.3f) * over);
        float near = t.After("palate", 3);
        brush.Look(Mix(At(640, 340), At(630, 400), near), 1.02f + 0.33f * near);
        DrawHead(brush);
        DrawThroat(brush, gulp);
        DrawMouth(brush, gulp);
        DrawLarynx(brush, gulp);
        // The strip starts 1 off the roof and is as thick as Gulp.Thickness, while Gap leaves 4
        // more than that, so the food does not touch the tongue. Min stops it at the gullet's end.
        brush.Fill(Roof.Strip(_ => 1, u => 1 + gulp.Thickness(u), gulp.Food - Gulp.Reach, Min(1, gulp.Food + Gulp.Reach)), Stomach.Food, 20,
            Ease(gulp.Food, 1.1f, 1));
        // Breath shows before the tongue pushes and again after the swallow; in between both terms
        // are 0, as the airway is shut.
        DrawBreath(brush, t, Max(1 - t.After("tongue: pushes"), t.After("squeeze: Then", 1, 0.6f)));
        float path = t.During("cross: its path", "tongue");
        brush.Arrow(Points("576,274 630,316 672,390 706,470 720,590"), path, t.After("cross: its path", 1.4f));
        brush.Point(At(686, 424), 50, t.During("cross: the air", "tongue"));
        brush.Point(At(680, 246), 52, t.During("palate: rises", "larynx"));
        brush.Point(At(654, 446), 62, t.During("larynx: epiglottis", "squeeze"));
        float lifting = t.During("larynx: lifts", "larynx: epiglottis");
        brush.Arrow(Points("556,600 536,526"), lifting, lifting);
    }

    private static void DrawHead(Brush brush)
    {
        brush.Fill(Profile, Tissue.Skin, 16, shadow: 8);
        // The flesh, skull and spine run past the outline of the head, so they are clipped to it.
        brush.Within(Profile, () =>
        {
            brush.Fill(Points("420,-60 408,60 420,120 400,240 402,400 450,436 530,448 580,482 596,560 620,800 "
                + "900,800 876,580 884,410 940,270 972,110 950,-60").Closed(), Flesh, 3);
            brush.Cord(Points("906,300 872,420 868,580 888,780").Curved(), Tissue.Muscle.Paler(0.25f), 18);
            Vector2[] skull = Points("440,-70 436,20 520,42 610,56 690,110 770,190 850,232 922,190 952,90 930,-70").Closed();
            brush.Fill([skull, skull.Thick(12), Points("620,84 700,140 752,196").Thick(22, 10)], Tissue.Bone, 6);
            DrawBrain(brush, skull);
            // Nine vertebrae stand 62 apart, and the square of i bends the column backwards, by
            // 25.6 at the last. Each disc lies 31 lower, halfway to the next bone.
            for (int i = 0; i < 9; i++)
            {
                Vector2 middle = At(772 + i * i * 0.4f, 262 + 62 * i);
                brush.Fill(Oval(middle + At(0, 31), 27, 8), Tissue.Cartilage, 5);
                brush.Fill(Points("-27,-23 0,-22 27,-23 25,0 27,23 0,22 -27,23 -24,0").Closed().Moved(point => point + middle),
                    Tissue.Bone, 7);
            }
        });
    }

    private static void DrawBrain(Brush brush, Vector2[] skull)
    {
        Tissue brain = Tissue.Of(0xF0CCC0, 0xA87874, 0.3f);
        // A dark ground inside the skull shows between the folds as their furrows.
        brush.Fill(skull, brain.Darker(0.6f), -10);
        brush.Fill([Points("730,30 780,160 816,260 826,420 834,600 850,800").Curved().Thick(24, 10), Oval(At(744, 116), 40, 28, 1.1f)],
            brain.Paler(0.3f), 20, shadow: 3);
        brush.Fill(Oval(At(868, 160), 64, 52, -0.3f), brain.Darker(0.12f), 26, shadow: 3);
        for (int i = 0; i < 11; i++) brush.Line([At(830, 158), At(868, 160) + At(58, 47) * Toward(0.42f * i - 2.1f)], Brush.White, 2, 0.5f);
        brush.Within(skull, () =>
        {
            string[] gyri =
            [
                "430,-34 560,-20 700,-44 830,-30 950,-40", "440,6 540,18 640,22 740,-4 850,10 950,4",
                "760,46 850,52 950,44", "810,84 880,86 950,84",
            ];
            foreach (string gyrus in gyri)
            {
                var fold = new Course(gyrus);
                // Multiplying by the fold's length makes the wiggle depend on distance, so long
                // and short folds have waves of the same size, about 82 long.
                brush.Cord(fold.Line(0, 1, u => 7 * Sin(u * fold.Length / 13)), brain, 21, shadow: 3);
            }
        });
    }

    private static void DrawThroat(Brush brush, Gulp gulp)
    {
        // Negative offsets lie behind the roof, away from the food. The muscle swells from 17 to
        // 26 at 0.13 behind the mouthful, where it squeezes.
        brush.Fill(Roof.Strip(_ => 4, u => -17 - 9 * Bump(u, gulp.Food - 0.13f, 0.07f), 0.36f),
            Tissue.Muscle.Toward(Tissue.Artery, 0.3f * gulp.Pressing), 8);
        // One closed outline: along the nose to the back of the throat, down the roof's line and
        // up the front. The order matters, as the parts are joined end to end.
        Vector2[] spaces =
        [
            .. Points("346,208 372,176 410,126 450,78 540,72 616,112 684,162 712,230 716,340").Curved(), .. Roof.Line(0.5f, 1),
            .. Points("650,790 634,640 616,550 606,470 560,420 470,380 412,330 390,300 412,270 400,222").Curved(),
        ];
        // The line goes before the fill, so that only its outer half remains as a rim.
        brush.Line(spaces, Tissue.Mucosa.Lit, 9);
        brush.Fill(spaces, Cavity, -30);
        (string, float)[] conchae = [("430,192 500,180 596,196", 15), ("456,144 516,134 592,156", 13), ("510,100 548,102 584,120", 8)];
        foreach ((string concha, float size) in conchae)
            brush.Cord(Points(concha).Curved(), Tissue.Mucosa, size, 0.5f * size, shadow: 4);
    }

    private static void DrawMouth(Brush brush, Gulp gulp)
    {
        // The tongue's top is the roof moved by Gap, so it dips under the food and presses up
        // behind it without a shape of its own.
        Vector2[] surface = Roof.Line(0.01f, TongueRoot, gulp.Gap);
        Vector2[] tongue = [.. surface,
            .. new[] { surface[^1], gulp.Lifted(At(606, 456)), At(520, 432), At(448, 400), At(438, 346), surface[0] }.Curved()];
        brush.Cord([At(430, 416), gulp.Lifted(At(592, 462))], Tissue.Muscle, 13, 9);
        brush.Fill(tongue, Tissue.Muscle.Paler(0.16f), 22, shadow: 4);
        // The fibres fan out from the chin to every sixth point of the surface, so they move with
        // it.
        brush.Within(tongue, () =>
        {
            for (int i = 4; i < surface.Length; i += 6)
                brush.Line(new[] { At(442, 388), Mix(At(500, 384), surface[i], 0.4f), surface[i] }.Curved(),
                    Tissue.Muscle.Shade, 1.3f, 0.25f);
        });
        brush.Cord(surface, Tissue.Mucosa, 4.5f);

        // The soft palate blends from hanging to raised, its tip going from (664, 320) to (703,
        // 280) against the back wall. Both poses need the same number of points.
        Vector2[] soft = Mix(Points("570,238 626,248 656,282 664,320"), Points("570,238 636,234 694,238 703,280"), gulp.Palate).Curved();
        Vector2[] hard = Points("396,226 470,222 584,224 584,246 520,247 462,258 428,284 406,274").Closed();
        brush.Fill([hard, new Course(soft).Tube(u => 13 + 4 * Bump(u, 0.4f, 0.4f) - 6 * u * u, round: true)], Tissue.Mucosa, 10, shadow: 3);
        brush.Fill(Points("402,231 470,228 580,229 578,239 516,240 458,250 426,272 410,266").Closed(), Tissue.Bone, 5);
        brush.Fill(Points("410,340 430,338 436,380 440,414 420,428 400,412 406,376").Closed(), Tissue.Bone, 9, shadow: 2);
        Tissue tooth = Tissue.Of(0xFFFDF4, 0xA89C84, 0.8f);
        brush.Fill(Points("424,250 421,280 404,306 402,282").Closed(), tooth, 7, shadow: 2);
        brush.Fill(Points("413,302 424,324 422,362 410,328").Closed(), tooth, 7, shadow: 2);
    }

    private static void DrawLarynx(Brush brush, Gulp gulp)
    {
        // The larynx begins at 0.62 of the roof at rest and at 0.585 when lifted, still below the
        // tongue's root at 0.56.
        float top = Larynx - 0.035f * gulp.Lift;
        Vector2[] front = Points("612,476 614,540 630,630 648,800").Moved(gulp.Lifted).Curved();
        // The front runs down and the roof's line is taken from 1 back to top, so the outline goes
        // round without crossing itself. The extra 14 leaves room for the wall between airway and
        // gullet.
        brush.Fill([.. front, .. Roof.Line(1, top, u => gulp.Gap(u) + 14), gulp.Lifted(At(650, 478))],
            Gases.Space.Toward(Cavity, 0.35f), -22);
        brush.Cord(front, Tissue.Mucosa, 9);
        brush.Cord(Points("618,544 650,548 686,540").Moved(gulp.Lifted).Curved(), Tissue.Tendon, 3 + 4 * gulp.Lid);
        // Folding the lid thickens the offset near the top by 12, which draws the entrance's back
        // edge forward.
        brush.Cord(Roof.Line(top, 1, u => gulp.Gap(u) + 12 + 12 * gulp.Lid * Ease(u, top + 0.05f, top)), Tissue.Mucosa, 14, 8);
        brush.Cord(Roof.Line(top + 0.05f, top + 0.11f, u => gulp.Gap(u) + 13), Tissue.Cartilage, 6);
        brush.Cord(Points("600,504 598,534 608,572").Moved(gulp.Lifted).Curved(), Tissue.Cartilage, 7);
        // The rings shift right by an eighth of their drop, to follow the slanting front wall.
        for (float y = 604; y < 790; y += 24)
            brush.Fill(Oval(gulp.Lifted(At(618 + (y - 604) * 0.125f, y)), 8, 5, 1.4f), Tissue.Cartilage, 4);
        brush.Fill(Oval(gulp.Lifted(At(594, 464)), 13, 9, 1), Tissue.Bone, 8, shadow: 2);

        // Both poses start at (618, 506), so the lid swings on that point from upright to lying
        // across the entrance. Lifting comes after the blend and carries the hinge along with the
        // larynx.
        Vector2[] lid =
            Mix(Points("618,506 640,462 662,424 664,392"), Points("618,506 642,476 680,468 706,486"), gulp.Lid).Moved(gulp.Lifted).Curved();
        brush.Cord(lid, Tissue.Mucosa, 11, 7, shadow: 3);
        brush.Cord(lid, Tissue.Of(0xF4E8B8, 0xB09858), 5, 3);
    }

    private static void DrawBreath(Brush brush, Moment t, float shown)
    {
        var way = new Course("310,240 380,186 470,160 600,176 684,232 692,340 690,420 662,490 656,560 680,760");
        for (int i = 0; i < 30; i++)
        {
            // Bubbles are spread evenly over the way and fade near its ends, so their return to
            // the start is not seen.
            float u = Wrap(i / 30f + t.Now * 0.14f);
            brush.Ball(way[u, Dice(i, 1, -9, 9)], 4.5f, Gases.Fresh, shown * Visit(u, 0.06f));
        }
    }

    /// <param name="Food">The middle of the mouthful along the roof.</param>
    private readonly record struct Gulp(float Food, float Pressing, float Palate, float Lift, float Lid)
    {
        /// <summary>
        /// Half the length of the mouthful along the roof. Draw cuts the strip here, and Thickness
        /// falls to 0 at the same distance.
        /// </summary>
        public const float Reach = 0.085f;

        /// <summary>
        /// The food is 50 thick in the mouth and thins to 32 between 0.45 and 0.62, where the way
        /// is narrower. Max keeps Pow from a negative base, which would give NaN outside the
        /// mouthful.
        /// </summary>
        public float Thickness(float u) => Mix(50, 32, Ease(u, 0.45f, 0.62f)) * Pow(Max(0, 1 - Pow((u - Food) / Reach, 2)), 0.6f);

        /// <summary>From the roof to the tongue, or to the wall behind the larynx. Behind the food the way is pressed shut.</summary>
        public float Gap(float u)
        {
            // At rest the tongue lies 10 from the roof at the front and 74 from 0.5 on, while the
            // gullet goes from 18 to 3. The added 0.001 lets the tongue's last point count as
            // tongue despite rounding; without it, that point could jump to 18.
            float atRest = u < TongueRoot + 0.001f
                ? 10 + 14 * Ease(u, 0, 0.15f) + 50 * Ease(u, 0.22f, 0.5f)
                : Mix(18, 3, Ease(u, Larynx, Larynx + 0.08f));
            // Pressing is full from one Reach behind the food and 0 ahead of it. It also fades out
            // between 0.42 and 0.58, as the tongue ends there.
            float shut = Pressing * Ease(u, Food, Food - Reach) * Ease(u, TongueRoot + 0.02f, 0.42f);
            // Max has the last word, so the way stays open for the food however hard the tongue
            // presses.
            return Max(Mix(atRest, 4, shut), Thickness(u) + 4);
        }

        /// <summary>
        /// At full lift, parts move 14 forward and 34 up. The larynx and the tongue's root share
        /// this, so they stay joined.
        /// </summary>
        public Vector2 Lifted(Vector2 point) => point + Lift * At(-14, -34);
    }
}
