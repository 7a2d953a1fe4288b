using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Zorth.Proto.Generator;

/// <summary>Writes one writer and one reader for each type, each straight-line code for that type alone.</summary>
internal static class SerializerEmitter
{
    public static string EmitTypes(IEnumerable<TypeDef> types)
    {
        var code = new StringBuilder(ClassEmitter.Header);
        code.Append("using System.Runtime.InteropServices;\nnamespace Zorth.Proto;\n\npublic sealed partial class Serializer\n{\n");
        foreach (var type in types.OfType<MessageDef>())
        {
            EmitWriter(code, type);
            EmitReader(code, type);
        }
        return code.Append("}\n").ToString();
    }

    private static void EmitWriter(StringBuilder code, MessageDef type)
    {
        code.Append($"private static void {type.Writer}({type.CSharp} v, ref WireWriter w)\n{{\n");
        code.Append($"if (v.GetType() != typeof({type.CSharp})) WireWriter.WrongClass(v);\n");
        var fields = type.Fields.OrderBy(f => f.Number).ToList();
        for (var i = 0; i < fields.Count; i++)
        {
            if (!fields[i].IsNumber || fields[i].IsRepeated)
            {
                EmitItem(code, fields[i]);
                continue;
            }
            // Numbers that follow each other share one reservation.
            var run = fields.Skip(i).TakeWhile(f => f.IsNumber && !f.IsRepeated).ToList();
            code.Append($"{{\nref byte d = ref w.Reserve({run.Sum(f => TagSize(f) + MostBytes(f))});\nint n = 0;\n");
            foreach (var field in run)
                EmitNumber(code, field);
            code.Append("w.Advance(n);\n}\n");
            i += run.Count - 1;
        }
        code.Append("}\n");
    }

    private static void EmitNumber(StringBuilder code, FieldDef field)
    {
        var value = "v." + Names.Stored(field);
        if (field.Label == Label.Optional)
            code.Append($"if ((v.{Names.Has(field)} & {Names.Mask(field)}) != 0)\n{{\n");
        if (field.IsEnum)
            code.Append($"int e{field.Number} = (int){value};\n");
        code.Append($"n = WireWriter.Tag{TagSize(field)}(ref d, n, {WireTag(field)});\n");
        if (field.Type is EnumDef type)
        {
            value = "e" + field.Number;
            code.Append($"if (!({Names.IsMember(type, value)})) w.NoMember(n, \"{type.ReflectionName}\", {value});\n");
        }
        code.Append($"n = WireWriter.{Method(field)}(ref d, n, {Cast(field)}{value});\n");
        if (field.Label == Label.Optional)
            code.Append("}\n");
    }

    private static void EmitItem(StringBuilder code, FieldDef field)
    {
        var value = "v." + Names.Stored(field);
        var tag = Tag(field);
        if (field.IsRepeated && field.IsMessage)
        {
            code.Append($"foreach (var e in CollectionsMarshal.AsSpan({value}))\n{{\nint m = w.Begin({tag});\n{field.Type!.Writer}(e, ref w);\nw.End(m);\n}}\n");
        }
        else if (field.IsRepeated && field.Type is EnumDef type)
        {
            code.Append($"foreach (int e in CollectionsMarshal.AsSpan({value}))\n{{\n");
            code.Append($"ref byte d = ref w.Reserve(12);\nint n = WireWriter.Var32(ref d, 0, {tag});\n");
            code.Append($"if (!({Names.IsMember(type, "e")})) w.NoMember(n, \"{type.ReflectionName}\", e);\n");
            code.Append("w.Advance(WireWriter.Int32(ref d, n, e));\n}\n");
        }
        else if (field.IsRepeated)
        {
            code.Append($"w.{ListMethod(field)}({tag}, {value});\n");
        }
        else if (field.IsMessage)
        {
            code.Append($"if ({value} != null)\n{{\nint m = w.Begin({tag});\n{field.Type!.Writer}({value}, ref w);\nw.End(m);\n}}\n");
        }
        else
        {
            code.Append($"if ({value} != null) w.{(field.IsText ? "String" : "Bytes")}({tag}, {value});\n");
        }
    }

    private static void EmitReader(StringBuilder code, MessageDef type)
    {
        code.Append($"private static {type.CSharp} {type.Reader}({type.CSharp} v, ref WireReader r)\n{{\n");
        code.Append($"v ??= new {type.CSharp}();\nref byte d = ref r.Data;\nint p = r.Position, end = r.End;\n");
        // The presence bits are collected in locals and stored once.
        var words = (type.Fields.Count(f => f.Bit >= 0) + 31) / 32;
        for (var word = 0; word < words; word++)
            code.Append($"uint h{word} = v._has{word};\n");
        code.Append("while (p < end)\n{\nuint tag = WireReader.Tag(ref d, ref p, end);\n");
        var fields = type.Fields.OrderBy(f => f.Number).ToList();
        if (fields.Count > 0)
            code.Append("switch (tag)\n{\n");
        for (var i = 0; i < fields.Count; i++)
        {
            var field = fields[i];
            code.Append($"case {Tag(field)}:\n");
            if (field.IsRepeated && field.IsNumber)
                code.Append($"case {field.Number << 3 | 2}:\n");
            EmitRead(code, field);
            // The next field comes next, as a rule; a test for it is cheaper than another round.
            if (i + 1 < fields.Count && fields[i + 1] is { Number: < 16 } next)
                code.Append($"if (WireReader.Next(ref d, ref p, end, {Tag(next)}))\n{{\ntag = {Tag(next)};\ngoto case {Tag(next)};\n}}\n");
            code.Append("break;\n");
        }
        if (fields.Count > 0)
            code.Append("default:\n");
        var known = fields.Count == 0 ? "false" : Names.IsOneOf(fields.Select(f => f.Number), "(int)(tag >> 3)");
        code.Append($"r.Position = p;\nr.Skip(tag, {known});\np = r.Position;\n");
        if (fields.Count > 0)
            code.Append("break;\n}\n");
        code.Append("}\nr.Position = p;\n");
        for (var word = 0; word < words; word++)
            code.Append($"v._has{word} = h{word};\n");
        code.Append("return v;\n}\n");
    }

    private static void EmitRead(StringBuilder code, FieldDef field)
    {
        var store = "v." + Names.Stored(field);
        if (field.IsNumber && !field.IsRepeated)
        {
            var read = $"WireReader.{Method(field)}(ref d, ref p, end)";
            if (field.Type is EnumDef type)
            {
                var e = "e" + field.Number;
                code.Append($"int {e} = (int){read};\nif (!({Names.IsMember(type, e)})) WireReader.NoMember(\"{type.ReflectionName}\", {e});\n");
                code.Append($"{store} = ({type.CSharp}){e};\n");
            }
            else
            {
                code.Append($"{store} = {(field.TypeName is "int32" or "int64" ? $"({Names.ValueType(field)})" : "")}{read};\n");
            }
            if (field.Label == Label.Optional)
                code.Append($"h{field.Bit / 32} |= {Names.Mask(field)};\n");
            return;
        }
        code.Append("r.Position = p;\n");
        if (field.IsRepeated && field.IsMessage)
        {
            var list = "l" + field.Number;
            code.Append($"var {list} = r.Items(ref {store}, {Tag(field)});\n");
            code.Append($"do\n{{\nint o = r.Enter();\n{list}.Add({field.Type!.Reader}(null, ref r));\nr.Leave(o);\n}}\nwhile (r.Next({Tag(field)}));\n");
        }
        else if (field.IsRepeated && field.Type is EnumDef type)
        {
            var one = $"int e = r.Int32();\nif (!({Names.IsMember(type, "e")})) WireReader.NoMember(\"{type.ReflectionName}\", e);\nv.{field.Name}.Add(({type.CSharp})e);\n";
            code.Append($"if (tag == {Tag(field)})\n{{\ndo\n{{\n{one}}}\nwhile (r.Next(tag));\n}}\n");
            code.Append($"else\n{{\nint o = r.Enter();\nwhile (r.Position < r.End)\n{{\n{one}}}\nr.Leave(o);\n}}\n");
        }
        else if (field.IsRepeated)
        {
            code.Append($"r.{ListMethod(field)}(v.{Names.Escape(field.Name)}, tag);\n");
        }
        else if (field.IsMessage)
        {
            code.Append($"int o{field.Number} = r.Enter();\n{store} = {field.Type!.Reader}({store}, ref r);\nr.Leave(o{field.Number});\n");
        }
        else
        {
            code.Append($"{store} = {(field.IsText ? "r.String()" : $"r.Bytes({store})")};\n");
        }
        code.Append("p = r.Position;\n");
    }

    private static int WireType(FieldDef field) => field.TypeName switch
    {
        "fixed64" => 1,
        "fixed32" or "float" => 5,
        _ => field.IsNumber ? 0 : 2
    };

    private static int Tag(FieldDef field) => field.Number << 3 | WireType(field);

    private static int TagSize(FieldDef field) => field.Number < 16 ? 1 : 2;

    /// <summary>The header as the bytes on the wire, the first one lowest.</summary>
    private static int WireTag(FieldDef field)
    {
        var tag = Tag(field);
        return tag < 0x80 ? tag : (tag & 0x7F) | 0x80 | tag >> 7 << 8;
    }

    private static string Method(FieldDef field) => field.TypeName switch
    {
        "uint32" => "Var32",
        "uint64" or "int64" => "Var64",
        "sint32" => "SInt32",
        "fixed32" => "Fixed32",
        "fixed64" => "Fixed64",
        "float" => "Float",
        "bool" => "Bool",
        _ => "Int32"
    };

    private static string Cast(FieldDef field) => field.TypeName == "int64" ? "(ulong)" : "";

    private static int MostBytes(FieldDef field) => field.TypeName switch
    {
        "uint32" or "sint32" => 5,
        "fixed32" or "float" => 4,
        "fixed64" => 8,
        "bool" => 1,
        _ => 10
    };

    private static string ListMethod(FieldDef field) => field.TypeName switch
    {
        "uint32" => "UInt32List",
        "int32" => "Int32List",
        "float" => "FloatList",
        "string" => "StringList",
        "bytes" => "BytesList",
        _ => throw new NotSupportedException("No list of " + field.TypeName)
    };
}
