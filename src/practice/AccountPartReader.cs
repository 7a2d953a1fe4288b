using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>
/// Reads a part of the stored account from JSON. Damaged values are left out one by one, so that the rest loads. Members that only a newer
/// version of the game knows are kept and written back.
/// </summary>
internal static class AccountPartReader
{
    /// <summary>A dictionary entry whose key this version of the game doesn't know, such as a newer version's currency.</summary>
    /// <param name="Path">The member names that lead to the dictionary.</param>
    /// <param name="Name">The entry's key.</param>
    public sealed record UnknownEntry(string[] Path, string Name, JsonNode Value)
    {
        /// <summary>Puts the entry back into the part that is about to be saved.</summary>
        public void Restore(JsonNode? part)
        {
            foreach (var name in Path)
                part = (part as JsonObject)?[name];
            if (part is JsonObject entries)
                entries.TryAdd(Name, Value.DeepClone());
        }
    }

    /// <summary>The JSON members that this version of the game doesn't know, by the object that they were read with.</summary>
    private static readonly ConditionalWeakTable<object, Dictionary<string, JsonElement>> s_unknownMembers = [];

    /// <summary>The format of the stored account. Reading accepts numbers written as strings, and members under their former names.</summary>
    public static readonly JsonSerializerOptions JsonOptions = new()
    {
        IncludeFields = true,
        WriteIndented = true,
        NewLine = "\n",
        RespectNullableAnnotations = true,
        NumberHandling = System.Text.Json.Serialization.JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { AddFormerNames, KeepUnknownMembers } },
    };

    private static void AddFormerNames(JsonTypeInfo info)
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

    private static void KeepUnknownMembers(JsonTypeInfo info)
    {
        if (info.Kind != JsonTypeInfoKind.Object || info.Type.IsValueType)
            return;
        var unknown = info.CreateJsonPropertyInfo(typeof(Dictionary<string, JsonElement>), "unknown");
        unknown.IsExtensionData = true;
        unknown.Get = owner => s_unknownMembers.TryGetValue(owner, out var members) ? members : null;
        unknown.Set = (owner, members) => s_unknownMembers.AddOrUpdate(owner, (Dictionary<string, JsonElement>)members!);
        info.Properties.Add(unknown);
    }

    /// <summary>Parses a stored protocol message; null if it is damaged.</summary>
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

    /// <summary>Parses stored protocol messages and leaves out damaged ones.</summary>
    public static IEnumerable<T> ReadMessages<T>(IEnumerable<byte[]> stored) where T : class => stored.Select(ReadMessage<T>).OfType<T>();

    /// <summary>Reads an object; null if nothing of it can be read.</summary>
    /// <param name="node">The stored object; values that can't be read are removed from it.</param>
    /// <param name="damaged">Gets the paths of the damaged values.</param>
    /// <param name="unknown">Gets the dictionary entries that only another version of the game knows.</param>
    public static object? Read(JsonNode node, Type type, List<string> damaged, List<UnknownEntry> unknown) =>
        RemoveUnreadable(node, type, damaged, unknown, []) ? node.Deserialize(type, JsonOptions) : null;

    /// <summary>Removes all values within the node that can't be read; false if the node itself can't.</summary>
    /// <param name="path">The member names that lead to the node; null within a list, where indexes change.</param>
    private static bool RemoveUnreadable(JsonNode? node, Type type, List<string> damaged, List<UnknownEntry> unknown, string[]? path)
    {
        var info = JsonOptions.GetTypeInfo(type);
        switch (node)
        {
            case JsonObject members when info.Kind == JsonTypeInfoKind.Object:
                foreach (var (name, value) in members.ToArray())
                {
                    if (info.Properties.FirstOrDefault(p => p.Name == name) is not { } member)
                        continue;
                    if (!(value == null ? member.IsSetNullable : RemoveUnreadable(value, member.PropertyType, damaged, unknown, path == null ? null : [.. path, name])))
                        members.Remove(name);
                }
                break;
            case JsonObject entries when info.Kind == JsonTypeInfoKind.Dictionary:
                foreach (var (key, value) in entries.ToArray())
                {
                    var isKnown = RemoveUnreadable(value, info.ElementType!, damaged, unknown, path == null ? null : [.. path, key]);
                    if (isKnown && CanRead(new JsonObject { [key] = value!.DeepClone() }, type))
                        continue;
                    entries.Remove(key);
                    if (isKnown && path != null)
                        unknown.Add(new UnknownEntry(path, key, value!));
                }
                break;
            case JsonArray elements when info.Kind == JsonTypeInfoKind.Enumerable:
                for (var i = elements.Count - 1; i >= 0; i--)
                {
                    if (!RemoveUnreadable(elements[i], info.ElementType!, damaged, unknown, null))
                        elements.RemoveAt(i);
                }
                break;
        }
        if (node != null && CanRead(node, type))
            return true;
        damaged.Add(node?.GetPath() ?? $"an empty {type.Name}");
        return false;
    }

    private static bool CanRead(JsonNode node, Type type)
    {
        try
        {
            return node.Deserialize(type, JsonOptions) != null;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or FormatException)
        {
            return false;
        }
    }
}
