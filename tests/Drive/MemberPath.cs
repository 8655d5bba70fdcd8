/*
 * Resolves a written path by reflection. Follow splits it into class, steps and trailing
 * arguments, starts from the class's static instance if it has one, and hands the result of each
 * step to the next. For a named step, Named lists the candidates in order of preference, Fit turns
 * the argument texts into values or rejects the candidate, and Use reads, sets or invokes it. Read
 * and Call differ in the last step, where Call may assign a value, and in that Call throws where
 * Read gives null.
 */
using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Drive;

/// <summary>Follows "Class.member.method(a ; b).list[0]" through the running program, private members too.</summary>
internal static partial class MemberPath
{
    /// <summary>
    /// DeclaredOnly, because Named climbs the base classes itself; reflection on a derived type
    /// would leave out the private members of its bases.
    /// </summary>
    private const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance
                                        | BindingFlags.DeclaredOnly | BindingFlags.IgnoreCase;

    private static readonly Assembly[] Searched =
        [typeof(Veltis.Program).Assembly, typeof(World).Assembly, typeof(Gallery.Example).Assembly, Assembly.GetExecutingAssembly()];

    /// <summary>
    /// Classes are found by simple name, so if two share one, the assembly listed earlier in
    /// Searched wins.
    /// </summary>
    private static readonly List<Type> Classes = [.. Searched.SelectMany(assembly => assembly.GetTypes())];

    /// <summary>The value at the end of the path; null when something on the way is not there yet.</summary>
    public static object? Read(string text) => Follow(text, calling: false);

    /// <summary>Calls a method, or gives a field or property the value that follows it.</summary>
    public static void Call(string text) => Follow(text, calling: true);

    private static object? Follow(string text, bool calling)
    {
        var match = Path().Match(text);
        if (!match.Success) throw new JourneyException($"\"{text}\" does not read like Class.member.");
        var type = Classes.Find(candidate => candidate.Name == match.Groups["class"].Value)
            ?? throw new JourneyException($"There is no class {match.Groups["class"]}.");
        // Without a static instance the target stays null, and the first step can only use static
        // members.
        object? target = Named(type, "instance").Concat(Named(type, "Instance")).FirstOrDefault(IsStatic) is { } instance ? Use(instance, null, []) : null;
        var steps = match.Groups["step"].Captures;
        for (int i = 0; i < steps.Count; i++)
        {
            bool last = i == steps.Count - 1;
            // Trailing arguments belong to the last step: in "Shop.Cart.Add 2 ; red", Cart gets
            // none and Add gets "2 ; red". A null is allowed as the final result, but not on the
            // way.
            if (!TryStep(steps[i].Value, last ? match.Groups["arguments"].Value : "", calling && last, type, ref target) || (target == null && !last))
                return calling ? throw new JourneyException($"There is nothing to call {steps[^1].Value} on.") : null;
            // The value's own type rather than the declared one, so that the next step finds
            // members of a derived class.
            type = target?.GetType() ?? type;
        }
        return target;
    }

    private static bool TryStep(string step, string trailing, bool calling, Type type, ref object? target)
    {
        if (step is ['[', .. var key, ']'])
        {
            target = ItemOf(target, key);
            return true;
        }
        int open = step.IndexOf('(');
        // The step starts with a dot: ".Find(a ; b)" gives the name Find and the arguments "a ;
        // b". Without brackets the trailing text is used.
        string name = open < 0 ? step[1..] : step[1..open], given = open < 0 ? trailing.Trim() : step[(open + 1)..^1];
        string[] arguments = given == "" ? [] : given.Split(" ; ", StringSplitOptions.TrimEntries);
        foreach (var member in Named(type, name))
        {
            // Null means that the member does not fit, while an empty array is a fit that needs no
            // values.
            if (Fit(member, arguments, calling) is not { } values) continue;
            // The member exists but its object is not there yet, which Follow turns into null or
            // an error.
            if (target == null && !IsStatic(member)) return false;
            object? owner = target;
            target = Use(member, owner, values);
            // Calling an iterator method runs none of its body, so the component has to start the
            // task for anything to happen.
            if (calling && target is IEnumerator<Wait> task && owner is Component host) host.StartTask(task);
            return true;
        }
        throw new JourneyException($"{type.Name} has no member {name} that takes \"{given}\".");
    }

    // Exact spelling first, and among overloads the shortest.
    private static IEnumerable<MemberInfo> Named(Type type, string name)
    {
        var found = new List<MemberInfo>();
        for (var level = type; level != null; level = level.BaseType)
            found.AddRange(level.GetMember(name, MemberTypes.Field | MemberTypes.Property | MemberTypes.Method, Declared));
        // The sort is stable, so among equals a member of the derived class stays ahead of one
        // from its base.
        return found.OrderBy(member => member.Name != name).ThenBy(member => (member as MethodInfo)?.GetParameters().Length ?? 0);
    }

    private static object?[]? Fit(MemberInfo member, string[] arguments, bool calling)
    {
        if (member is not MethodInfo method)
        {
            var type = (member as FieldInfo)?.FieldType ?? ((PropertyInfo)member).PropertyType;
            // A field or property is read without arguments and set with exactly one that converts
            // to its type.
            if (!calling) return arguments.Length == 0 ? [] : null;
            return arguments is [var one] && Values.TryRead(one, type, out object? value) ? [value] : null;
        }
        var parameters = method.GetParameters();
        if (method.ContainsGenericParameters || arguments.Length > parameters.Length) return null;
        object?[] values = new object?[parameters.Length];
        foreach (var (i, parameter) in parameters.Index())
        {
            // Type.Missing makes Invoke fill in the default: for (int a, int b = 5) the text "3"
            // gives 3 and Missing.
            if (i >= arguments.Length && parameter.IsOptional) values[i] = Type.Missing;
            else if (i >= arguments.Length || !Values.TryRead(arguments[i], parameter.ParameterType, out values[i])) return null;
        }
        return values;
    }

    private static object? Use(MemberInfo member, object? owner, object?[] values)
    {
        if (member is FieldInfo field)
        {
            if (values.Length > 0) field.SetValue(owner, values[0]);
            return field.GetValue(owner);
        }
        var method = member is PropertyInfo property ? (values.Length > 0 ? property.SetMethod : property.GetMethod) : (MethodInfo)member;
        if (method == null) throw new JourneyException($"{member.Name} cannot be used that way.");
        // Without this flag a fault in the called method would arrive wrapped, and a
        // JourneyException would no longer be recognized as one.
        return method.Invoke(owner, BindingFlags.DoNotWrapExceptions, null, values, null);
    }

    private static bool IsStatic(MemberInfo member) =>
        member is FieldInfo { IsStatic: true } or MethodInfo { IsStatic: true } or PropertyInfo { GetMethod.IsStatic: true };

    /// <summary>
    /// Tables are tested first because they are enumerable too. Their keys are compared by the text
    /// Values.Show gives them. An unknown key or an index past the end gives null.
    /// </summary>
    private static object? ItemOf(object? collection, string key) => collection switch
    {
        IDictionary map => map.Keys.Cast<object>().FirstOrDefault(k => Values.Show(k) == Words.Unquote(key)) is { } found ? map[found] : null,
        IEnumerable items => items.Cast<object?>().ElementAtOrDefault((int)Words.Number(key)),
        _ => throw new JourneyException($"[{key}] needs a list or a table."),
    };

    // Arguments in brackets may hold brackets themselves, as structure names do.
    [GeneratedRegex(@"^(?<class>\w+)(?<step>\.\w+(\(([^()]|\([^()]*\))*\))?|\[[^\]]*\])+(?<arguments> .*)?$")]
    private static partial Regex Path();
}
