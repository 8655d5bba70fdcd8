namespace Veltis.Body;

/// <summary>The layers that structures lie on. The camera draws those of one sex at a time.</summary>
public static class BodyLayers
{
    public const int Default = 0, Male = 10, Female = 11;

    /// <summary>Parts of a scene that are no structures: they are not indexed, and stay when their group is shown or hidden.</summary>
    public const int Scenery = 12;

    /// <summary>Drawn for both sexes, without the key light.</summary>
    public const int Selected = 13;
}
