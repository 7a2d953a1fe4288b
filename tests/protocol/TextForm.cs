/*
 * Turns messages into protobuf's text format and reads text into messages, finding their
 * properties by reflection. Print walks the properties that Fields lists and IsPresent accepts,
 * and calls itself for nested messages. Parse creates the message and hands one position by
 * reference through the nested ParseInto calls, so each level goes on where the inner one stopped.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;

namespace Zorth.Proto.Tests;

/// <summary>Messages as protoc's text format, both ways, by reflection; only what has a value is printed.</summary>
internal static class TextForm
{
    public static string Print(object message)
    {
        var text = new StringBuilder();
        Print(text, message);
        return text.ToString();
    }

    private static void Print(StringBuilder text, object message)
    {
        foreach (var field in Fields(message.GetType()))
        {
            if (!IsPresent(message, field))
                continue;
            var value = field.GetValue(message)!;
            // A byte array is an IList too, but it is one value and must not be printed element by
            // element. An empty list prints nothing.
            if (value is IList list and not byte[])
            {
                foreach (var element in list)
                    PrintField(text, field.Name, element!);
            }
            else
            {
                PrintField(text, field.Name, value);
            }
        }
    }

    private static void PrintField(StringBuilder text, string name, object value)
    {
        text.Append(name);
        if (IsMessage(value.GetType()))
        {
            text.Append(" { ");
            Print(text, value);
            text.Append("} ");
            return;
        }
        // Enums go out as numbers, not names. The NaN and infinity cases must stand before the
        // plain float, since the first arm that matches wins.
        text.Append(": ").Append(value switch
        {
            string s => Quote(Encoding.UTF8.GetBytes(s)),
            byte[] b => Quote(b),
            bool b => b ? "true" : "false",
            Enum e => Convert.ToInt32(e, CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture),
            float f when float.IsNaN(f) => "nan",
            float f when float.IsInfinity(f) => f > 0 ? "inf" : "-inf",
            float f => f.ToString("R", CultureInfo.InvariantCulture),
            _ => Convert.ToString(value, CultureInfo.InvariantCulture)
        }).Append(' ');
    }

    /// <summary>
    /// Escapes each byte as three octal digits, so 10 becomes \012 and 65 becomes \101. The padding
    /// keeps a digit that follows from being read as part of the escape.
    /// </summary>
    private static string Quote(byte[] bytes) => '"' + string.Concat(bytes.Select(b => "\\" + Convert.ToString(b, 8).PadLeft(3, '0'))) + '"';

    /// <summary>
    /// Hides FooSpecified only where Foo exists too; 9 is the length of that ending.
    /// </summary>
    public static IEnumerable<PropertyInfo> Fields(Type type) =>
        type.GetProperties().Where(p => !(p.Name.EndsWith("Specified", StringComparison.Ordinal) && type.GetProperty(p.Name[..^9]) != null));

    /// <summary>
    /// A List is a class as well, so callers must ask about its element type.
    /// </summary>
    public static bool IsMessage(Type type) => type.IsClass && type != typeof(string) && type != typeof(byte[]);

    /// <summary>
    /// The Specified flag decides where there is one; otherwise any value but null counts, zero
    /// included.
    /// </summary>
    public static bool IsPresent(object message, PropertyInfo field) =>
        message.GetType().GetProperty(field.Name + "Specified") is { } flag ? (bool)flag.GetValue(message)! : field.GetValue(message) != null;

    public static object Parse(Type type, string text)
    {
        var message = Activator.CreateInstance(type)!;
        var at = 0;
        ParseInto(message, text, ref at);
        return message;
    }

    private static void ParseInto(object message, string text, ref int at)
    {
        while (true)
        {
            while (at < text.Length && text[at] == ' ')
                at++;
            // Stops on the closing brace without taking it; the caller steps over it.
            if (at >= text.Length || text[at] == '}')
                return;
            var start = at;
            while (text[at] is not (':' or ' '))
                at++;
            var field = message.GetType().GetProperty(text[start..at])!;
            var isList = field.PropertyType.IsGenericType;
            var type = isList ? field.PropertyType.GetGenericArguments()[0] : field.PropertyType;
            at++;
            object value;
            if (IsMessage(type))
            {
                at = text.IndexOf('{', at) + 1;
                value = Activator.CreateInstance(type)!;
                ParseInto(value, text, ref at);
                at++;
            }
            else
            {
                while (text[at] == ' ')
                    at++;
                // The added space gives an unquoted value at the very end of the text something to
                // stop at.
                var end = text[at] == '"' ? text.IndexOf('"', at + 1) + 1 : (text + " ").IndexOf(' ', at);
                value = ParseValue(type, text[at..end]);
                at = end;
            }
            // A repeated field comes once for each element, so each is added to a list that the
            // message must already hold.
            if (isList)
                ((IList)field.GetValue(message)!).Add(value);
            else
                field.SetValue(message, value);
        }
    }

    private static object ParseValue(Type type, string text)
    {
        if (type.IsEnum)
            return Enum.Parse(type, text);
        if (type == typeof(string))
            return text[1..^1];
        // \x0a\xff becomes 0aff and then two bytes, so each byte needs both its hex digits.
        if (type == typeof(byte[]))
            return Convert.FromHexString(text[1..^1].Replace("\\x", "", StringComparison.Ordinal));
        if (text.StartsWith("0x", StringComparison.Ordinal))
            return uint.Parse(text[2..], NumberStyles.HexNumber, CultureInfo.InvariantCulture);
        return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
    }
}
