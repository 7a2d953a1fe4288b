namespace Zorth.Client.Startup;

/// <summary>One of the player's accounts, as the login service lists them.</summary>
public sealed class AccountEntry
{
    public string AccountID { get; set; } = "";

    /// <summary>May be empty: then the account is shown as a guest's.</summary>
    public string DisplayName { get; set; } = "";

    public int Level { get; set; }

    public uint? Badge { get; set; }
}
