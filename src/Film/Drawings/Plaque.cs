/*
 * Paints one frame of a vessel whose lower wall swells, tears and is plugged. Draw condenses the
 * cues into a single Wall value and passes it to the drawing methods, which take the surfaces from
 * its Top and Bottom and so stay in contact as the wall moves. Blood is painted first, then walls,
 * plaque, lining, droplets, white cells and clot, each over the last. The inset shows the same
 * Wall in cross-section. Y grows downwards, so a rising plaque has a smaller y.
 */
namespace Film.Drawings;

/// <summary>An artery cut lengthwise: a plaque grows under its lining, tears, and a clot closes it. An inset shows it cut across.</summary>
internal sealed class Plaque : IDrawing
{
    /// <summary>
    /// Roof and Floor are the resting surfaces, 300 apart. Blood moves from Left to Right, so Tear
    /// lies 60 upstream of the plaque's centre at Middle.
    /// </summary>
    private const float Left = -120, Right = 1400, Roof = 190, Floor = 490, Middle = 700, Tear = 640;

    private static readonly Tissue Lumen = Tissue.Of(0xF4B4A6, 0x9C3438, 0.3f), Core = Tissue.Of(0xF6CE5C, 0xB87C20, 0.4f, Relief.Lobules);
    private static readonly Tissue Droplet = Tissue.Of(0xFFDC48, 0xC08410, 0.8f), Foam = Tissue.Of(0xFAEEC4, 0xB89860, 0.4f, Relief.Mottle);
    private static readonly Tissue Clot = Tissue.Of(0x9C2430, 0x480C18, 0.4f, Relief.Lobules), Platelet = Tissue.Of(0xF0DCF0, 0x9C68A4);

    public void Draw(Brush brush, Moment t)
    {
        float streak = 0.5f * t.After("fat: slip", 4) + 0.5f * t.After("foam", 5), grown = Ease(t.Between("plaque", "narrow: less"));
        // Height peaks at 52 + 132 = 184. At a full hump the lower surface then stands at 490 -
        // 184 = 306, and the upper one comes down to about 216. The clot is complete at 0.85 of
        // its stretch, before the last cue.
        var wall = new Wall(52 * streak + 132 * grown, grown, t.After("tear: tears", 0.9f), Ease(t.Between("clot", "starved"), 0, 0.85f));
        float close = t.During("fat", "plaque", 2.2f), closer = t.During("tear", "clot: minutes", 2);
        brush.Apart(() =>
        {
            brush.Look(At(640, 350) + close * At(50, 105) + closer * At(20, -20), 1 + 0.95f * close + 0.5f * closer, -0.06f);
            DrawBlood(brush, t, wall);
            DrawWall(brush, wall.Top, x => Roof, -1);
            // The bed gives way by 0.16 of the height, about 29 at most, so the plaque swells
            // outwards as well as into the blood.
            DrawWall(brush, wall.Bottom, x => Floor + 0.16f * wall.Height * Wall.Hump(x), 1);
            DrawPlaque(brush, t, wall);
            DrawLining(brush, t, wall);
            DrawDroplets(brush, t, wall);
            DrawWhiteCells(brush, t, wall);
            DrawClot(brush, t, wall);
        });
        brush.Inset(At(1110, 165), 135, null, t.During("plaque: grows", "tear"), () => DrawSection(brush, wall));
    }

    private static void DrawBlood(Brush brush, Moment t, Wall wall)
    {
        brush.Fill(Band(Left - 200, Right + 200, x => Roof - 10, x => Floor + 10), Lumen, -150);
        // The speed changes over time, so the distance is accumulated over past moments.
        // Multiplying the time by the present speed would throw the cells backwards whenever the
        // flow slowed. As the clot closes, the third factor reaches 0 and they stop.
        float way = t.Travelled(then => (1 - 0.62f * then.During("fat", "plaque", 2)) * (1 - 0.4f * then.After("narrow", 3))
            * (1 - Ease(then.Between("clot", "starved"), 0.1f, 0.8f)) * (1 + 0.25f * Sin(then.Now * Tau * 0.9f)));
        for (int i = 0; i < 64; i++)
        {
            // The middle lane runs at 1.15 and the edges at 0.65. The sine shift used for x makes
            // cells about 1.5 times as fast at u = 0.5 when Grown is 1. Its 0.08 must stay under 1
            // / Tau, about 0.159, or cells would run backwards near the ends.
            float lane = Dice(i, 1, -1), near = i / 64f, u = Wrap(Dice(i, 2) + way * 0.1f * (1.15f - 0.5f * lane * lane));

            // They hurry through the narrow place.
            float x = Mix(Left, Right, u - 0.08f * wall.Grown * Sin(Tau * u));
            float size = Mix(19, 28, near), y = Mix(wall.Top(x) + size, wall.Bottom(x) - size - 6, 0.5f + lane / 2);
            // Cells thin out only beyond the tear, from x = 700 to 840, each at its own stage of
            // the clot, so the vessel empties downstream of the plug.
            float drained = 1 - Ease(wall.Clot, 0.3f + 0.3f * Dice(i, 6), 0.9f) * Ease(x, Tear + 60, Tear + 200);
            brush.RedCell(At(x, y), size, Dice(i, 3, 0, PI) + way * Dice(i, 4, -0.7f, 0.7f), Dice(i, 5, -0.9f, 0.9f) + 0.3f * Sin(way + i),
                Mix(0.55f, 1, Ease(near, 0, 0.5f)) * drained);
        }
    }

    /// <param name="side">1 for the lower wall, -1 for the upper.</param>
    private static void DrawWall(Brush brush, Func<float, float> surface, Func<float, float> bed, float side)
    {
        // Depth is measured away from the blood: side makes it run down in the lower wall and up
        // in the upper one.
        Func<float, float> Below(float depth) => x => bed(x) + side * depth;
        brush.Fill(Band(Left, Right, Below(70), x => Below(118)(x) + 3 * Noise(x / 50)), Tissue.Membrane, 16, shadow: 10);
        brush.Fill(Band(Left, Right, Below(18), Below(84)), Tissue.Muscle.Darker(0.3f), 5);
        for (int row = 0; row < 4; row++)
        {
            float depth = 29 + 15 * row;
            // Fibres are 122 long but set 112 apart, so neighbours overlap slightly, and odd rows
            // shift by half a pitch.
            brush.Fill(Enumerable.Range(0, 14).Select(i => Left + 112 * (i + row % 2 / 2f) + Dice(i, row, -8, 8)).Select(x =>
                new Course(Graph(x, x + 122, Below(depth))).Tube(u => 8.5f * Sin(PI * u))), Tissue.Muscle.Paler(0.08f).Smooth, 7);
            for (int i = 0; i < 14; i++)
            {
                // Repeats the fibre's start with the same Dice arguments and adds 61, half its
                // length, to centre the nucleus. The two formulas must change together.
                float x = Left + 112 * (i + row % 2 / 2f) + Dice(i, row, -8, 8) + 61;
                brush.Wash(Oval(At(x, Below(depth)(x)), 10, 2.6f), Tissue.Nucleus.Shade, 0.45f);
            }
        }
        brush.Fill(Band(Left, Right, surface, Below(21)), Tissue.Membrane.Toward(Tissue.Mucosa, 0.25f), 5);
        brush.Line(Graph(Left, Right, x => Below(20)(x) + 2 * Sin(x / 5)), Tissue.Tendon.Lit, 2.5f, 0.9f);
    }

    private static void DrawPlaque(Brush brush, Moment t, Wall wall)
    {
        float cap = t.After("plaque: cap", 2.5f), pool = t.After("foam: foam", 5);
        // Underside of the cap, 10 below the surface at first and 26 once the cap has formed.
        // Around Tear it later thins to 10 + 16 * 0.4 = 16.4, which is where it gives way.
        float Lid(float x) => wall.Bottom(x) + 10 + 16 * cap * (1 - 0.6f * Bump(x, Tear, 110) * t.After("narrow", 4));
        // Where the hump fades out the second term is Floor - 18, above the lid. Max then makes
        // both edges meet, so the core closes to a point instead of crossing itself.
        float Bed(float x) => Max(Lid(x), Floor + 12 + 0.16f * wall.Height * Wall.Hump(x) - 30 * (1 - Ease(Wall.Hump(x), 0, 0.4f)));
        Vector2[] core = Band(Middle - 330, Middle + 330, Lid, Bed);
        brush.Wash(Band(Middle - 300, Middle + 300, x => Min(wall.Bottom(x) + 12, Floor + 14), x => Floor + 14), Core.Lit,
            t.After("fat: slip", 4) * 0.6f, 8);
        brush.Fill(core, Core, 22, pool);
        brush.Within(core, () =>
        {
            for (int i = 0; i < 34; i++)
            {
                // Items appear one by one as the plaque grows, each over its own window of 0.2.
                float x = Middle + Mix(-215, 215, i / 33f), shown = Ease(wall.Grown, Dice(i, 12, 0, 0.7f), Dice(i, 12, 0.2f, 0.9f));
                var place = At(x, Mix(Lid(x) + 14, Bed(x) - 12, Wrap(i * 0.618f)));
                if (i % 3 > 0) FoamCell(brush, place, At(19, 16), i, 1, shown);
                else brush.Fill(Oval(place, 24, 2.6f, Dice(i, 14, -1)), Tissue.Tendon, 2, shown);
            }
        });
        // The four fibres are spaced between surface and lid, so they crowd together where the cap
        // thins.
        for (int i = 0; i < 4; i++)
            brush.Line(Graph(Middle - 290, Middle + 290, x => Mix(wall.Bottom(x) + 7, Lid(x), i / 3f) + Sin(x / 9 + 2 * i)),
                Tissue.Tendon.Lit, 3.5f, cap * 0.85f);
        Vector2[] rent = Points("-34,-9 -20,6 -24,13 -9,24 -6,42 6,27 19,20 17,9 32,-9");
        // Torn scales only the width, so the rent opens sideways from a slit at full depth. Its y
        // is taken from the surface at each point, which keeps the mouth on the slope.
        brush.Fill(rent.Moved(point => At(Tear + point.X * wall.Torn, wall.Bottom(Tear + point.X * wall.Torn) + point.Y)), Clot, -6,
            Ease(wall.Torn, 0, 0.2f));
        brush.Fill(Blob(At(Tear, wall.Bottom(Tear) + 12 - 14 * wall.Torn), At(15, 22) * wall.Torn, 4, 0.25f), Core, 12, wall.Torn);
        brush.Point(At(Tear, wall.Bottom(Tear)), 70, t.During("tear: tears", "clot"));
    }

    private static void DrawLining(Brush brush, Moment t, Wall wall)
    {
        float hurt = t.After("fat: damaged", 1.5f);
        // Starting ten cells of 80 before Tear puts a joint between two cells exactly on it, so
        // the lining parts there and no cell is cut.
        for (float x = Tear - 800; x < Right; x += 80)
        {
            float sore = hurt * Bump(x + 40, Middle, 260) * (1 - 0.6f * wall.Grown), gap = 7 * sore;
            // Only the two cells beside the tear have their centres within 50 of it, at 40 either
            // side. Sign pushes them apart, one to the left and one to the right.
            float lift = Abs(x + 40 - Tear) < 50 ? wall.Torn : 0, from = x;
            Tissue cell = Tissue.Mucosa.Paler(0.3f).Smooth.Toward(Tissue.Inflamed, 0.7f * sore);
            Vector2[] lower = Graph(x + gap, x + 80 - gap, along => wall.Bottom(along) - 34 * lift * Pow(Ease(Abs(along - Tear), 90, 0), 2))
                .Moved(point => point + At(24 * lift * Sign(from + 40 - Tear) * Bump(point.X, Tear, 80), 0));
            LiningCell(brush, new(lower), cell);
            LiningCell(brush, new(Graph(x, x + 80, wall.Top)), Tissue.Mucosa.Paler(0.3f).Smooth);
        }
    }

    private static void LiningCell(Brush brush, Course along, Tissue tissue)
    {
        brush.Fill(along.Tube(u => 3 + 4.5f * Bump(u, 0.5f, 0.5f), round: true), tissue, 6);
        brush.Fill(Oval(along[0.5f], 11, 3.6f, along.Heading(0.5f)), Tissue.Nucleus, 3, 0.7f);
    }

    private static void DrawDroplets(Brush brush, Moment t, Wall wall)
    {
        for (int i = 0; i < 46; i++)
        {
            // Droplets set out at different times, and the lead of 2.2 means some are already
            // under way at the cue. Their gaps, 560 to 880 in steps of 80, fall on joints of the
            // lining.
            float u = (t.Since("fat: cholesterol") + 2.2f - Dice(i, 21, 0, 6)) / 4.2f, gap = Tear + 80 * (i % 5 - 1);
            float rest = gap + Dice(i, 22, -46, 46);
            // The path is rebuilt from the wall in each frame, so droplets already at rest rise
            // with the plaque.
            var way = new Course(new[]
            {
                At(gap - 460, Dice(i, 23, 260, 440)), At(gap - 130, Dice(i, 23, 380, 440)), At(gap - 8, wall.Bottom(gap) - 26),
                At(gap, wall.Bottom(gap) + 8), At(rest, Mix(wall.Bottom(rest) + 16, Floor + 12, Dice(i, 24))),
            }.Curved());
            float eaten = t.After("foam: swallow", 1, Dice(i, 25, 0, 3.5f));
            // The power makes a fast start and a slow finish: halfway in time, a droplet has
            // covered about 0.78 of its path.
            brush.Ball(way[1 - Pow(1 - Share(u, 0, 1), 2.2f)], 6.5f * (1 - eaten), Droplet, Ease(u, 0, 0.08f));
        }
    }

    private static void DrawWhiteCells(Brush brush, Moment t, Wall wall)
    {
        for (int i = 0; i < 4; i++)
        {
            // The stages follow one another in time: the cell slows to its gap until 2.1, slips
            // through from 2 to 3.4, and swells from 3.6 to 6.5.
            float time = t.Since("foam") + 1.2f - 0.35f * i, gap = Tear + 80 * (2 - i), inside = Ease(time, 2, 3.4f),
                fed = Ease(time, 3.6f, 6.5f);
            // Squeeze peaks halfway through the wall, where the cell is 11 wide and 29 high, so
            // that it seems to press through the joint.
            float x = gap - 380 * Pow(1 - Share(time, 0, 2.1f), 2) + 22 * fed, squeeze = Bump(inside, 0.5f, 0.5f);
            var place = At(x, Mix(wall.Bottom(x) - 27, (wall.Bottom(x) + Floor + 28) / 2, inside));
            Vector2 size = At(22 - 11 * squeeze + 13 * fed, 21 + 8 * squeeze + 2 * fed);
            FoamCell(brush, place, size, i, fed, Ease(time, 0, 0.4f) * (1 - t.After("plaque: cap", 2)), t.Now * 0.6f);
        }
    }

    private static void FoamCell(Brush brush, Vector2 place, Vector2 size, int seed, float fed, float alpha, float time = 0)
    {
        brush.WhiteCell(place, size, seed, time, alpha, Tissue.WhiteCell.Toward(Foam, fed));
        // Droplets fill in turn: number i grows while fed goes from i/12 to i/12 + 0.3. The last
        // ends at about 0.97, so all are full when fed is 1.
        for (int i = 0; i < 9; i++)
            brush.Ball(place + size * Toward(i * 2.4f + seed) * Dice(i, seed, 0.5f, 0.75f),
                0.22f * size.Y * Ease(fed, i / 12f, i / 12f + 0.3f), Droplet, alpha);
    }

    private static void DrawClot(Brush brush, Moment t, Wall wall)
    {
        if (wall.Torn == 0) return;
        // Maps an angle from 0 to PI and a distance from 0 to 1 to a place in the clot. Its centre
        // drifts 60 downstream as it spreads. Straight up at full distance the mix overshoots
        // Roof, and Max holds it 12 below the upper wall, so the clot spans the vessel.
        Vector2 Within(float angle, float out_)
        {
            float x = Tear + 60 * out_ + Cos(angle) * 190 * out_;
            return At(x, Max(wall.Top(x) + 12, Mix(wall.Bottom(x) - 4, Roof, Sin(angle) * out_ * 1.2f)));
        }

        float size = wall.Clot;
        // The arc runs from right to left, then the floor line from left to right closes it. Its
        // ends, -130 and 250, come from 60 - 190 and 60 + 190 in Within and must follow those
        // numbers.
        Vector2[] mass = [.. Sampled(60, u => Within(u * PI, size * (1 + 0.06f * Noise(u * 14)))),
            .. Graph(Tear - 130 * size, Tear + 250 * size, x => wall.Bottom(x) - 4)];
        brush.Fill(mass, Clot, 26, Ease(size, 0.03f, 0.2f), shadow: 5);
        for (int i = 0; i < 110; i++)
        {
            // Pieces are numbered outwards and settle as the clot's edge reaches them. The extra
            // 0.1 lets the first eight begin before the clot itself grows.
            float out_ = 0.04f + 0.92f * Pow(i / 110f, 0.8f),
                coming = Share(size + 0.1f * t.After("tear: tears", 2, 0.6f), out_ - 0.05f, out_ + 0.04f);
            // Each piece starts 150 upstream and slides into place, slowing as it arrives.
            Vector2 place = Within(Dice(i, 31, 0.08f, PI - 0.08f), out_) - Pow(1 - coming, 2) * At(150, 6);
            if (i % 3 == 2 && i > 14) brush.RedCell(place, 20, Dice(i, 32, -1), Dice(i, 33, -1), Ease(coming, 0, 0.3f));
            else brush.Fill(Blob(place, At(9, 6.5f), i, 0.45f * coming), Platelet, 5, Ease(coming, 0, 0.3f));
        }
        for (int i = 0; i < 44; i++)
        {
            float out_ = Dice(i, 41, 0.25f, 0.95f), angle = Dice(i, 42, 0.1f, PI - 1.1f);
            Vector2 from = Within(angle, out_), to = Within(angle + Dice(i, 43, 0.4f, 1), out_ * Dice(i, 44, 0.3f, 1));
            brush.Line(new[] { from, (from + to) / 2 + 7 * Drift(i, 0), to }.Curved(), Tissue.Tendon.Lit, 1.4f,
                0.7f * Ease(size, out_ - 0.05f, out_ + 0.05f));
        }
    }

    private static void DrawSection(Brush brush, Wall wall)
    {
        float share = wall.Height / (Floor - Roof);
        brush.Fill(Circle(default, 116), Tissue.Membrane, 14, shadow: 5);
        brush.Fill(Circle(default, 102), Tissue.Muscle, 5);
        foreach (float radius in new[] { 86, 91, 96 }) brush.Line(Circle(default, radius), Tissue.Muscle.Shade, 1, 0.4f);
        brush.Fill(Circle(default, 81), Tissue.Membrane, 4);
        brush.Fill(Oval(At(0, 14), 68, 61), Core, 14, Ease(share, 0.1f, 0.3f));
        // The opening's top stays at -74, since -74 * share - 74 * (1 - share) is constant, so
        // only its lower edge rises. At the full height of 184 share is about 0.61, and the
        // half-axes shrink from 74 to about 41 and 29.
        Vector2 centre = At(0, -74 * share), open = At(74 * (1 - 0.72f * share), 74 * (1 - share));
        brush.Fill(Oval(centre, open.X + 7, open.Y + 7), Tissue.Tendon, 4);
        brush.Fill(Oval(centre, open.X, open.Y), Tissue.Artery, -26);
    }

    /// <summary>
    /// The state of the vessel at one moment. Height is in drawing units; the other three are
    /// progress values that start at 0.
    /// </summary>
    private readonly record struct Wall(float Height, float Grown, float Torn, float Clot)
    {
        public static float Hump(float x) => Bump(x, Middle, 360) * (1 + 0.04f * Noise(x / 70));

        public float Top(float x) => Roof + 26 * Grown * Bump(x, Middle + 30, 330);

        public float Bottom(float x) => Floor - Height * Hump(x);
    }
}
