using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Zorth.Engine;

/// <summary>
/// Compiles what code calls of generic types and methods, such as a list of colours: nobody has compiled those ahead, since they belong neither
/// to the library nor to the program. It reads the calls from the code itself.
/// </summary>
internal static class CalledGenerics
{
    /// <summary>Generics may call themselves with ever larger arguments.</summary>
    private const int Deepest = 10;

    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly Dictionary<int, OpCode> s_codes = typeof(OpCodes).GetFields().Select(f => (OpCode)f.GetValue(null)!).ToDictionary(code => (int)(ushort)code.Value);
    private static readonly ConcurrentDictionary<nint, bool> s_done = new();

    /// <summary>Follows the calls of a method, whose own code may be compiled or not.</summary>
    public static void Prepare(MethodBase method) => Follow(method, 0);

    private static void Follow(MethodBase method, int depth)
    {
        if (depth > Deepest || method.GetMethodBody()?.GetILAsByteArray() is not { } code)
            return;
        var ofType = method.DeclaringType is { IsGenericType: true } type ? type.GetGenericArguments() : null;
        var ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : null;
        for (var i = 0; i < code.Length;)
        {
            var number = code[i] == 0xFE ? 0xFE00 | code[i + 1] : code[i];
            i += number > 0xFF ? 2 : 1;
            var operand = s_codes[number].OperandType;
            if (operand == OperandType.InlineMethod && method.Module.ResolveMethod(BitConverter.ToInt32(code, i), ofType, ofMethod) is { } called)
                Compile(called, number == OpCodes.Newobj.Value, depth + 1);
            i += operand switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, i),
                _ => 4,
            };
        }
    }

    private static void Compile(MethodBase method, bool isMade, int depth)
    {
        Type[] arguments = [.. method.DeclaringType is { IsGenericType: true } type ? type.GetGenericArguments() : [], .. method.IsGenericMethod ? method.GetGenericArguments() : []];
        // A sum of numbers is no generic method, but calls one.
        if (arguments.Length == 0 && method.DeclaringType == typeof(Enumerable) && s_done.TryAdd(method.MethodHandle.Value, true))
            Follow(method, depth);
        // References share code that the library brings.
        if (!arguments.Any(HasValues) || arguments.Any(a => a.ContainsGenericParameters || a.IsByRefLike) || method.IsAbstract || method.DeclaringType?.BaseType == typeof(MulticastDelegate)
            || !s_done.TryAdd(method.MethodHandle.Value, true))
            return;
        EarlyCompiler.Compile(method.MethodHandle, [.. arguments.Select(a => a.TypeHandle)]);
        if (method.DeclaringType is { IsGenericType: true, TypeInitializer: { } initializer })
            Compile(initializer, false, depth);
        Follow(method, depth);
        if (!isMade)
            return;
        // What is called through an interface or a base class can't be seen in the code.
        foreach (var hidden in method.DeclaringType!.GetMethods(Own).Where(m => m.IsVirtual && !m.ContainsGenericParameters))
            Compile(hidden, false, depth);
    }

    private static bool HasValues(Type type) => type.IsValueType || type.IsGenericType && type.GetGenericArguments().Any(HasValues);
}
