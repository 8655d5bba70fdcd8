namespace Veltis.Services;

/// <summary>For developers: Q writes a numbered series of screenshots into the user's folder.</summary>
[MainScenePart]
public sealed class AutomatedScreenshotFunctions : Component
{
    public const string Folder = "Screenshots";

    private const float SecondsBeforeShot = 3, SecondsBetweenLooks = 1;

    /// <summary>Its length is the number of passes, and of the shots in each.</summary>
    public string[] viewsArray { get; set; } = ["view"];

    /// <summary>What the files of each pass are called.</summary>
    public string[] namesArray { get; set; } = ["screenshot"];

    public void takeShots() => StartTask(shootViews());

    public IEnumerator<Wait> shootViews()
    {
        foreach (string name in namesArray.Take(viewsArray.Length))
        {
            for (int shot = 1; shot <= viewsArray.Length; shot++)
            {
                yield return Wait.EndOfFrame;
                TimelineManagerFunctions.Required.initialized = false;
                yield return Wait.Seconds(SecondsBeforeShot);
                while (CameraFunctions.Required.animating) yield return Wait.Seconds(SecondsBetweenLooks);
                yield return Wait.EndOfFrame;
                SafeFile.Write(Path.Combine(Host.UserFolder, Folder, $"{name}{shot:00}.png"), Graphics.Capture().EncodePng());
            }
            Log.Message(name + " has views ");
        }
    }

    protected override void Step()
    {
        if (Host.Options.Developer && Inputs.WentDown(Key.Q) && !Inputs.TextFocus) takeShots();
    }
}
