namespace Veltis.Menu;

/// <summary>
/// Marks the <see cref="AssetContainerContent"/> that stands for items of one content type. It is made with (system, id, record) or,
/// without such a constructor, with (system, id).
/// </summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class TileKindAttribute(string contentTypeID) : KeyedPartAttribute(contentTypeID);

/// <summary>
/// Marks a <c>static MenuState Page()</c> that gives a kind of content its page in the menu's library. The state's id is the content type,
/// whose registry lists the tiles.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LibraryPageAttribute : PartAttribute;

/// <summary>Marks a static method that gives the containers of a top-level <see cref="MenuState"/>, which it is handed.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class MenuPageAttribute(string menuStateID) : KeyedPartAttribute(menuStateID);
