namespace Veltis.Input.Gestures;

/// <summary>Must hold for a command to start.</summary>
public abstract class Condition
{
    public abstract bool Evaluate();

    /// <summary>Called every frame while the command has not started.</summary>
    public virtual void Update()
    {
    }
}

public sealed class BooleanCondition(Func<bool> evaluationFunction) : Condition
{
    public override bool Evaluate() => evaluationFunction();
}

public sealed class ConditionList(params Condition[] conditions)
{
    public bool Evaluate() => Array.TrueForAll(conditions, condition => condition.Evaluate());

    public void Update() => Array.ForEach(conditions, condition => condition.Update());
}
