/*
 * Makes messages by reflection for the tests that need many. Make creates an object and has Fill
 * go through its fields, and Value draws each content, calling Make again for a message inside a
 * message. All draws come from one generator, so the same seed gives the same messages only if
 * they are asked for in the same order.
 */
using System.Collections;
using System.Reflection;

namespace Zorth.Proto.Tests;

/// <summary>Fills messages of any type at random, with the values that break encoders well represented.</summary>
internal sealed class RandomMessages(int seed)
{
    /// <summary>
    /// Lengths are counted in UTF-8 bytes, and 127 is the last that fits into one byte. 64 times é
    /// is 128 bytes, so a length taken from the characters would be wrong here.
    /// </summary>
    private static readonly string[] s_texts = ["", "a", "Jörgen", "海賊", "🏴‍☠️ ahoy", new string('x', 127), new string('é', 64), new string('y', 300), "line\nbreak \"quoted\" \\ \0"];
    private readonly Random m_random = new(seed);

    public static IReadOnlyList<Type> Types { get; } =
        Enumerable.Range(0, Serializer.TypeCount).Select(Serializer.TypeOf).Where(t => !t.IsEnum).ToList();

    public object Make(Type type)
    {
        var message = Activator.CreateInstance(type)!;
        foreach (var field in TextForm.Fields(type))
            Fill(message, field);
        return message;
    }

    private void Fill(object message, PropertyInfo field)
    {
        if (field.PropertyType.IsGenericType)
        {
            // The list that the message already has is filled in place, with none to three
            // entries.
            var list = (IList)field.GetValue(message)!;
            for (var count = m_random.Next(4); count > 0; count--)
                list.Add(Value(field.PropertyType.GetGenericArguments()[0]));
            return;
        }
        // Only a plain number has neither a flag nor null, so a required enumeration gets a member here in any case.
        var canBeAbsent = !field.PropertyType.IsValueType || message.GetType().GetProperty(field.Name + "Specified") != null;
        // What can be absent is left out one time in four, and a plain number never.
        if (!canBeAbsent || m_random.Next(4) > 0)
            field.SetValue(message, Value(field.PropertyType));
    }

    private object Value(Type type)
    {
        if (type.IsEnum)
        {
            // Only named members are drawn, since the serializer refuses a value that has no wire
            // value.
            var values = Enum.GetValues(type);
            return values.GetValue(m_random.Next(values.Length))!;
        }
        if (type == typeof(string))
            return s_texts[m_random.Next(s_texts.Length)];
        if (type == typeof(byte[]))
        {
            // 0, 70 or 140 bytes: empty, a length of one byte and a length of two.
            var bytes = new byte[m_random.Next(3) * 70];
            m_random.NextBytes(bytes);
            return bytes;
        }
        if (type == typeof(bool))
            return m_random.Next(2) > 0;
        // Negative zero equals zero in a comparison but has other bytes.
        if (type == typeof(float))
            return m_random.Next(5) switch { 0 => 0f, 1 => -0f, 2 => float.MaxValue, 3 => float.NegativeInfinity, _ => (float)(m_random.NextDouble() - 0.5) * 1000 };
        if (TextForm.IsMessage(type))
            return Make(type);
        // Any length of a varint is as likely as any other.
        var bits = m_random.NextInt64() >> m_random.Next(64) ^ -m_random.Next(2);
        // The casts keep the low bits, so -1 becomes 4294967295 as a uint. The cast to object
        // boxes each number as its own type, which SetValue and the typed lists need.
        return type == typeof(uint) ? (uint)bits : type == typeof(int) ? (int)bits : type == typeof(long) ? bits : (object)(ulong)bits;
    }
}
