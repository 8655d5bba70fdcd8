namespace Veltis.Ui;

/// <summary>
/// Makes a screen usable without a pointer while it is in front. The arrows and Tab move a ring over its buttons, Enter presses,
/// and Page Up, Page Down, Home and End scroll its list.
/// </summary>
/// <param name="list">The one that is on show.</param>
public sealed class ScreenKeys(SlidingScreen screen, Func<ScrollView> list) : Component
{
    private const float SidewaysCost = 2;

    /// <summary>A page that is built anew has its buttons by then.</summary>
    private const float SecondsToRebuild = 0.6f;

    private static readonly (Key Key, Vector2 Direction)[] Arrows =
        [(Key.Left, -Vector2.UnitX), (Key.Right, Vector2.UnitX), (Key.Up, Vector2.UnitY), (Key.Down, -Vector2.UnitY)];

    private readonly FocusRing ring = new();

    /// <summary>The buttons that led from page to page up to the one on show.</summary>
    private readonly List<Selectable> openers = [];

    private bool takesOver, listened;
    private Selectable? entrance;

    /// <summary>What the ring was on, and how long ago that was deleted.</summary>
    private (string Name, Vector2 Place) ringed;
    private float orphanedFor;

    /// <summary>The part of the screen that holds its controls, if that is not the whole.</summary>
    public SceneObject? Within { get; init; }

    /// <summary>Buttons that belong to the screen and hang elsewhere.</summary>
    public SceneObject? Companion { get; set; }

    /// <summary>The combination that searches in any program.</summary>
    public static bool AskForSearch =>
        Inputs.WentDown(Key.F) && (Inputs.Modifiers & (KeyModifiers.Control | KeyModifiers.Command)) != 0;

    public bool Listens => IsInFront && !screen.IsAnimating();

    /// <summary>It may still be on its way. Whoever opens the search from there need not wait for it.</summary>
    public bool IsInFront => SlidingScreens.Front == screen && !Inputs.TextFocus && Modals.Front == null;

    /// <summary>The button that Enter would press if this screen were in front.</summary>
    public Selectable? Ringed => ring.Target ?? ring.Awaited;

    /// <summary>For a text field that the user leaves with a key, which it has used up: the ring appears at once.</summary>
    /// <param name="entrance">In place of the first button.</param>
    public void TakeOver(Selectable? entrance = null) => (takesOver, this.entrance) = (true, entrance);

    /// <summary>For a page that is there again: who has gone by keys all the while goes on from this button.</summary>
    public void GoOnFrom(Selectable button)
    {
        if (FocusRing.IsInUse) ring.GoTo(button);
    }

    /// <summary>For a button that another replaces when it is pressed: the ring goes along.</summary>
    public void PassOn(UiComponent from, UiComponent to)
    {
        if (ring.Target?.Object == from.Object) ring.GoTo(to.Get<Selectable>()!);
    }

    protected override void Step()
    {
        bool wasHere = listened && ring.Target == null;
        ring.Follow(listened = Listens, Inputs.AnyButtonHeld, static button => button.AcceptsInput);
        if (!listened) return;

        // Into a card that a key has opened, and into the page that it has turned to. A whole screen is also entered from its far end.
        bool hasTurned = Within != null && FocusRing.IsInUse && ring.Target == null && !wasHere;
        if (takesOver || hasTurned)
        {
            ring.MoveTo(hasTurned ? WayBack(ring.Awaited) ?? ChosenOption() : entrance);
            if (ring.Target == null) Move(-Vector2.UnitY);
        }
        (takesOver, entrance) = (false, null);
        FollowDeletion();
        foreach (var (key, direction) in Arrows)
        {
            if (Inputs.WentDown(key)) Move(direction);
        }
        if (Inputs.WentDown(Key.Tab)) ring.StepThrough(Buttons());
        ring.Scroll(list);
        ring.PressOnEnter();
    }

    protected override void OnDisabled()
    {
        ring.MoveTo(null);
        openers.Clear();
    }

    private static float Cost(Rect from, Rect to, Vector2 direction)
    {
        var way = to.Center - from.Center;
        float along = Vector2.Dot(way, direction);
        var gap = Vector2.Max(Vector2.Max(to.Min - from.Max, from.Min - to.Max), default);
        bool overlaps = Vector2.Dot(gap, Vector2.Abs(direction)) == 0
            && along < Vector2.Dot(from.Max - from.Min, Vector2.Abs(direction)) / 2;
        if (along <= 0 || overlaps || (direction.Y == 0 && !AreSideBySide(from, to))) return float.PositiveInfinity;

        // The nearest line first, and in it the nearest button.
        return direction.Y == 0 ? along : gap.Y * SidewaysCost * SidewaysCost + Math.Abs(way.X) / Screen.Width;
    }

    /// <summary>The rows of a list touch or overlap by a hair, so the middle of one must lie beside the other.</summary>
    private static bool AreSideBySide(Rect one, Rect other) =>
        Math.Abs(one.Center.Y - other.Center.Y) < Math.Max(one.Height, other.Height) / 2;

    /// <summary>The button that led away from the page on show, if this is one that the user returns to.</summary>
    /// <param name="left">Where the ring was on the page before.</param>
    private Selectable? WayBack(Selectable? left)
    {
        int last = openers.FindLastIndex(static button => button.Alive() && button.AcceptsInput);
        if (last < 0)
        {
            if (left != null) openers.Add(left);
            return null;
        }
        var opener = openers[last];
        openers.RemoveRange(last, openers.Count - last);
        return opener;
    }

    /// <summary>Of a page that asks for one of several.</summary>
    private Selectable? ChosenOption() => Buttons().Find(static button => button is Toggle { Group: not null, IsOn: true });

    /// <summary>After one bin the ring goes to the next, and after the last to whatever is nearest.</summary>
    private void FollowDeletion()
    {
        if (ring.Target is { } now) ringed = (now.Object.Name, now.Rect.ScreenArea.Center);
        orphanedFor = ring.IsOrphaned ? orphanedFor + Clock.Delta : 0;
        if (orphanedFor == 0) return;
        var heir = Buttons().Where(button => button.Object.Name == ringed.Name || orphanedFor > SecondsToRebuild)
            .MinBy(button => Vector2.DistanceSquared(button.Rect.ScreenArea.Center, ringed.Place));
        if (heir != null) ring.MoveTo(heir);
    }

    private List<Selectable> Buttons() =>
    [
        .. (Within ?? screen.Object).GetAllInChildren<Selectable>().Concat(Companion?.GetAllInChildren<Selectable>() ?? [])
            .Where(control => control is IPointerClick && control.AcceptsInput && control.Get<SparesDrag>() == null),
    ];

    private void Move(Vector2 direction)
    {
        var view = list();
        var buttons = Buttons();
        bool IsListed(Selectable button) => button.Object.IsWithin(view.Object);
        bool IsInView(Selectable button) => !IsListed(button) || view.Rect.ScreenArea.Contains(button.Rect.ScreenArea.Center);

        if (ring.Target is not { } from)
        {
            ring.MoveTo(buttons.Where(IsInView).OrderBy(button => !IsListed(button))
                .ThenByDescending(button => MathF.Round(button.Rect.ScreenArea.Max.Y)).ThenBy(button => button.Rect.ScreenArea.X)
                .FirstOrDefault());
            return;
        }

        // What has scrolled under a bar is nearer than the bar to those in the list, and out of reach for all others.
        var next = buttons.Where(button => IsListed(from) || IsInView(button))
            .Select(button => (Button: button, Cost: Cost(from.Rect.ScreenArea, button.Rect.ScreenArea, direction)))
            .Where(way => float.IsFinite(way.Cost))
            .OrderBy(way => IsListed(from) && !IsListed(way.Button)).ThenBy(way => way.Cost).FirstOrDefault().Button;
        if (next != null) ring.MoveTo(next);
    }
}
