using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Zorth.Proto.Generator;

/// <summary>Writes the tables that lead from an opcode, a type or a key to the code of one type.</summary>
internal static class DispatchEmitter
{
    public static string Emit(List<TypeDef> types)
    {
        var code = new StringBuilder(ClassEmitter.Header).Append("using System;\nnamespace Zorth.Proto;\n\n");
        EmitOpcodes(code, types.OfType<MessageDef>().Where(m => m.Opcode != null).OrderBy(m => m.Opcode).ToList());
        return code.ToString();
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
