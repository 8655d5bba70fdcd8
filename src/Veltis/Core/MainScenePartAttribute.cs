namespace Veltis.Core;

/// <summary>
/// Marks a component that lives as long as the program; the main scene makes one of it. Who must wake or step before others says so
/// with an <see cref="OrderAttribute"/>. What has a rectangle is a <c>CanvasPart</c> instead.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class MainScenePartAttribute : PartAttribute;
