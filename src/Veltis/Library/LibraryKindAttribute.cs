namespace Veltis.Library;

/// <summary>Marks the class of the library entries whose files end in one way. Ask <see cref="Parts.Find"/> for it.</summary>
/// <param name="extension">With its dot.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LibraryKindAttribute(string extension) : KeyedPartAttribute(extension);
