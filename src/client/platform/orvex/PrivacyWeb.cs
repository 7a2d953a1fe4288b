using Zorth.Engine;

namespace Orvex;

/// <summary>The maker's privacy page, opened in the browser.</summary>
public static class PrivacyWeb
{
    /// <summary>The page's address; empty if the server has none.</summary>
    public static string Address { get; set; } = "";

    public static bool IsAvailable => Address.Length > 0;

    public static void Open(Session? session, string locale, IReadOnlyDictionary<string, string>? arguments = null)
    {
        if (!IsAvailable)
        {
            Log.Info("This environment has no privacy page");
            return;
        }
        var query = string.Join('&', new Dictionary<string, string>(arguments ?? new Dictionary<string, string>()) { ["locale"] = locale }
            .Select(a => $"{Uri.EscapeDataString(a.Key)}={Uri.EscapeDataString(a.Value)}"));
        Device.OpenLink(Address + (Address.Contains('?') ? "&" : "?") + query);
    }
}
