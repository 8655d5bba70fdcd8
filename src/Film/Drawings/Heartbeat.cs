/*
 * Draws a beating heart cut open, with its conduction signal, arrows and an ECG trace. Phase maps
 * the narration to a running count of beats; Draw wraps it into a Beat, from which the chambers,
 * valves, blood and trace derive their state, so they cannot drift apart. Thump uses the unwrapped
 * count to find when a sound falls between two moments. The drawing order matters: vessels behind,
 * then chambers, the pulmonary trunk, blood, outlet valves, signal and arrows. Beat.Pull shifts
 * the parts near the valves together, and what is attached to the heart must go through it.
 */
namespace Film.Drawings;

/// <summary>The heart cut open from the front, with its ECG. Walls, valves, blood, signal and sounds all follow one phase.</summary>
internal sealed class Heartbeat : IDrawing
{
    // Where each stage of a beat begins, as shares of it; filling begins at 0.
    private const float Signal = 0.36f, Atria = 0.42f, Delay = 0.52f, Tension = 0.57f, FirstSound = 0.6f, Ejection = 0.64f;
    /// <summary>
    /// The stages must keep their order through the beat. From FirstSound to Ejection and from
    /// SecondSound to the end of the beat all valves are shut.
    /// </summary>
    private const float Relaxation = 0.88f, SecondSound = 0.93f;

    private static readonly Tissue Wall = Tissue.Of(0xC45E54, 0x702428, 0.45f, Relief.Grain), Leaflet = Tissue.Of(0xFBF0E2, 0xB89080);
    private static readonly Tissue RightBlood = Tissue.Of(0xA8BCEC, 0x303C8C, 0.2f), LeftBlood = Tissue.Of(0xF8B0A4, 0x8C1C28, 0.2f);

    /// <summary>
    /// Each pair holds a relaxed and a contracted outline. They are blended point by point, so both
    /// need the same number of points, with matching points at the same place in the list. Other
    /// methods pick points of the finished outlines by number, so adding a point here moves the
    /// cords, the ridges and the line of fat.
    /// </summary>
    private static readonly Vector2[][] Outside = Pair(
        "108,458 136,535 208,609 305,660 400,684 480,678 542,627 572,530 574,430 550,355 505,325 400,335 332,312 236,305 200,375",
        "116,458 152,530 220,598 310,650 400,678 472,672 528,620 554,530 558,432 543,357 505,325 400,335 332,312 236,305 200,375");

    /// <summary>
    /// The doubled points 316,316 and 250,308 are the hinges of the outlet valve. They are the same
    /// in both outlines, and Draw passes the same numbers to DrawOutlet, so they must change
    /// together.
    /// </summary>
    private static readonly Vector2[][] RightVentricle = Pair(
        "130,455 160,520 225,585 310,630 378,642 380,598 343,520 314,440 305,380 316,316 316,316 250,308 250,308 234,360 210,398",
        "132,455 188,506 248,558 312,598 356,614 358,580 330,518 306,442 300,380 316,316 316,316 250,308 250,308 238,360 210,398");

    private static readonly Vector2[][] LeftVentricle = Pair(
        "340,376 340,376 356,450 394,530 438,600 480,618 513,572 529,490 524,410 502,347 414,362 400,354",
        "340,376 340,376 370,445 408,505 438,560 460,582 475,548 485,485 496,412 502,347 414,362 400,354");

    /// <summary>
    /// The doubled points are the rim of the inlet valve, shared with the ventricle below.
    /// DrawChambers repeats them as hinges.
    /// </summary>
    private static readonly Vector2[][] RightAtrium = Pair(
        "102,252 166,246 196,288 208,345 210,398 210,398 130,455 130,455 84,424 62,352 72,290",
        "108,268 164,262 186,300 200,350 210,398 210,398 130,455 130,455 104,414 92,355 94,304");

    private static readonly Vector2[][] LeftAtrium = Pair(
        "414,362 414,362 404,312 414,262 460,238 510,252 528,300 502,347 502,347",
        "414,362 414,362 414,318 426,280 460,262 496,272 508,306 502,347 502,347");

    /// <summary>
    /// Starts between the hinges of the left outlet valve, so that its tube opens into the left
    /// ventricle.
    /// </summary>
    private static readonly Course Aorta = new("370,366 352,308 292,245 248,190 246,128 294,84 362,84 406,128 412,200");
    private static readonly Course Trunk = new("283,316 296,258 335,208 400,184 480,178 575,188");

    /// <summary>From the node it passes behind the outflow of the right ventricle, so it is seen from the septum on.</summary>
    private static readonly Course BehindOutflow = new("216,384 262,392 313,392"), Bundle = new("313,392 324,408 336,450 369,528 408,604 425,648");
    private static readonly Course[] Fibres =
        [new("425,648 385,662 308,644 218,596 150,528"), new("425,648 480,650 530,598 550,500 544,410")];

    /// <summary>They run in the wall of the right atrium, and move with it.</summary>
    private static readonly Vector2[][][] Pathways =
    [
        Pair("103,256 148,292 196,334 216,384", "110,272 150,304 194,340 216,384"),
        Pair("103,256 82,318 118,374 216,384", "110,272 104,326 132,374 216,384"),
    ];

    /// <summary>It runs behind the great arteries, and is seen in the atria only.</summary>
    private static readonly Course ToLeftAtrium = new("103,256 170,262 260,262 400,300 448,284 490,282 512,312 496,338");

    public void Draw(Brush brush, Moment t)
    {
        // The running count can be negative, and wrapping leaves the position within a beat: -3.12
        // becomes 0.88, the start of relaxation.
        var beat = new Beat(Wrap(Phase(t)));
        float aside = t.After("sides: Here", 1.6f);
        // The heart moves 190 to the left to make room for the trace, which begins at x = 820.
        brush.Placed(At(Mix(340, 150, aside), 4), 0.97f, 0, () =>
        {
            DrawVesselsBehind(brush, beat);
            DrawChambers(brush, beat);
            DrawTrunk(brush, beat);
            DrawBlood(brush, beat);
            // The outlets come after the blood, so that cells pass behind the leaflets. The inlets
            // are already drawn with the chambers, beneath the cells.
            DrawOutlet(brush, beat, At(250, 308), At(316, 316));
            DrawOutlet(brush, beat, At(340, 376), At(400, 354));
            DrawSignal(brush, beat, t.After("atria", 0.6f, -0.6f));
            DrawArrows(brush, t, beat);
        });
        brush.Faded(t.After("sides: slowed"), () => DrawTrace(brush, beat));
    }

    /// <summary>
    /// Silent until the narration reaches the filling. The counts are passed unwrapped because
    /// Between compares whole beats: going from 0.59 to 0.61 crosses 0.6 and gives the first sound.
    /// </summary>
    public float Thump(Moment before, Moment t) =>
        t.Since("fill") < 0 ? 0 : HeartSounds.Between(Phase(before), Phase(t), FirstSound, SecondSound);

    private static Vector2[][] Pair(string relaxed, string contracted) => [Points(relaxed), Points(contracted)];

    /// <summary>
    /// The marks must rise from one to the next, or the heart would run backward and sounds would
    /// be missed. The whole part only counts beats, so Ejection - 4 and Ejection - 3 show the same
    /// stage one beat apart. Marks close in phase but far apart in the narration slow the heart
    /// down while a stage is explained.
    /// </summary>
    private static float Phase(Moment t)
    {
        (string Cue, float Phase)[] marks =
        [
            ("sides", -4), ("sides: to the lungs", Ejection - 4), ("sides: its left", Relaxation - 4),
                ("sides: to the body", Ejection - 3), ("sides: Here", Relaxation - 3), ("sides: slowed", -1.1f),
            ("fill", -0.02f), ("fill: Blood", 0.05f), ("atria", Signal - 0.02f),
                ("atria: The atria", Atria),
            ("tense", Delay), ("tense: races", 0.535f), ("tense: They", Tension), ("tense: shut", FirstSound),
                ("eject: outlet", Ejection - 0.01f),
            ("eject: The walls", 0.69f), ("relax", Relaxation - 0.02f), ("relax: shut", SecondSound), ("again", 0.98f),
                ("again: At rest", 1.5f),
        ];
        // Before the first cue the heart runs at half a beat a second, and after the last one at a
        // beat every 0.85 seconds. Both extra terms are 0 between those cues.
        return t.Through(marks) + Min(0, t.Since("sides")) * 0.5f + Max(0, t.Since("again: At rest")) / 0.85f;
    }

    private static void DrawVesselsBehind(Brush brush, Beat beat)
    {
        brush.Vessel("380,186 260,205 120,200 30,188", Tissue.Vein.Darker(0.2f), 25, 21);
        string[] veins =
        [
            "500,272 550,258 596,250", "505,305 555,306 600,314", "110,290 60,268 22,262", "100,320 55,318 18,322",
        ];
        foreach (string vein in veins)
            brush.Vessel(vein, Tissue.Artery.Darker(0.1f), 17, 15);
        Course[] branches = [new("274,104 256,60 240,28"), new("322,84 320,50 318,18"), new("366,90 378,55 388,24")];
        // The arch and its branches are filled as one shape, so no edge shows where they join.
        // Only the arch swells with the pulse.
        brush.Fill([Aorta.Tube(_ => 38 + 3 * beat.Pulse), .. branches.Select(branch => branch.Tube(u => Mix(18, 14, u)))],
            Tissue.Artery, 30, shadow: 6);
        foreach (Course branch in branches) brush.Mouth(branch, 14, Tissue.Artery);
        brush.Vessel("134,280 132,170 138,80", Tissue.Vein, 36, 33);
        brush.Vessel("122,420 116,500 120,590", Tissue.Vein, 35, 34);
    }

    private static void DrawChambers(Brush brush, Beat beat)
    {
        // The atria follow Kick and the ventricles Squeeze, so the two pairs of chambers contract
        // at different times.
        Vector2[] right = Shape(RightAtrium, beat.Kick, beat), left = Shape(LeftAtrium, beat.Kick, beat);
        // An atrium has no outer outline of its own: a stroke of 13 around the cavity makes its
        // wall. The ventricles lie inside Outside instead.
        brush.Fill([right, right.Thick(13), left, left.Thick(13)], Wall.Darker(0.08f), 12, shadow: 6);
        brush.Fill(Shape(Outside, beat.Squeeze, beat), Wall, 22, shadow: 8);
        brush.Line(Shape(Outside, beat.Squeeze, beat)[..98], Tissue.Fat.Lit, 3, 0.55f);
        // Draws the root of the aorta again over the wall of the heart, which has just covered it.
        brush.Fill(Aorta.Tube(_ => 40, 0.02f, 0.2f).Moved(beat.Pull), Tissue.Artery, 10);

        Vector2[] rightVentricle = Shape(RightVentricle, beat.Squeeze, beat), leftVentricle = Shape(LeftVentricle, beat.Squeeze, beat);
        // Chamber and vessel are filled together, so that they open into each other. The
        // ventricles are outlined the opposite way round to the atria, and Backward gives them the
        // same direction.
        Vector2[][] rightSide =
            [right, rightVentricle.Backward(), Points("134,290 133,205").Thick(25), Trunk.Tube(_ => 32, 0, 0.1f).Moved(beat.Pull)];
        Vector2[][] leftSide = [left, leftVentricle.Backward(), Aorta.Tube(_ => 31, 0, 0.2f).Moved(beat.Pull)];
        // Stroked before the blood is filled, so the fill hides the inner half of the lining and
        // the parts that would cross the openings between the chambers.
        foreach (Vector2[] cavity in (Vector2[][])[.. leftSide, .. rightSide[..2]]) brush.Line(cavity, Tissue.Mucosa.Lit, 6, 0.8f);
        brush.Fill(leftSide, LeftBlood, -34);
        brush.Fill(rightSide, RightBlood, -34);
        brush.Wash(Oval(beat.Pull(At(106 + 12 * beat.Kick, 404)), 20, 12, 0.8f), RightBlood.Shade, 0.55f, 3);
        foreach (float y in new[] { 276, 306 })
            brush.Wash(Oval(At(505 - 14 * beat.Kick, y + 6 * beat.Kick), 8, 12), LeftBlood.Shade, 0.55f, 2);
        DrawRidges(brush, rightVentricle, 8, 56, RightBlood);
        DrawRidges(brush, leftVentricle, 26, 80, LeftBlood);
        // The muscles are rooted at numbered points of the ventricle's outline, so they move
        // inward with its wall.
        DrawInlet(brush, beat, rightVentricle, At(130, 455), At(210, 398), [rightVentricle[24], rightVentricle[53]]);
        DrawInlet(brush, beat, leftVentricle, At(412, 362), At(502, 347), [leftVentricle[43], leftVentricle[60]]);
    }

    /// <summary>The bars of muscle on the back wall of a ventricle.</summary>
    private static void DrawRidges(Brush brush, Vector2[] cavity, int first, int last, Tissue blood) => brush.Within(cavity, () =>
    {
        // The mean of the outline's points, toward which the ridges lean.
        Vector2 middle = cavity.Aggregate(Vector2.Add) / cavity.Length;
        for (int i = first; i < last; i += 3)
        {
            // Each ridge starts on the wall and bends inward to a point three samples before or
            // after its start. The left ventricle's last ridge starts at 77 and may read point 80,
            // so the outline needs at least 81 points. The dice depend on i alone, which keeps the
            // ridges from flickering.
            Vector2[] ridge =
                [cavity[i], Mix(cavity[i + 2], middle, 0.16f), Mix(cavity[i + Sign(Dice(i, 2, -1)) * 3], middle, Dice(i, 1, 0.3f, 0.5f))];
            brush.Cord(ridge.Curved(), blood.Toward(Wall, 0.4f), 6, 1.5f, 0.4f);
        }
    });

    private static void DrawTrunk(Brush brush, Beat beat)
    {
        // Widens the trunk while blood is driven out; the mouth and the window below use the same
        // value to stay in line with it.
        float width = 2.5f * beat.Pulse;
        brush.Fill(Trunk.Tube(u => Mix(42, 22, Ease(u, 0.2f, 0.8f)) + width, 0, 1).Moved(beat.Pull), Tissue.Vein, 30, shadow: 5);
        brush.Mouth(Trunk, 22 + width, Tissue.Vein);
        // Cuts the trunk open near its root. The width is full up to 0.2 of its length and falls
        // to 0 at 0.42, and the square root gives the cut a round end.
        Vector2[] window = [.. Trunk.Tube(u => (32 + width) * Sqrt(Ease(u, 0.42f, 0.2f)), 0, 0.42f).Moved(beat.Pull)];
        brush.Within(window, () => brush.Fill([window, Points("281,320 272,370").Moved(beat.Pull).Thick(33)], RightBlood, -34));
        brush.Wash(Oval(beat.Pull(At(282, 319)), 26, 9, 0.15f), RightBlood.Under(new(0.68f, 0, 0)), 1, 4);
    }

    private static void DrawBlood(Brush brush, Beat beat)
    {
        // Two routes for the right side and then two for the left. The seven stops mean the same
        // on each: 0 is the start, 1 the atrium, 2 the inlet, 3 the ventricle, 5 the outlet and 6
        // the great vessel. Spread needs one entry for each stop.
        Vector2[][] routes =
        [
            Points("134,215 136,335 172,426 262,520 274,400 283,312 312,232"),
                Points("104,412 128,362 172,426 282,552 280,410 283,312 312,232"),
            Points("506,278 458,296 458,356 456,490 394,430 370,364 350,306"),
                Points("506,306 466,304 458,356 462,530 400,440 370,364 350,306"),
        ];
        float[] spread = [10, 34, 16, 36, 14, 12, 8];
        for (int i = 0; i < 80; i++)
        {
            // The square root spreads the cells evenly over a disc; without it they would crowd at
            // its centre.
            Vector2 Aside(int stop) => spread[stop] * Sqrt(Dice(i, stop)) * Toward(Dice(i, stop + 9, 0, Tau));
            // Halves the scatter in the ventricle or atrium as it contracts, to keep the cells
            // within the narrower cavity.
            float Narrowed(int stop) => 1 - 0.5f * (stop == 3 ? beat.Squeeze : stop == 1 ? beat.Kick : 0);
            Vector2[] route = [.. routes[i % 4].Select((point, stop) => point + Aside(stop) * Narrowed(stop))];
            Vector2[] way = route.Curved(40);
            // One cell in five waits for the atria to contract; the others flow in early. Leaving
            // ends by 0.9 and coming by 1, so each move is complete before the phase wraps.
            float enters = i % 5 == 0 ? Atria : Dice(i, 20, 0.02f, 0.22f), leaves = Dice(i, 21, Ejection + 0.01f, 0.77f),
                comes = Dice(i, 22, 0.45f, 0.78f);
            // Runs from 1 in the atrium to 3 in the ventricle and 6 in the vessel. At phase 0.5 it
            // is 3 for each cell, and at 0.95 it is 6.
            float onward =
                1 + 2 * Ease(beat.Phase, enters, enters + (i % 5 == 0 ? 0.09f : 0.18f)) + 3 * Ease(beat.Phase, leaves, leaves + 0.13f);

            // Two fifths of the blood stay in the ventricle.
            foreach (float stop in i >= 56 ? [3f] : new[] { Ease(beat.Phase, comes, comes + 0.22f), onward })
            {
                // There are 40 samples between stops, matching Curved(40), so stop 3 is sample
                // 120. The added circle closes once per beat and therefore does not jump.
                Vector2 place = way[(int)(stop * 40)] + 4 * Toward(Tau * beat.Phase + i);
                brush.RedCell(beat.Pull(place), 8.5f, i + stop, i, Ease(stop, 0, 0.3f) * Ease(stop, 6, 5.4f), oxygen: i % 4 / 2);
            }
        }
    }

    /// <summary>Two leaflets, held by cords from their papillary muscles.</summary>
    private static void DrawInlet(Brush brush, Beat beat, Vector2[] ventricle, Vector2 one, Vector2 other, Vector2[] muscles)
    {
        // Points at a right angle from the rim into the ventricle. It relies on the first hinge
        // being the left one; swapping them would turn the leaflets upward.
        Vector2 down = Vector2.Normalize(other - one).Turned(PI / 2);
        (Vector2, Vector2, Vector2)[] leaflets = [(one, other - one, muscles[0]), (other, one - other, muscles[1])];
        foreach ((Vector2 hinge, Vector2 across, Vector2 root) in leaflets)
        {
            // X is a share of the rim's width and y a length along down. Shut, each leaflet
            // reaches 0.49 across, so the two meet in the middle; open, it hangs 60 deep near its
            // own hinge.
            Vector2[] leaflet = Mix(Points("0,0 0.2,-7 0.4,2 0.49,22"), Points("0,0 0.1,16 0.13,38 0.12,60"), beat.Inlets)
                .Moved(point => beat.Pull(hinge + across * point.X + down * point.Y)).Curved();
            // The head of the muscle lies 42 percent of the way from its root to a point just
            // under the valve.
            Vector2 tip = Mix(root, beat.Pull(hinge + across * 0.45f + down * 30), 0.42f);
            foreach (int i in new[] { 16, 23, 30 }) brush.Line([leaflet[i], tip], Leaflet.Lit, 1.5f, 0.9f);
            // Starting 30 percent behind the root buries the muscle's base in the wall, and the
            // clip cuts off what lies outside the cavity.
            brush.Within(ventricle, () => brush.Cord([Mix(root, tip, -0.3f), tip], Wall, 24, 6, shadow: 3));
            brush.Cord(leaflet, Leaflet, 5.5f, 2.8f, shadow: 2);
        }
    }

    private static void DrawOutlet(Brush brush, Beat beat, Vector2 one, Vector2 other)
    {
        // Turned the other way from the inlets, since these leaflets open into the vessel. They
        // have no cords.
        Vector2 up = Vector2.Normalize(other - one).Turned(-PI / 2);
        foreach ((Vector2 hinge, Vector2 across) in new[] { (one, other - one), (other, one - other) })
            brush.Cord(Mix(Points("0,2 0.18,-9 0.4,-1 0.48,20"), Points("0,2 0.09,10 0.12,24 0.1,38"), beat.Outlets)
                .Moved(point => beat.Pull(hinge + across * point.X + up * point.Y)).Curved(), Leaflet, 4.5f, 2.6f, shadow: 2);
    }

    private static void DrawSignal(Brush brush, Beat beat, float shown)
    {
        Vector3 spark = Tissue.Rgb(0xFFF2A0);
        // Draws the whole path faintly and the stretch already travelled brightly, with a glow at
        // its front. The spark appears over the first 5 percent and fades within 0.03 of a beat
        // after arriving. Front stays at 1 from then on, so the fading is what puts the light out.
        void Conduct(Course way, float from, float to, float width, float alpha)
        {
            brush.Line(way.Line().Moved(beat.Pull), Tissue.Nerve.Lit, width, alpha * shown);
            float front = Share(beat.Phase, from, to), bright = shown * Ease(front, 0, 0.05f) * Ease(beat.Phase, to + 0.03f, to);
            brush.Line(way.Line(0, front).Moved(beat.Pull), spark, 12, 0.8f * bright, 5);
            brush.Glow(beat.Pull(way[front]), 24, spark, bright);
        }

        // Blended with Kick like the wall of the atrium, so the pathways keep their place in it as
        // it contracts.
        Course[] pathways = [.. Pathways.Select(way => new Course(Mix(way[0], way[1], beat.Kick).Curved(16)))];
        foreach (Course way in pathways) Conduct(way, Signal, Atria + 0.02f, 2, 0.45f);
        brush.Within([Shape(RightAtrium, beat.Kick, beat), Shape(LeftAtrium, beat.Kick, beat)],
            () => Conduct(ToLeftAtrium, Signal, Atria + 0.02f, 2, 0.45f));
        brush.Line(BehindOutflow.Line().Moved(beat.Pull), Tissue.Nerve.Lit, 2, 0.3f * shown);
        // The atrial paths finish at 0.44 but the bundle starts only at 0.535. In between, the
        // glow of the second node, centred on 0.5, shows the signal held up. The bundle hands over
        // to the fibres at 0.555, before Tension.
        Conduct(Bundle, 0.535f, 0.555f, 3.5f, 0.7f);
        foreach (Course way in Fibres) Conduct(way, 0.555f, Tension + 0.005f, 2.5f, 0.7f);
        // The second index is a share of the path's length, so 0 and 1 are its two ends, where the
        // nodes lie.
        foreach ((Vector2 node, float when, float reach) in new[] { (pathways[0][0], Signal, 0.035f), (pathways[0][1], 0.5f, 0.06f) })
        {
            brush.Glow(beat.Pull(node), 44, spark, shown * Bump(beat.Phase, when, reach));
            brush.Fill(Oval(beat.Pull(node), 12, 8, 0.6f), Tissue.Nerve, 8, shown);
        }
    }

    private static void DrawArrows(Brush brush, Moment t, Beat beat)
    {
        float lungs = t.During("sides: to the lungs", "sides: Here"), body = t.During("sides: to the body", "sides: Here");
        // Filling is scaled by how far the inlets are open, so these arrows vanish when the valves
        // shut.
        float ejecting = t.During("eject: drive", "relax"), filling = t.During("fill: past", "atria") * beat.Inlets;

        // Nothing flows out while the outlets are shut.
        (lungs, body) = (Max(lungs, ejecting) * beat.Outlets, Max(body, ejecting) * beat.Outlets);
        brush.Arrow(Points("372,190 450,178 560,186"), lungs, lungs);
        brush.Arrow(Points("246,170 254,116 304,82 372,90"), body, body);
        brush.Arrow(Points("132,350 172,426 236,500"), filling, filling);
        brush.Arrow(Points("458,290 458,370 462,462"), filling, filling);
        foreach (Vector2 valve in Points("176,434 458,362")) brush.Point(beat.Pull(valve), 62, t.During("tense: inlet", "eject"));
        // The two cues are far enough apart that the sum marks the valves twice, once for opening
        // and once for shutting.
        foreach (Vector2 valve in Points("283,306 369,360"))
            brush.Point(beat.Pull(valve), 46, t.During("eject: outlet", "eject: The walls") + t.During("relax: outlet", "again"));
    }

    /// <summary>The ECG, and under it the two sounds.</summary>
    private static void DrawTrace(Brush brush, Beat beat)
    {
        // The 400 units hold one beat, starting at phase 0.12. So x = 1020 stands for 0.62, and
        // the trace restarts in a quiet stretch, not within a spike.
        const float left = 820, right = 1220, start = 0.12f;
        float PhaseAt(float x) => Wrap(start + Share(x, left, right));
        // A sum of five bumps. The first comes just before the atria contract, the tall one at
        // 0.56 just before the ventricles tense, and the last while they empty. It is subtracted
        // from 330 when drawn, because y grows downward.
        float Voltage(float phase) => 24 * Bump(phase, 0.41f, 0.055f) - 18 * Bump(phase, 0.54f, 0.012f) + 150 * Bump(phase, 0.56f, 0.017f)
            - 38 * Bump(phase, 0.58f, 0.013f) + 44 * Bump(phase, 0.85f, 0.08f);
        // A fast ripple of about 83 waves a beat, let through only around the two sounds.
        float Loudness(float phase) =>
            Sin(phase * 520) * (36 * Bump(phase, FirstSound + 0.022f, 0.032f) + 28 * Bump(phase, SecondSound + 0.016f, 0.024f));
        Vector3 paper = Tissue.Rgb(0xDCE1E6), ink = Tissue.Rgb(0x515D6A);
        for (float x = left; x <= right; x += 40) brush.Line([At(x, 150), At(x, 510)], paper, 1.2f);
        for (float y = 150; y <= 510; y += 40) brush.Line([At(left, y), At(right, y)], paper, 1.2f);

        // The trace of the last beat stays ahead of the new one, and pales.
        float drawn = Wrap(beat.Phase - start), now = Mix(left, right, drawn), last = Mix(1, 0.16f, Ease(drawn, 0, 0.35f));
        (Func<float, float>, Vector3, float)[] curves =
            [(x => 330 - Voltage(PhaseAt(x)), Brush.Accent, 4), (x => 450 - Loudness(PhaseAt(x)), ink, 2)];
        foreach ((Func<float, float> y, Vector3 colour, float width) in curves)
        {
            // The old trace covers what lies ahead of the pen and the new one what lies behind.
            // The old one starts each sweep at full strength, so nothing changes suddenly at the
            // restart. With 500 samples the ripple still gets about six per wave when a curve
            // spans the full width.
            brush.Line(Sampled(500, u => At(Mix(now, right, u), y(Mix(now, right, u)))), colour, width, last);
            brush.Line(Sampled(500, u => At(Mix(left, now, u), y(Mix(left, now, u)))), colour, width);
        }
        brush.Line([At(now, 150), At(now, 510)], Brush.Accent, 1.5f, 0.5f);
        brush.Ball(At(now, 330 - Voltage(PhaseAt(now))), 9, Tissue.Nerve);
    }

    /// <summary>
    /// Blends before rounding and pulls last, so the valves, which are pulled by the same amount,
    /// stay on the rim.
    /// </summary>
    private static Vector2[] Shape(Vector2[][] pair, float share, Beat beat) => Mix(pair[0], pair[1], share).Closed().Moved(beat.Pull);

    /// <summary>
    /// Phase must already be wrapped to between 0 and 1. Each value ends the beat as it begins the
    /// next. Squeeze is 1 at phase 0, 0.2 at 0.33, 0 from 0.52 until 0.64, and 1 again from 0.88.
    /// Pull is strongest for y from 380 to 400, at 6 across and 20 down, and does nothing above 230
    /// or below 700.
    /// </summary>
    private readonly record struct Beat(float Phase)
    {
        /// <summary>
        /// Rises from 0.42 to 0.51 and falls from 0.54 to 0.7, so the atria relax while the
        /// ventricles tense.
        /// </summary>
        public float Kick => Ease(Phase, Atria, Delay - 0.01f) * Ease(Phase, 0.7f, Delay + 0.02f);

        /// <summary>0 when the ventricles are fullest. With all valves shut it cannot change.</summary>
        public float Squeeze => Phase < Ejection
            ? 1 - 0.8f * Ease(Phase, 0.01f, 0.33f) - 0.2f * Ease(Phase, Atria, Delay)
            : Ease(Phase, Ejection, Relaxation);

        /// <summary>
        /// 1 is open. The valves open by 0.045, drift a quarter shut around 0.36, and snap shut
        /// within 0.012 of a beat, ending exactly at FirstSound.
        /// </summary>
        public float Inlets =>
            Ease(Phase, 0, 0.045f) * Ease(Phase, FirstSound, FirstSound - 0.012f) * (1 - 0.25f * Bump(Phase, 0.36f, 0.1f));
        /// <summary>
        /// Opens around Ejection and is shut at SecondSound. The inlets are shut throughout this
        /// time, so the two are never open together.
        /// </summary>
        public float Outlets => Ease(Phase, Ejection - 0.005f, Ejection + 0.025f) * Ease(Phase, SecondSound, SecondSound - 0.02f);
        public float Pulse => Bump(Phase, 0.8f, 0.17f);

        /// <summary>The plane of the valves is pulled toward the apex as the ventricles empty.</summary>
        public Vector2 Pull(Vector2 point) => point + At(6, 20) * Squeeze * Ease(point.Y, 230, 380) * Ease(point.Y, 700, 400);
    }
}
