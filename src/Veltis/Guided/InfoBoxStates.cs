/*
 * Gives quizzes an info box state whose SkipIfSame is true.
 */
namespace Veltis.Guided;

public sealed class InfoBoxQuizState : InfoBoxState
{
    public override bool SkipIfSame => true;
}
