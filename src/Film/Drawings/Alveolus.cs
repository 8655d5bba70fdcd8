/*
 * Draws a round air sac open at the top, with neighbouring sacs behind it and a capillary curving
 * beneath it. Draw paints from back to front: the tissue and sacs, then the vessel with its red
 * cells, then the gas molecules and two arrows. The static course Blood ties the stages together,
 * since the vessel, the cells in it and both gas routes are measured along it. Motion comes from
 * the Moment alone, so no state is carried from one frame to the next.
 */
namespace Film.Drawings;

/// <summary>One air sac among its neighbours, and the capillary that runs round it.</summary>
internal sealed class Alveolus : IDrawing
{
    private const float Radius = 236, Capillary = 36;

    private static readonly Vector2 Centre = At(640, 300);

    /// <summary>
    /// The middle stretch is an arc round Centre at 236 + 36 + 16 = 288, which keeps the vessel
    /// clear of the sac wall. The guide curves give up their last and first samples where the arc
    /// takes over. Negative side offsets on this course point towards the sac, and the gas routes
    /// rely on that.
    /// </summary>
    private static readonly Course Blood = new([
        .. Points("-60,330 120,372 270,350 345,362").Curved()[..^1],
        .. Sampled(30, u => Centre + (Radius + Capillary + 16) * Toward(Mix(2.75f, 0.39f, u))),
        .. Points("935,362 1010,350 1160,372 1340,330").Curved()[1..]]);

    public void Draw(Brush brush, Moment t)
    {
        brush.Look(At(640, 350), 1);
        DrawSacs(brush);
        DrawCapillary(brush, t);
        DrawGases(brush, t);
        float inward = t.During("oxygen: crosses", "dioxide"), outward = t.After("dioxide: crosses");
        brush.Arrow(Points("650,410 664,490 700,574"), inward, inward, 1.3f);
        brush.Arrow(Points("452,516 500,450 540,370"), outward, outward, 1.3f);
    }

    private static void DrawSacs(Brush brush)
    {
        brush.Fill(Points("-99,-99 1400,-99 1400,820 -99,820"), Tissue.Lung with { Relief = Relief.Mottle }, 4);
        Vector2[][] left =
        [
            Points("250,-60 500,-60 526,26 482,84 414,164 378,256 336,298 268,290 222,220 214,80"),
            Points("-90,-60 200,-60 186,80 192,220 196,286 120,312 -20,282 -90,200"),
            Points("-90,400 20,412 120,432 190,430 200,520 150,660 60,760 -90,760"),
            Points("236,426 296,416 350,496 446,596 466,690 430,800 130,800 180,670 228,530"),
        ];
        Vector2[] below = Points("510,642 570,646 640,656 710,646 770,642 790,720 760,820 520,820 490,720");
        // The left outlines are reflected about x = 640, so 250 becomes 1030. The sac below
        // straddles that axis and is added once.
        foreach (Vector2[] sac in (Vector2[][])[.. left, .. left.Select(one => one.Moved(point => At(1280 - point.X, point.Y))), below])
        {
            brush.Fill(sac.Closed(), Tissue.Of(0xF8E4E4, 0xB0788C, 0.1f), -80);
            brush.Line(sac.Closed(), Tissue.Mucosa.Paler(0.4f).Lit, 6);
        }

        var wall = new Course([.. Points("560,-40 562,30 546,72").Curved(),
            .. Sampled(60, u => Centre + Radius * Toward(Mix(4.2f, -1.06f, u))), .. Points("734,72 718,30 720,-40").Curved()]);
        // The two extra points at y = -200 close the air space above the view, so the sac looks
        // open at the top.
        brush.Fill([.. wall.Line(), At(720, -200), At(560, -200)], Gases.Space, -120);

        // The net of capillaries shows through the far wall, as on the inside of a ball.
        Vector2 OnBall(Vector2 flat) => Centre + flat * (Radius - 6) * Sin(Min(flat.Length(), PI / 2)) / Max(flat.Length(), 0.001f);
        brush.Faded(0.16f, () =>
        {
            for (int i = 0; i < 81; i++)
            {
                // A 9 by 9 grid with alternate rows shifted by half a step and rows 0.87 apart
                // gives a honeycomb. For i = 10 the column is -2.5 and the row -2.61, so the
                // length after scaling is about 1.52 and the cell is skipped as too near the rim.
                Vector2 mesh = At(i % 9 - 4 + i / 9 % 2 / 2f, (i / 9 - 4) * 0.87f) * 0.42f;
                if (mesh.Length() < 1.4f) brush.Line(Blob(mesh, new(0.225f), i, 0.1f).Moved(OnBall), Tissue.Mucosa.Lit, 13);
            }
        });
        for (int i = 0; i < 13; i++)
        {
            (float from, float to) = (i / 13f, (i + 1) / 13f);
            // The wall is thickest at the middle of its cell, to make room for the nucleus drawn
            // there.
            float Thickness(float u) => 4 + 5 * Bump(u, (from + to) / 2, 0.022f);
            brush.Fill(wall.Tube(Thickness, from, to, round: true), Tissue.Mucosa.Paler(0.3f).Smooth, 6);
            brush.Fill(Oval(wall[(from + to) / 2], 13, 4.5f, wall.Heading((from + to) / 2)), Tissue.Nucleus, 4, 0.7f);
        }
    }

    private static void DrawCapillary(Brush brush, Moment t)
    {
        // Oxygen loading runs from 0.36 to 0.62 of the course. It drives both the bluish glow and
        // the colour of the red cells, so the two change at the same place.
        float Loaded(float u) => Ease(u, 0.36f, 0.62f);
        brush.Fill(Blood.Tube(_ => Capillary + 8), Tissue.Mucosa.Paler(0.15f), 8, shadow: 4);
        brush.Fill(Blood.Tube(_ => Capillary), Tissue.Of(0xF8BCB0, 0xA03840, 0.2f), -34);
        brush.Within(Blood.Tube(_ => Capillary), () =>
        {
            for (float u = 0; u < 0.62f; u += 0.04f) brush.Glow(Blood[u], 110, Tissue.Rgb(0x6C74CC), 0.3f * (1 - Loaded(u)));
        });
        for (int i = 0; i < 27; i++)
        {
            // The cells start 1/27 of the course apart and share one speed, so their spacing
            // holds. A lap takes 1 / 0.05 = 20 units of time.
            float u = Wrap(i / 27f + t.Now * 0.05f);
            brush.RedCell(Blood[u, Dice(i, 1, -5, 5)], 29, Dice(i, 2, 0.5f, 1.1f),
                Blood.Heading(u) + PI / 2 + Dice(i, 3, -0.3f, 0.3f), 1, Loaded(u));
        }
    }

    private static void DrawGases(Brush brush, Moment t)
    {
        for (int i = 0; i < 26; i++)
        {
            // The crossing range of 0.38 to 0.6 lies inside the stretch where the blood loads, so
            // oxygen arrives where the cells redden.
            float u = Wrap(i / 26f + t.Now * 0.15f), crossing = Dice(i, 4, 0.38f, 0.6f);
            Vector2 mouth = At(Dice(i, 5, 600, 690), -20), inside = Centre + At(Dice(i, 6, -60, 170), Dice(i, 7, -90, 70));
            var way = new Course(new[] { mouth, At(mouth.X, 90), inside, Blood[crossing, -90], Blood[crossing + 0.015f] }.Curved());
            brush.Oxygen(way[u] + 8 * Drift(i, t.Now), i + t.Now, Visit(u, 0.05f), 8);
        }
        for (int i = 0; i < 16; i++)
        {
            // Molecules are released in turn: i = 3 begins at 0.2 - 3/16 = 0.0125 and is already
            // out, while i = 15 waits about 4.3 units of time. The sign is tested on age, because
            // the wrapped u would give a waiting molecule a place on the route.
            float age = t.Since("dioxide") * 0.17f + 0.2f - i / 16f, u = Wrap(age), crossing = Dice(i, 8, 0.33f, 0.5f);
            Vector2 mouth = At(Dice(i, 9, 585, 640), -20), inside = Centre + At(Dice(i, 10, -170, -30), Dice(i, 11, -60, 60));
            Vector2[] crossed = [Blood[crossing - 0.05f], Blood[crossing, -14], Blood[crossing + 0.01f, -100]];
            var way = new Course(Figures.Curved([.. crossed, inside, At(mouth.X, 90), mouth]));
            if (age > 0)
                brush.CarbonDioxide(way[u] + 8 * Drift(i + 40, t.Now), i - t.Now, Visit(u, 0.05f) * t.After("dioxide", 0.5f, -0.5f), 8);
        }
    }
}
