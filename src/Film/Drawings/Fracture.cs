/*
 * Shows a bone shaft breaking and healing, driven by narration cues. Draw condenses the moment
 * into a Healing record of shares from 0 to 1, and the drawing methods take the stage of repair
 * from it. The layers depend on their order: the callus lies lowest, the two fragments cover it,
 * and an unbroken shaft fades in over both to close the break. DrawShaft serves for the fragments
 * and for the healed bone, clipped differently each time. An inset follows the remodelling on its
 * own clock, in coordinates centred on itself.
 */
namespace Film.Drawings;

/// <summary>
/// The shaft of a long bone cut lengthwise. It breaks, and the gap fills with a clot, cartilage, woven bone and at last its own.
/// </summary>
internal sealed class Fracture : IDrawing
{
    /// <summary>
    /// The shaft lies along y = 330 and breaks near x = 640. Outer and Inner are measured from the
    /// axis, so the wall of bone is 62 thick at the break.
    /// </summary>
    private const float Axis = 330, Middle = 640, Outer = 128, Inner = 66;

    private static readonly Tissue Clot = Tissue.Of(0xB02834, 0x500C18, 0.7f, Relief.Mottle),
        Woven = Tissue.Of(0xEEDCB4, 0x9C7C50, 0.2f, Relief.Grain);
    private static readonly Tissue Marrow = Tissue.Of(0xF0C078, 0xA85C34, 0.3f, Relief.Lobules),
        Builder = Tissue.Of(0x88B8E8, 0x345C9C, 0.5f);

    public void Draw(Brush brush, Moment t)
    {
        float shaped = Ease(t.Between("shape: Bone-eating", "whole: as strong"));
        // Size grows with the bleeding and shrinks again with the shaping, down to 3 percent,
        // which leaves a faint thickening at the end.
        var state = new Healing(
            Gap: t.After("break: breaks", 0.22f), Size: t.After("bleed: Blood", 3.4f) * (1 - 0.97f * shaped),
                Soft: t.Between("soft: three", "soft: holds"),
            Hard: t.Between("hard: spongy", "hard: the break"), Shaped: shaped, Bled: t.After("break: tear", 1.2f));
        float near = t.During("clean", "shape", 2.5f);
        brush.Apart(() =>
        {
            brush.Look(At(Middle, Axis + 16), 0.92f + 0.26f * near, -0.1f);
            DrawCallus(brush, state);
            foreach (int side in new[] { -1, 1 }) DrawFragment(brush, state, side);
            // Only the 260 units around the break need covering, since the fragments already match
            // the whole shaft elsewhere.
            brush.Faded(Ease(shaped, 0.45f, 1), () =>
                brush.Within(Band(Middle - 130, Middle + 130, _ => 0, _ => 700), () => DrawShaft(brush)));
            brush.Within(state.Mass, () => DrawVessels(brush, t, state));
            for (int i = 0; i < 12; i++)
            {
                // Side and up pick one of four corners, and i / 4 one of three ranks. Cell 7 gets
                // side 1, up 1 and rank 1, so it ends 72.8 to the right of the middle, below the
                // shaft.
                float come = t.After("clean: White", 3.5f, Dice(i, 1, -0.4f, 1)), side = i % 2 * 2 - 1, up = i / 2 % 2 * 2 - 1;
                Vector2 place = Mix(At(Middle + side * 250, Axis + up * (Outer + 20)),
                    At(Middle + side * 52 * (i / 4 + 0.4f), Axis + up * (Outer + Dice(i, 2, 26, 66))), come);
                brush.WhiteCell(place + 5 * Drift(i, t.Now * 0.5f), new(15), i, t.Now * 0.7f,
                    Ease(come, 0, 0.2f) * (1 - t.After("soft", 1.5f)));
            }
        });
        brush.Inset(At(1080, 190), 170, At(720, 205), t.During("shape: Bone-eating", "whole"), () => DrawRemodelling(brush, t));
    }

    /// <summary>
    /// Gives a pitch only for the pair of moments that has the break between them, and 0 otherwise,
    /// so the crack sounds once.
    /// </summary>
    public float Thump(Moment before, Moment t) => before.Since("break: breaks") < 0 && t.Since("break: breaks") >= 0 ? 190 : 0;

    /// <summary>
    /// The x of the crack at height y: a slant, a slow waver and a jag that changes every 9 units.
    /// It depends on y alone, so both fragments get the same edge and fit together.
    /// </summary>
    private static float Crack(float y) => Middle + 0.2f * (y - Axis) + 13 * Noise(y / 26, 5) + 5 * Dice((int)(y / 9), 6, -1);

    private static void DrawShaft(Brush brush)
    {
        // Widens the shaft toward its ends. It is 0 within 300 of the middle, 11.5 at a distance
        // of 550 and 46 from 800 on. DrawFragment repeats the formula for the periosteum, so the
        // two must change together.
        static float Flare(float x) => 46 * Pow(Share(Abs(x - Middle), 300, 800), 2);
        brush.Fill(Band(-200, 1480, x => Axis - Outer - Flare(x), x => Axis + Outer + Flare(x)), Tissue.Bone, 12);
        brush.Fill(Band(-200, 1480, x => Axis - Inner - 1.4f * Flare(x) + 3 * Noise(x / 30), x =>
            Axis + Inner + 1.4f * Flare(x) + 3 * Noise(x / 30, 2)), Marrow, -44);
        foreach (int side in new[] { -1, 1 })
            for (int layer = 0; layer < 7; layer++)
            {
                // The layers start 75 to 119.4 from the axis, inside the wall. The inner ones
                // flare by 1.4 like the marrow and the outer ones by 1 like the surface, so they
                // do not cross either boundary as the wall thins.
                float Depth(float x) =>
                    Axis + side * (Inner + 9 + 7.4f * layer + Flare(x) * Mix(1.4f, 1, layer / 6f) + 1.5f * Noise(x / 90, layer));
                brush.Line(Graph(-200, 1480, Depth), layer % 3 == 1 ? Tissue.Artery.Lit : Tissue.Bone.Shade, layer % 3 == 1 ? 1.8f : 1,
                    layer % 3 == 1 ? 0.45f : 0.28f);
            }
        brush.Cord(Graph(-200, 1480, x => Axis - 12 + 12 * Sin(x / 110)), Tissue.Artery, 7, shadow: 3);
        brush.Cord(Graph(-200, 1480, x => Axis + 16 + 10 * Sin(x / 130 + 1)), Tissue.Vein, 8, shadow: 3);
    }

    private static void DrawFragment(Brush brush, Healing state, int side)
    {
        // Graph runs along y here, so its points are swapped afterwards. The root hollows out the
        // marrow as the clot grows: fully open, the edge stands 93.4 from the crack on the axis
        // but 23.4 at the wall of the cavity. Max keeps the root from negative values beyond that.
        // Before the break, the 0.6 makes the halves overlap and hides the seam.
        Vector2[] edge = Graph(0, 700, y => Crack(y) + side * (24 * state.Gap - 0.6f
            + 70 * state.Size * Sqrt(Max(0, 1 - Pow((y - Axis) / Inner, 2))))).Moved(point => At(point.Y, point.X));
        brush.Within([.. edge, At(Middle + side * 1000, 700), At(Middle + side * 1000, 0)], () => DrawShaft(brush));
        brush.Line([.. edge.Where(point => Abs(point.Y - Axis) < Outer)], Tissue.Bone.Shade * 0.7f, 2, state.Gap * (1 - state.Hard));

        // The periosteum is torn, and lifted by what collects under it.
        foreach (int up in new[] { -1, 1 })
        {
            // The torn end draws back by 34 and returns as the soft callus forms. The last 4 carry
            // it across the crack, so the two ends overlap once closed.
            float end = Crack(Axis + up * Outer) + side * 34 * state.Gap * (1 - state.Soft) - side * 4;
            brush.Cord(Graph(Middle + side * 840, end, x =>
                Axis + up * (state.Bulge(x) + 5 + 46 * Pow(Share(Abs(x - Middle), 300, 800), 2))), Tissue.Mucosa.Paler(0.2f), 6);
        }
    }

    private static void DrawCallus(Brush brush, Healing state)
    {
        // Before the break there is no gap, and without this return the callus would be drawn
        // around sound bone.
        if (state.Gap == 0) return;
        Vector2[] mass = state.Mass;
        brush.Fill(mass, Clot, 44, state.Bled);
        brush.Within(mass, () =>
        {
            // Wrapped multiples of two fractions scatter the points evenly and give the same place
            // in each frame. Spot 1 lies at about 778, 364. Blood cells, cartilage cells and pores
            // share these places.
            Vector2 Spot(int i) => At(Middle + Mix(-270, 270, Wrap(i * 0.7549f)), Axis + Mix(-240, 240, Wrap(i * 0.5698f)));
            // Once the cartilage has spread fully it hides the clot, so the loop is skipped. The
            // cartilage cells below stop in the same way when the bone is complete.
            for (int i = 0; i < 260 && state.Soft < 1; i++)
            {
                brush.RedCell(Spot(i), 9, i, i * 2, 0.8f * Ease(state.Size, 0.2f, 0.8f));
                brush.Line([Spot(i), Spot(i) + 46 * Toward(i * 2.4f)], Tissue.Tendon.Lit, 1, 0.35f * Ease(state.Size, 0.7f, 1));
            }
            Spreading(brush, state.Soft, 3, () =>
            {
                brush.Fill(mass, Tissue.Cartilage, 44);
                for (int i = 0; i < 260 && state.Hard < 1; i++)
                {
                    brush.Fill(Oval(Spot(i), 9, 6.5f, i), Tissue.Cartilage.Paler(0.4f).Smooth, -4);
                    brush.Ball(Spot(i), 3.2f, Tissue.Nucleus, 0.8f);
                }
            });
            Spreading(brush, state.Hard, 8, () =>
            {
                brush.Fill(mass, Woven, 44);
                for (int i = 0; i < 420; i++)
                    brush.Fill(Blob(Spot(i), At(9, 6.5f) * Dice(i, 3, 0.7f, 1.2f) * (1 - 0.7f * state.Shaped), i, 0.35f, lobes: 6),
                        Marrow.Smooth.Toward(Tissue.Mucosa, 0.5f), -5);
            });
        });
    }

    /// <summary>New tissue grows from both sides toward the break.</summary>
    private static void Spreading(Brush brush, float share, int seed, Action draw)
    {
        if (share == 0) return;
        // Each front starts 235 from the break and ends 30 beyond it, which outweighs the ragged
        // edge of 26, so the halves close without a slit. They slant by 0.2 like the crack.
        Vector2[] Side(int side) =>
        [
            .. Graph(0, 700, y => Middle + 0.2f * (y - Axis) + side * (Mix(235, -30, share) + 26 * Noise(y / 30, seed + side)))
            .Moved(point => At(point.Y, point.X)),
            At(Middle + side * 500, 700), At(Middle + side * 500, 0),
        ];
        brush.Faded(Ease(share, 0, 0.1f), () => brush.Within([Side(-1), Side(1)], draw));
    }

    private static void DrawVessels(Brush brush, Moment t, Healing state)
    {
        for (int i = 0; i < 4; i++)
        {
            float side = i % 2 * 2 - 1, up = i / 2 * 2 - 1, grown = t.After("clean: new blood", 2.6f, 0.15f * i),
                shown = Ease(grown, 0, 0.1f) * (1 - t.After("shape", 2));
            var stem = new Course(Graph(Middle + side * 290, Middle + side * 26, x =>
                Axis + up * Mix(Outer + 4, state.Bulge(x), 0.55f) + 6 * Sin(x / 22)));
            List<Vector2[]> tree = [stem.Line(0, grown).Thick(4.5f, 2)];
            for (int twig = 0; twig < 5; twig++)
            {
                // A twig starts when the stem's tip passes it and is full 0.13 later. The last
                // sits at 0.87, so it finishes just as the stem does.
                float u = 0.35f + 0.13f * twig, heading = stem.Heading(u) + (twig % 2 * 2 - 1) * 0.9f,
                    length = 42 * Share(grown, u, u + 0.13f);
                Vector2[] shoot = [stem[u], stem[u] + length / 2 * Toward(heading + 0.3f), stem[u] + length * Toward(heading)];
                if (length > 1) tree.Add(shoot.Curved().Thick(2.6f, 1.2f));
            }
            brush.Fill(tree, Tissue.Artery.Paler(0.55f - 0.4f * state.Soft), 3, shown, shadow: 1.5f);
        }
    }

    /// <summary>An osteoclast eats its way along the surface, and osteoblasts lay new bone behind it.</summary>
    private static void DrawRemodelling(Brush brush, Moment t)
    {
        float front = -50 + 18 * t.Since("shape: Bone-eating"), building = t.After("shape: others", 1);
        // Height grows downward here: the surface is at 6 ahead of the front and at 62 behind it,
        // a pit 56 deep. Fresh later raises the floor by up to 30, beginning 50 behind the front.
        float Surface(float x) => 6 + 56 * Ease(x, front + 60, front - 10) + 3 * Noise(x / 14);
        float Fresh(float x) => Surface(x) - 30 * building * Ease(x, front - 50, front - 170);
        brush.Wash(Circle(default, 180), Tissue.Membrane.Paler(0.4f).Lit);
        brush.Fill(Band(-190, 190, Fresh, _ => 200), Tissue.Bone.Paler(0.5f), 5);
        // Where the new layer is thinner than depth, Min holds the line just under the old
        // surface, and the woven bone drawn next covers it.
        for (float depth = 8; depth < 30; depth += 7) brush.Line(Graph(-190, 190, x => Min(Fresh(x) + depth, Surface(x) + 4)),
            Tissue.Bone.Shade, 1, 0.35f);
        brush.Fill(Band(-190, 190, Surface, _ => 220), Woven, 8);
        for (int i = 0; i < 14; i++) brush.Fill(Blob(At(-160 + 25 * i, 92 + 56 * Wrap(i * 0.618f)), At(9, 6), i, 0.3f), Marrow.Smooth, -5);
        Vector2 eater = At(front + 26, 2);
        Vector2[] back = Sampled(30, u => eater + (At(70, 56) * Toward(PI + u * PI) * (1 + 0.05f * Noise(u * 6 + t.Now))).Turned(-0.45f));
        // Runs from right to left, the opposite way to the back, so the two join into one closed
        // outline.
        Vector2[] ruffle =
            Sampled(90, u => At(Mix(front + 84, front - 34, u), Surface(Mix(front + 84, front - 34, u)) - 6 + 6 * Sin(u * 60 + t.Now * 5)));
        brush.Fill([.. back, .. ruffle], Tissue.Inflamed.Paler(0.25f), 30, shadow: 4);
        for (int i = 0; i < 5; i++)
            brush.Ball(eater + At(-40 + 20 * i, -18 + 11 * (i % 2 * 2 - 1)).Turned(-0.45f), 8, Tissue.Nucleus, 0.85f);
        Vector2 On(float u, float height) => At(front - 230 + 160 * u, Fresh(front - 230 + 160 * u) - height);
        brush.Faded(building, () => brush.Lining(5, u => On(u, 0), u => On(u, 34), _ => Builder));
    }

    private readonly record struct Healing(float Gap, float Size, float Soft, float Hard, float Shaped, float Bled)
    {
        /// <summary>
        /// The upper edge runs to the right and the lower one back to the left, which makes one
        /// outline. It is built anew at each call, so DrawCallus keeps a copy.
        /// </summary>
        public Vector2[] Mass => [.. Graph(Middle - 330, Middle + 330, Bulge).Moved(point => At(point.X, Axis - point.Y)),
            .. Graph(Middle + 330, Middle - 330, Bulge).Moved(point => At(point.X, Axis + point.Y))];

        /// <summary>From the axis to the surface of what surrounds the break.</summary>
        public float Bulge(float x) => Outer + Size * (96 + 14 * Soft) * Bump(x, Middle, 330) * (1 + 0.07f * Noise(x / 60, 9));
    }
}
