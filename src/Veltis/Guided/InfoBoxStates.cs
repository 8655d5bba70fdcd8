namespace Veltis.Guided;

public sealed class InfoBoxToursState() : InfoBoxState("Tour Controls")
{
    protected override void Relay() { }
}

public sealed class InfoBoxModelTourState() : InfoBoxLoadedContentState("Model Tour Controls");

public sealed class InfoBoxQuizState : InfoBoxState
{
    public override bool SkipIfSame => true;
}
