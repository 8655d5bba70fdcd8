namespace Veltis.Body;

/// <summary>The switch for the shading of creases, which a slow phone may do without.</summary>
[MainScenePart]
public sealed class iPhoneOrientationManager : Singleton<iPhoneOrientationManager>
{
    public void AmbientObscuranceToggle(bool val) => ObjectInspectionCamera.Required.MainCamera.AmbientObscurance = val;
}
