namespace Veltis.Core;

/// <summary>What a reason keeps from the model. The interface itself always gets its input.</summary>
[Flags]
public enum InputKinds
{
    /// <summary>Taps, drags and keys are still reported, but leave the body and the camera alone.</summary>
    Gestures = 1,
    Wheel = 2,
    Model = Gestures | Wheel,

    // The commands of one device are not reported.
    Keyboard = 4,
    Mouse = 8,
    Touch = 16,

    /// <summary>Nothing is reported but the few events that always come, such as the back button.</summary>
    Commands = 32,

    All = Model | Commands,
}

/// <summary>
/// The one gate between the user's input and the model. Whoever closes it gives a reason, and can take back only that one; it is
/// open again when the last reason is gone. A reason ends with its owner at the latest.
/// </summary>
public static class InputGate
{
    private static readonly List<Hold> holds = [];

    static InputGate() => World.OnReset(holds.Clear);

    /// <summary>Why it is closed now, for finding out.</summary>
    public static IEnumerable<string> Reasons => holds.Where(hold => hold.IsInForce).Select(hold => hold.Reason);

    public static bool Lets(InputKinds input)
    {
        foreach (var hold in holds)
        {
            if ((hold.KeepsOut & input) != 0 && hold.IsInForce) return false;
        }
        return true;
    }

    /// <summary>Closing twice for one reason is closing once.</summary>
    /// <param name="when">For a reason that comes and goes with the owner's state.</param>
    public static void Close(Component owner, string reason, InputKinds keepsOut = InputKinds.All, Func<bool>? when = null)
    {
        Open(owner, reason);
        holds.Add(new(owner, reason, keepsOut, when));
    }

    public static void Open(Component owner, string reason) =>
        holds.RemoveAll(hold => !hold.Owner.Alive() || (hold.Owner == owner && hold.Reason == reason));

    private sealed record Hold(Component Owner, string Reason, InputKinds KeepsOut, Func<bool>? When)
    {
        public bool IsInForce => Owner.Alive() && (When?.Invoke() ?? true);
    }
}
