/*
 * Draws the gullet, stomach and first gut from a handful of values that the caller sets, keeping
 * no state of its own between frames. Bore gives the half-width of the gullet at a place, from the
 * mouthful, the squeezing wave behind it, the ring and the hernia; Layer grows that hollow
 * outwards by a wall. Draw paints the layers from the outside in, then clips the folds, acid and
 * bubbles to the hollow and lays the mouthful on top.
 */
namespace Film.Drawings;

/// <summary>
/// The gullet and the stomach cut open from the front, in one state. Places along the gullet run from 0 at the neck to 1.
/// </summary>
internal sealed record Stomach
{
    /// <summary>Where the ring of muscle shuts the gullet.</summary>
    public const float Ring = 0.925f;

    public static readonly Tissue Food = Tissue.Of(0xD8A860, 0x7C5020, 0.6f, Relief.Lobules), Acid = Tissue.Of(0xD4E060, 0x7C9420, 0.6f);
    public static readonly Course Gullet = new("566,-760 556,-400 556,-100 566,90 592,190 652,256");

    /// <summary>Where the part of the stomach lies that has slid up through the diaphragm.</summary>
    private const float Pouch = 0.835f;

    private static readonly Course Duodenum = new("420,490 340,470 292,510 286,620 306,740 340,980");
    private static readonly Vector2[] Bag =
        Points("648,214 690,166 762,150 830,188 858,286 836,420 762,530 640,586 516,568 440,516 404,496 "
            + "440,484 522,490 604,456 644,372 628,296 618,252").Closed();

    /// <summary>The middle of a mouthful along the gullet; beyond 1 it sinks into the stomach.</summary>
    public float Mouthful { get; init; } = -1;

    /// <summary>
    /// From 0 to 1: takes away the ring's grip and widens the lower gullet by up to 9.
    /// </summary>
    public float Slack { get; init; }
    /// <summary>
    /// From 0 to 1: swells the gullet around Pouch, ends its thick muscle higher up and parts the
    /// diaphragm.
    /// </summary>
    public float Hernia { get; init; }
    public float Coat { get; init; }
    public float Sore { get; init; }

    /// <summary>The height of the acid's surface, and how far the body has lain down, in radians.</summary>
    public float Level { get; init; } = 420;
    public float Tilt { get; init; }

    /// <summary>How far up the gullet the acid has come, as a share of its length.</summary>
    public float Risen { get; init; }

    public float Time { get; init; }

    public void Draw(Brush brush)
    {
        // Each later layer is narrower and leaves a rim of the one before: around the bag the
        // walls are 27, 14, 9 and 0, so muscle shows 13 wide.
        DrawDiaphragm(brush);
        brush.Fill(Layer(u => Mix(20 + Muscle(u), 27, Ease(u + 0.17f * Hernia, 0.94f, 0.98f)), 27),
            Tissue.Muscle.Paler(0.12f), 12, shadow: 8);
        // The muscle beads stop short of the stomach, at 0.945, or at 0.775 with a full hernia, so
        // that they do not lie on the pouch.
        for (float u = 0.004f; u < 0.945f - 0.17f * Hernia; u += 0.0125f)
            foreach (int side in new[] { -1, 1 })
                brush.Fill(Oval(Gullet[u, side * (Bore(u) + 13 + Muscle(u) / 2)], Muscle(u) / 2, 6, Gullet.Heading(u) + PI / 2),
                    Tissue.Muscle.Smooth.Toward(Tissue.Artery, Max(Wave(u), Tone(u))), 6);
        brush.Fill(Layer(_ => 13, 14), Tissue.Membrane, 3);
        brush.Fill(Layer(_ => 8, 9), Tissue.Mucosa, 4);
        Vector2[][] hollow = Layer(_ => 0, 0);
        brush.Fill(hollow, Tissue.Mucosa.Paler(0.12f), -44);
        brush.Within(hollow, () => DrawContents(brush));
        foreach (int side in new[] { -1, 1 })
            brush.Line(Gullet.Line(0.56f, 0.76f, u => side * (Bore(u) + 6)), Tissue.Rgb(0xFF2818), 14, 0.85f * Sore, 4);
        // Between 0.98 and 1.25 the mouthful leaves the gullet's line and comes to bob on the
        // acid's surface.
        float sunk = Ease(Mouthful, 0.98f, 1.25f);
        Vector2 food = Mix(Gullet[Mouthful], At(730, Level + 14 + 3 * Sin(Time * 2)), sunk);
        if (Mouthful > 0)
            brush.Fill(Oval(food, Mix(57, 38, Ease(Mouthful, 0.9f, 1.1f)), 31, Gullet.Heading(Min(Mouthful, 0.99f))), Food, 26);
    }

    /// <summary>
    /// Half the height of the mouthful, 31 in its middle as in the oval drawn for it, and 0 from
    /// 0.055 away. Max keeps the base from going negative, where Pow would give NaN.
    /// </summary>
    private float Bite(float u) => 31 * Pow(Max(0, 1 - Pow((u - Mouthful) / 0.055f, 2)), 0.55f);

    /// <summary>
    /// The squeeze trails the mouthful by 0.095, so it pushes from behind.
    /// </summary>
    private float Wave(float u) => Bump(u, Mouthful - 0.095f, 0.06f);

    /// <summary>The ring lets go when food comes near.</summary>
    private float Tone(float u) => Bump(u, Ring, 0.05f) * (1 - Slack) * (1 - Bump(Mouthful, Ring, 0.15f));

    /// <summary>
    /// The wall thickens where the same wave and tone narrow the bore.
    /// </summary>
    private float Muscle(float u) => 15 + 13 * Wave(u) + 13 * Tone(u);

    /// <summary>
    /// Wave or Tone at 0.7 already shuts the gullet, but the outer Max leaves room for the mouthful
    /// and keeps at least 0.4 open.
    /// </summary>
    private float Bore(float u) =>
        Max(Bite(u) + 0.4f, (11 + 9 * Bump(u, Mouthful + 0.04f, 0.1f) + 14 * Ease(u, 0.94f, 1) + 9 * Slack * Ease(u, 0.4f, 0.7f)
        + 46 * Hernia * Bump(u, Pouch, 0.09f)) * (1 - Ease(Max(Wave(u), Tone(u)), 0, 0.7f)));

    /// <summary>Slow waves knead the lower stomach.</summary>
    private Vector2 Kneaded(Vector2 point) =>
        point + At(0, (520 - point.Y) * 0.13f * Bump(point.X, 560, 170) * (1 + Sin(point.X / 38 + Time * 1.3f)) * Ease(point.Y, 380, 470));

    /// <summary>
    /// The bag appears twice, as its area and as a band along its edge, since the wall must grow
    /// with aroundBag. Walls, folds and pool all go through Kneaded; leave it out of one and that
    /// part would drift from the rest.
    /// </summary>
    private Vector2[][] Layer(Func<float, float> aroundGullet, float aroundBag) =>
    [
        Gullet.Tube(u => Bore(u) + aroundGullet(u)), Bag.Moved(Kneaded), Bag.Moved(Kneaded).Thick(aroundBag),
        Duodenum.Tube(u => 4 + 18 * Ease(u, 0.03f, 0.16f) + aroundBag * (0.75f + 0.5f * Bump(u, 0.04f, 0.06f))),
    ];

    private void DrawDiaphragm(Brush brush)
    {
        // At full hernia the halves end at x 532 and 652 instead of 544 and 640.
        float gap = 12 * Hernia;
        Vector2[][] halves =
        [
            Points($"130,330 200,190 330,128 460,146 {544 - gap:0.##},200"),
            Points($"990,330 930,170 800,96 700,118 {640 + gap:0.##},168"),
        ];
        foreach (Vector2[] half in halves)
        {
            var sheet = new Course(half.Curved());
            brush.Fill(sheet.Tube(u => 5 + 6 * Ease(u, 0, 0.3f) + 8 * Ease(u, 0.75f, 1), round: true),
                Tissue.Muscle.Darker(0.1f), 12, shadow: 5);
            foreach (float fibre in new[] { -5, 0, 5 }) brush.Line(sheet.Line(0.15f, 1, _ => fibre), Tissue.Muscle.Shade, 1, 0.3f);
        }
    }

    private void DrawContents(Brush brush)
    {
        // Mix pairs these points, so both curves need the same number of them.
        Vector2[] lesser = Points("668,250 680,370 630,470 530,508 450,500"), greater = Points("770,176 832,290 770,490 630,566 470,520");
        for (int fold = 0; fold < 6; fold++)
        {
            var ridge = new Course(Mix(lesser, greater, fold / 5f).Curved());
            // Abs guards the root: Sin(PI) comes out slightly below zero in floats and would give
            // NaN at the fold's end.
            brush.Fill(new Course(ridge.Line(0, 1, u => 5 * Sin(u * 34 + fold * 2)).Moved(Kneaded)).Tube(u => 8 * Sqrt(Abs(Sin(PI * u)))),
                Tissue.Mucosa.Paler(0.1f), 7, 0.75f, shadow: 2);
        }

        // The four folds lie at -0.6, -0.2, 0.2 and 0.6 of the bore; the bound of 0.7 leaves room
        // for rounding. Without a hernia they are invisible.
        for (float fold = -0.6f; fold < 0.7f; fold += 0.4f)
            brush.Cord(Gullet.Line(Pouch - 0.05f, 0.98f, u => fold * Bore(u)), Tissue.Mucosa.Paler(0.1f), 3, 5, 0.75f * Hernia, shadow: 2);

        // The surface stays level, however the body lies.
        Vector2 Levelled(Vector2 point) => point.Turned(-Tilt, At(720, Level));
        float Surface(float x) => Level + 4 * Sin(x / 40 + Time * 2.2f) + 3 * Sin(x / 23 - Time * 1.6f);
        // The pool is far larger than the bag, so its sides stay out of sight when it is turned.
        Vector2[] pool = Band(-200, 1300, Surface, _ => 1100).Moved(Levelled), bag = Bag.Moved(Kneaded);
        brush.Within([bag, Gullet.Tube(u => Bore(u) + 2, 0.99f - Risen, 1, round: true)], () =>
        {
            brush.Fill(pool, Acid, 10, 0.8f);
            for (int i = 0; i < 16; i++)
            {
                // Bubbles are a sixteenth of a cycle apart and fade at both ends of the rise,
                // which hides the jump back.
                float rise = Wrap(Time * 0.16f + i / 16f);
                brush.Ball(Levelled(At(Dice(i, 1, 540, 850), Level + 170 * (1 - rise))), 4, Acid.Paler(0.5f), Visit(rise));
                brush.Ball(Gullet[1 - Risen * rise, Dice(i, 2, -9, 9)], 4, Acid.Paler(0.5f), Visit(rise) * Ease(Risen, 0, 0.1f));
            }
        });
        brush.Line(bag[4..^12], Tissue.Rgb(0xD8F4FF), 22, 0.85f * Coat, 2);
    }
}
