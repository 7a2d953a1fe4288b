using System.Collections.Generic;
using System.Linq;

namespace Zorth.Proto.Generator;

/// <summary>How the parts of the schema are spelled in C#.</summary>
internal static class Names
{
    private static readonly HashSet<string> s_keywords = new()
    {
        "abstract", "as", "base", "bool", "break", "byte", "case", "catch", "char", "checked", "class", "const", "continue",
        "decimal", "default", "delegate", "do", "double", "else", "enum", "event", "explicit", "extern", "false", "finally",
        "fixed", "float", "for", "foreach", "goto", "if", "implicit", "in", "int", "interface", "internal", "is", "lock",
        "long", "namespace", "new", "null", "object", "operator", "out", "override", "params", "private", "protected",
        "public", "readonly", "ref", "return", "sbyte", "sealed", "short", "sizeof", "stackalloc", "static", "string",
        "struct", "switch", "this", "throw", "true", "try", "typeof", "uint", "ulong", "unchecked", "unsafe", "ushort",
        "using", "virtual", "void", "volatile", "while"
    };

    public static string Escape(string name) => s_keywords.Contains(name) ? "@" + name : name;

    public static string ValueType(FieldDef field) => field.Type?.CSharp ?? field.TypeName switch
    {
        "uint32" or "fixed32" => "uint",
        "int32" or "sint32" => "int",
        "uint64" or "fixed64" => "ulong",
        "int64" => "long",
        "bytes" => "byte[]",
        var same => same
    };

    public static string Default(FieldDef field)
    {
        if (field.DefaultText == null)
            return "default";
        return field.IsEnum ? field.Type!.CSharp + "." + Escape(field.DefaultText) : field.DefaultText;
    }

    /// <summary>The word that holds the presence bit of an optional number.</summary>
    public static string Has(FieldDef field) => "_has" + field.Bit / 32;

    public static string Mask(FieldDef field) => "0x" + (1u << (field.Bit % 32)).ToString("X") + "u";

    /// <summary>The property, or the variable behind it where that tells absent from empty or spares a call.</summary>
    public static string Stored(FieldDef field) =>
        field.IsRepeated || (field.Label == Label.Optional && !field.IsMessage && !field.IsBytes) ? "_" + field.Name : Escape(field.Name);

    /// <summary>A test whether an integer is one of the declared values.</summary>
    public static string IsMember(EnumDef type, string value) => IsOneOf(type.Members.Select(m => m.Value), value);

    /// <summary>A test whether an integer is one of these. Plain comparisons: the compiler takes long over patterns.</summary>
    public static string IsOneOf(IEnumerable<int> numbers, string value)
    {
        var sorted = numbers.Distinct().OrderBy(n => n).ToList();
        var tests = new List<string>();
        for (var i = 0; i < sorted.Count; i++)
        {
            var first = i;
            while (i + 1 < sorted.Count && sorted[i + 1] == sorted[i] + 1)
                i++;
            tests.Add(first == i ? $"{value} == {sorted[i]}" : $"(uint)({value} - {sorted[first]}) <= {sorted[i] - sorted[first]}u");
        }
        return string.Join(" || ", tests);
    }
}
