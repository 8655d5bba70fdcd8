namespace Bench;

/// <summary>Opens and draws every close-up, again and again; no later round may leave more memory taken than the first.</summary>
internal static class CloseUpTrial
{
    private const string Front = "{0|0|c|0|0|0|0|0|57}", Skeleton = Front + "{0||e|~000755}";

    public static void Run(Session session)
    {
        Memory memory = Round(session);
        memory.ReportGrowth("all close-ups again", Round(session), Round(session), Round(session));
    }

    private static Memory Round(Session session)
    {
        foreach (string scene in Models.CloseUps.Append(""))
        {
            ExtraScenes.Required.Switch(scene, () => ViewLoader.Required.executeView(new(scene == "" ? Skeleton : Front, "", "")));
            session.Frame();
            session.Frame();
        }
        return Memory.AfterCollecting();
    }
}
