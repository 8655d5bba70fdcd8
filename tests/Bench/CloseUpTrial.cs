namespace Bench;

/// <summary>Opens and draws every close-up twice; the second round must leave the memory where the first left it.</summary>
internal static class CloseUpTrial
{
    private const string Front = "{0|0|c|0|0|0|0|0|57}", Skeleton = Front + "{0||e|~000755}";

    public static void Run(Session session)
    {
        Round(session);
        var memory = Memory.AfterCollecting();
        Round(session);
        memory.ReportGrowth("all close-ups again");
    }

    private static void Round(Session session)
    {
        foreach (string scene in Models.CloseUps.Append(""))
        {
            ExtraScenes.Required.Switch(scene, () => ViewLoader.Required.executeView(new(scene == "" ? Skeleton : Front, "", "")));
            session.Frame();
            session.Frame();
        }
    }
}
