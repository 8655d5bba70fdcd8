/*
 * Turns the moment into a new Stomach state at each call, so no state is carried from frame to
 * frame. The view is set before the stomach, the pointers and the arrows are drawn.
 */
namespace Film.Drawings;

/// <summary>The entrance of the stomach holds, then fails; the body lies down, and acid runs up the gullet.</summary>
internal sealed class Reflux : IDrawing
{
    public void Draw(Brush brush, Moment t)
    {
        float lying = t.After("back: lying", 2.2f), near = t.During("ring", "back", 1.8f), risen = t.After("back: acid", 2.8f, -0.6f);
        // The mouthful's steps add up: 0.55 + 0.3 + 0.18 + 0.25 = 1.28, past the 1.25 at which
        // Stomach has it fully sunk. Once the ring fails, -1 hides it.
        var stomach = new Stomach
        {
            Mouthful = t.Since("fails") > 0 ? -1 : 0.55f + 0.3f * Share(t.Since("ring: opens"), -2.5f, 0)
                + 0.18f * t.Between("ring: opens", "ring: shuts") + 0.25f * t.After("ring: shuts", 1.5f, -0.2f),
            Slack = t.After("fails: slackens", 1.6f),
            Hernia = t.After("fails: slides", 2.2f),
            Coat = t.During("coat: mucus", "ring", 1),
            Level = 400 - 150 * t.After("back: large meal", 1.8f),
            Tilt = -1.5f * lying,
            Risen = risen * (0.42f + 0.025f * Sin(t.Now * 2.2f)),
            Sore = t.After("back: reflux", 1.2f),
            Time = t.Now,
        };
        // The view takes the same Tilt that Stomach undoes for its pool, so the acid stays level.
        brush.Look(At(600, 300) + near * At(20, -130) + lying * At(10, -150), 1.05f + 0.65f * near - 0.05f * lying, stomach.Tilt);
        stomach.Draw(brush);
        brush.Point(Stomach.Gullet[0.79f], 62, t.During("coat: The esophagus", "ring"));
        brush.Point(Stomach.Gullet[Stomach.Ring], 62, t.During("ring: a ring", "ring: opens"));
        float sliding = t.During("fails: slides", "back");
        brush.Arrow(Points("690,84 682,20"), sliding, sliding, 0.9f);
        brush.Arrow(Points("672,40 646,-50 640,-150"), risen, risen, 1.2f);
    }
}
