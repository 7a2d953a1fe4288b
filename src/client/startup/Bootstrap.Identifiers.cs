namespace Zorth.Client.Startup;

public sealed partial class Bootstrap
{
    private const string AccountKey = "SELECTED_ACCOUNT";
    private const string UnknownAccount = "<unknown>";

    private string? m_selectedAccount;

    /// <summary>The secret id by which the login service knows this installation's player; made on first use. Never log it.</summary>
    public static string GetZorthID() => GetOrMake("ZorthAccountID", "Zr");

    /// <summary>An id of this installation that may be logged; made on first use.</summary>
    public static string GetPublicInstallID() => GetOrMake("PublicInstallID", "Zi");

    private static string GetOrMake(string key, string start)
    {
        if (!ZorthPrefs.HasKey(key))
        {
            ZorthPrefs.SetString(key, start + Guid.NewGuid());
            ZorthPrefs.Save();
        }
        return ZorthPrefs.GetString(key)!;
    }

    /// <summary>The account that the player chose among several; null if there was no choice.</summary>
    public string? SelectedAccount
    {
        get
        {
            if (string.IsNullOrEmpty(m_selectedAccount) && ZorthPrefs.HasKey(AccountKey))
                m_selectedAccount = ZorthPrefs.GetString(AccountKey);
            return m_selectedAccount;
        }
        set
        {
            // An account without an id can't be chosen.
            if (value == UnknownAccount || value == m_selectedAccount)
                return;
            ZorthPrefs.SetString(AccountKey, value ?? "");
            ZorthPrefs.Save();
            m_selectedAccount = value;
        }
    }
}
