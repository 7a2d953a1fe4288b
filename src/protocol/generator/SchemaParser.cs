using System;
using System.Collections.Generic;
using System.Linq;

namespace Zorth.Proto.Generator;

internal sealed class SchemaException(string file, int line, string message) : Exception(message)
{
    public string File { get; } = file;
    public int Line { get; } = line;
}

/// <summary>
/// Reads the part of proto2 that the schema uses: package, import, message, enum, allow_alias, and fields with a
/// default. Types of fields are written with their full names and a leading dot.
/// </summary>
internal sealed class SchemaParser
{
    private static readonly HashSet<string> s_scalars = new()
    {
        "uint32", "int32", "sint32", "uint64", "int64", "fixed32", "fixed64", "bool", "float", "string", "bytes"
    };

    private readonly string m_file;
    private readonly string m_text;
    private int m_position;
    private int m_line = 1;
    private string m_token = "";
    private string m_package = "";
    private readonly List<TypeDef> m_types = new();

    private SchemaParser(string file, string text)
    {
        m_file = file;
        m_text = text;
    }

    /// <summary>Parses all files together and gives every type, nested ones included, in the order of their keys.</summary>
    public static List<TypeDef> Parse(IEnumerable<KeyValuePair<string, string>> files)
    {
        var types = new List<TypeDef>();
        var origin = new Dictionary<TypeDef, string>();
        foreach (var file in files)
        {
            foreach (var type in new SchemaParser(file.Key, file.Value).ParseFile())
            {
                types.Add(type);
                origin[type] = file.Key;
            }
        }
        types.Sort((a, b) => string.CompareOrdinal(a.FullName.ToUpperInvariant(), b.FullName.ToUpperInvariant()));
        var byName = new Dictionary<string, TypeDef>();
        for (var i = 0; i < types.Count; i++)
        {
            types[i].Key = i;
            if (byName.ContainsKey(types[i].FullName))
                throw new SchemaException(origin[types[i]], 1, types[i].FullName + " is declared twice");
            byName.Add(types[i].FullName, types[i]);
        }
        var opcodes = new Dictionary<int, string>();
        foreach (var message in types.OfType<MessageDef>())
        {
            Resolve(message, byName, origin[message]);
            if (message.Opcode is not { } opcode)
                continue;
            if (opcodes.TryGetValue(opcode, out var other))
                throw new SchemaException(origin[message], 1, $"{message.FullName} and {other} share opcode {opcode}");
            opcodes.Add(opcode, message.FullName);
        }
        // Readers call each other without counting levels, so the schema itself must limit the nesting.
        foreach (var message in types.OfType<MessageDef>())
            CheckNesting(message, new Stack<MessageDef>(), origin[message]);
        return types;
    }

    private static void Resolve(MessageDef message, Dictionary<string, TypeDef> byName, string file)
    {
        var bit = 0;
        var numbers = new HashSet<int>();
        foreach (var field in message.Fields)
        {
            if (field.TypeName[0] == '.')
            {
                if (!byName.TryGetValue(field.TypeName.Substring(1), out var type))
                    throw new SchemaException(file, field.Line, "unknown type " + field.TypeName);
                field.Type = type;
            }
            // A header of up to 2 bytes holds numbers up to 2047; the writers reserve no more.
            if (!numbers.Add(field.Number) || field.Number < 1 || field.Number > 2047)
                throw new SchemaException(file, field.Line, $"field number {field.Number} is taken or out of range");
            if (field.Label == Label.Optional && field.IsNumber)
                field.Bit = bit++;
        }
    }

    private static void CheckNesting(MessageDef message, Stack<MessageDef> path, string file)
    {
        if (path.Contains(message))
            throw new SchemaException(file, 1, message.FullName + " contains itself, which the readers don't support");
        path.Push(message);
        foreach (var field in message.Fields)
        {
            if (field.Type is MessageDef inner)
                CheckNesting(inner, path, file);
        }
        path.Pop();
    }

    private List<TypeDef> ParseFile()
    {
        Next();
        while (m_token.Length > 0)
        {
            switch (m_token)
            {
                case "syntax":
                case "import":
                    while (m_token != ";")
                        Next();
                    Next();
                    break;
                case "package":
                    Next();
                    m_package = Take();
                    Expect(";");
                    break;
                case "message":
                    ParseMessage(m_package);
                    break;
                case "enum":
                    ParseEnum(m_package);
                    break;
                default:
                    throw Error("unexpected " + m_token);
            }
        }
        return m_types;
    }

    private MessageDef ParseMessage(string scope)
    {
        Next();
        var name = Take();
        var message = new MessageDef(name, scope + "." + name, m_package);
        m_types.Add(message);
        Expect("{");
        while (m_token != "}")
        {
            if (m_token == "message")
                message.Nested.Add(ParseMessage(message.FullName));
            else if (m_token == "enum")
                message.Nested.Add(ParseEnum(message.FullName));
            else
                message.Fields.Add(ParseField());
        }
        Next();
        return message;
    }

    private EnumDef ParseEnum(string scope)
    {
        Next();
        var name = Take();
        var type = new EnumDef(name, scope + "." + name, m_package);
        m_types.Add(type);
        Expect("{");
        while (m_token != "}")
        {
            var member = Take();
            if (member == "option")
            {
                while (m_token != ";")
                    Next();
                Next();
                continue;
            }
            Expect("=");
            type.Members.Add(new KeyValuePair<string, int>(member, TakeNumber()));
            Expect(";");
        }
        Next();
        if (type.Members.Count == 0)
            throw Error(type.FullName + " has no members");
        return type;
    }

    private FieldDef ParseField()
    {
        var line = m_line;
        var label = Take() switch
        {
            "required" => Label.Required,
            "optional" => Label.Optional,
            "repeated" => Label.Repeated,
            var other => throw Error("expected a label, found " + other)
        };
        var type = Take();
        if (type[0] != '.' && !s_scalars.Contains(type))
            throw Error("unknown type " + type);
        var name = Take();
        Expect("=");
        var number = TakeNumber();
        string? text = null;
        if (m_token == "[")
        {
            Next();
            Expect("default");
            Expect("=");
            text = Take();
            Expect("]");
        }
        Expect(";");
        return new FieldDef(label, type, name, number, text, line);
    }

    private SchemaException Error(string message) => new(m_file, m_line, message);

    private string Take()
    {
        var token = m_token;
        if (token.Length == 0)
            throw Error("unexpected end");
        Next();
        return token;
    }

    private int TakeNumber() => int.TryParse(Take(), out var number) ? number : throw Error("expected a number");

    private void Expect(string token)
    {
        if (m_token != token)
            throw Error($"expected {token}, found {m_token}");
        Next();
    }

    private void Next()
    {
        while (m_position < m_text.Length)
        {
            var c = m_text[m_position];
            if (c == '\n')
                m_line++;
            if (char.IsWhiteSpace(c))
                m_position++;
            else if (c == '/' && m_position + 1 < m_text.Length && m_text[m_position + 1] == '/')
                while (m_position < m_text.Length && m_text[m_position] != '\n')
                    m_position++;
            else
                break;
        }
        if (m_position >= m_text.Length)
        {
            m_token = "";
            return;
        }
        var start = m_position++;
        if (m_text[start] == '"')
        {
            while (m_position < m_text.Length && m_text[m_position] != '"')
                m_position++;
            m_position++;
        }
        else if (IsWord(m_text[start]))
        {
            while (m_position < m_text.Length && IsWord(m_text[m_position]))
                m_position++;
        }
        m_token = m_text.Substring(start, m_position - start);
    }

    private static bool IsWord(char c) => char.IsLetterOrDigit(c) || c is '_' or '.' or '-';
}
