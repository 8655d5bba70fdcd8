/*
 * Puts one callback stack behind the back button. The manager component owns it, pops it on a
 * press and updates it in Step, where finished entries leave.
 */
namespace Veltis.Ui;

/// <summary>The one stack that the back button, on a desktop the Escape key, works through.</summary>
public sealed class AndroidBackButtonStack : CallbackStack
{
    private static AndroidBackButtonStackManager? manager;

    public static AndroidBackButtonStack Instance
    {
        get
        {
            // A manager that is no longer alive is replaced, and its entries go with it, so fetch
            // Instance afresh.
            if (!manager.Alive())
                manager = new SceneObject("AndroidBackButtonStackManager") { SurvivesLoads = true }.Add<AndroidBackButtonStackManager>();
            return manager.Stack;
        }
    }

    public override void Pop()
    {
        PemrodAnalyticsWrapper.doEventHit("Android", "Hardware Back Button");
        // The front modal is asked first; the stack pops only if it doesn't take the press.
        if (Modals.Front?.TakeBackPress() != true) base.Pop();
    }
}

public sealed class AndroidBackButtonStackManager : Component
{
    internal AndroidBackButtonStack Stack { get; } = new();

    protected override void Wake() => Controls.OnAndroidBackButton.Add(this, Stack.Pop);

    protected override void Step() => Stack.Update();
}
