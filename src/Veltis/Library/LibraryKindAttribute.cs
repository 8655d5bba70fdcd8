using System.Reflection;

namespace Veltis.Library;

/// <summary>Marks the class of the library entries whose files end in one way.</summary>
/// <param name="extension">With its dot.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LibraryKindAttribute(string extension) : KeyedPartAttribute(extension)
{
    public static string ExtensionOf(Type kind) => kind.GetCustomAttribute<LibraryKindAttribute>()?.Key
        ?? throw new InvalidOperationException($"{kind.Name} is not marked as a library kind.");
}
