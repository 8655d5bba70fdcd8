using System.Reflection;

namespace Engine.Scene;

/// <summary>
/// The base of attributes by which a class or a static method hands itself in to whoever asks <see cref="Parts"/> for that attribute.
/// </summary>
public abstract class PartAttribute : Attribute
{
    /// <summary>Lower comes first; equal ones go by name.</summary>
    public int Order { get; init; }
}

/// <summary>A part that is asked for by a key, which no second part under the same attribute may have.</summary>
public abstract class KeyedPartAttribute(string key) : PartAttribute
{
    public string Key => key;
}

/// <summary>A class or a static method, with the attribute that marks it.</summary>
public sealed record Part<TMark>(TMark Mark, MemberInfo Member)
{
    /// <summary>A new instance of a marked class.</summary>
    public T Create<T>() => (T)Activator.CreateInstance((Type)Member, nonPublic: true)!;

    /// <summary>A marked method, to be called.</summary>
    public TDelegate As<TDelegate>() where TDelegate : Delegate => ((MethodInfo)Member).CreateDelegate<TDelegate>();
}

/// <summary>Finds marked classes and methods in the assemblies that were given to <see cref="Templates.RegisterAll"/>.</summary>
public static class Parts
{
    private static readonly List<(PartAttribute Mark, MemberInfo Member)> known = [];

    static Parts() => World.OnReset(known.Clear);

    public static IEnumerable<Part<TMark>> All<TMark>() where TMark : PartAttribute => known
        .Where(part => part.Mark is TMark)
        .OrderBy(part => part.Mark.Order)
        .ThenBy(part => NameOf(part.Member), StringComparer.Ordinal)
        .Select(part => new Part<TMark>((TMark)part.Mark, part.Member));

    /// <summary>Null when no part has the key.</summary>
    public static Part<TMark>? Find<TMark>(string key) where TMark : KeyedPartAttribute =>
        All<TMark>().FirstOrDefault(part => part.Mark.Key == key);

    internal static void Register(MemberInfo member)
    {
        if (!member.IsDefined(typeof(PartAttribute), inherit: false) || known.Exists(part => part.Member == member)) return;
        foreach (var mark in member.GetCustomAttributes<PartAttribute>(inherit: false))
        {
            if (known.Find(part => HaveOneKey(part.Mark, mark)).Member is { } rival)
                throw new InvalidOperationException($"{NameOf(member)} and {NameOf(rival)} have the same key.");
            known.Add((mark, member));
        }
    }

    private static bool HaveOneKey(PartAttribute one, PartAttribute other) =>
        one is KeyedPartAttribute keyed && one.GetType() == other.GetType() && keyed.Key == ((KeyedPartAttribute)other).Key;

    private static string NameOf(MemberInfo member) => member is Type ? member.Name : $"{member.DeclaringType!.Name}.{member.Name}";
}
