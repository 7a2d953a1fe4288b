/*
 * Keeps the page in step with GroupController.GuildInfo. Prepare rebuilds the header, the
 * officers' buttons and the sorted member list when the page opens and when the guild changes.
 * Changes of who is online, or of which news has been seen, are cheaper: they update just the one
 * number concerned, from the list or the guild already held.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>The page with the player's own guild and its members.</summary>
public sealed class GuildInfoView : ViewGuildTab
{
    /// <summary>
    /// Space between the officers' buttons and the header, used only while the buttons are shown.
    /// </summary>
    private const float Gap = 20;

    [Bound] private GuildHeader m_header = null!;
    [Bound] private TextLocalizer m_memberCount = null!;
    [Bound] private TextLocalizer m_onlineCount = null!;

    /// <summary>The buttons for officers.</summary>
    [Bound] private SceneObject m_controls = null!;
    [Bound] private CountBubble m_invitesNotification = null!;
    [Bound] private RecyclingScroll m_membersScroll = null!;
    [Bound] private PinnedRow m_ownEntry = null!;
    private List<MemberInfo> m_guildMembers = [];

    protected override void OnCreate() => m_membersScroll.OnPopulate += (row, index) =>
        row.Require<GuildMemberEntry>().Prepare(GroupController.Instance!.GuildInfo!.Group, index, m_guildMembers[index], true);

    protected override void OnEnable()
    {
        base.OnEnable();
        // Updates pass false for fromTop, unlike the opening of the page, so that a change in the
        // guild doesn't ask the list to start from the top while the player reads it.
        this.Listen(GroupController.OnGroupJoined, _ => Prepare(false));
        this.Listen(GroupController.OnGroupChanged, _ => Prepare(false));
        this.Listen(SocialController.OnGuildMemberOnline, (_, _) => UpdateOnlineCount());
        this.Listen(SocialController.OnGuildMemberOffline, _ => UpdateOnlineCount());
        this.Listen(GuildUI.OnNewsSeen, ShowRequestCount);
        Prepare(true);
    }

    /// <summary>
    /// The bubble counts requests to join only while GuildUI has a notification to show. Otherwise
    /// it gets 0.
    /// </summary>
    private void ShowRequestCount() => m_invitesNotification.Count = GuildUI.ShowGuildNotification() ? GroupController.Instance!.GuildInfo!.join_requests.Count : 0;

    private void Prepare(bool fromTop)
    {
        if (GroupController.Instance?.GuildInfo is not { } guild)
            return;
        m_header.Prepare(guild);
        m_memberCount.SetArguments(guild.members.Count, guild.capacity);
        // Set before the header's lower edge is worked out from it. With buttons 100 high the edge
        // is at 120, and without them at 0.
        m_controls.Active = guild.IsUserOfficerOrHigher(PlayedMap.PlayerID);
        // Without the buttons there is more space for the guild's picture.
        m_header.Object.Rect.OffsetMin = m_header.Object.Rect.OffsetMin with { Y = m_controls.Active ? m_controls.Rect.Height + Gap : 0 };
        ShowRequestCount();
        // The list is replaced before the scroll is prepared, because OnPopulate looks up its rows
        // in it by index.
        m_guildMembers = guild.ByInfamy();
        m_membersScroll.Prepare(m_guildMembers.Count, fromTop);
        m_membersScroll.ForceUpdate(true);
        m_ownEntry.Index = m_guildMembers.FindIndex(member => member.id == PlayedMap.PlayerID);
        if (m_ownEntry.Index >= 0)
            m_ownEntry.Row<GuildMemberEntry>().Prepare(guild.Group, m_ownEntry.Index, m_guildMembers[m_ownEntry.Index], true);
        UpdateOnlineCount();
    }

    /// <summary>
    /// The player counts as online without a lookup. If 4 of the other 29 members have a status,
    /// the text gets 5 and 30. Without a SocialController only the player is counted.
    /// </summary>
    public void UpdateOnlineCount() =>
        m_onlineCount.SetArguments(m_guildMembers.Count(member => member.id == PlayedMap.PlayerID || SocialController.Instance?.GetOnlineStatus(member.id) != null), m_guildMembers.Count);

    public void ShowRequests() => GuildInvitationsDialog.Create().Show();

    public void ShowOptions() => GuildOptionsDialog.Create().Show();
}
