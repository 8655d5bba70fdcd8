namespace Drive;

/// <summary>What is on screen at one moment and what stands behind it, for comparing two visits to one place.</summary>
internal sealed class Impression
{
    private const int Shrinking = 4, Tolerance = 24;

    /// <summary>A longer text may be cut elsewhere, as when a line more of it fits.</summary>
    private const int LongestCompared = 70;

    /// <summary>
    /// Of the picture's pixels, in percent: the edges of a body that stands a hair's breadth elsewhere, since scripts round the camera's
    /// place to thousandths.
    /// </summary>
    private const double LeastUnlike = 1.6;

    private readonly string[] model, holds, texts, controls;

    private Impression()
    {
        Picture = Small(Graphics.Capture());
        // Behind a notecard or a film the content stays as it was.
        bool isBehind = SlidingScreens.Front != null || MoviePlayer.Required.IsActive;
        bool isCovered = isBehind || ContentModes.Has(ModeTraits.ZoomsPicture | ModeTraits.NoToolBar);
        // The questions come in another order each time.
        bool varies = ContentModes.Active.Any(mode => mode is QuizManager or MultipleChoiceQuizPresenter);
        MovesByItself = ContentModes.Active.Any(mode => mode is ITimelinePlayer) || BeatingHeartController.instance is { IsActive: true }
            || MoviePlayer.Required.IsActive;
        // Content may have borrowed the other sex, and a new start at the menu brings the user's own.
        model = isBehind ? [] : [GenderController.Required.getGender(), .. Structures().Where(_ => !isCovered && !varies)];
        // The menu ends multi-select and dissecting, and the next structure is tapped on its own.
        holds = isBehind ? []
            : [.. Traces.Holds().Where(line => !line.EndsWith(" sounds") && !line.EndsWith(" tap_tool"))];
        texts = varies || isBehind ? []
            : [.. UiFinder.VisibleTexts().Where(text => text.Length < LongestCompared && !text.All(char.IsDigit)).Select(text => $"\"{text}\"")];
        // A film's come and go with the pointer, and a way there and back is a step that can be undone.
        controls = MoviePlayer.Required.IsActive ? []
            : [.. UiFinder.Controls().Select(control => control.Rect.Object.Name).Where(name => name != "undo")];
        if (varies) Picture = null;
    }

    /// <summary>Null where it differs with each visit.</summary>
    public Picture? Picture { get; }

    private bool MovesByItself { get; }

    /// <summary>Waits for a notice to leave.</summary>
    public static Impression Take()
    {
        for (int frame = 0; frame < 400 && UiFinder.Find("Banner") != null; frame++) World.Step();
        return new();
    }

    /// <summary>Null when they are the same.</summary>
    public string? Difference(Impression later)
    {
        double unlike = Unlike(later);
        string? body = DifferenceOfModel(later);
        string?[] faults =
        [
            unlike > LeastUnlike ? $"{unlike:F1}% of the picture" : null, body,
            Traces.Difference(holds, later.holds), Traces.Difference(texts, later.texts), Traces.Difference(controls, later.controls),
        ];
        return faults.Any(fault => fault != null) ? string.Join("\n    ", faults.Where(fault => fault != null)) : null;
    }

    /// <summary>What an undo must bring back: the look of every structure and the sex. The camera stays where it is.</summary>
    public string? DifferenceOfModel(Impression later) => Traces.Difference(model, later.model);

    private static IEnumerable<string> Structures()
    {
        var looks = BodyHighlightManager.Required;
        return BodyState.Structures().Where(part => looks.IsVisible(part) && !BodyState.IsOfOtherSex(part))
            .Select(part => $"{part} {looks.AlphaState(part)}{(looks.IsSelected(part) ? " selected" : "")}");
    }

    private static Picture Small(Picture picture) => picture.Scaled(picture.Width / Shrinking, picture.Height / Shrinking);

    private double Unlike(Impression later)
    {
        if (Picture == null || later.Picture == null || MovesByItself) return 0;
        if (Picture.Pixels.Length != later.Picture.Pixels.Length) return 100;
        int differing = Picture.Pixels.Zip(later.Picture.Pixels).Chunk(4)
            .Count(pixel => pixel.Any(channel => Math.Abs(channel.First - channel.Second) > Tolerance));
        return differing * 400.0 / Picture.Pixels.Length;
    }
}
