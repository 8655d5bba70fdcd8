using System.Globalization;

namespace Veltis.Startup;

/// <summary>Finds where a label on a picture can point at a structure, and where something can be drawn over it.</summary>
internal static class PhotoSpot
{
    /// <summary>Drawings may let a picture fade out toward its edges.</summary>
    private const float PlainToSee = 0.8f;

    /// <summary>As the build has it: before ids whose middle is wanted, whatever covers it.</summary>
    private const string Middle = "middle";

    /// <summary>"x y" as shares of the picture from its top left; "" where nothing of these structures is to be seen.</summary>
    public static string Of(string[] ids)
    {
        Camera camera = ObjectInspectionCamera.Required.MainCamera;
        bool IsNamed(SceneObject part) => UtilityFunctions.Lineage(part).Any(owner => ids.Contains(UtilityFunctions.getID(owner)));
        var isNamed = BodyState.Structures()
            .Where(part => !BodyState.IsOfOtherSex(part) && BodyHighlightManager.Required.IsVisible(part))
            .ToLookup(IsNamed, part => part.Get<Renderer>()!);
        if (!isNamed[true].Any()) return "";

        var sight = new Sight(camera.Object.Position, camera.Object.Rotation, [.. isNamed[true].Select(Sight.Placed.Of)],
            [.. isNamed[false].Where(IsOpaque).Select(Sight.Placed.Of)], isGlass: !isNamed[true].Any(IsOpaque));
        float halfHeight = MathF.Tan(float.DegreesToRadians(camera.FieldOfView) / 2);
        Vector2? place = ids[0] == Middle ? sight.Middle() : sight.ClearestPoint(new Vector2(camera.Aspect, 1) * halfHeight * PlainToSee);
        if (place is not { } slopes) return "";
        Vector2 share = (slopes / new Vector2(camera.Aspect, -1) / halfHeight + Vector2.One) / 2;
        return string.Create(CultureInfo.InvariantCulture, $"{share.X:0.####} {share.Y:0.####}");
    }

    private static bool IsOpaque(Renderer part) => !part.Look.IsTranslucent && !BodyHighlightManager.Required.IsFaded(part.Object);
}
