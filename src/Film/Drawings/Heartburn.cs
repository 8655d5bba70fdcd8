/*
 * Paints one frame of acid spreading over a layered lining and wearing a sore into it. Draw turns
 * the cues in t into three progress values (loosened, inflamed, worn), paints the acid, then hands
 * the values to DrawCells and DrawBelow, and scatters drifting drops last. Later strokes cover
 * earlier ones, so the order of calls matters. No state is kept between frames.
 */
namespace Film.Drawings;

/// <summary>The lining of the gullet under acid: its flat cells loosen and wash away, nerves fire, and a sore opens.</summary>
internal sealed class Heartburn : IDrawing
{
    private const float Top = 215, Base = 440, Sore = 660;

    /// <summary>
    /// The second and third courses begin on points of the first, 760,560 and 1000,610, so they
    /// look like its branches.
    /// </summary>
    private static readonly Course[] Nerves =
    [
        new("1320,640 1000,610 760,560 690,490 672,450 660,425"), new("760,560 640,540 560,470 540,400 520,340"),
            new("1000,610 880,520 826,440 812,350"),
    ];

    public void Draw(Brush brush, Moment t)
    {
        float loosened = t.After("burn: seeps", 3), inflamed = t.After("sores: inflamed", 2.5f, -0.5f),
            worn = t.After("sores: cells", 4.5f, -0.6f);
        brush.Look(At(640, 360), 1);
        brush.Fill(Band(-60, 1340, _ => Base - 40, _ => 800), Tissue.Membrane.Toward(Tissue.Mucosa, 0.3f + 0.6f * inflamed), 4);
        brush.Wash(Band(-60, 1340, _ => Top + 16, Floor), Tissue.Mucosa.Shade);
        float arrived = t.After("burn", 2.5f, -1), reach = Mix(1500, -300, arrived);
        // Floor of the sore: y is 225 where worn * Bump is 0 and 440 where it is 1. Acid and drops
        // both use it, so they sink together.
        float Pit(float x) => Mix(Top + 10, Base, worn * Bump(x, Sore, 330));
        // The outline runs left along the surface, then back along the pit. At x = reach the
        // surface term is at least 260, below an unworn pit's 239, so Min joins the two edges and
        // the front tapers to a point.
        brush.Fill([.. Graph(1400, reach, x => Min(Pit(x) + 14, 10 + 10 * Sin(x / 90 + t.Now * 1.5f) + 260 * Ease(x, reach + 300, reach))),
            .. Graph(reach, 1400, x => Pit(x) + 14)], Stomach.Acid.Paler(0.3f), 30);
        brush.Wash(Band(Sore - 460, Sore + 460, _ => Top, x => Top + 170 * loosened * Bump(x, Sore, 460)), Stomach.Acid.Lit, loosened, 8);
        DrawCells(brush, t, loosened, inflamed, worn);
        DrawBelow(brush, t, inflamed);
        for (int i = 0; i < 70; i++)
        {
            float u = Wrap(t.Now * 0.13f + Dice(i, 1)), x = Mix(-20, 1300, Wrap(i * 0.618f)),
                deepest = Max(Pit(x) - 6, Top + 150 * loosened * Bump(x, Sore, 420));
            brush.Ball(At(x, Mix(40, deepest, u)) + 8 * Drift(i, t.Now), 5.5f, Stomach.Acid.Darker(0.6f),
                Visit(u) * Ease(x, reach + 150, reach + 350));
        }
    }

    private static float Floor(float x) => Base + 12 * Sin(x / 52);

    private static void DrawCells(Brush brush, Moment t, float loosened, float inflamed, float worn)
    {
        const int rows = 8;
        // Deepest row first, so that upper cells overlap lower ones.
        for (int row = rows - 1; row >= 0; row--)
        {
            // They are born round at the bottom, and flatten on their way up.
            float depth = row / (rows - 1f), width = Mix(128, 44, depth), height = Mix(9, 21, depth),
                share = 0.03f + 0.9f * (0.55f * depth + 0.45f * depth * depth);
            for (int i = 0; i * width < 1420; i++)
            {
                // Odd rows shift by half a cell, like bricks. Wear must exceed a row's depth
                // before it lifts: with worn and exposed at 1, row 0 scores 1.25 and goes
                // entirely, while row 7 scores 0.25 and only starts to go.
                float x = (i + row % 2 / 2f) * width - 60, exposed = Bump(x, Sore, 330),
                    lost = Ease(worn * exposed * 1.25f - depth, 0.02f, 0.4f);
                float loose = loosened * Bump(x, Sore, 460) * (1 - 0.6f * depth);
                Vector2 place =
                    At(x, Mix(Top, Floor(x), share)) + lost * (At(Dice(i, row, -120, -20), -150) + 22 * Drift(i + 40 * row, t.Now * 0.5f)),
                    size = At(width / 2 - 1 - 6 * loose, height - 4 * loose);
                Tissue cell =
                    Tissue.Mucosa.Paler(0.5f - 0.4f * depth).Smooth.Toward(Tissue.Inflamed, 0.55f * inflamed * Bump(x, Sore, 620));
                // A cell stays opaque until lost passes 0.6, so it is seen drifting off before it
                // fades.
                float turn = lost * Dice(i, row + 9, -1.2f, 1.2f), shown = Ease(lost, 1, 0.6f);
                brush.Fill(Points("-1,0 -0.6,-0.9 0.6,-0.9 1,0 0.6,0.9 -0.6,0.9").Closed(5)
                    .Moved(point => place + (point * size).Turned(turn)), cell, 0.6f * height, shown);
                brush.Fill(Oval(place, 9, Mix(2.6f, 8.5f, depth), turn), Tissue.Nucleus, 5, 0.7f * shown);
            }
        }
    }

    private static void DrawBelow(Brush brush, Moment t, float inflamed)
    {
        var vessel = new Course("-60,590 140,530 330,560 560,640 800,660 1060,540 1340,520");
        float bore = 13 + 12 * inflamed;
        brush.Fill(vessel.Tube(_ => bore + 5), Tissue.Mucosa.Smooth, 5, shadow: 3);
        brush.Fill(vessel.Tube(_ => bore), Tissue.Artery.Paler(0.4f), -bore);
        // Taking 11 from the bore keeps the lanes inside the vessel: 2 units either way at rest,
        // 14 when inflamed.
        for (int i = 0; i < 44; i++) brush.RedCell(vessel[Wrap(i / 44f + t.Now * 0.03f), Dice(i, 3, -1) * (bore - 11)], 12, i, i);
        foreach (Course nerve in Nerves)
        {
            brush.Cord(nerve.Line(), Tissue.Nerve, 6, 2.5f, shadow: 2);
            brush.Ball(nerve[1], 6, Tissue.Nerve);
        }
        foreach ((int i, Course nerve) in Nerves.Index())
        {
            float firing = t.After("burn: nerves"), u = Wrap(t.Now * 0.7f + i * 0.37f);
            brush.Glow(nerve[1], 56, Tissue.Rgb(0xFF4820), firing * (0.55f + 0.25f * Sin(t.Now * 6 + i)));
            // Running 1 - u sends the spark from the tip under the lining back to the root.
            brush.Glow(nerve[1 - u], 24, Tissue.Rgb(0xFFFAC0), firing * Visit(u));
        }
        for (int i = 0; i < 7; i++)
        {
            float come = t.After("sores: inflamed", 3.5f, Dice(i, 4, 0, 1.5f));
            brush.WhiteCell(Mix(vessel[0.27f + 0.075f * i], At(430 + 76 * i, 480 + 14 * (i % 2)), come), new(19), i,
                t.Now * 0.6f, Ease(come, 0, 0.2f));
        }
    }
}
