using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>Where new versions and ratings go. Not every server has such a page: then nothing may lead there.</summary>
public static class StorePage
{
    private static string? Address => StaticData.GetConfigStringOrDefault("STORE_URL", null);

    public static bool Exists => !string.IsNullOrEmpty(Address);

    public static void Open() => Device.OpenLink(Address);
}
