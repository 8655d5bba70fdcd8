namespace Engine.Scene;

/// <summary>Lower numbers wake, begin and step first. Without it a component has order 0, and creation order decides.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    public int Order => order;
}
