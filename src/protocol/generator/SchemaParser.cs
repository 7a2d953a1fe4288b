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

    private readonly string _file;
    private readonly string _text;
    private int _position;
    private int _line = 1;
    private string _token = "";
    private string _package = "";
    private readonly List<TypeDef> _types = new();

    private SchemaParser(string file, string text)
    {
        _file = file;
        _text = text;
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
        while (_token.Length > 0)
        {
            switch (_token)
            {
                case "syntax":
                case "import":
                    while (_token != ";")
                        Next();
                    Next();
                    break;
                case "package":
                    Next();
                    _package = Take();
                    Expect(";");
                    break;
                case "message":
                    ParseMessage(_package);
                    break;
                case "enum":
                    ParseEnum(_package);
                    break;
                default:
                    throw Error("unexpected " + _token);
            }
        }
        return _types;
    }

    private MessageDef ParseMessage(string scope)
    {
        Next();
        var name = Take();
        var message = new MessageDef(name, scope + "." + name, _package);
        _types.Add(message);
        Expect("{");
        while (_token != "}")
        {
            if (_token == "message")
                message.Nested.Add(ParseMessage(message.FullName));
            else if (_token == "enum")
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
        var type = new EnumDef(name, scope + "." + name, _package);
        _types.Add(type);
        Expect("{");
        while (_token != "}")
        {
            var member = Take();
            if (member == "option")
            {
                while (_token != ";")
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
        var line = _line;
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
        if (_token == "[")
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

    private SchemaException Error(string message) => new(_file, _line, message);

    private string Take()
    {
        var token = _token;
        if (token.Length == 0)
            throw Error("unexpected end");
        Next();
        return token;
    }

    private int TakeNumber() => int.TryParse(Take(), out var number) ? number : throw Error("expected a number");

    private void Expect(string token)
    {
        if (_token != token)
            throw Error($"expected {token}, found {_token}");
        Next();
    }

    private void Next()
    {
        while (_position < _text.Length)
        {
            var c = _text[_position];
            if (c == '\n')
                _line++;
            if (char.IsWhiteSpace(c))
                _position++;
            else if (c == '/' && _position + 1 < _text.Length && _text[_position + 1] == '/')
                while (_position < _text.Length && _text[_position] != '\n')
                    _position++;
            else
                break;
        }
        if (_position >= _text.Length)
        {
            _token = "";
            return;
        }
        var start = _position++;
        if (_text[start] == '"')
        {
            while (_position < _text.Length && _text[_position] != '"')
                _position++;
            _position++;
        }
        else if (IsWord(_text[start]))
        {
            while (_position < _text.Length && IsWord(_text[_position]))
                _position++;
        }
        _token = _text.Substring(start, _position - start);
    }

    private static bool IsWord(char c) => char.IsLetterOrDigit(c) || c is '_' or '.' or '-';
}
