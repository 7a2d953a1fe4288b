/*
 * Merges the guild's invitations and join requests into one list and shows it through a recycling
 * scroll. OnCreate attaches the row callback, while Prepare rebuilds the list on enabling and
 * whenever a group changes or is joined. The callback reads from that same list by index, so the
 * list and the scroll's count have to change together. Each refresh also counts the newest join
 * request as seen, which can clear the guild's badge.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lists the players whom the guild has invited, and those who have asked to join, the newest first.</summary>
public sealed class GuildInvitationsDialog : MembersDialog
{
    [Bound] private RecyclingScroll m_invitationsScroll = null!;
    [Bound] private Label m_memberCount = null!;
    [Bound] private Image m_guildTypeImage = null!;
    [Bound] private TextLocalizer m_guildTypeText = null!;
    [Bound] private SceneObject m_none = null!;
    private List<MemberInfo> m_invitations = [];

    public static GuildInvitationsDialog Create() => GetInstance<GuildInvitationsDialog>(DialogAssets.Require(nameof(GuildInvitationsDialog)));

    protected override void OnCreate()
    {
        base.OnCreate();
        // Rows are filled from whatever m_invitations holds at that moment, so Prepare assigns the
        // list before it tells the scroll the count.
        m_invitationsScroll.OnPopulate += (row, index) => row.Require<GuildMemberEntry>().Prepare(GroupController.Instance?.GuildInfo?.Group ?? 0, index, m_invitations[index], false);
    }

    protected override void OnEnable()
    {
        this.Listen(GroupController.OnGroupChanged, _ => Prepare());
        this.Listen(GroupController.OnGroupJoined, _ => Prepare());
        Prepare();
    }

    private void Prepare()
    {
        if (GroupController.Instance?.GuildInfo is not { } guild)
            return;
        // The rows need these flags to tell the two apart.
        guild.invites.ForEach(member => member.flags |= (int)Roles.MEMBER_INVITEE);
        guild.join_requests.ForEach(member => member.flags |= (int)Roles.MEMBER_JOIN_REQUEST);
        // Builds a new list, leaving the guild's own two untouched. Invitations at 30 and 10 with
        // a request at 20 come out as 30, 20, 10. The sort is stable, so on equal timestamps
        // invitations stay ahead of requests.
        m_invitations = [.. guild.invites.Concat(guild.join_requests).OrderByDescending(member => member.timestamp)];
        m_invitationsScroll.Prepare(m_invitations.Count);
        m_invitationsScroll.ForceUpdate(true);
        m_none.Active = m_invitations.Count == 0;
        m_memberCount.Text = string.Create(CultureInfo.InvariantCulture, $"{guild.members.Count} / {guild.capacity}");
        GuildLook.ShowKind(guild.properties.flags, m_guildTypeImage, m_guildTypeText);
        GuildUI.ClearGuildNotification();
    }
}
