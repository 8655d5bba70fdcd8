namespace Veltis.Infobox;

// Whoever dissects taps the same place again and again, for one layer after the other. The first tap calls the box up, so the body makes
// way for that before, and then stays under the finger.
public sealed partial class InfoBoxPositioner
{
    /// <summary>Of a box with a name of two lines and its text folded away.</summary>
    private const float UsualHeight = 490;

    private const float SecondsToMakeRoom = 0.2f;

    private bool keepsRoom;

    /// <summary>From 0 to 1 while the body makes way.</summary>
    private float roomKept;

    /// <summary>Above the body. It follows a box that grows, and not one that shrinks.</summary>
    private float heightKept;

    private Tween MakingRoom => field ??= new(this, () => roomKept, share =>
    {
        roomKept = share;
        ShiftBody();
    });

    private bool IsPutAside =>
        (CurrentState is InfoBoxPositionerOpenedState ? normalizedPosition : NormalizedAt(GetReopenPosition())) > 0.5f;

    private void KeepRoomWhileDissecting()
    {
        bool keeps = Main_QX.Required.MultiHideMode && !IsHidden && !IsPutAside;
        if (keeps && !keepsRoom)
        {
            heightKept = UsualHeight;
            if (!IsInSight) (sizeBeside, shareAside) = (SizeBeside() ?? 1, 1);
        }
        if (keeps && IsInSight) heightKept = Math.Max(heightKept, card.Height);
        if (keeps == keepsRoom) return;
        keepsRoom = keeps;
        LetGoOfFraming();
        MakingRoom.To(keeps ? 1 : 0, SecondsToMakeRoom);
    }
}
