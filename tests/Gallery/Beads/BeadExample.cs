namespace Gallery.Beads;

public static class BeadExample
{
    /// <summary>Starts the program with this folder in it. A feature in the program's own assembly needs no such line.</summary>
    public static void Boot()
    {
        Templates.RegisterAll(typeof(BeadExample).Assembly);
        Veltis.Program.Boot();
    }

    [Example("made-up-content", Seconds = 1.5f)]
    private static IEnumerator<Wait> Show()
    {
        Host.Options = new() { Language = "en" };
        Boot();
        yield return Wait.Until(() => BeadViewer.instance != null);
        BeadViewer.Required.Open();
        yield return Wait.Until(() => BeadViewer.Required.IsOn);
    }
}
