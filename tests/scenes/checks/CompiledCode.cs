using System.Reflection;
using System.Reflection.Emit;

namespace Zorth.Scenes;

/// <summary>Reads in compiled methods which types and members they name.</summary>
internal static class CompiledCode
{
    /// <summary>All members that a type declares itself.</summary>
    public const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly Dictionary<short, OpCode> s_codes = typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value);

    public static IEnumerable<MethodBase> MethodsOf(Type type) => type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared));

    /// <summary>The types and members that a method's body names, each with the instruction that does.</summary>
    public static IEnumerable<(OpCode Operation, MemberInfo Named)> NamedIn(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        var (ofType, ofMethod) = (method.DeclaringType!.GetGenericArguments(), method.IsGenericMethod ? method.GetGenericArguments() : []);
        for (var at = 0; at < code.Length;)
        {
            var operation = s_codes[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += operation.Size;
            if (operation.OperandType is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok or OperandType.InlineType)
                yield return (operation, method.Module.ResolveMember(BitConverter.ToInt32(code, at), ofType, ofMethod)!);
            at += operation.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }

    /// <summary>The types of which a method makes instances, itself or by a generic method such as AddComponent, or which it hands on as a type.</summary>
    public static IEnumerable<Type> MadeIn(MethodBase method)
    {
        foreach (var (operation, named) in NamedIn(method))
        {
            if (operation == OpCodes.Newobj)
                yield return named.DeclaringType!;
            else if (operation == OpCodes.Ldtoken && named is Type type)
                yield return type;
            else if (named is MethodInfo { IsGenericMethod: true } generic)
            {
                foreach (var (parameter, argument) in generic.GetGenericMethodDefinition().GetGenericArguments().Zip(generic.GetGenericArguments()))
                {
                    if (parameter.GenericParameterAttributes.HasFlag(GenericParameterAttributes.DefaultConstructorConstraint))
                        yield return argument;
                }
            }
        }
    }
}
