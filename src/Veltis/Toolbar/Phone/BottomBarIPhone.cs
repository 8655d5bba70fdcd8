/*
 * Builds and lays out the phone's bar. barStates gives each set its parent, its origin and its
 * members, and the parents form a tree: Share leads to Annotate, then Tools, then Main. Buttons
 * enter through Add, UpdateButtonAvailability notes which are offered, and ShowCurrentSet turns
 * that into active, sized and placed buttons. currState and targetState differ only while a change
 * of set runs; presses are ignored then, and a new layout finishes the change first.
 */
namespace Veltis.Toolbar;

/// <summary>
/// Main has to stay first: currState and targetState are never given a starting value, so they
/// begin as the member with value 0.
/// </summary>
public enum BarState { Main, Tools, Annotate, History, More, Share }

/// <summary>The phone's bar: one set of equal buttons at a time, along the bottom or, sideways, along the left edge.</summary>
public sealed partial class BottomBarIPhone : ToolBar
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/iPhoneCanvas/Bottom Bar";

    private const float Thickness = 124;
    private const int CaptionSize = 20, LeastCaptionSize = 15;

    private static BottomBarIPhone? current;

    private readonly Dictionary<BarState, ButtonSet> barStates;
    private readonly EvenCaptions captions;

    private BottomBarIPhone(UiRect root) : base(root)
    {
        LeftUnsafeAreaManager.AddTo(root).Object.SiblingIndex = rect.Object.SiblingIndex;
        anim = new(this);
        captions = slots.Object.Add(new EvenCaptions(CaptionSize, LeastCaptionSize));
        // Main is its own parent, and LeadsTo stops at Main before it asks for that parent. The
        // chain of any new set must end at Main too, or LeadsTo would not return.
        barStates = new()
        {
            [BarState.Main] = new(BarState.Main, 0, null),
            [BarState.Tools] = new(BarState.Main, 3, new("tools_menu", ToolsBackButton)),
            [BarState.Annotate] = new(BarState.Tools, 2, new("annotate_menu", () => GoBack(BarState.Annotate))),
            [BarState.History] = new(BarState.More, 2, new("history_menu", HistoryBackButton)),
            [BarState.More] = new(BarState.Main, 3, new("more_menu", MoreBackButton)),
            [BarState.Share] = new(BarState.Annotate, 4, new("share_menu", () => GoBack(BarState.Share))),
        };
        foreach (var set in barStates.Keys.Where(set => set != BarState.Main))
        {
            Add(set, 0, new("back", "back", () => GoBack(set)));
            // A set counts as open while it lies on the way to the target: with Share as the
            // target, Annotate and Tools count as well. Using targetState makes this hold from the
            // start of a change.
            Drawers.Add(new(() => LeadsTo(set, targetState),
                control => barStates[set].Members.Exists(member => member.Entry.Button.Object == control.Object)));
        }
        AddOwnTools();
    }

    public static BottomBarIPhone? instance => current.Alive() ? current : null;

    /// <summary>
    /// The cast throws when the bar in use is another kind of ToolBar. Where that can happen, ask
    /// instance, which answers null.
    /// </summary>
    public static BottomBarIPhone Required => (BottomBarIPhone)Current;

    /// <summary>What a set's back button and Escape do, in place of returning to the set that it was opened from.</summary>
    public Dictionary<BarState, Action> BackActions { get; } = [];

    /// <summary>The number of buttons in the longest set.</summary>
    public int maxButtons { get; private set; }

    /// <summary>The buttons of a set stand in the order of their slots, without gaps; slot 0 leads back.</summary>
    public AnimatedButton Add(BarState set, int slot, BarTool tool)
    {
        void PressUnlessAnimating()
        {
            if (!IsAnimating()) tool.Press();
        }

        var button = slots.AddToolButton(tool.Icon, tool.TextID, PressUnlessAnimating, captionSize: CaptionSize).At(Align.TopLeft)
            .With((LinearGroup column) => column.Padding = (Space.XS / 4, 0)).Hidden();
        captions.Add(button);
        var members = barStates[set].Members;
        // Finds the place behind the last member whose slot is not higher. With slots 0, 1, 1, 3,
        // a new slot 1 goes to index 3, before the 3. In an empty set -1 + 1 gives 0.
        int place = members.FindLastIndex(other => other.Slot <= slot) + 1;
        if (place < members.Count) button.Object.SiblingIndex = members[place].Entry.Button.Object.SiblingIndex;
        // A new member starts as not offered, so its button stays hidden until NoteOffers has
        // asked the tool.
        members.Insert(place, new(slot, Bind(tool, button)));
        return button;
    }

    public float GetOriginalSmallestDimension() => Thickness;

    /// <summary>
    /// Dividing by the longest set's count gives the buttons of all sets the same size. With five
    /// buttons, a width of 1000 gives 200 each, even in a set of three. ShowCurrentSet sets
    /// maxButtons before it asks for this.
    /// </summary>
    public float GetButtonSpacing() => (Screen.IsLandscape ? slots.Height : slots.Width) / maxButtons;

    public override void UpdateButtonAvailability()
    {
        base.UpdateButtonAvailability();
        bool changed = false;
        // The |= calls NoteOffers on every set. A short-circuiting || would skip the sets after
        // the first change and leave their offers stale.
        foreach (var set in barStates.Values) changed |= set.NoteOffers();
        // Only on a change, since ShowCurrentSet would otherwise cut short any animation under
        // way.
        if (changed) ShowCurrentSet();
    }

    protected override void LayOut(Edges insets)
    {
        Vector2 screen = ScalingManager.ScaledScreenSize;
        if (Screen.IsLandscape)
        {
            // The bar grows by the inset so that its fill reaches the screen's edge, while the
            // slots keep clear of it: an inset of 44 gives a bar of 168 with slots 124 wide.
            rect.Sized(Thickness + insets.Left, screen.Y);
            slots.Stretch(insets with { Right = 0 });
            edgeLine.Dock(Align.Right, Metrics.Hairline);
        }
        else
        {
            rect.Sized(screen.X, Thickness + insets.Bottom);
            slots.Stretch(insets with { Top = 0 });
            edgeLine.Dock(Align.Top, Metrics.Hairline);
        }
        ScreenRoom.Reserve(slots, Screen.IsLandscape ? ScreenEdge.Left : ScreenEdge.Bottom);
        // Comes last because the button sizes are worked out from the new size of slots.
        ShowCurrentSet();
    }

    protected override void Wake()
    {
        current = this;
        base.Wake();
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Bars, Only = UniversalAppMaster.Phone)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Bottom Bar").AsUi().Stretch();
        return root.Object.Add(new BottomBarIPhone(root)).Object;
    }

    /// <summary>A change of set that is under way is finished first: its places are those of the layout before.</summary>
    private void ShowCurrentSet()
    {
        // FinishAnimating sets currState before it calls this method again, so the inner call
        // finds no change under way and does not recurse further.
        if (IsAnimating()) anim.Finish();
        maxButtons = Math.Max(1, barStates.Values.Max(set => set.Offered.Count()));
        float along = GetButtonSpacing() - Space.XS / 2, across = Thickness - 2 * Space.XS;
        foreach (var (state, set) in barStates)
        {
            foreach (var member in set.Members) member.Entry.Button.Object.SetActive(member.IsOffered && state == currState);
            // Hidden sets are sized and placed too, because Animate moves and fades buttons but
            // never sizes them. The index counts offered buttons only, which closes the gaps
            // between slot numbers.
            foreach (var (slot, button) in set.Offered.Index())
            {
                _ = Screen.IsLandscape ? button.Sized(Thickness - Space.XS, along - Space.XS) : button.Sized(along, across);
                PutAt(button.Faded(1), slot);
                button.ResumeInteracting();
            }
        }
    }

    /// <summary>
    /// The slot may be a fraction while buttons slide: 1.5 at a spacing of 200 starts 300 along the
    /// bar. Half the spare room centres the button in its slot, and Y is negated because places
    /// count downwards from the top left.
    /// </summary>
    private void PutAt(AnimatedButton button, float slot)
    {
        var room = Screen.IsLandscape ? new Vector2(Thickness, GetButtonSpacing()) : new(GetButtonSpacing(), Thickness);
        var corner = (Screen.IsLandscape ? Vector2.UnitY : Vector2.UnitX) * room * slot + (room - button.Rect.Size) / 2;
        button.Rect.AnchoredPosition = new(corner.X, -corner.Y);
    }

    private sealed record Member(int Slot, BarButton Entry)
    {
        public bool IsOffered { get; set; }
    }

    /// <param name="Origin">The slot that its buttons unfold from and fold back into.</param>
    private sealed record ButtonSet(BarState Parent, int Origin, BackStep? Back)
    {
        public List<Member> Members { get; } = [];

        /// <summary>
        /// A lazy query, so each pass reads IsOffered as it is at that moment.
        /// </summary>
        public IEnumerable<AnimatedButton> Offered => Members.Where(member => member.IsOffered).Select(member => member.Entry.Button);

        /// <summary>True when a button has come or gone.</summary>
        public bool NoteOffers()
        {
            bool changed = false;
            foreach (var member in Members)
            {
                bool isOffered = member.Entry.Tool.IsOffered();
                changed |= isOffered != member.IsOffered;
                member.IsOffered = isOffered;
            }
            return changed;
        }
    }
}
