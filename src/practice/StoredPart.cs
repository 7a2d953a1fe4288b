using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;

namespace Zorth.Practice;

/// <summary>Reads a part of the stored account. What can't be read is left out, value by value, so that all else stays.</summary>
internal static class StoredPart
{
    /// <summary>Numbers may have been kept as texts, and a member under the name that it had before.</summary>
    public static readonly JsonSerializerOptions Json = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        RespectNullableAnnotations = true,
        NumberHandling = System.Text.Json.Serialization.JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KnowFormerNames } },
    };

    private static void KnowFormerNames(JsonTypeInfo info)
    {
        foreach (var member in info.Properties.ToArray())
        {
            if (member.AttributeProvider?.GetCustomAttributes(typeof(FormerlyAttribute), false) is not [FormerlyAttribute formerly])
                continue;
            var former = info.CreateJsonPropertyInfo(member.PropertyType, formerly.Name);
            former.Set = member.Set;
            info.Properties.Add(former);
        }
    }

    /// <summary>Null if nothing of it is left; the places of what was left out are added to the list.</summary>
    public static object? Read(JsonNode node, Type type, List<string> lost) => Mend(node, type, lost) ? node.Deserialize(type, Json) : null;

    /// <summary>Takes out what can't be read; false if that is the whole.</summary>
    private static bool Mend(JsonNode? node, Type type, List<string> lost)
    {
        var info = Json.GetTypeInfo(type);
        switch (node)
        {
            case JsonObject members when info.Kind == JsonTypeInfoKind.Object:
                foreach (var (name, value) in members.ToArray())
                {
                    if (info.Properties.FirstOrDefault(p => p.Name == name) is { } member && !(value == null ? member.IsSetNullable : Mend(value, member.PropertyType, lost)))
                        members.Remove(name);
                }
                break;
            case JsonObject entries when info.Kind == JsonTypeInfoKind.Dictionary:
                foreach (var (key, value) in entries.ToArray())
                {
                    if (!Mend(value, info.ElementType!, lost) || !CanRead(new JsonObject { [key] = value?.DeepClone() }, type))
                        entries.Remove(key);
                }
                break;
            case JsonArray elements when info.Kind == JsonTypeInfoKind.Enumerable:
                for (var i = elements.Count - 1; i >= 0; i--)
                {
                    if (!Mend(elements[i], info.ElementType!, lost))
                        elements.RemoveAt(i);
                }
                break;
        }
        if (node != null && CanRead(node, type))
            return true;
        lost.Add(node?.GetPath() ?? $"an empty {type.Name}");
        return false;
    }

    private static bool CanRead(JsonNode node, Type type)
    {
        try
        {
            return node.Deserialize(type, Json) != null;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or FormatException)
        {
            return false;
        }
    }
}
