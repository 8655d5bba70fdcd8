namespace Veltis.Menu;

/// <summary>Marks the class of the tile that stands for records of one content type. Ask <see cref="Parts.Find"/> for it.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class TileKindAttribute(string contentTypeID) : KeyedPartAttribute(contentTypeID);
