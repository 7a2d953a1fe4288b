using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Platform;

/// <summary>Pictures and other things by the short paths that screens and tables use.</summary>
public static class SceneAssets
{
    /// <summary>The thing at the path, or null if there is none of this type.</summary>
    public static T? Get<T>(string? path) where T : class
    {
        if (!string.IsNullOrEmpty(path))
            return Content.Load<T>(path);
        Log.Error("SceneAssets.Get() failed! Path: " + (path ?? "null"));
        return null;
    }

    /// <summary>As <see cref="Get{T}"/>, but a thing that shows that something is missing instead of nothing.</summary>
    public static T? GetOrDefault<T>(string? path) where T : class => Get<T>(path) ?? Content.Load<T>(AssetPaths.NotFound);
}
