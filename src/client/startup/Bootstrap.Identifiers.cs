namespace Zorth.Client.Startup;

public sealed partial class Bootstrap
{
    private const string AccountKey = "SELECTED_ACCOUNT";
    private const string UnknownAccount = "<unknown>";

    private string? m_selectedAccount;

    /// <summary>Identifies this installation's player; made on first use. Never logged.</summary>
    public static string GetZorthID() => GetOrMake("ZorthAccountID", "Zr");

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

    /// <summary>The account that the player chose among several; null for no choice.</summary>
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
            // The stand-in for an account without an id is nobody's choice.
            if (value == UnknownAccount || value == m_selectedAccount)
                return;
            ZorthPrefs.SetString(AccountKey, value ?? "");
            ZorthPrefs.Save();
            m_selectedAccount = value;
        }
    }
}
