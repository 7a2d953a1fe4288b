using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Zorth.Engine;

/// <summary>
/// Compiles the generic types and methods that some code calls with value types, such as a list of colours. Neither the library nor the program contains
/// these in compiled form, so the first call would have to wait. The calls are found in the IL code.
/// </summary>
internal static class CalledGenerics
{
    /// <summary>How deep calls are followed: generics may call themselves with ever larger type arguments.</summary>
    private const int MaxDepth = 10;

    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly Dictionary<int, OpCode> s_codes = typeof(OpCodes).GetFields().Select(f => (OpCode)f.GetValue(null)!).ToDictionary(code => (int)(ushort)code.Value);
    private static readonly ConcurrentDictionary<nint, bool> s_done = new();

    /// <summary>Compiles the generic code that a method calls, directly or through others.</summary>
    public static void Prepare(MethodBase method) => Follow(method, 0);

    private static void Follow(MethodBase method, int depth)
    {
        if (depth > MaxDepth || method.GetMethodBody()?.GetILAsByteArray() is not { } code)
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

    private static void Compile(MethodBase method, bool isConstructed, int depth)
    {
        Type[] arguments = [.. method.DeclaringType is { IsGenericType: true } type ? type.GetGenericArguments() : [], .. method.IsGenericMethod ? method.GetGenericArguments() : []];
        // Methods such as Sum of numbers aren't generic themselves, but call generic ones.
        if (arguments.Length == 0 && method.DeclaringType == typeof(Enumerable) && s_done.TryAdd(method.MethodHandle.Value, true))
            Follow(method, depth);
        // With reference types as arguments the library's compiled code is used.
        if (!arguments.Any(HasValues) || arguments.Any(a => a.ContainsGenericParameters || a.IsByRefLike) || method.IsAbstract || method.DeclaringType?.BaseType == typeof(MulticastDelegate)
            || !s_done.TryAdd(method.MethodHandle.Value, true))
            return;
        EarlyCompiler.Compile(method.MethodHandle, [.. arguments.Select(a => a.TypeHandle)]);
        if (method.DeclaringType is { IsGenericType: true, TypeInitializer: { } initializer })
            Compile(initializer, false, depth);
        Follow(method, depth);
        if (!isConstructed)
            return;
        // Calls through an interface or a base class don't name these methods, so all virtual ones are compiled.
        foreach (var hidden in method.DeclaringType!.GetMethods(Own).Where(m => m.IsVirtual && !m.ContainsGenericParameters))
            Compile(hidden, false, depth);
    }

    private static bool HasValues(Type type) => type.IsValueType || type.IsGenericType && type.GetGenericArguments().Any(HasValues);
}
