namespace Veltis.Toolbar;

/// <summary>An entry of the back-button stack that is there for as long as something is open, however that is closed.</summary>
internal sealed class BackStep(string id, Action goBack)
{
    private bool isHeld;

    private static AndroidBackButtonStack Stack => AndroidBackButtonStack.Instance;

    public void Hold(bool open)
    {
        if (open == isHeld) return;
        isHeld = open;
        if (open) Stack.PushCallback(id, GoBack);
        else Stack.Remove(id);
    }

    private void GoBack()
    {
        goBack();
        // Still there if the step was refused, or only asked a question.
        Stack.ResetCallbackExecution(id);
    }
}
