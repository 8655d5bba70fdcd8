namespace Veltis.Input;

/// <summary>Pairs the start of a gesture with its end: an end is raised exactly when its start was.</summary>
internal sealed class GestureSpan(Action start, Action end)
{
    private bool isRunning;

    public void Set(bool running)
    {
        if (running == isRunning)
            return;

        isRunning = running;
        (running ? start : end)();
    }
}
