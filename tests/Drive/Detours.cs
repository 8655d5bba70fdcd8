namespace Drive;

/// <summary>
/// For journeys: goes to a place, does a few things as a user does, goes on, and compares with how it is without them. Most of what goes
/// wrong between two features that each work shows this way. The same seed does the same again, but for the order of a quiz.
/// </summary>
internal sealed partial class Detours
{
    private const int MostDeeds = 3, MostTries = 12, JourneysBetweenReports = 50;

    private readonly Hands hands = new(() => World.Step());
    private readonly Visitor visitor;
    private readonly List<string> complaints = [];
    private readonly Dictionary<string, Impression> expected = [];
    private readonly Inspection inspection;

    private Detours()
    {
        visitor = new(hands);
        inspection = new(hands);
        (places, deeds, rounds) = (Places(), Deeds(), Rounds());
        Log.Written.Add(line =>
        {
            if (line.Level != LogLevel.Message) complaints.Add($"the log complains: {line}");
        });
    }

    /// <summary>A folder that gets the pictures of what differs, and with <see cref="Follow"/> of every step.</summary>
    public static string Album { get; set; } = "";

    // One for the whole run: it knows how the body was before anything was opened.
    private static Detours Traveller => field ??= new();

    /// <summary>So many journeys by chance.</summary>
    public static void Run(int seed, int count)
    {
        var (detours, random, faults) = (Traveller, new Random(seed), new List<string>());
        detours.MakeOwnContent();
        for (int i = 0; i < count; i++)
        {
            if (i % JourneysBetweenReports == JourneysBetweenReports - 1) Console.WriteLine($"{i + 1} journeys, {faults.Count} faults");
            if (detours.Try(random) is not { } fault) continue;
            faults.Add(fault);
            Console.WriteLine(fault);
        }
        if (faults.Count > 0) throw new JourneyException($"{faults.Count} of {count} detours left something behind:\n{string.Join('\n', faults)}");
    }

    /// <summary>One journey again, as a run has written it: <c>table select isolate > again</c>.</summary>
    public static void Follow(string journey)
    {
        var detours = Traveller;
        detours.MakeOwnContent();
        var (way, end) = journey.Split(" > ") is [var first, var last] ? (Words.Split(first), last) : throw new JourneyException("It needs an end.");
        detours.Open(way[0]);
        detours.Keep("0-" + way[0]);
        foreach (var (i, deed) in way.Index().Skip(1))
        {
            bool isDone = detours.deeds[deed]();
            Rest();
            detours.Keep($"{i}-{deed}");
            Console.WriteLine($"{deed}{(isDone ? "" : " led nowhere")}: {string.Join(" | ", Traces.Holds())}");
        }
        string? fault = detours.Finish(way[0], end);
        detours.Keep("end");
        if (fault is not (null or NotOffered)) throw new JourneyException(fault);
    }

    /// <summary>Null when nothing was left behind.</summary>
    private string? Try(Random random)
    {
        string Any(IEnumerable<string> names) => random.GetItems(names.ToArray(), 1)[0];
        string place = Any(places.Keys), journey = place;
        complaints.Clear();
        try
        {
            Expect(place);
            Open(place);
            int wanted = random.Next(1, MostDeeds + 1);
            for (int tries = 0; wanted > 0 && tries < MostTries; tries++)
            {
                string deed = Any(deeds.Keys);
                long begun = Clock.Frame;
                if (deeds[deed]()) wanted--;
                // It may have led nowhere, and yet have done something on the way there.
                if (Clock.Frame == begun) continue;
                journey += $" {deed}";
                Rest();
            }
            string end = random.Next(3) switch { 0 => "again", 1 => Any(places.Keys), _ => Any(rounds.Keys) };
            string? fault = Finish(place, end);
            if (fault == NotOffered) fault = Finish(place, end = "again");
            journey += $" > {end}";
            if (fault == null && complaints.Count == 0) return null;
            return $"{journey}\n    {string.Join("\n    ", [fault, .. complaints])}";
        }
        catch (Exception fault)
        {
            Keep($"{journey} stuck");
            string report = $"{journey}\n    {(fault is JourneyException ? fault.Message : fault)}\n    "
                + $"open: {string.Join(", ", ContentModes.Active.Select(mode => mode.GetType().Name))}; gate: {string.Join(", ", InputGate.Reasons)}";
            Restart();
            return report;
        }
    }

    /// <summary>Goes on from wherever the detour has led.</summary>
    /// <param name="end">"again" for the same place, another place, or a way there and back.</param>
    private string? Finish(string place, string end)
    {
        if (rounds.TryGetValue(end, out var round))
        {
            visitor.StepAside();
            // A name that is being said keeps its button lit.
            if (PronunciationManager.soundSource is { IsPlaying: true }) Visitor.Wait(4);
            var before = Impression.Take();
            if (!round.Go()) return NotOffered;
            Rest();
            visitor.StepAside();
            var after = Impression.Take();
            return Told(end, before, after, round.ModelOnly ? before.DifferenceOfModel(after) : before.Difference(after));
        }
        if (end == "again") end = place;
        Open(end);
        var found = Impression.Take();
        var usual = Expect(end);
        return Told(end, usual, found, usual.Difference(found));
    }

    /// <summary>Keeps the two pictures of what differs.</summary>
    private string? Told(string end, Impression expected, Impression found, string? difference)
    {
        if (difference == null) return null;
        Keep(end + " expected", expected.Picture);
        Keep(end + " found", found.Picture);
        return difference;
    }

    /// <summary>How a place looks for this sex without any detour.</summary>
    private Impression Expect(string place)
    {
        string key = $"{place} {GenderController.Required.getGender()}";
        if (expected.TryGetValue(key, out var known)) return known;
        string sex = GenderController.Required.getGender();
        inspection.GoHome(byPointer: true);
        // As the user's own: content may only have borrowed it.
        GenderController.Required.setGender(sex);
        Open(place);
        return expected[key] = Impression.Take();
    }

    private void Open(string place)
    {
        inspection.GoToMenu(byPointer: true);
        places[place]();
        Rest();
        visitor.StepAside();
        Rest();
    }

    private static void Rest()
    {
        Visitor.Wait(0.3f);
        Inspection.Rest();
        while (SlidingScreens.AnyMoves) World.Step();
        // The picture goes on making room for a panel when the camera has arrived.
        var lens = ObjectInspectionCamera.Required.MainCamera;
        for (float zoom = 0; zoom != lens.LensZoom; World.Step()) zoom = lens.LensZoom;
    }

    private void Keep(string name, Picture? picture = null)
    {
        if (Album != "") SafeFile.Write(Path.Combine(Album, $"{Clock.Frame:D7} {name}.png"), (picture ?? Graphics.Capture()).EncodePng());
    }
}
