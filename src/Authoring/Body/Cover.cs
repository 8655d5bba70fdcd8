namespace Authoring.Body;

/// <summary>The skins that something stays under.</summary>
public sealed class Cover(IReadOnlyList<Form> skins)
{
    /// <summary>In millimetres over the nearest of them; negative under all.</summary>
    public float Height(Vector3 point)
    {
        float height = float.MinValue;
        foreach (Form skin in skins)
            height = MathF.Max(height, skin.Distance(point));
        return height;
    }

    /// <summary>The point, or the place straight under it that is no higher than so.</summary>
    public Vector3 Sunk(Vector3 point, float height)
    {
        for (int step = 0; step < 12 && Height(point) - height is > 0.02f and float excess; step++)
        {
            Vector3 place = point, slope = skins.MaxBy(skin => skin.Distance(place))!.Slope(point);
            point -= slope.Unit() * MathF.Min(excess / MathF.Max(slope.Length(), 0.7f), 8);
        }
        return point;
    }
}
