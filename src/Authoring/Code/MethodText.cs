using System.Reflection;
using System.Reflection.Emit;
using System.Text;
using System.Text.RegularExpressions;

namespace Authoring.Code;

/// <summary>
/// Writes out what a compiled method does, naming all that it mentions. Unlike the bytes of the method, the text stays the same when other
/// code or a comment changes.
/// </summary>
internal static partial class MethodText
{
    /// <summary>The first byte of an instruction that is written in two.</summary>
    private const byte Prefix = 0xFE;

    private static readonly Dictionary<int, OpCode> Instructions =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => (int)(ushort)code.Value);

    /// <param name="mention">Is handed each member that the method names.</param>
    public static void Write(StringBuilder text, MethodBase method, Action<MemberInfo> mention)
    {
        text.Append('\n').Append(NameOf(method));
        if (method.GetMethodBody() is not { } body)
            return;
        byte[] bytes = body.GetILAsByteArray()!;
        Type[]? ofType = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
        Type[]? ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : null;
        for (int at = 0; at < bytes.Length;)
        {
            OpCode code = Instructions[bytes[at] == Prefix ? Prefix << 8 | bytes[++at] : bytes[at]];
            at++;
            text.Append(' ').Append(code.Name);
            if (code.OperandType is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineType or OperandType.InlineTok)
            {
                MemberInfo member = method.Module.ResolveMember(BitConverter.ToInt32(bytes, at), ofType, ofMethod)!;
                text.Append(' ').Append(NameOf(member));
                mention(member);
            }
            else if (code.OperandType == OperandType.InlineString)
                text.Append(' ').Append(method.Module.ResolveString(BitConverter.ToInt32(bytes, at)));
            else
                text.Append(' ').Append(Convert.ToHexString(bytes, at, SizeOf(code, bytes, at)));
            at += SizeOf(code, bytes, at);
        }
        foreach (ExceptionHandlingClause clause in body.ExceptionHandlingClauses)
            text.Append($" {clause.Flags} {clause.TryOffset} {clause.HandlerOffset}");
    }

    private static int SizeOf(OpCode code, byte[] bytes, int at) => code.OperandType switch
    {
        OperandType.InlineNone => 0,
        OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
        OperandType.InlineVar => 2,
        OperandType.InlineI8 or OperandType.InlineR => 8,
        OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(bytes, at),
        _ => 4,
    };

    /// <summary>The compiler numbers what it makes itself, and names it after the path of its file.</summary>
    private static string NameOf(MemberInfo member) => Made().Replace($"{member.DeclaringType} {member}", "");

    [GeneratedRegex(@"(?<=__\w*?|AnonymousType)\d+(_\d+)?(?!\w)|(?<=\|)\d+_\d+|F[0-9A-F]{64}")]
    private static partial Regex Made();
}
