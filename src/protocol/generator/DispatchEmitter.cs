using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Zorth.Proto.Generator;

/// <summary>Writes the tables that lead from an opcode or a key to the code of one type.</summary>
internal static class DispatchEmitter
{
    /// <summary>Entries a switch: small enough that the first call of one costs little.</summary>
    private const int Block = 128;

    public static string Emit(List<TypeDef> types)
    {
        var code = new StringBuilder(ClassEmitter.Header).Append("using System;\nnamespace Zorth.Proto;\n\n");
        EmitOpcodes(code, types.OfType<MessageDef>().Where(m => m.Opcode != null).OrderBy(m => m.Opcode).ToList());
        code.Append("public sealed partial class Serializer\n{\n");
        code.Append($"internal const int TypeCount = {types.Count};\n");
        EmitSwitch(code, types, "void WriteAny(int key, object v, ref WireWriter w)", "WriteAny", "key, v, ref w", "return;",
            t => $"{t.Writer}(({t.CSharp}){(t is EnumDef ? "(int)" : "")}v, ref w); return;");
        EmitSwitch(code, types, "object ReadAny(int key, object v, ref WireReader r)", "ReadAny", "key, v, ref r", "return null;",
            t => t is EnumDef ? $"return _{t.Key}(v, ref r);" : $"return {t.Reader}(({t.CSharp})v, ref r);");
        EmitSwitch(code, types, "Type TypeOfKey(int key)", "TypeOfKey", "key", "return null;", t => $"return typeof({t.CSharp});");
        return code.Append("}\n").ToString();
    }

    private static void EmitSwitch(StringBuilder code, List<TypeDef> types, string head, string name, string arguments, string none, Func<TypeDef, string> entry)
    {
        code.Append($"internal static {head}\n{{\nswitch (key >> 7)\n{{\n");
        for (var block = 0; block * Block < types.Count; block++)
            code.Append($"case {block}: {(none == "return;" ? "" : "return ")}{name}{block}({arguments}); {(none == "return;" ? "return;" : "")}\n");
        code.Append($"default: {none}\n}}\n}}\n");
        for (var block = 0; block * Block < types.Count; block++)
        {
            code.Append($"private static {head.Replace(name, name + block)}\n{{\nswitch (key)\n{{\n");
            foreach (var type in types.Skip(block * Block).Take(Block))
                code.Append($"case {type.Key}: {entry(type)}\n");
            code.Append($"default: {none}\n}}\n}}\n");
        }
    }

    private static void EmitOpcodes(StringBuilder code, List<MessageDef> messages)
    {
        code.Append("public static partial class Opcodes\n{\n");
        code.Append("public static Type TypeOf(int opcode) => opcode switch\n{\n");
        foreach (var message in messages)
            code.Append($"{message.Opcode} => typeof({message.CSharp}),\n");
        code.Append("_ => null\n};\n");
        code.Append("private static ReadOnlySpan<ushort> Numbers => new ushort[] { ");
        code.Append(string.Join(", ", messages.Select(m => m.Opcode))).Append(" };\n}\n");
    }
}
