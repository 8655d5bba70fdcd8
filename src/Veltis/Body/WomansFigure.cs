namespace Veltis.Body;

/// <summary>Both sexes share most structures, which are modelled for the man. While the woman is shown, one warp gives them all her build.</summary>
public sealed class WomansFigure : Singleton<WomansFigure>
{
    private const string Resource = ModelFiles.Folder + BodyScene.Name + "_woman";

    private bool isShown;

    /// <summary>Null, with a warning, when it is missing or damaged.</summary>
    private Warp? Warp => field ??=
        Resources.LoadTable(Resource, "core_from", "reach_from", "axis_from", "scale") is { } table ? Read(table) : null;

    public void Show(bool woman)
    {
        if (woman == isShown) return;
        isShown = woman;
        Warp? warp = woman ? Warp : null;
        foreach (Renderer leaf in Object.GetAllInChildren<Renderer>())
            leaf.Warp = warp;
    }

    protected override void Wake() => FollowSex();

    protected override void Step() => FollowSex();

    private static Warp? Read(Table table)
    {
        try
        {
            return Warp.Read(table);
        }
        catch (FormatException fault)
        {
            Resources.ReportFault($"The woman's figure is damaged: {fault.Message}");
            return null;
        }
    }

    private void FollowSex()
    {
        if (GenderController.instance is { } sex) Show(!sex.IsGenderMale());
    }
}
