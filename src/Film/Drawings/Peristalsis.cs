namespace Film.Drawings;

/// <summary>The view follows a mouthful down the gullet and into the stomach.</summary>
internal sealed class Peristalsis : IDrawing
{
    public void Draw(Brush brush, Moment t)
    {
        float food = 0.2f + 0.63f * t.Between("wave", "stomach: opens") + 0.2f * t.Between("stomach: opens", "stomach: shuts")
            + 0.25f * t.After("stomach: shuts", 2, -0.3f);
        float wide = t.After("stomach", 3.5f, -1);

        // It lags behind, or the mouthful would seem to stand still.
        brush.Look(Mix(At(560, Mix(-250, Stomach.Gullet[food].Y, 0.6f)), At(600, 330), wide), Mix(1.55f, 1.1f, wide));
        new Stomach { Mouthful = food, Time = t.Now }.Draw(brush);
        float squeezing = t.During("wave: tightens", "stomach"), yielding = t.During("wave: relaxes", "stomach");
        foreach (int side in new[] { -1, 1 })
        {
            brush.Arrow([Stomach.Gullet[food - 0.095f, 116 * side], Stomach.Gullet[food - 0.095f, 58 * side]], squeezing, squeezing, 0.7f);
            brush.Arrow([Stomach.Gullet[food + 0.05f, 68 * side], Stomach.Gullet[food + 0.05f, 116 * side]], yielding, yielding, 0.7f);
        }
        brush.Point(Stomach.Gullet[Stomach.Ring], 66, t.After("stomach: a ring"));
    }
}
