/*
 * Plays written gestures to Controls and checks which events are raised, in what order and with
 * what amounts. The constructor attaches a listener to each signal of Controls, and these write
 * name and arguments into heard. Hands performs a gesture string: semicolons part its steps, a
 * star repeats a step or waits, plus and minus press and release, and a number before @, > or ^
 * puts down, moves or lifts that finger. Tests clear the record, play a gesture and compare what
 * was heard, mostly through AssertHeard. Gates and switches on Controls are set between gestures
 * where a test is about them.
 */
using System.Linq.Expressions;
using System.Reflection;

namespace Tests.Input;

public sealed class ControlsTests : WorldTest
{
    /// <summary>These accompany nearly every gesture; a case hears them only if it names them.</summary>
    private static readonly string[] Background = ["MouseMove", "InputChanged", "IllustrationDrag", "PinchZoomIllustration", "MultiSelect"];

    /// <summary>
    /// One entry per raised event in order of arrival, with the leading "On" cut from the name, so
    /// OnUndo is heard as "Undo".
    /// </summary>
    private readonly List<(string Name, object[] Arguments)> heard = [];
    private readonly Hands hands = new();
    private readonly Controls controls;

    public ControlsTests()
    {
        controls = new SceneObject("Input").Add<Controls>();
        // The mouse is placed before the listeners are attached, so this leaves no entry. Mouse
        // gestures therefore start at 100,100, as the drawing cases expect.
        hands.Do("@100,100;*2");
        // Signals are found by reflection, so a new signal property on Controls is listened to
        // without a change here, and the gestures that raise it must then expect it.
        foreach (PropertyInfo control in typeof(Controls).GetProperties().Where(property => property.PropertyType.Name.StartsWith("Signal")))
        {
            // Signals differ in the number and types of their arguments, so a fitting listener is
            // compiled for each. For two arguments it amounts to (a, b) => hear([a, b]).
            var parameters = control.PropertyType.GenericTypeArguments.Select(Expression.Parameter).ToArray();
            Action<object[]> hear = arguments => heard.Add((control.Name[2..], arguments));
            // The conversion boxes value types such as Vector2, which an object array cannot hold
            // otherwise.
            var arguments = Expression.NewArrayInit(typeof(object), parameters.Select(parameter =>
                Expression.Convert(parameter, typeof(object))));
            Delegate listener = Expression.Lambda(Expression.Invoke(Expression.Constant(hear), arguments), parameters).Compile();
            // The overload is looked up by the exact delegate type that was compiled. The signals
            // are static, hence the null target.
            control.PropertyType.GetMethod("Add", [typeof(Component), listener.GetType()])!.Invoke(control.GetValue(null), [controls, listener]);
        }
    }

    [Theory, InlineData("keyboard"), InlineData("mouse"), InlineData("touch")]
    public void ADeviceThatIsSwitchedOffIsDeafAndTheOthersAreNot(string device)
    {
        (string Device, Action<Component> Off, Action<Component> On, string Gesture)[] devices =
        [
            ("keyboard", Controls.DisableKeyboard, Controls.EnableKeyboard, "+Z;*4;-Z"),
            ("mouse", Controls.DisableMouse, Controls.EnableMouse, "+left;*5;-left"),
            ("touch", Controls.DisableTouch, Controls.EnableTouch, "1@50,50;*3;1^"),
        ];
        // The 30 frames afterwards keep two clicks in a row from joining into a double click,
        // which would need a gap of only a few frames.
        bool IsHeard(string gesture)
        {
            heard.Clear();
            hands.Do(gesture + ";*30");
            return heard.Exists(each => each.Name is "Undo" or "Click");
        }

        var chosen = devices.Single(each => each.Device == device);
        chosen.Off(controls);
        // Tries the three devices with one of them off, so it also shows that the other two still
        // work.
        Assert.Equal([device], devices.Where(each => !IsHeard(each.Gesture)).Select(each => each.Device));
        chosen.On(controls);
        Assert.True(IsHeard(chosen.Gesture));
    }

    [Fact]
    public void ABindingCanBeMovedToAnotherKey()
    {
        // Finds the undo action by its binding, a single command of Z alone. Single throws if no
        // action or more than one matches.
        var undo = controls.ActionEvents.Single(action =>
            action.CommandEvents is [{ InputEvents: [KeyInputEvent { KeyCodes: [Key.Z] }] }]);
        controls.OverwriteActionEvent(undo, _ => Controls.OnUndo.Raise(), new CommandEvent(new KeyInputEvent(InputState.Up, Key.U)));
        (string, string)[] cases = [("+Z;*4;-Z", ""), ("+U;*4;-U", "Undo"), ("+LeftShift;*3;+Z;*4;-Z;*2;-LeftShift", "Redo")];
        foreach (var (gesture, names) in cases)
        {
            heard.Clear();
            hands.Do(gesture + ";*2");
            // Except works on sets, so a repeated name would appear once here.
            Assert.Equal(names, string.Join(' ', heard.Select(each => each.Name).Except(Background)));
        }
    }

    /// <summary>
    /// Neighbouring cases mark the borders between gestures. Three mouse moves of 8 are still a
    /// click, four of 10 are a turn. Clicks 3 frames apart make a double click, 20 apart do not. A
    /// release straight after a move of 40 is a swipe, after six still frames it is not. A finger
    /// held for 35 frames raises nothing. Two fingers pan when they move together and zoom when
    /// they part, also when one lands or lifts later than the other.
    /// </summary>
    [Theory]
    [InlineData("+left;*5;-left", "Click ClickPersistent")]
    [InlineData("+left;8,0*2;8,0 -left", "Click ClickPersistent")]
    [InlineData("+left;*3;-left;*3;+left;*3;-left", "Click ClickPersistent DoubleClick")]
    [InlineData("+left;-left;*20;+left;-left", "Click ClickPersistent Click ClickPersistent")]
    [InlineData("+left;10,0*4;*2;-left", "RotateStart Rotate Rotate RotateEnd ClickPersistent")]
    [InlineData("+left;13,0;-13,0;*2;-left", "RotateStart Rotate RotateEnd ClickPersistent")]
    [InlineData("+left;40,0*2;-left", "RotateStart Rotate Rotate RotateEnd Swipe")]
    [InlineData("+left;40,0;*6;-left", "RotateStart Rotate RotateEnd ClickPersistent")]
    [InlineData("+middle;10,0*2;-middle", "PanStart Pan Pan PanEnd")]
    [InlineData("+Space;*2;+left;10,0*2;-left;*2;-Space", "PanStart Pan Pan PanEnd Click ClickPersistent")]
    [InlineData("+Space;*2;-Space", "VisibilityCycle")]
    [InlineData("+Z;*4;-Z", "Undo")]
    [InlineData("+LeftShift;*3;+Z;*4;-Z;*2;-LeftShift", "Redo")]
    [InlineData("+LeftShift;*3;+Z;*4;-LeftShift;*2;-Z", "Redo")]
    [InlineData("+H;*5;-H;+V;*5;-V;+O;-O;+R;-R", "HideStructure FadeStructure HideOtherStructures RefreshView")]
    [InlineData("+Left;-Left", "")]
    [InlineData("+Left +Q;*2;-Left -Q", "Rotate RotateStart Rotate RotateEnd")]
    [InlineData("+P;*2;-P;+T;*2;-T", "ParentSelect ParentSelect TransparentSelect TransparentSelect")]
    [InlineData("1@50,50;*3;1^", "Click ClickPersistent")]
    [InlineData("1@50,50;*35;1^", "")]
    [InlineData("1@50,50;*3;1!", "")]
    [InlineData("1@50,50;*2;1^;*3;1@50,50;*2;1^", "Click ClickPersistent DoubleClick")]
    [InlineData("1@50,50;*18;1^;*1;1@50,50;*2;1^", "Click ClickPersistent Click ClickPersistent")]
    [InlineData("1@50,50;2@90,50;*2;1^;2^", "VisibilityCycle")]
    [InlineData("1@50,50;1>10,0*3;1^", "RotateStart Rotate Rotate Rotate RotateEnd")]
    [InlineData("1@50,50;1>30,0*2;1^", "RotateStart Rotate Rotate Rotate RotateEnd Swipe")]
    [InlineData("1@50,50 2@90,50;1>0,10 2>0,10*3;1^ 2^", "PanStart Pan Pan Pan PanEnd")]
    [InlineData("1@50,50 2@90,50;1>-4,0 2>4,0*4;1^ 2^", "PinchZoom PinchZoom PinchZoom PinchZoom")]
    [InlineData("1@50,50 2@90,50;2>4,0*5;1^ 2^", "PinchZoom PinchZoom PinchZoom PinchZoom")]
    [InlineData("1@50,50;*2;2@90,50;1>-4,0 2>4,0*4;2^;*2;1^", "PinchZoom PinchZoom PinchZoom PinchZoom")]
    [InlineData("1@50,50;*2;2@90,50;1>0,10 2>0,10*3;2^;*2;1^", "PanStart Pan Pan Pan PanEnd")]
    [InlineData("1@50,50;*2;2@90,50;1>0,-6 2>0,6*2;2^;*2;1^;*3;1@50,50 2@90,50;1^ 2^", "VisibilityCycle")]
    [InlineData("1@50,50;*2;2@90,50;1>2,1 2>-2,3;*2;2^;*2;1^", "VisibilityCycle")]
    public void AGestureRaisesItsOwnEventsAndNoOthers(string gesture, string expected) => AssertHeard(gesture + ";*3", expected);

    /// <summary>
    /// The numbers are the amounts before inversion. Turning takes a tenth of the way, so 30,-10
    /// gives 3,-1, while panning takes it whole. Holding X or Y leaves out that axis, and opposite
    /// arrow keys cancel out.
    /// </summary>
    [Theory]
    [InlineData("+left;30,-10", "Rotate", 3, -1)]
    [InlineData("+X;+left;30,-10", "Rotate", 0, -1)]
    [InlineData("+Y;1@50,50;1>30,-10", "Rotate", 3, 0)]
    [InlineData("+Left +Up;*1", "Rotate", -0.5, 0.5)]
    [InlineData("+Left +Right;*1", "Rotate", 0, 0)]
    [InlineData("+D +S;*1", "Pan", 5, -5)]
    [InlineData("@700,700 +right;3,4", "Pan", 3, 4)]
    [InlineData("1@50,50 2@90,50 3@70,90;1>0,20 2>0,20 3>0,20", "Pan", 0, 20)]
    public void AmountsFollowTheHandAndTurnRoundWhenInverted(string gesture, string name, float x, float y)
    {
        Controls.InvertPan(true);
        Controls.InvertRotation(true);
        hands.Do(gesture);
        // The named event must have come exactly once; its second argument is the amount.
        var amount = (Vector2)Assert.Single(heard, entry => entry.Name == name).Arguments[1];
        // Both inversions are on, so the amount heard is the negative of the one in the table.
        Assert.Equal(0, Vector2.Distance(-new Vector2(x, y), amount), 0.001);
    }

    /// <summary>
    /// Up is the direction of growing y, as elsewhere on the screen.
    /// </summary>
    [Theory]
    [InlineData("+left;40,0*2;-left", SwipeDirection.Right)]
    [InlineData("+left;0,-40*2;-left", SwipeDirection.Down)]
    [InlineData("1@500,50;1>-30,0*2;1^;", SwipeDirection.Left)]
    [InlineData("1@500,50;1>0,30*2;1^;", SwipeDirection.Up)]
    public void ASwipeNamesTheWayThePointerWent(string gesture, SwipeDirection direction)
    {
        hands.Do(gesture);
        Assert.Equal(direction, ((InputEventData)heard.Single(entry => entry.Name == "Swipe").Arguments[0]).SwipeDirection);
    }

    [Fact]
    public void DisabledControlsLeaveOnlyThePersistentEvents()
    {
        Controls.DisableControls(controls);
        // Undo, click and turn are all in this gesture but fall away. The persistent click, the
        // swipe and the back button are raised even with the controls off.
        AssertHeard("+Z;-Z;+left;-left;*20;+left;40,0;-left;~1;+Escape;-Escape", "ClickPersistent Swipe AndroidBackButton");
    }

    [Fact]
    public void ATapMadeWhileTheControlsWereOffDoesNotStrikeLater()
    {
        Controls.DisableControls(controls);
        AssertHeard("1@50,50;*2;1^;*2", "ClickPersistent");
        Controls.EnableControls(controls);
        // The click held back while the controls were off must be dropped, not kept until they are
        // on again.
        AssertHeard("*2", "");
    }

    [Fact]
    public void AGestureEndsAlthoughItsGateClosedMeanwhile()
    {
        AssertHeard("+left;30,0", "RotateStart Rotate");
        // The turn has begun, so closing the gate has to finish it: listeners that heard a start
        // also hear an end, and no more turning in between. Keys and touch are tried in the same
        // way below.
        InputGate.Close(controls, "test", InputKinds.Mouse);
        AssertHeard("10,0;-left", "RotateEnd Swipe");

        AssertHeard("+W;*1", "Pan PanStart");
        InputGate.Close(controls, "typing", InputKinds.Keyboard);
        // Z is pressed as well to show that the closed keyboard gate lets no new action through.
        AssertHeard("*2;-W;+Z;-Z", "PanEnd");

        AssertHeard("1@50,50;1>10,0*2", "RotateStart Rotate");
        Controls.DisableControls(controls);
        AssertHeard("*2;1^", "RotateEnd");
    }

    [Fact]
    public void OverASlideClicksPassTheClosedMouseGateButTurningDoesNot()
    {
        InputGate.Close(controls, "test", InputKinds.Mouse);
        Controls.EventProcessOverUI = true;
        // The illustration drags are heard because they are named here. A turn would appear as an
        // extra event and fail the comparison.
        AssertHeard("+left;-left;*20;+left;15,0*2", "Click ClickPersistent IllustrationDrag IllustrationDrag");
    }

    [Fact]
    public void InASlideshowHZoomsInPlaceOfHiding()
    {
        new PretendMode { Traits = ModeTraits.ZoomsPicture }.Enter();
        // HideStructure must be missing, since the mode gives the key another task.
        AssertHeard("+H;*2;-H", "PinchZoomIllustration PinchZoomIllustration");
    }

    [Fact]
    public void AStrokeNeedsTheDrawingGateOnlyToStart()
    {
        Controls.EnableDraw();
        AssertHeard("+left;3,0", "DrawStart Draw");
        Controls.DisableDraw();
        // The stroke goes on and ends normally with drawing switched off. The following press,
        // made entirely without the gate, draws nothing.
        AssertHeard("3,0;-left;*20", "Draw DrawEnd Click ClickPersistent");
        AssertHeard("+left;3,0*2", "");
    }

    /// <summary>
    /// The start is reported at the place of the press, not where the first move led. A second
    /// finger that lands before any move prevents the stroke; one that lands after a move ends it
    /// where it stood, here at 59,50.
    /// </summary>
    [Theory]
    [InlineData("1@50,50;1>3,0;1>0,4;1^", "DrawStart 50,50 Draw 53,50 Draw 53,54 DrawEnd 53,54")]
    [InlineData("1@50,50;*2;1^", "DrawStart 50,50 DrawEnd 50,50")]
    [InlineData("1@50,50;2@90,50;1>9,0 2>9,0;1^;2>9,0;2^", "")]
    [InlineData("1@50,50;1>9,0;2@90,50;2>9,0;1^;2>9,0;2^", "DrawStart 50,50 Draw 59,50 DrawEnd 59,50")]
    [InlineData("+left;2,0;-left", "DrawStart 100,100 Draw 102,100 DrawEnd 102,100")]
    public void AStrokeBeginsWhereThePointerCameDown(string gesture, string expected)
    {
        Controls.EnableDraw();
        hands.Do(gesture + ";*2");
        // The first argument is the position. The var pattern matches any value and just gives it
        // a name, so the empty string is not reached.
        Assert.Equal(expected, string.Join(' ', heard.Where(each => each.Name.StartsWith("Draw"))
            .Select(each => ((Vector2)each.Arguments[0]) is var at ? $"{each.Name} {at.X},{at.Y}" : "")));
    }

    /// <summary>
    /// The places are filled with start, step and second finger's start, each multiplied by the
    /// density. For a step of 10 at density 3 that makes 600, 30 and 900.
    /// </summary>
    [Theory]
    [InlineData("1@{0},{0};1>{1},0*3;1^", 10)]
    [InlineData("+left;{1},0*3;-left", 10)]
    [InlineData("1@{0},{0};1>{1},0*3;1^", 16)]
    [InlineData("1@{0},{0} 2@{2},{0};1>-{1},0 2>{1},0*4;1^ 2^", 4)]
    public void TheSameWayOfTheHandCountsAlikeOnADenserScreen(string gesture, int step)
    {
        string HeardAt(int density)
        {
            // Pixels and dots per inch grow together, so the screen keeps its physical size and
            // the hand covers the same distance.
            Screen.Set(1280 * density, 800 * density, Screen.PlainDpi * density);
            heard.Clear();
            hands.Do(string.Format(gesture, 200 * density, step * density, 300 * density) + ";*30");
            // Amounts are compared for turning and zooming; the start and the swipe count by name
            // and order.
            return string.Join(' ', heard.Where(each => each.Name is "Rotate" or "PinchZoom" or "Swipe" or "RotateStart")
                .Select(each => each.Name + (each.Name is "Rotate" or "PinchZoom" ? each.Arguments[1] : "")));
        }

        string plain = HeardAt(1);
        // Two empty strings would be equal too, so the gesture must have raised something.
        Assert.NotEmpty(plain);
        Assert.Equal(plain, HeardAt(3));
    }

    [Fact]
    public void TheInputTypeIsTheDeviceSeenLast()
    {
        hands.Do("1,0;1@5,5;*2;1^;*2;1,0");
        // Three changes are reported for mouse, touch, mouse, and the frames in between add none.
        Assert.Equal([InputType.Mouse, InputType.Touch, InputType.Mouse], heard.Where(entry => entry.Name == "InputChanged").Select(entry =>
            (InputType)entry.Arguments[1]));

        hands.Do("@7,9;*2");
        Assert.Equal((InputType.Mouse, new Vector2(7, 9)), (Controls.CurrentInputType(), Controls.CurrentInputPostion()));
        hands.Do("1@10,0 2@20,4;*2");
        // With two fingers down the position is their middle: (10 + 20) / 2 = 15 and (0 + 4) / 2 =
        // 2.
        Assert.Equal((InputType.Touch, new Vector2(15, 2)), (Controls.CurrentInputType(), Controls.CurrentInputPostion()));
    }

    /// <summary>
    /// Compares names with their order and number. Background events are dropped unless the
    /// expected text names them. The record is cleared first, so successive calls each judge their
    /// own part of a longer gesture, and no frames are added, so a caller who expects late events
    /// has to write the wait into the gesture.
    /// </summary>
    private void AssertHeard(string gesture, string expected)
    {
        heard.Clear();
        hands.Do(gesture);
        Assert.Equal(expected, string.Join(' ', heard.Select(entry => entry.Name).Where(name =>
            !Background.Contains(name) || expected.Split(' ').Contains(name))));
    }
}
