using Drive;

namespace Tests.Startup;

/// <summary>Every kind of content against every other, and against a change of language.</summary>
public sealed class WholeTests : UserSessionTest
{
    private static readonly Dictionary<string, Action> Contents = new(ResumablePlaces)
    {
        ["whole body"] = () => guiMenu.Required.ConvertAndRunCustomView(new("", SystemLoader.FirstView, -1, "", "")),
        ["structure"] = () => guiMenu.Required.DoStructureViewStuff(TibiaLeft),
        ["muscle pins"] = () => new MuscleAttachmentsContent("", "400863").OnClick(),
        ["areas of the brain"] = () => GenericLandmarkManager.Required.Launch("450000", 1),
        ["film"] = () => new VeltisAnimationContent(data: AnimationLoader.instance!.GetAllContent()[0]).OnClick(),
        ["multiple choice"] = () => MultipleChoiceQuizPresenter.Required.Open(MultipleChoiceQuizLoader.Required.GetAllContent()[0]),
        ["structure quiz"] = () => QuizManager.Required.DoQuizStuff(QuizManager.Required.quizViews["skeletal"][0]),
    };

    [Theory, InlineData("laptop"), InlineData("small phone")]
    public void NothingIsLeftOfOneKindOfContentInAnother(string screen)
    {
        StartOn(screen);
        var alone = Contents.Keys.ToDictionary(kind => kind, kind =>
        {
            Show("whole body");
            return TracesOf(kind);
        });

        List<string> faults = [];
        foreach (var (first, second) in from first in Contents.Keys from second in Contents.Keys select (first, second))
        {
            Show(first);
            Meddle();
            if (Traces.Difference(alone[second], TracesOf(second)) is { } left) faults.Add($"{second} after {first}: {left}");
            if (first == "film" && second != first) Assert.True(Traces.ChildrenEnd(), $"The film's decoder goes on in {second}.");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(Complaints);
    }

    [Theory, InlineData("laptop"), InlineData("small phone")]
    public void NoTextIsLeftInTheOldLanguage(string screen)
    {
        StartOn(screen, "--lang", "ja");
        List<string> faults = [];
        foreach (string kind in Contents.Keys)
        {
            LocalizationManager.Required.ChangeLanguage("ja");
            Rest();
            Show(kind);
            Meddle();
            Assert.Contains(UiFinder.VisibleTexts(), Traces.IsAsian);
            LocalizationManager.Required.ChangeLanguage("de");
            Rest();
            // Also what is scrolled out of view.
            faults.AddRange(Traces.Objects().Select(part => part.Get<Label>()).OfType<Label>()
                .Where(label => label.IsRunning && Traces.IsAsian(label.ShownText)).Select(label => $"{kind}: {label.Object} {label.ShownText}"));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    private static void StartOn(string screen, params string[] arguments)
    {
        Host.Options = StartOptions.Parse(arguments);
        LayoutWalk.Use(screen);
        Start();
        Rest();
    }

    private static void Show(string kind)
    {
        Contents[kind]();
        Rest();
    }

    private static string[] TracesOf(string kind)
    {
        Show(kind);
        // A quiz shuffles its questions and their answers.
        return [.. Traces.All().Where(line => !(kind is "structure quiz" or "multiple choice" && line.StartsWith("text")))];
    }

    /// <summary>What a user does in any content: turn it, select something, read about it and fade it.</summary>
    private static void Meddle()
    {
        if (!InputGate.Lets(InputKinds.Gestures)) return;
        var orbit = ObjectInspectionCamera.Required;
        orbit.UpdateCamera(orbit.Pose with { X = orbit.Pose.X + 7 });
        if (Traces.Objects().Select(part => part.Get<Renderer>()).LastOrDefault(drawn => drawn is { IsRunning: true, PickColor: not null })
            is { PickColor: { } colour } && Selecting.PaintedView == null)
        {
            Selecting.CurrentSecretColor = PickingColor.Quantise(colour);
            Selecting.SelectEvent();
        }
        Seconds(0.4f);
        foreach (string button in (string[])["fade", "definition", "pronunciation"])
        {
            if (UiFinder.Find(button) != null) Click(button);
        }
        Seconds(0.3f);
    }
}
