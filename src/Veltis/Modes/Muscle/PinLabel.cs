/*
 * Keeps a card beside the selected muscle pin on the screen. Build makes the card with its arrow
 * and two buttons; Begin then has a change of the selected pin or a load of structures call
 * LanguageChange, which fills in text, colour and buttons. LateStep works out from the pin's
 * projected point whether the card shows and where. The pin is read afresh from MusclePinsControl,
 * so no copy of the selection can go stale here.
 */
namespace Veltis.Modes;

/// <summary>
/// Floats over the selected pin and says what it marks. Its buttons go on to the next pin of its kind, or to the other kind.
/// </summary>
public sealed class PinLabel : Singleton<PinLabel>
{
    public const string Path = "universal_assets/prefabs/PinLabel";

    /// <summary>On a phone a text of more characters takes two lines.</summary>
    private const int LongestLine = 25;

    /// <summary>
    /// ArrowSize and AbovePin are in scaled canvas units, not pixels. NearestDepth also rules out
    /// the default point, with Z 0, that LateStep uses when no pin is selected.
    /// </summary>
    private const float ArrowSize = 20, AbovePin = 42, NearestDepth = 0.02f;

    private UiRect card = null!;
    private PemrodImageCS background = null!, arrow = null!;
    private AnimatedButton cycleButton = null!, switchButton = null!;

    public Label text { get; private set; } = null!;

    private static MusclePinsControl Pins => MusclePinsControl.Required;

    public static string TextOf(SceneObject pin)
    {
        string id = PinSet.StructureOf(pin);
        // An id that the hash lacks gives null, which falls back to the soft tissue text just as
        // an empty name does.
        string? name = XMLFunctions.Required.objectIDHash.ContainsKey(id) ? StructureManager.GetStructureName(id) : null;
        return $"{LocalizationManager.Text(PinSet.IsInsertion(pin) ? "insertion" : "origin")} "
            + (string.IsNullOrEmpty(name) ? LocalizationManager.Text("softtissue") : name);
    }

    public static string InTwoLines(string words)
    {
        string[] each = words.Split(' ');
        // Index of the first word on the second line. Five words give 5 - 2 - 1 = 2, so "Origin
        // Anterior superior iliac spine" breaks after "Anterior". A single word gives 1, which is
        // not below the word count, so it stays whole.
        int second = each.Length - each.Length / 2 - (each.Length > 4 ? 1 : 0);
        return words.Length > LongestLine && second < each.Length
            ? $"{string.Join(' ', each[..second])}\n{string.Join(' ', each[second..])}"
            : words;
    }

    public void LanguageChange()
    {
        if (Pins.selectedPin is not { } pin) return;
        string words = UniversalAppMaster.IsIPhone() ? InTwoLines(TextOf(pin)) : TextOf(pin);
        // TextOf begins with this same word, and InTwoLines only swaps one space for a line break,
        // so the length still marks where the bold part ends.
        int kind = LocalizationManager.Text(PinSet.IsInsertion(pin) ? "insertion" : "origin").Length;
        text.Text = $"<b>{words[..kind]}</b>{words[kind..]}";
        background.colorID = arrow.colorID = PinSet.IsInsertion(pin) ? "pin_insertion" : "pin_origin";
        cycleButton.Object.SetActive(Pins.SameKind.Count() > 1);
        switchButton.Object.SetActive(Pins.OtherKind.Any());
        card.Object.SetActive(true);
        card.RebuildLayout();
    }

    protected override void Begin()
    {
        Pins.selectedPinChanged.Add(this, LanguageChange);
        StructureManager.onLoaded.Add(this, _ => LanguageChange());
    }

    protected override void LateStep()
    {
        var seen = Pins.selectedPin is { } pin ? ObjectInspectionCamera.Required.MainCamera.WorldToScreen(pin.Position) : default;
        bool isInView = seen.Z >= NearestDepth && seen.X >= 0 && seen.X <= Screen.Width;
        // The label sits on the stage and not on the card, so LateStep goes on running while the
        // card is hidden and can show it again.
        card.Object.SetActive(isInView);
        if (!isInView) return;

        // At the screen's edge the card stays whole, and only its arrow follows.
        Vector2 head = seen.AsVector2() / ScalingManager.ScaleFactor();
        // The card is pivoted at its bottom centre, so x stays half a width from either side: a
        // card 200 wide on a screen of 400 keeps x within 100 to 300. If it is wider than the
        // screen, the outer Max wins and its left end stays visible.
        float half = card.Width / 2, x = MathF.Max(half, MathF.Min(head.X, ScalingManager.ScaledScreenWidth() - half));
        bool fitsAbove = head.Y + AbovePin + card.Height < ScalingManager.ScaledScreenHeight() - ScreenRoom.Taken.Top;
        card.AnchoredPosition = new(x, fitsAbove ? head.Y + AbovePin : head.Y - AbovePin - card.Height);
        arrow.Rect.Y = fitsAbove ? 0 : card.Height;
        // Keeps the arrow clear of the rounded corners. The bounds with 0 hold the lower limit at
        // or under the upper one on a narrow card, where Math.Clamp would otherwise throw.
        arrow.Rect.X =
            Math.Clamp(head.X - x, MathF.Min(0, Metrics.Radius + ArrowSize - half), MathF.Max(0, half - Metrics.Radius - ArrowSize));
    }

    [Template(Path), CanvasPart(Order = CanvasOrder.Stage)]
    private static SceneObject Build()
    {
        var stage = new SceneObject("PinLabel").AsUi().Stretch();
        var label = new PinLabel { card = stage.AddChild("Card").At(Align.BottomLeft).Pivoted(Align.Bottom) };
        var card = label.card.Row(Space.XS, new Edges(Space.M, Space.XS, Space.XS, Space.XS), Align.Center).FitWidth().FitHeight();
        label.arrow = card.AddFill("Arrow", "pin_origin").Floating().At(Align.Bottom).Pivoted(Align.Center).Sized(ArrowSize).Passive();
        label.arrow.Rect.Rotation = 45;
        label.background = card.AddFill("Background", "pin_origin").Floating().Stretch().Rounded(Metrics.Radius);
        var words = card.AddChild("Words").Row(0, new Edges(0, 0, Space.S, 0), Align.Center).AtLeast(height: Metrics.Touch);
        label.text = words.AddWords("PinText", new(TypeScale.Body - 2, FontWeight.Regular, "on_fill")).Passive();
        label.cycleButton = card.AddIconButton("chevron_right", () => Pins.cyclePins(), ButtonStyle.OnFill);
        label.switchButton = card.AddIconButton("swap_ends", () => Pins.selectCorrespondingOriginInsertion(), ButtonStyle.OnFill);
        (label.cycleButton.Object.Name, label.switchButton.Object.Name) = ("Cycle", "Switch");
        card.Hidden();
        stage.Object.Add(label);
        return stage.Object;
    }
}
