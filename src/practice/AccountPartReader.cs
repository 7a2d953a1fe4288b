using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>
/// Reads a part of the stored account. What can't be read is left out, value by value, so that all else stays. What only a newer game knows
/// stays in the file.
/// </summary>
internal static class AccountPartReader
{
    /// <summary>An entry whose name is none of this game's, as of a currency to come, and the names that lead to where it lies.</summary>
    public sealed record Foreign(string[] Way, string Name, JsonNode Value)
    {
        public void PutBack(JsonNode? part)
        {
            foreach (var name in Way)
                part = (part as JsonObject)?[name];
            if (part is JsonObject entries)
                entries.TryAdd(Name, Value.DeepClone());
        }
    }

    /// <summary>The members of an object that this game doesn't know, for as long as it lives.</summary>
    private static readonly ConditionalWeakTable<object, Dictionary<string, JsonElement>> s_unknown = [];

    /// <summary>Numbers may have been kept as texts, and a member under the name that it had before.</summary>
    public static readonly JsonSerializerOptions Json = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        NewLine = "\n",
        RespectNullableAnnotations = true,
        NumberHandling = System.Text.Json.Serialization.JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KnowFormerNames, KeepUnknown } },
    };

    private static void KnowFormerNames(JsonTypeInfo info)
    {
        foreach (var member in info.Properties.ToArray())
        {
            if (member.AttributeProvider?.GetCustomAttributes(typeof(FormerlyAttribute), false) is not [FormerlyAttribute formerly])
                continue;
            foreach (var name in formerly.Names)
            {
                var former = info.CreateJsonPropertyInfo(member.PropertyType, name);
                former.Set = member.Set;
                info.Properties.Add(former);
            }
        }
    }

    private static void KeepUnknown(JsonTypeInfo info)
    {
        if (info.Kind != JsonTypeInfoKind.Object || info.Type.IsValueType)
            return;
        var unknown = info.CreateJsonPropertyInfo(typeof(Dictionary<string, JsonElement>), "unknown");
        unknown.IsExtensionData = true;
        unknown.Get = owner => s_unknown.TryGetValue(owner, out var members) ? members : null;
        unknown.Set = (owner, members) => s_unknown.AddOrUpdate(owner, (Dictionary<string, JsonElement>)members!);
        info.Properties.Add(unknown);
    }

    /// <summary>A message that was kept as it went out; null if it is damaged, so that it costs nothing but itself.</summary>
    public static T? ReadMessage<T>(byte[] stored) where T : class
    {
        try
        {
            return Serializer.Parse<T>(stored);
        }
        catch (ProtocolException)
        {
            return null;
        }
    }

    /// <summary>All that aren't damaged.</summary>
    public static IEnumerable<T> ReadMessages<T>(IEnumerable<byte[]> stored) where T : class => stored.Select(ReadMessage<T>).OfType<T>();

    /// <summary>Null if nothing of it is left; the places of what was left out are added to the one list, what is for other games to the other.</summary>
    public static object? Read(JsonNode node, Type type, List<string> lost, List<Foreign> foreign) =>
        Mend(node, type, lost, foreign, []) ? node.Deserialize(type, Json) : null;

    /// <summary>Takes out what can't be read; false if that is the whole.</summary>
    /// <param name="way">The names that lead here; null within a list, where places change.</param>
    private static bool Mend(JsonNode? node, Type type, List<string> lost, List<Foreign> foreign, string[]? way)
    {
        var info = Json.GetTypeInfo(type);
        switch (node)
        {
            case JsonObject members when info.Kind == JsonTypeInfoKind.Object:
                foreach (var (name, value) in members.ToArray())
                {
                    if (info.Properties.FirstOrDefault(p => p.Name == name) is not { } member)
                        continue;
                    if (!(value == null ? member.IsSetNullable : Mend(value, member.PropertyType, lost, foreign, way == null ? null : [.. way, name])))
                        members.Remove(name);
                }
                break;
            case JsonObject entries when info.Kind == JsonTypeInfoKind.Dictionary:
                foreach (var (key, value) in entries.ToArray())
                {
                    var isKnown = Mend(value, info.ElementType!, lost, foreign, way == null ? null : [.. way, key]);
                    if (isKnown && CanRead(new JsonObject { [key] = value!.DeepClone() }, type))
                        continue;
                    entries.Remove(key);
                    if (isKnown && way != null)
                        foreign.Add(new Foreign(way, key, value!));
                }
                break;
            case JsonArray elements when info.Kind == JsonTypeInfoKind.Enumerable:
                for (var i = elements.Count - 1; i >= 0; i--)
                {
                    if (!Mend(elements[i], info.ElementType!, lost, foreign, null))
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
