/*
 * Eases the tubes of a body from the command line and then tells what is still wrong. Main eases
 * twice, once for each way of loading the body, and each pass saves its result; Report then builds
 * both bodies anew and judges them. The exit code is 0 when nothing is left to complain of, 1 when
 * something is, and 2 when a FormatException stops the run.
 */
using System.Globalization;

namespace Courses;

internal static class CoursesProgram
{
    /// <summary>Round by round, what still crosses something may bend more sharply.</summary>
    private static readonly float[] Firmness = [1, 1, 0.75f, 0.55f];

    private const string Usage = """
        tools/ease [CHOICE] [--check] [--accept]

          Moves the vessels, nerves and ducts that newly cross something out of it, and tells what is still wrong.
          CHOICE    labels of leaves or groups, parted by "|", or "*": eases these, also where they only lie too close
          --check   moves nothing
          --accept  writes the crossings that remain into unmended.tsv
        """;

    private static int Main(string[] arguments)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        // Except works on sets, so a choice given twice counts once. A misspelt option stays in
        // the list and is refused below, before anything is moved.
        string[] choice = [.. arguments.Skip(1).Except(["--check", "--accept"])];
        try
        {
            if (choice.Length > 1 || choice.Any(word => word.StartsWith('-')))
                throw new FormatException(Usage);
            if (!arguments.Contains("--check"))
                foreach (bool isFromNear in new[] { false, true })
                    Ease(new Anatomy(arguments[0], isFromNear), choice.FirstOrDefault());
            return Report(new Anatomy(arguments[0]), new Anatomy(arguments[0], isFromNear: true), arguments.Contains("--accept"));
        }
        catch (FormatException fault)
        {
            Console.Error.WriteLine(fault.Message);
            return 2;
        }
    }

    private static void Ease(Anatomy body, string? choice)
    {
        var easing = new Easing(body);
        var unmended = new Unmended(body);
        Console.Error.WriteLine($"  {easing.Lift()} tubes lifted towards the skin");
        // The last two rounds look for crossings even when a choice was given, so what the chosen
        // tubes were pushed into is eased too.
        for (int round = 0; round < Firmness.Length; round++)
        {
            // What is chosen is eased twice, since the first time the thick tubes push through the thin ones.
            IEnumerable<Course> courses = choice is not null && round < 2 ? CoursesOf(body, choice)
                : Crossing.FindAll(body).Where(crossing => !unmended.Has(crossing)).SelectMany(crossing => crossing.Courses);
            int eased = easing.Ease(courses, rightOfWay: round == 0, Firmness[round]);
            Console.Error.WriteLine($"  Round {round + 1}: {eased} tubes eased");
        }
        body.Save();
    }

    private static IEnumerable<Course> CoursesOf(Anatomy body, string choice)
    {
        HashSet<BodyPart> leaves = body.Tables.Leaves(choice);
        return body.Courses.Where(course => leaves.Contains(course.Part));
    }

    private static int Report(Anatomy body, Anatomy fromNear, bool accept)
    {
        Anatomy[] looks = [body, fromNear];
        Crossing[] crossings = [.. looks.SelectMany(Crossing.FindAll)];
        var unmended = new Unmended(body);
        // A known crossing passes until it has grown by 5 mm: one recorded at 12 passes at 16.9
        // and is fresh at 17.
        string[] fresh = [.. crossings.Where(crossing => !unmended.Has(crossing)).Select(crossing => crossing.ToString()).Distinct()];
        string[] wrong =
        [
            .. looks.SelectMany(Burial.FindAll).Select(burial => burial.ToString()).Distinct(),
            .. Branching.LooseTubes(body), .. Branching.WrongForks(body),
            .. looks.SelectMany(look => new Relations(look).Broken()).Distinct(),
        ];
        foreach (string fault in fresh.Concat(wrong))
            Console.WriteLine(fault);
        // All crossings are handed over, not just the fresh ones, since the table is written anew
        // and a known one left out would be lost.
        if (accept)
            unmended.ReplaceBy(crossings);
        // Accepting excuses crossings only: a burial, loose tube, wrong fork or broken relation
        // still gives 1.
        return wrong.Length > 0 || (fresh.Length > 0 && !accept) ? 1 : 0;
    }
}
