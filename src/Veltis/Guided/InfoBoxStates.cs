namespace Veltis.Guided;

public sealed class InfoBoxToursState() : InfoBoxState("Tour Controls")
{
    protected override void Relay() { }
}

public sealed class InfoBoxQuizState : InfoBoxState
{
    public override bool SkipIfSame => true;
}
