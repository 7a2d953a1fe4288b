/*
 * Wraps a JSON node so that a missing key yields the caller's fallback. Parse makes the root, Get
 * goes down one key at a time, and the conversions read the value at the end; the implicit ones
 * let a plain string or bool serve as fallback.
 */
using System.Text.Json.Nodes;

namespace Orvex;

/// <summary>Reads values from the remote configuration.</summary>
public sealed class Json
{
    private readonly JsonNode? m_node;

    private Json(JsonNode? node) => m_node = node;

    /// <summary>Reads a JSON text; an invalid one becomes an empty object.</summary>
    public static Json Parse(string text)
    {
        try
        {
            return new Json(JsonNode.Parse(text));
        }
        catch (System.Text.Json.JsonException)
        {
            Zorth.Engine.Log.Warning("The remote configuration is no JSON; defaults are used");
            return new Json(new JsonObject());
        }
    }

    /// <summary>
    /// A key whose value is JSON null counts as missing, as does any key when this node is no
    /// object.
    /// </summary>
    public Json Get(string key, Json fallback) =>
        m_node is JsonObject o && o.TryGetPropertyValue(key, out var value) && value != null ? new Json(value) : fallback;

    /// <summary>
    /// Only true and the exact text "true" count; "True", 1, an object or a null node give false.
    /// </summary>
    public bool AsBool() => m_node is JsonValue value && (value.TryGetValue<bool>(out var flag) ? flag : value.TryGetValue<string>(out var text) && text == "true");

    public static implicit operator Json(string text) => new(JsonValue.Create(text));

    public static implicit operator Json(bool value) => new(JsonValue.Create(value));

    /// <summary>
    /// A text comes back without its quotes, any other node as its JSON, and a null node as null.
    /// </summary>
    public static explicit operator string?(Json json) => json.m_node is JsonValue value && value.TryGetValue<string>(out var text) ? text : json.m_node?.ToJsonString();
}
