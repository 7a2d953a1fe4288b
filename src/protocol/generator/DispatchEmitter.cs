/*
 * Builds, as one string of C# source, the code that gets from a type's number to that type's own
 * reader or writer. Emit appends the opcode arrays first, then opens a part of Serializer and has
 * EmitSwitches add one group of methods for each operation, with messages and enumerations apart.
 * They all append to the same StringBuilder, so the order of the calls is the order of the output,
 * and the class's closing brace must come last.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Zorth.Proto.Generator;

/// <summary>
/// Writes the tables that lead from an opcode or a key to the code of one type. Each switch is compiled at its first
/// call and then loads the types that it names, so there are several small ones, and those for enumerations, which are
/// hardly ever written alone, stand apart.
/// </summary>
internal static class DispatchEmitter
{
    /// <summary>
    /// A block spans 128 keys: key 300 gives 300 &gt;&gt; 7 = 2, the block of keys 256 to 383.
    /// </summary>
    private const int BlockBits = 7;

    public static string Emit(List<TypeDef> types)
    {
        var code = new StringBuilder(ClassEmitter.Header).Append("using System;\nnamespace Zorth.Proto;\n\n");
        EmitOpcodes(code, types);
        code.Append("public sealed partial class Serializer\n{\n");
        code.Append($"internal const int TypeCount = {types.Count};\n");
        EmitSwitches<MessageDef>(code, types, "bool", "WriteMessage", "int key, object v, ref WireWriter w", "key, v, ref w", "false",
            t => $"{t.Writer}(({t.CSharp})v, ref w); return true;");
        // The cast unboxes the enumeration straight to int, which works only where int is its
        // underlying type.
        EmitSwitches<EnumDef>(code, types, "bool", "WriteEnum", "int key, object v, ref WireWriter w", "key, v, ref w", "false",
            t => $"e = (int)v; w.Member(e, {Names.IsMember(t, "e")}, \"{t.ReflectionName}\"); return true;");
        EmitSwitches<MessageDef>(code, types, "object", "ReadMessage", "int key, object v, ref WireReader r", "key, v, ref r", "null",
            t => $"return {t.Reader}(({t.CSharp})v, ref r);");
        EmitSwitches<EnumDef>(code, types, "object", "ReadEnum", "int key, object v, ref WireReader r", "key, v, ref r", "null",
            t => $"e = r.Member(v); if (!({Names.IsMember(t, "e")})) WireReader.NoMember(\"{t.ReflectionName}\", e); return ({t.CSharp})e;");
        EmitSwitches<MessageDef>(code, types, "Type", "MessageOfKey", "int key", "key", "null", t => $"return typeof({t.CSharp});");
        EmitSwitches<EnumDef>(code, types, "Type", "EnumOfKey", "int key", "key", "null", t => $"return typeof({t.CSharp});");
        return code.Append("}\n").ToString();
    }

    /// <summary>
    /// The text from entry must end in a return, because a C# switch section can't fall through
    /// into the next.
    /// </summary>
    private static void EmitSwitches<T>(
        StringBuilder code, List<TypeDef> types, string result, string name, string parameters, string arguments, string none, Func<T, string> entry)
        where T : TypeDef
    {
        // Only types of kind T are grouped, so a key of the other kind ends in a default branch
        // and yields none.
        var blocks = types.OfType<T>().GroupBy(t => t.Key >> BlockBits).ToList();
        code.Append($"private static {result} {name}({parameters})\n{{\nswitch (key >> {BlockBits})\n{{\n");
        foreach (var block in blocks)
            code.Append($"case {block.Key}: return {name}{block.Key}({arguments});\n");
        code.Append($"default: return {none};\n}}\n}}\n");
        foreach (var block in blocks)
        {
            // The sections of a switch share one scope, so e is declared once here for the
            // enumerations' entries.
            code.Append($"private static {result} {name}{block.Key}({parameters})\n{{\nint e;\nswitch (key)\n{{\n");
            foreach (var type in block)
                code.Append($"case {type.Key}: {entry(type)}\n");
            code.Append($"default: return {none};\n}}\n}}\n");
        }
    }

    private static void EmitOpcodes(StringBuilder code, List<TypeDef> types)
    {
        // Numbers and Keys are both written from this sorted list, so equal positions in them
        // belong to the same message.
        var messages = types.OfType<MessageDef>().Where(m => m.Opcode != null).OrderBy(m => m.Opcode).ToList();
        code.Append("public static partial class Opcodes\n{\n");
        code.Append("private static ReadOnlySpan<ushort> Numbers => new ushort[] { ");
        code.Append(string.Join(", ", messages.Select(m => m.Opcode))).Append(" };\n");
        code.Append("private static ReadOnlySpan<short> Keys => new short[] { ");
        code.Append(string.Join(", ", messages.Select(m => m.Key))).Append(" };\n");
        // This array follows the order of types instead, so looking up by key needs each type's
        // Key to equal its place in the list; -1 marks a type without an opcode.
        code.Append("private static ReadOnlySpan<short> OpcodeOfKey => new short[] { ");
        code.Append(string.Join(", ", types.Select(t => (t as MessageDef)?.Opcode ?? -1))).Append(" };\n}\n");
    }
}
