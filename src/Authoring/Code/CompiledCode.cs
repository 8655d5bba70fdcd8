using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.InteropServices;
using System.Text;

namespace Authoring.Code;

/// <summary>All the code that some classes may run, however far away it lies. Its hash changes with what that code does, and with nothing else.</summary>
public sealed class CompiledCode
{
    private const BindingFlags Own =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// <summary>What is not listed here counts as a package: it is part of the hash as a whole.</summary>
    private static readonly Assembly[] Ours = [typeof(CompiledCode).Assembly, typeof(Mesh).Assembly, typeof(Entry).Assembly];

    /// <summary>
    /// Here the search ends. The first row carries results to and fro, and changes none. Whoever draws knows by other means what stands in
    /// the scene, and leaves the canvas out.
    /// </summary>
    private static readonly Type[] Borders =
    [
        typeof(BuildCache), typeof(BuildContext), typeof(Jobs), typeof(Resources), typeof(Log),
        typeof(World), typeof(SceneObject), typeof(Component), typeof(IOverlayPass),
    ];

    /// <summary>The classes that derive from a class or implement an interface.</summary>
    private static readonly Lazy<ILookup<Type, Type>> Heirs = new(() => (
        from type in Ours.SelectMany(assembly => assembly.GetTypes())
        from basis in BasesOf(type)
        select (basis, type)).ToLookup(pair => pair.basis, pair => pair.type));

    private static readonly ConcurrentDictionary<string, Lazy<CompiledCode>> Known = [];

    private readonly HashSet<MethodBase> reached = [];
    private readonly HashSet<Type> used = [];
    private readonly SortedSet<string> packages = [RuntimeInformation.FrameworkDescription];
    private readonly Queue<MethodBase> toRead = [];

    private CompiledCode(IEnumerable<Type> roots)
    {
        foreach (MethodBase method in roots.SelectMany(WithNested).SelectMany(MethodsOf))
            Reach(method);
        var text = new StringBuilder();
        while (toRead.TryDequeue(out MethodBase? method))
            MethodText.Write(text, method, Follow);
        Hash = BuildCache.Hash(text.AppendJoin('\n', packages).ToString());
    }

    public string Hash { get; }

    public static CompiledCode ReachedFrom(params Type[] classes) =>
        Known.GetOrAdd(string.Join(' ', classes.Select(type => type.FullName)), _ => new(() => new(classes))).Value;

    /// <summary>The classes themselves, without what they use.</summary>
    public static string HashOf(IEnumerable<Type> classes)
    {
        var text = new StringBuilder();
        foreach (MethodBase method in classes.SelectMany(MethodsOf))
            MethodText.Write(text, method, _ => { });
        return BuildCache.Hash(text.ToString());
    }

    public bool Includes(MethodBase method) => reached.Contains(DefinitionOf(method));

    private static IEnumerable<Type> WithNested(Type type) => type.GetNestedTypes(Own).SelectMany(WithNested).Prepend(type);

    private static IEnumerable<MethodBase> MethodsOf(Type type) =>
        type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)).OrderBy(method => method.MetadataToken);

    private static IEnumerable<Type> BasesOf(Type type)
    {
        var bases = type.GetInterfaces().ToList();
        for (Type? basis = type.BaseType; basis != null; basis = basis.BaseType)
            bases.Add(basis);
        return bases.Select(DefinitionOf).Where(basis => Ours.Contains(basis.Assembly));
    }

    private static Type DefinitionOf(Type type) => type.IsGenericType ? type.GetGenericTypeDefinition() : type;

    private static MethodBase DefinitionOf(MethodBase method) =>
        method.IsGenericMethod || method.DeclaringType!.IsGenericType ? method.Module.ResolveMethod(method.MetadataToken)! : method;

    /// <summary>Also for what implements an interface.</summary>
    private static bool IsOverride(MethodInfo method) => method.IsVirtual && (method.IsFinal || method.GetBaseDefinition() != method);

    /// <summary>The name of a method that implements an interface explicitly begins with that of the interface.</summary>
    private static string PlainName(MethodBase method) => method.Name[(method.Name.LastIndexOf('.') + 1)..];

    private void Follow(MemberInfo member)
    {
        if (member.Module.Assembly is var home && !Ours.Contains(home))
            packages.Add($"{home.GetName().Name} {member.Module.ModuleVersionId}");
        Type[] arguments = member is MethodInfo { IsGenericMethod: true } generic ? generic.GetGenericArguments() : [];
        foreach (Type type in arguments.Concat(member.DeclaringType?.GetGenericArguments() ?? []))
            Use(type);
        if (member is MethodBase method)
            Reach(method);
        if (member is MethodBase { IsStatic: false } or FieldInfo { IsStatic: false })
            Use(member.DeclaringType!);
        else if (member is not Type && member.DeclaringType?.TypeInitializer is { } initializer)
            Reach(initializer);
    }

    private void Reach(MethodBase method)
    {
        if (!Ours.Contains(method.Module.Assembly) || Borders.Contains(method.DeclaringType) || !reached.Add(method = DefinitionOf(method)))
            return;
        toRead.Enqueue(method);
        if (!method.IsVirtual)
            return;
        foreach (MethodInfo heir in Heirs.Value[method.DeclaringType!].SelectMany(type => type.GetMethods(Own)).OrderBy(heir => heir.MetadataToken))
            if (heir.IsVirtual && PlainName(heir) == PlainName(method))
                Reach(heir);
    }

    /// <summary>
    /// There may be an object of this class. Somebody has constructed it, and what it overrides of a library, such as an iterator's steps, may
    /// be called from there.
    /// </summary>
    private void Use(Type type)
    {
        while (type.HasElementType)
            type = type.GetElementType()!;
        if (type.IsGenericParameter)
            return;
        foreach (Type argument in type.GetGenericArguments())
            Use(argument);
        if (!Ours.Contains(type.Assembly) || !used.Add(type = DefinitionOf(type)))
            return;
        if (type.BaseType is { } basis)
            Use(basis);
        HashSet<string> ofOurs = [.. BasesOf(type).SelectMany(ours => ours.GetMethods(Own)).Select(PlainName)];
        foreach (MethodBase method in MethodsOf(type))
            if (method is ConstructorInfo || IsOverride((MethodInfo)method) && !ofOurs.Contains(PlainName(method)))
                Reach(method);
    }
}
