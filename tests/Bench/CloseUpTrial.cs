namespace Bench;

/// <summary>Opens and draws every close-up twice; the second round must leave the memory where the first left it.</summary>
internal static class CloseUpTrial
{
    private const string Front = "{0|0|c|0|0|0|0|0|57}", Skeleton = Front + "{0||e|~000755}";

    public static void Run(Session session)
    {
        var (managed, whole) = Round(session);
        var (managedAgain, wholeAgain) = Round(session);
        Report.Line("all close-ups a second time: more objects", (managedAgain - managed) / 1e6, "MB", most: 1);
        Report.Line("all close-ups a second time: more memory", (wholeAgain - whole) / 1e6, "MB", most: 20);
    }

    private static (long Managed, long Whole) Round(Session session)
    {
        foreach (string scene in Models.CloseUps.Append(""))
        {
            ExtraScenes.Required.Switch(scene, () => ViewLoader.Required.executeView(new(scene == "" ? Skeleton : Front, "", "")));
            session.Frame();
            session.Frame();
        }
        Graphics.Device.Finish();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        return (GC.GetTotalMemory(forceFullCollection: true), Environment.WorkingSet);
    }
}
