namespace Veltis.Ui;

/// <summary>One look of a control. A fresh object is made for every change; states are compared by class.</summary>
public abstract class State
{
    /// <summary>The length of the default curve, in seconds.</summary>
    public float defaultAnimationSpeed = 0.3f;

    /// <summary>True while the state enters or leaves with an animation.</summary>
    public bool transitioning { get; protected set; }

    /// <summary>A subclass calls this, plays its animation and has <see cref="FinishEnter"/> called at its end.</summary>
    public virtual void BeginEnter() => transitioning = true;

    public virtual void FinishEnter() => transitioning = false;

    /// <summary>
    /// Leaves at once. An animated exit sets <see cref="transitioning"/> instead and calls <see cref="FinishExit"/> later.
    /// </summary>
    public virtual void BeginExit()
    {
        transitioning = true;
        FinishExit();
    }

    public virtual void FinishExit() => transitioning = false;

    /// <summary>Takes on the end look at once.</summary>
    public virtual void ForceEnter() { }

    /// <summary>Undoes at once what the state set up.</summary>
    public virtual void ForceExit() { }

    public virtual Curve GenerateAnimationCurve(float startValue, float endValue) =>
        GenerateAnimationCurve(startValue, endValue, 0, defaultAnimationSpeed);

    public static Curve GenerateAnimationCurve(float startValue, float endValue, float startTime, float endTime) =>
        new(startValue, endValue, endTime - startTime, Delay: startTime);
}
