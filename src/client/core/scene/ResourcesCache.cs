using Zorth.Engine;

namespace Zorth;

/// <summary>Loads content by name and keeps it until <see cref="Clear"/>. A name that was not found is remembered too.</summary>
public static class ResourcesCache
{
    private static readonly Dictionary<string, object?> s_cache = [];

    public static T? Load<T>(string? name) where T : class
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (!s_cache.TryGetValue(name, out var asset))
            s_cache[name] = asset = Content.Load<T>(name);
        return asset as T;
    }

    public static void Clear() => s_cache.Clear();
}
