/*
 * Carries out the written steps of a journey as input events. TryDo picks the action by its verb;
 * Locate turns a quoted name or two numbers into a point, and whatever follows the place is left
 * over as the mouse button. Nearly everything goes through Send, which posts events and then runs
 * frames until they are used up, so a step has been taken in when TryDo returns. The last press is
 * remembered, for a later release and for the pause between distant clicks.
 */
namespace Drive;

/// <summary>The steps that a person does with mouse, fingers and keyboard. They post events, as the window would.</summary>
internal sealed class Hands(Action frame)
{
    /// <summary>
    /// Fingers are numbered from 1 in Fingers, so a negative source keeps the pen apart from them.
    /// </summary>
    private const long PenSource = -1;

    // No hand presses in two places this far apart so quickly, and the program would take it for a double click.
    private const float FarApart = 25, TravelSeconds = 0.35f;

    /// <summary>
    /// Lets a bare "release" let go of the button that the last "press" held.
    /// </summary>
    private MouseButton pressed;
    /// <summary>
    /// Minus infinity lets the first press go ahead without waiting.
    /// </summary>
    private (Vector2 Point, double Time) lastPress = (default, double.NegativeInfinity);

    /// <summary>
    /// False means only that the verb is unknown. A known verb that cannot be done, such as a click
    /// on a name that is not on screen, throws instead.
    /// </summary>
    public bool TryDo(string verb, string rest)
    {
        switch (verb)
        {
            case "click": Click(rest, times: 1); break;
            case "doubleclick": Click(rest, times: 2); break;
            case "choose": Choose(Words.Unquote(rest)); break;
            case "press":
                pressed = AimToPress(rest);
                Send(new MouseButtonEvent(pressed, true));
                break;
            case "move": Aim(rest); break;
            case "release": Send(new MouseButtonEvent(rest == "" ? pressed : Words.Choice<MouseButton>(rest), false)); break;
            case "scroll":
                // The wheel needs a pointer within the window, so it is first brought to the
                // middle.
                if (!Inputs.MouseInside) Send(new MouseMoveEvent(Screen.Size / 2));
                Send(new WheelEvent(new(0, Words.Number(rest))));
                break;
            case "touch":
                var (finger, movement) = Words.Cut(rest);
                Touch((long)Words.Number(finger), movement);
                break;
            case "fingers": Fingers(rest); break;
            case "pen": Touch(PenSource, rest); break;
            case "key": HoldKeys(rest); break;
            case "keydown" or "keyup": Send(new KeyEvent(ToKey(rest), verb == "keydown")); break;
            case "type": Type(Words.Unquote(rest)); break;
            case "compose": Send(new CompositionEvent(Words.Unquote(rest), Words.Unquote(rest).Length)); break;
            default: return false;
        }
        return true;
    }

    /// <summary>
    /// Aims just once, so the presses of a double click fall on the same point with no pause for
    /// travel between them.
    /// </summary>
    private void Click(string place, int times)
    {
        var button = AimToPress(place);
        for (int i = 0; i < times; i++)
        {
            // As long as a quick finger takes.
            Send(new MouseButtonEvent(button, true));
            frame();
            Send(new MouseButtonEvent(button, false));
            frame();
        }
    }

    /// <summary>Goes down a page of the menu, unfolding its groups, to the tile of this title, whatever its number.</summary>
    private void Choose(string title)
    {
        const int MostTurns = 60, FramesOfTurn = 30;
        // Goes up by 4 * 60 = 240, as much as all the turns below can go down, so the search
        // starts from the top even if the list was scrolled.
        Send(new MouseMoveEvent(Screen.Size / 2), new WheelEvent(new(0, 4 * MostTurns)));
        for (int turn = 0; turn < MostTurns; turn++)
        {
            for (int i = 0; i < FramesOfTurn; i++) frame();
            var controls = UiFinder.Controls();
            var (tile, point) = Array.Find(controls, control =>
                control.Rect.Object.GetInParents<AssetContainerContentElement>()?.content?.Title == title);
            if (tile != null)
            {
                // Locate flips the y of written coordinates, so the point is flipped here first
                // and comes out where it was.
                Click($"{(int)point.X} {(int)Screen.FlipY(point).Y}", times: 1);
                return;
            }
            // The text alone is not enough: it must lie within a control that can be pressed now.
            // Otherwise the list scrolls on by one turn.
            if (UiFinder.Find("Show more") is { } more && controls.Any(control => more.Rect.Object.IsWithin(control.Rect.Object)))
                Click("\"Show more\"", times: 1);
            else Send(new MouseMoveEvent(Screen.Size / 2), new WheelEvent(new(0, -4)));
        }
        throw new JourneyException($"There is no tile \"{title}\".");
    }

    private MouseButton AimToPress(string place)
    {
        // A press more than 25 away and 0.1 seconds after the last one waits another 0.25 seconds.
        // One close by goes ahead at once, which double clicks depend on.
        bool travels = Vector2.Distance(Locate(place).Point, lastPress.Point) > FarApart;
        while (travels && Clock.Time < lastPress.Time + TravelSeconds) frame();
        // The place is looked up again, since a named control may have moved during the wait.
        var button = Aim(place);
        lastPress = (Inputs.MousePosition, Clock.Time);
        return button;
    }

    private MouseButton Aim(string text)
    {
        var (point, rest) = Locate(text);
        Send(new MouseMoveEvent(point));
        return rest == "" ? MouseButton.Left : Words.Choice<MouseButton>(rest);
    }

    private void Touch(long source, string text)
    {
        var (phase, place) = Words.Cut(text);
        Send(new TouchEvent(source, Words.Choice<TouchPhase>(phase), Locate(place).Point, IsPen: source == PenSource));
    }

    /// <summary>Fingers 1, 2 and so on, all in one frame.</summary>
    private void Fingers(string text)
    {
        var (phase, places) = Words.Cut(text);
        Send([.. places.Split(" ; ").Select((place, index) =>
            new TouchEvent(index + 1, Words.Choice<TouchPhase>(phase), Locate(place.Trim()).Point))]);
    }

    /// <summary>
    /// "Shift+A 3" presses Shift, then A, and lets go in reverse, so that Shift outlasts the
    /// letter. Send already runs a frame for each key, which is why the count starts at 1 and adds
    /// only two more here.
    /// </summary>
    private void HoldKeys(string text)
    {
        var (names, frames) = Words.Cut(text);
        var keys = names.Split('+').Select(ToKey).ToList();
        keys.ForEach(key => Send(new KeyEvent(key, true)));
        for (int held = 1; held < (frames == "" ? 1 : Words.Number(frames)); held++) frame();
        keys.Reverse();
        keys.ForEach(key => Send(new KeyEvent(key, false)));
    }

    private void Type(string text)
    {
        if (!Inputs.TextFocus) throw new JourneyException("No text field has the focus.");
        foreach (var rune in text.EnumerateRunes())
        {
            // A real keyboard reports the key as well as its letter.
            var key = rune.IsAscii ? (Key)char.ToLowerInvariant((char)rune.Value) : Key.None;
            // Posted without a frame of its own, so key and letter wait in the queue together. The
            // key goes up only after the letter was sent.
            if (key != Key.None) Inputs.Post(new KeyEvent(key, true));
            Send(new TextEvent(rune.ToString()));
            if (key != Key.None) Send(new KeyEvent(key, false));
        }
    }

    private void Send(params InputEvent[] events)
    {
        foreach (var e in events) Inputs.Post(e);
        // At least one frame runs even for a single event; more follow while the program still has
        // events waiting.
        do frame();
        while (Inputs.HasBacklog);
    }

    private static Key ToKey(string name) => name switch
    {
        [var single] => (Key)char.ToLowerInvariant(single),
        "Shift" or "Control" or "Alt" or "Command" => Words.Choice<Key>("Left" + name),
        _ => Words.Choice<Key>(name),
    };

    /// <summary>
    /// The name reaches to the last quotation mark, so it may hold some itself. For "Show more"
    /// Right the name is Show more and Right is left over. Without a quotation mark in front, two
    /// numbers are expected.
    /// </summary>
    private static (Vector2 Point, string Remainder) Locate(string text)
    {
        int close = text.LastIndexOf('"');
        if (text.StartsWith('"') && close > 0)
        {
            string name = text[1..close];
            var found = UiFinder.Find(name)
                ?? throw new JourneyException($"\"{name}\" is not on screen. There is: {string.Join(" | ", UiFinder.VisibleTexts())}");
            return (found.Center, text[(close + 1)..].Trim());
        }
        var (x, afterX) = Words.Cut(text);
        var (y, rest) = Words.Cut(afterX);
        return (Screen.FlipY(new(Words.Number(x), Words.Number(y))), rest);
    }
}
