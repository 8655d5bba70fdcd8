/*
 * Runs the gallery's examples either as a picture test or as pages to leaf through. Photograph
 * takes each chosen example through Take, which plays it until it rests, and Judge, which compares
 * it with the kept picture. Browse starts one example at a time and turns the page between frames.
 * Both get their examples from Chosen, which throws rather than return an empty list.
 */
using Gallery;

namespace Drive;

/// <summary>Shows the gallery's examples, in a window or as pictures.</summary>
internal static class GalleryRun
{
    private const float LongestSettling = 60;

    private static string PicturesFolder => Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../../../../tests/Pictures"));

    public static int Photograph(Session session, DriveOptions options)
    {
        int failures = 0;
        foreach (var example in Chosen(options))
        {
            string? fault;
            try
            {
                fault = Judge(example, Take(session, example), options);
            }
            catch (Exception thrown)
            {
                // An example that throws counts as one failure, and the rest still get their turn.
                fault = thrown.ToString();
            }
            Console.WriteLine($"{example.Name}: {fault ?? "ok"}");
            if (fault != null) failures++;
        }
        return failures == 0 ? 0 : 1;
    }

    public static int Browse(Session session, DriveOptions options)
    {
        var examples = Chosen(options);
        Console.WriteLine("Page Down and Page Up turn the pages.");
        int shown = 0;
        examples[0].Start();
        session.Run(afterFrame: () =>
        {
            int turn = Pressed(Key.PageDown) ? 1 : Pressed(Key.PageUp) ? -1 : 0;
            if (turn == 0) return;
            // Adding the count keeps the remainder from going negative: of 5 examples, Page Up on
            // number 0 gives (0 - 1 + 5) % 5 = 4, the last.
            shown = (shown + turn + examples.Count) % examples.Count;
            Console.WriteLine(examples[shown].Name);
            examples[shown].Start();
        });
        return 0;
    }

    // Some examples hold a focused field, which keeps the keys to itself.
    private static bool Pressed(Key key) => Inputs.WentDown(key) || Inputs.Typed.Any(typing => typing.Key == key);

    private static List<Example> Chosen(DriveOptions options)
    {
        var chosen = Example.All.Where(example => example.Name.Contains(options.Subject, StringComparison.Ordinal)).ToList();
        return chosen.Count > 0 ? chosen : throw new FormatException($"No example has \"{options.Subject}\" in its name.");
    }

    /// <summary>
    /// The reset comes first so that nothing of the example before shows. Frames are stepped
    /// without drawing, and only the settled state is captured.
    /// </summary>
    private static Picture Take(Session session, Example example)
    {
        World.Reset();
        session.Resize(example.Settings.Width, example.Settings.Height, example.Settings.Dpi);
        for (var settling = example.Start(); settling.IsRunning; session.Frame(drawing: false))
        {
            if (Clock.Time > LongestSettling) throw new TimeoutException("The example never came to rest.");
        }
        return Graphics.Capture();
    }

    private static string? Judge(Example example, Picture picture, DriveOptions options)
    {
        // Saved before the comparison and in full size, so the picture is there to look at when it
        // fails. The kept ones are reduced, hence the comparison with the small one.
        options.SaveShot(example.Name, picture);
        string keptPath = Path.Combine(PicturesFolder, example.Name + ".png");
        var kept = File.Exists(keptPath) ? Picture.Decode(File.ReadAllBytes(keptPath)) : null;
        var small = PictureLikeness.Reduce(picture);
        string? fault = kept == null ? "no picture is kept yet" : PictureLikeness.Difference(kept, small);
        // Accepting writes only where there is a fault, so a kept picture that still passes stays
        // untouched.
        if (fault == null || !options.Accept) return fault;
        SafeFile.Write(keptPath, small.EncodePng());
        return null;
    }
}
