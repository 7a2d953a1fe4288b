using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>The store's page, for new versions and ratings. Not every server has one: buttons that open it check <see cref="Exists"/> first.</summary>
public static class StorePage
{
    private static string? Address => StaticData.GetConfigStringOrDefault("STORE_URL", null);

    public static bool Exists => !string.IsNullOrEmpty(Address);

    public static void Open() => Device.OpenLink(Address);
}
