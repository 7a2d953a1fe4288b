/*
 * Switches the menu entry between three looks: in a lobby, free to open one, or locked. OnCreate
 * reads the unlock level once, and Refresh then derives the whole look from that level and the
 * current lobby, on enabling and after each event it listens to. OnClick applies the same
 * condition as the icons.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The entry in the battle menu for custom battles.</summary>
public sealed class BattleMenuEntryCustom : Behaviour
{
    [Bound] private SceneObject m_playerCountGroup = null!;
    [Bound] private Label m_playerCount = null!;
    [Bound] private TextLocalizer m_lobbyHost = null!;
    [Bound] private SceneObject m_icon = null!;
    [Bound] private SceneObject m_lockIcon = null!;
    [Bound] private Label m_lockLevel = null!;
    [Bound] private TextLocalizer m_lockInfo = null!;
    private int? m_unlockLevel;

    /// <summary>
    /// A missing unlock level counts as unlocked.
    /// </summary>
    private bool IsUnlocked => m_unlockLevel is not { } level || Captain.Level >= level;

    protected override void OnCreate()
    {
        m_unlockLevel = StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.CUSTOM_BATTLE);
        m_lockLevel.Text = m_unlockLevel?.ToString(CultureInfo.InvariantCulture) ?? "";
        m_lockInfo.SetArguments(m_unlockLevel);
    }

    protected override void OnEnable()
    {
        this.Listen(LobbyController.OnChanged, Refresh);
        // Clearing the lobby does not raise OnChanged. These three events come after Lobby has
        // become null, so Refresh then sees no lobby.
        this.Listen(LobbyController.OnDisbanded, Refresh);
        this.Listen(LobbyController.OnSelfRemoved, Refresh);
        this.Listen(LobbyController.OnSelfLeft, Refresh);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        var lobby = LobbyController.Instance?.Lobby;
        m_playerCountGroup.Active = m_lobbyHost.Object.Active = lobby != null;
        m_playerCount.Text = $"{lobby?.players.Count}";
        m_lobbyHost.SetArguments(lobby?.creator.name);
        // A lobby overrides the lock: with unlock level 10 and a captain of level 7, the normal
        // icon still shows while the player is in a lobby.
        m_icon.Active = lobby != null || IsUnlocked;
        m_lockIcon.Active = m_lockInfo.Object.Active = !m_icon.Active;
    }

    public void OnClick()
    {
        if (!IsUnlocked && LobbyController.Instance?.Lobby == null)
        {
            FeatureLockedDialog.Create().PrepareCustomBattle().Show();
            return;
        }
        DialogManager.Instance?.PopAllDialogs();
        // The second argument records the battle menu as the origin, so that closing the lobby
        // opens that menu again.
        LobbyController.Instance?.ShowUI(true, true);
    }
}
