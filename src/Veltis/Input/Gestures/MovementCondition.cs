namespace Veltis.Input.Gestures;

/// <summary>Measures the path of the mouse since a button went down.</summary>
public abstract class MovementCondition(MouseButton mouseButton, float distanceThreshold) : Condition
{
    private Vector2 position;

    public MouseButton MouseButton { get; } = mouseButton;

    protected float DistanceThreshold { get; } = distanceThreshold;

    protected float DistanceTravelled { get; set; }

    protected float LastMovement { get; private set; }

    public override void Update()
    {
        LastMovement = (Inputs.MousePosition - position).InPoints().Length();
        position = Inputs.MousePosition;
        if (Inputs.WentDown(MouseButton))
            DistanceTravelled = LastMovement = 0;
    }
}

/// <summary>The mouse has gone far enough with the button held to be a drag.</summary>
public sealed class MouseMovementCondition(MouseButton mouseButton, float distanceThreshold)
    : MovementCondition(mouseButton, distanceThreshold)
{
    public override bool Evaluate()
    {
        bool isHeld = Inputs.IsHeld(MouseButton);
        DistanceTravelled = isHeld ? DistanceTravelled + LastMovement : 0;
        return isHeld && DistanceTravelled >= DistanceThreshold;
    }
}

/// <summary>The mouse has stayed close enough since the press to be a click.</summary>
public sealed class ClickThresholdMovementCondition(MouseButton mouseButton, float distanceThreshold)
    : MovementCondition(mouseButton, distanceThreshold)
{
    public override void Update()
    {
        base.Update();
        DistanceTravelled += LastMovement;
    }

    public override bool Evaluate() => DistanceTravelled <= DistanceThreshold;
}
