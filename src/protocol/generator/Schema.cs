using System.Collections.Generic;
using System.Linq;

namespace Zorth.Proto.Generator;

/// <summary>A type of the schema; its full name is dotted, without the leading dot.</summary>
internal abstract class TypeDef(string name, string fullName, string package)
{
    public string Name { get; } = name;
    public string FullName { get; } = fullName;
    public string Package { get; } = package;

    /// <summary>Position among all types in case-insensitive order of full names.</summary>
    public int Key { get; set; }

    public string CSharp => "global::" + FullName;

    /// <summary>
    /// The type's writer and reader have names of their own: as overloads of one name, a thousand candidates for each
    /// call would make the compiler slow.
    /// </summary>
    public string Writer => "Write_" + FullName.Replace('.', '_');

    public string Reader => "Read_" + FullName.Replace('.', '_');

    /// <summary>The name as reflection gives it: nested types behind a plus sign.</summary>
    public string ReflectionName => Package + "." + FullName.Substring(Package.Length + 1).Replace('.', '+');
}

internal sealed class EnumDef(string name, string fullName, string package) : TypeDef(name, fullName, package)
{
    public List<KeyValuePair<string, int>> Members { get; } = new();
}

internal sealed class MessageDef(string name, string fullName, string package) : TypeDef(name, fullName, package)
{
    /// <summary>Fields in declaration order; the wire order is by number.</summary>
    public List<FieldDef> Fields { get; } = new();

    public List<TypeDef> Nested { get; } = new();

    public int? Opcode => Nested.OfType<EnumDef>().FirstOrDefault(e => e.Name == "Opcode")?.Members[0].Value;
}

internal enum Label
{
    Required,
    Optional,
    Repeated
}

internal sealed class FieldDef(Label label, string typeName, string name, int number, string? defaultText, int line)
{
    public Label Label { get; } = label;
    public string TypeName { get; } = typeName;
    public string Name { get; } = name;
    public int Number { get; } = number;
    public string? DefaultText { get; } = defaultText;
    public int Line { get; } = line;

    /// <summary>The message or enumeration that the field holds; null for a scalar.</summary>
    public TypeDef? Type { get; set; }

    /// <summary>The bit that marks an optional number, bool or enumeration as present; -1 for other fields.</summary>
    public int Bit { get; set; } = -1;

    public bool IsMessage => Type is MessageDef;
    public bool IsEnum => Type is EnumDef;
    public bool IsText => TypeName == "string";
    public bool IsBytes => TypeName == "bytes";
    public bool IsNumber => !IsMessage && !IsText && !IsBytes;
    public bool IsRepeated => Label == Label.Repeated;
}
