namespace Veltis.Ar;

/// <summary>A glass skin behind whatever is shown, so that a few organs in a room still read as a person.</summary>
public sealed class SkinOutlineController : Singleton<SkinOutlineController>
{
    private const string MaleSkinID = "302940", FemaleSkinID = "302939";
    private const float Alpha = 0.3f;

    public SceneObject? maleSkin { get; private set; }
    public SceneObject? femaleSkin { get; private set; }

    // Each is copied when its sex is first shown: only then do its meshes have that sex's build.
    public void ShowSkinOutline()
    {
        bool isMale = GenderController.Required.IsGenderMale();
        if (isMale) maleSkin ??= Copy(MaleSkinID);
        else femaleSkin ??= Copy(FemaleSkinID);
        maleSkin?.SetActive(isMale);
        femaleSkin?.SetActive(!isMale);
    }

    public void HideSkinOutline()
    {
        maleSkin?.SetActive(false);
        femaleSkin?.SetActive(false);
    }

    private SceneObject Copy(string id)
    {
        var outline = new SceneObject("Skin", Object);
        foreach (var region in XMLFunctions.Required.objectIDHash.GetValueOrDefault(id)?.GetAllInChildren<Renderer>() ?? [])
        {
            new SceneObject("Region", outline) { Layer = BodyLayers.Scenery }
                .Add(new Renderer { Mesh = region.Mesh, Look = region.Look, Tint = Color.White.WithAlpha(Alpha) });
        }
        return outline;
    }
}
