/*
 * Shows a group's chat and, for the guild, keeps the head count and the fleet buttons in step with
 * the guild's data. OnEnable subscribes to group and presence events and draws everything once;
 * after that each event recomputes its part from GroupController.GuildInfo, so no copy of the
 * guild is held here. The optional controls decide what the window does: the update methods return
 * early where theirs are missing.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>The guild's chat, with the number of members online and a button to look for a fleet. The premium channel uses this class too, without those.</summary>
public sealed class GuildChatWindow : ChatWindow
{
    /// <summary>
    /// Null in the premium channel. OnEnable and UpdateOnlineCount use this to tell the two kinds
    /// of window apart, so it must stay unbound there.
    /// </summary>
    [Bound] private SceneObject? m_onlineCountGroup;
    [Bound] private TextLocalizer? m_onlineCount;
    [Bound] private Label? m_guildName;
    [Bound] private ControlGroup? m_lookForFleetGroup;
    [Bound] private SceneObject? m_lookForFleetButton;
    [Bound] private SceneObject? m_cancelLookForFleetButton;
    [Bound] private SceneObject? m_guildHall;

    protected override bool CountsOldMessages => false;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(GroupController.OnGroupJoined, OnGroupChanged);
        this.Listen(GroupController.OnGroupLeft, OnGroupChanged);
        this.Listen(GroupController.OnGroupChanged, OnGroupChanged);
        this.Listen(SocialController.OnGuildMemberOnline, (_, _) => UpdateOnlineCount());
        this.Listen(SocialController.OnGuildMemberOffline, _ => UpdateOnlineCount());
        m_guildHall?.Active = Doors.Exists("guild");
        UpdateOnlineCount();
        UpdateLookingForFleet();
        if (m_onlineCountGroup != null)
            ChatController.Instance?.GuildTabSelected();
    }

    private void OnGroupChanged(GroupInfo group)
    {
        UpdateOnlineCount();
        UpdateLookingForFleet();
    }

    public void UpdateOnlineCount()
    {
        if (m_onlineCountGroup == null)
            return;
        var guild = GroupController.Instance?.GuildInfo;
        m_onlineCountGroup.Active = guild != null;
        m_guildName?.SetText(() => guild?.properties.name ?? Localization.Instance.Get("MT_CHAT_GUILD"));
        if (guild == null)
            return;
        // The player is counted by id, whatever IsOnline says. With 12 members, of whom the player
        // and 3 others are online, the arguments are 4 and 12.
        m_onlineCount?.SetArguments(guild.members.Count(member => member.id == PlayedMap.PlayerID || SocialController.Instance?.IsOnline(member.id) == true), guild.members.Count);
    }

    /// <summary>Shows the button that looks for a fleet, or the one that cancels this.</summary>
    public void UpdateLookingForFleet()
    {
        if (m_lookForFleetButton == null || m_cancelLookForFleetButton == null || m_lookForFleetGroup == null)
            return;
        var guild = GroupController.Instance?.GuildInfo;
        // A proposal sent by the player means that the search is on. Without a guild this is false
        // and both buttons are hidden; with one, exactly one of them shows.
        var isCalling = guild?.fleet_proposals.Exists(proposal => proposal.sender == PlayedMap.PlayerID) == true;
        m_lookForFleetButton.Active = guild != null && !isCalling;
        m_cancelLookForFleetButton.Active = isCalling;
        UIUtils.SetInteractable(m_lookForFleetGroup, FleetController.Instance?.FleetPeer == null);
    }

    /// <summary>
    /// Doesn't switch the buttons itself. UpdateLookingForFleet does so from the guild's proposals,
    /// for instance on the next group event.
    /// </summary>
    public void LookForFleet() => GroupController.LookForFleet();

    public void CancelLookForFleet() => GroupController.StopLookingForFleet();

    public void ShowGuildView()
    {
        // The level is checked first, so a player below it gets the explanation even if there is
        // no guild door. With the level but no door, nothing happens.
        if (!StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)Captain.Level))
            FeatureLockedDialog.Create().PrepareGuilds().Show();
        else if (Doors.Exists("guild"))
            Doors.Open("guild");
    }

    public void ClearHistory() => ClearMessages();
}
