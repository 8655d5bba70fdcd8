using System.Reflection;

namespace Engine.Scene;

/// <summary>What the frame loop must know of a component class; thousands of components that never step then cost nothing.</summary>
internal sealed record ComponentKind(int Order, bool Steps, bool LateSteps)
{
    private static readonly Dictionary<Type, ComponentKind> known = [];

    public static readonly Comparer<Component> Sequence =
        Comparer<Component>.Create((a, b) => (a.Kind.Order, a.Serial).CompareTo((b.Kind.Order, b.Serial)));

    public static ComponentKind Of(Type type)
    {
        if (known.TryGetValue(type, out var kind)) return kind;
        int order = type.GetCustomAttribute<OrderAttribute>()?.Order ?? 0;
        return known[type] = new(order, Overrides(type, nameof(Component.Step)), Overrides(type, nameof(Component.LateStep)));
    }

    private static bool Overrides(Type type, string name) =>
        type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, Type.EmptyTypes)?.DeclaringType
        != typeof(Component);
}
