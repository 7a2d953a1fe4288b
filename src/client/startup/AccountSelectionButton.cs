using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>A button that logs in with one of the player's accounts.</summary>
public sealed class AccountSelectionButton : Behaviour
{
    [Bound] private Label m_playerName = null!;
    [Bound] private Label m_captainLevel = null!;
    private SceneObject? m_menu;
    private string m_accountID = "";

    /// <param name="menu">The object of the whole list, which the choice destroys.</param>
    public void Prepare(AccountEntry account, SceneObject menu)
    {
        (m_accountID, m_menu) = (account.AccountID, menu);
        m_playerName.Text = string.IsNullOrEmpty(account.DisplayName) ? "Guest" : account.DisplayName;
        m_captainLevel.Text = account.Level.ToString(CultureInfo.InvariantCulture);
    }

    public void SelectAccountToSync()
    {
        Bootstrap.LogBootstrapStep("account_sync");
        if (Bootstrap.Instance is { } bootstrap)
            bootstrap.SelectedAccount = m_accountID;
        m_menu?.Destroy();
        AppController.Instance?.Reboot();
    }
}
