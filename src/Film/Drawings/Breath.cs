/*
 * Draws a chest from the front that takes one deep breath, lets it go and then breathes quietly.
 * Draw reduces the time to a Chest, which holds how far the diaphragm is down and the ribs are
 * out, and its Move carries points from their resting place to the current one. The organs pass
 * through Move, so they stretch together and stay in contact. The bronchial tree is grown once
 * when the class is initialised, and serves both as the shape of the airways and as the routes of
 * the air. Painting goes from the trunk through lungs, heart, air and diaphragm to the ribs, with
 * the arrows last.
 */
namespace Film.Drawings;

/// <summary>The chest from the front, seen through its ribs: diaphragm, rib muscles, lungs, and the air in the bronchial tree.</summary>
internal sealed class Breath : IDrawing
{
    private const float Axis = 640;
    private const int Ribs = 9;

    /// <summary>
    /// The outline is at rest and stands on the left of the picture. The doubled points, such as
    /// 590,478, sit at its corners.
    /// </summary>
    private static readonly Vector2[] RightLung =
        Points("568,150 598,185 606,260 598,340 586,410 590,478 590,478 540,462 480,474 436,516 418,556 "
            + "418,556 412,470 424,360 456,250 510,172").Closed();

    private static readonly Vector2[] LeftLung =
        Points("712,150 770,172 824,250 856,360 868,470 862,560 862,560 840,526 800,494 760,484 760,484 "
            + "756,440 716,390 686,330 676,260 682,185").Closed();

    private static readonly Course Dome =
        new("404,620 416,566 440,520 484,482 544,470 600,484 660,496 730,490 796,500 840,534 864,572 876,620");
    /// <summary>
    /// One side of the chest wall, from top to bottom. The cavity, the muscle between the ribs and
    /// the rib ends are measured along it, and the other side is its mirror image.
    /// </summary>
    private static readonly Course Side = new("566,132 500,158 444,244 410,358 397,470 398,560 404,626");
    /// <summary>
    /// Airways below is built from this point and both lung outlines. Static fields are initialised
    /// in the order they are written, so these have to stay above it.
    /// </summary>
    private static readonly Vector2 Fork = At(Axis, 252);
    private static readonly Tissue Aorta = Tissue.Artery.Paler(0.1f);

    /// <summary>From the throat to each twig.</summary>
    private static readonly Vector2[][] Airways =
        [.. Grow([At(Axis, -20), Fork, At(578, 312)], Inside(RightLung)), .. Grow([At(Axis, -20), Fork, At(722, 318)], Inside(LeftLung))];

    public void Draw(Brush brush, Moment t)
    {
        // The deep breath is multiplied by held, which falls to 0 during the spring back, so quiet
        // breathing can be added afterwards. Max keeps quiet at 0 until its turn; then it rises
        // and falls once in 4.2 units of time.
        float held = 1 - t.After("out: spring", 3.2f, -0.4f), quiet = 0.5f - 0.5f * Cos(Max(0, t.Since("quiet")) * Tau / 4.2f);
        // The two shares of the deep breath add up to 1: the diaphragm first brings 0.62 and the
        // ribs 0.65, and the rest follows in a common later stretch. Quiet breaths are shallower,
        // at 0.8 and 0.6.
        var chest = new Chest(
            (0.62f * t.After("diaphragm: contracts", 3) + 0.38f * Ease(t.Between("ribs: The chest", "sacs"))) * held + 0.8f * quiet,
            (0.65f * t.After("ribs: lift", 3) + 0.35f * Ease(t.Between("ribs: The chest", "sacs"))) * held + 0.6f * quiet);
        // The sine is the rate at which quiet changes. It is positive while the chest fills, and
        // the Max(0, tense) below makes the muscles redden on the way in and not on the way out.
        float relaxed = 1 - t.After("out: relax"), tense = Sin(Max(0, t.Since("quiet")) * Tau / 4.2f);
        brush.Look(At(Axis, 362), 1.02f);
        DrawTrunk(brush, chest);
        brush.Cord(Points("669,250 669,300 666,350 660,410").Curved().Moved(chest.Move), Aorta.Darker(0.15f), 11);
        DrawLungs(brush, chest);
        DrawHeart(brush, chest);
        DrawAir(brush, t, chest);
        DrawDiaphragm(brush, chest, t.After("diaphragm: contracts") * relaxed + Max(0, tense));
        DrawRibs(brush, chest, t.After("ribs") * relaxed + Max(0, tense),
            0.25f + 0.75f * Max(t.During("ribs", "air", 1), t.After("quiet")));
        // The lower edge is faded before the arrows are drawn, so they keep their full strength.
        brush.FadeOut(At(0, 640), At(0, 716));
        DrawArrows(brush, t, chest);
    }

    /// <summary>
    /// Reflects about the midline: the dome's left end at 404 goes to 876, its right end.
    /// </summary>
    private static Vector2 Mirrored(Vector2 point) => At(2 * Axis - point.X, point.Y);

    /// <summary>
    /// Scatters 5000 points over a box round both lungs and keeps those inside the outline. A point
    /// is inside when a line going right from it crosses an odd number of edges. A level edge fails
    /// the first test, so its zero height is never divided by. No edge is added from the last point
    /// back to the first, so the outline must come already closed.
    /// </summary>
    private static Vector2[] Inside(Vector2[] lung) =>
    [
        .. Enumerable.Range(0, 5000).Select(i => At(Dice(i, 1, 400, 880), Dice(i, 2, 140, 570)))
            .Where(point => lung.Zip(lung.Skip(1)).Count(edge => edge.First.Y > point.Y != edge.Second.Y > point.Y
                && point.X < Mix(edge.First.X, edge.Second.X, Share(point.Y, edge.First.Y, edge.Second.Y))) % 2 == 1),
    ];

    /// <summary>Volume halving: each branch parts its region in two, and sends a branch half way to the middle of either.</summary>
    private static IEnumerable<Vector2[]> Grow(Vector2[] way, Vector2[] region)
    {
        // The way starts with 3 points and stops at 9, so there are at most six splits and 64
        // twigs in a lung. A region of fewer than 6 points ends a branch sooner. This also keeps
        // Middle from meeting an empty region, which Aggregate would reject.
        if (way.Length == 9 || region.Length < 6) return [way];
        Vector2 Middle(IEnumerable<Vector2> points) => points.Aggregate(Vector2.Add) / points.Count();
        // The sign of the product with across tells on which side of the line from the branch tip
        // to the middle a point lies, so the region is cut along the direction of growth.
        Vector2 middle = Middle(region), across = (middle - way[^1]).Turned(PI / 2);
        // GroupBy yields just the sides that have points, so an empty half makes no branch. Once
        // the way has 7 points the step grows from 0.5 to 0.7, which brings the last twigs nearer
        // the middle of their regions.
        return region.GroupBy(point => Vector2.Dot(point - middle, across) > 0)
            .SelectMany(half => Grow([.. way, Mix(way[^1], Middle(half), way.Length > 6 ? 0.7f : 0.5f)], [.. half]));
    }

    private static void DrawTrunk(Brush brush, Chest chest)
    {
        Vector2[] half =
            Points("572,-40 570,30 548,74 470,104 372,126 306,164 274,250 262,400 250,760 250,760 336,760 "
                + "336,760 346,480 358,340 358,340 364,440 368,560 380,760 380,760");
        // The mirrored half is reversed so that the outline goes down one side and comes back up
        // the other without crossing itself.
        Vector2[] body = [.. half, .. half.Moved(Mirrored).Backward()];
        // The skin follows the chest by 0.7, and not at all down to y = 90, so the neck stays
        // still.
        brush.Fill(body.Closed().Moved(point => Mix(point, chest.Move(point), point.Y > 90 ? 0.7f : 0)), Tissue.Skin.Paler(0.35f), 46);
        Vector2[] wall = [.. Points("620,60 612,110 580,128").Curved(), .. Side.Line(), At(410, 760)];
        Vector2[] cavity = [.. wall, .. wall.Moved(Mirrored).Backward()];
        brush.Fill(cavity.Moved(chest.Move), Tissue.Of(0xE0B4A4, 0xA06860, 0), -30);
        // Move's own lowering dies out between 530 and 640. This adds up to 26 more there,
        // strongest at the midline, so the belly organs give way under the diaphragm.
        Vector2 Lowered(Vector2 point) => chest.Move(point) + At(0, 26 * chest.Down * Ease(point.Y, 500, 640) * Bump(point.X, Axis, 240));
        brush.Fill(Points("690,520 770,508 832,560 836,640 780,700 680,712 640,680 720,640 724,580").Closed().Moved(Lowered),
            Tissue.Gut, 36);
        brush.Fill(Points("424,590 450,524 540,480 650,502 746,506 716,560 630,610 520,670 432,690").Closed().Moved(Lowered),
            Tissue.Of(0xA04E40, 0x502024, 0.5f, Relief.Grain), 40, shadow: 5);
    }

    private static void DrawLungs(Brush brush, Chest chest)
    {
        Tissue lung = Tissue.Lung.Paler(0.18f * chest.Down);
        brush.Fill([RightLung.Moved(chest.Move), LeftLung.Moved(chest.Move)], lung, 46, shadow: 6);
        foreach (string fissure in new[] { "426,356 470,420 520,464", "450,392 520,372 592,372", "842,310 812,400 770,482" })
            brush.Line(Points(fissure).Curved().Moved(chest.Move), lung.Shade, 2, 0.55f);

        // The radius shrinks by 0.69 with each generation: 17, 11.7, 8.1 and so on.
        float Radius(int generation) => generation == 0 ? 17 : 17 * Pow(0.69f, generation);
        // Twigs share their first stretches, so the same segment turns up in many ways. The pairs
        // compare by value, and Distinct leaves one copy of each. Points are moved before being
        // thickened, so breathing bends the tubes without changing their width.
        var branches = Airways.SelectMany(way => way.Zip(way.Skip(1)).Index()).Distinct().Select(branch =>
            new[] { branch.Item.First, branch.Item.Second }.Moved(chest.Move)
                .Thick(Radius(branch.Index), Mix(Radius(branch.Index), Radius(branch.Index + 1), 0.4f)));
        brush.Fill(branches, Tissue.Airway, 9, shadow: 2);
        // The rings of the windpipe stop before y = 240, just above the fork at 252.
        for (float y = -8; y < 240; y += 15)
            brush.Line(Points("-16,0 0,4 16,0").Curved().Moved(point => chest.Move(point + At(Axis, y))), Tissue.Airway.Shade, 2.5f, 0.45f);
    }

    /// <summary>The aorta rises beside the fork of the windpipe and arches over the left bronchus, behind which it goes down.</summary>
    private static void DrawHeart(Brush brush, Chest chest)
    {
        Vector2[] On(string points) => Points(points).Moved(chest.Move);
        Tissue heart = Tissue.Muscle.Paler(0.1f) with { Shine = 0.6f };
        brush.Cord(On("600,400 594,350 592,306").Curved(), Tissue.Vein.Paler(0.1f), 13);
        brush.Cord(On("636,410 624,350 620,300 621,252 630,226 648,216 664,228 669,252").Curved(), Aorta, 12, shadow: 3);
        brush.Cord(On("656,400 662,362 682,336").Curved(), Tissue.Vein.Paler(0.1f), 16, shadow: 3);
        brush.Fill(On("598,372 624,366 632,420 618,470 592,462 580,414").Closed(), heart.Darker(0.25f), 20);
        brush.Fill(On("634,390 668,378 712,380 752,426 768,474 724,492 650,490 614,476 616,430").Closed(), heart, 40, shadow: 3);
        // The fat goes down first as a wide pale line, and the vessel is laid on top of it.
        foreach (string vessel in new[] { "684,382 700,430 734,486", "634,390 616,430 616,474", "696,418 724,430 748,452" })
        {
            brush.Line(On(vessel).Curved(), Tissue.Fat.Lit, 7, 0.6f, 2);
            brush.Cord(On(vessel).Curved(), Tissue.Artery, 2.6f, 1.4f);
        }
    }

    private static void DrawAir(Brush brush, Moment t, Chest chest)
    {
        float quiet = Max(0, t.Since("quiet")), turn = quiet * Tau / 4.2f;
        // One number moves all the balls: it grows as air flows in and shrinks as it flows out.
        // The deep breath adds up to 0.3 * 9 = 2.7, breathing out takes back 0.9, and a quiet
        // breath swings it by 0.6.
        float way = 0.3f * Min(t.Since("air"), 9) - 0.9f * t.After("out: spring", 4.5f, -0.4f) + 0.3f * (1 - Cos(turn));
        // The change from breathing in to breathing out is made 2 units of time before "out".
        // Until then the air is fresh; afterwards it is stale, except while a quiet breath is
        // being drawn.
        float shown = t.Since("out") < -2 ? t.After("air", 0.8f) : t.After("out: spring", 0.6f),
            fresh = t.Since("out") < -2 ? 1 : Sin(turn) > 0 ? 1 : 0;
        for (int i = 0; i < 130; i++)
        {
            float u = Wrap(way + i / 130f);
            // Balls join in turn during the first breath. Number 65 starts at 0.5 and is skipped
            // until way reaches 0.3, one unit of time into the air.
            if (way + i / 130f < 0.8f && t.Since("out") < -2) continue;
            // The power slows a ball as it nears the twig. The sideways spread of up to 11 is for
            // the wide upper airway and is gone by u = 0.6, where the tubes are narrow.
            Vector2 place =
                new Course(Airways[(int)Dice(i, 5, 0, Airways.Length)])[1 - Pow(1 - u, 1.5f), Dice(i, 6, -11, 11) * Ease(u, 0.6f, 0.3f)];
            // Air fades out where the flow turns. That is also when fresh changes to stale, so the
            // switch of colour is not seen. Before quiet breathing, the same is done over the last
            // 0.4 units of time.
            float turning = quiet > 0 ? Ease(Abs(Sin(turn)), 0, 0.4f) : Ease(t.Since("quiet"), 0, -0.4f);
            brush.Ball(chest.Move(place), Mix(5.5f, 4, u), fresh > 0 ? Gases.Fresh : Gases.Stale, shown * turning * Ease(u, 1, 0.85f));
        }
    }

    private static void DrawDiaphragm(Brush brush, Chest chest, float working)
    {
        Tissue muscle = Tissue.Muscle.Toward(Tissue.Artery, 0.7f * working);
        // The muscle is 17 deep at the sides, or 22 when working, and 8 at the middle, where the
        // tendon covers it.
        brush.Fill(Dome.Strip(_ => -4, u => 8 + (9 + 5 * working) * (1 - Bump(u, 0.5f, 0.24f))).Moved(chest.Move), muscle, 9, shadow: 4);
        // The fibres leave out the stretch from 0.34 to 0.66, which belongs to the tendon.
        foreach (float depth in new[] { 1, 6, 11 })
            foreach (float from in new[] { 0, 0.66f })
                brush.Line(Dome.Line(from, from + 0.34f, _ => depth).Moved(chest.Move), muscle.Shade, 1, 0.35f);
        brush.Fill(Dome.Strip(u => 2 - 6 * Sqrt(Bump(u, 0.5f, 0.17f)), u => 2 + 7 * Sqrt(Bump(u, 0.5f, 0.17f)), 0.33f, 0.67f)
            .Moved(chest.Move), Tissue.Tendon, 5);
    }

    private static void DrawRibs(Brush brush, Chest chest, float working, float solid)
    {
        Tissue muscle = Tissue.Muscle.Toward(Tissue.Artery, 0.7f * working);
        // Ribs are worked out for one side at rest. Reflection comes before Move, so both sides
        // breathe by the same rule.
        Vector2[] Both(Vector2[] line, int side) => line.Moved(point => chest.Move(side == 0 ? point : Mirrored(point)));
        List<Vector2[]> bones = [], cartilages = [];
        for (int side = 0; side < 2; side++)
        {
            brush.Cord(Both(Side.Line(), side), muscle, 9 + 2 * working);
            for (int rib = 0; rib < Ribs; rib++)
            {
                Vector2 end = Side[0.06f + 0.112f * rib], joint = At(Axis - 14, 182 + 36 * Min(rib, 6));
                // The front end hangs lower than the back one. Widening the chest takes up to 16
                // off the drop, so the ribs swing towards level: the first goes from 30 to 14.
                float drop = 30 + 3 * rib - 16 * chest.Out;
                // The first seven ribs reach towards the breastbone, and the last two end short.
                // Bone and cartilage both use front, so they meet there.
                Vector2 front = rib < 7
                    ? At(Mix(end.X, Axis, 0.66f - 0.025f * rib), Max(joint.Y, end.Y + drop))
                    : end + At(100 - 36 * (rib - 7), drop);
                bones.Add(Both(new[] { end, At(Mix(end.X, front.X, 0.3f), Mix(end.Y, front.Y, 0.6f)), front }.Curved(), side).Thick(8.5f));
                // The cartilages of the last two ribs aim at (560, 500) and (516, 570) instead of
                // the breastbone.
                if (rib >= 7) joint = At(560 - 44 * (rib - 7), 500 + 70 * (rib - 7));
                cartilages.Add(Both(new[] { front, At(Mix(front.X, joint.X, 0.45f), Mix(front.Y, joint.Y, 0.22f)), joint }.Curved(), side)
                    .Thick(7, 6));
            }
        }
        // The cage is faded as one group, so overlapping bones don't show through each other more
        // strongly. The gathered lists put the cartilage beneath the bone ends.
        brush.Faded(0.8f * solid, () =>
        {
            brush.Fill(cartilages, Tissue.Cartilage, 7);
            brush.Fill(bones, Tissue.Bone, 8, shadow: 3);
            brush.Fill(Points("612,164 640,170 668,164 666,200 656,222 660,330 656,400 640,440 624,400 620,330 624,222 614,200").Closed()
                .Moved(chest.Move), Tissue.Bone, 10, shadow: 3);
        });
        for (int i = 0; i < 2 * Ribs; i++)
        {
            // These rib ends must use the same 0.06 and 0.112 as the ribs above, or they would
            // come away from them. The index gives rib i / 2 and side i % 2.
            float u = 0.06f + 0.112f * (i / 2);
            brush.Fill(Both(Oval(Side[u], 15, 10.5f, Side.Heading(u)), i % 2), Tissue.Bone, 8, shadow: 2);
        }
    }

    private static void DrawArrows(Brush brush, Moment t, Chest chest)
    {
        float down = t.During("diaphragm: its dome", "ribs"), lift = t.During("ribs: lift", "air"), back = t.During("out: spring", "quiet");
        foreach (Func<Vector2, Vector2> side in new Func<Vector2, Vector2>[] { point => point, Mirrored })
        {
            Vector2[] On(string points) => Points(points).Moved(point => side(point));
            brush.Arrow(On("520,545 520,630"), down, down, 1.2f);
            brush.Arrow(On("520,650 520,565"), back, back, 1.2f);
            foreach (float y in new[] { 340, 470 })
            {
                // The arrows are written for a wall at x = 400. The shift is how far the moving
                // wall is from there, with both places reflected on the other side, so the arrows
                // ride on the ribs.
                Vector2 shift = At(chest.Move(side(Side[y / 720])).X - side(At(400, 0)).X, y);
                brush.Arrow(On("378,0 338,-10 300,-44").Moved(point => point + shift), lift, lift, 1.2f);
                brush.Arrow(On("300,-44 338,-10 378,0").Moved(point => point + shift), back, back, 1.2f);
            }
        }
        float inward = t.During("air: air streams", "sacs"), outward = t.During("out: push", "quiet");
        brush.Arrow(Points("684,24 684,124"), inward, inward, 1.2f);
        brush.Arrow(Points("684,124 684,24"), outward, outward, 1.2f);
    }

    /// <summary>How far the diaphragm has come down and the ribs out. Everything in the chest is stretched with them.</summary>
    private readonly record struct Chest(float Down, float Out)
    {
        /// <summary>
        /// Takes a resting point, so it must be applied once. Sinking is strongest between y = 500
        /// and 530 near the midline: with Down at 1 and Out at 0, (640, 515) sinks by 70, but (890,
        /// 515) by 0.22 * 70 = 15.4. Out pushes points away from the midline by up to 0.13 of their
        /// distance and lifts them by up to 16.
        /// </summary>
        public Vector2 Move(Vector2 point)
        {
            float across = point.X - Axis, inner = 1 - 0.78f * Ease(Abs(across), 120, 245);
            float lowered = 70 * Down * inner * Ease(point.Y, 170, 500) * (1 - Ease(point.Y, 530, 640));
            return point + At(across * 0.13f * Out * Ease(point.Y, 60, 380), lowered - 16 * Out * Ease(point.Y, 40, 200));
        }
    }
}
