using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Platform;

/// <summary>Loads pictures and other content by the short paths that screens and tables use.</summary>
public static class SceneAssets
{
    /// <summary>The content at a path; null if there is none of this type.</summary>
    public static T? Get<T>(string? path) where T : class
    {
        if (!string.IsNullOrEmpty(path))
            return Content.Load<T>(path);
        Log.Error("SceneAssets.Get() failed! Path: " + (path ?? "null"));
        return null;
    }

    /// <summary>As <see cref="Get{T}"/>, but returns a placeholder instead of null.</summary>
    public static T? GetOrDefault<T>(string? path) where T : class => Get<T>(path) ?? Content.Load<T>(AssetPaths.NotFound);
}
