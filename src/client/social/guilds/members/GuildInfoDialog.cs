/*
 * Shows a guild either from a GroupInfo at hand or by its address, in which case Request shows the
 * loading sign until the reply comes. Prepare fills the header, the member list and the player's
 * own row, and ShowButtons picks the one button that fits the player's relation to the guild.
 * m_address says which guild is wanted, and messages about others don't replace the content.
 * Joining only sends a message: the outcome comes back through the events and messages that
 * OnEnable listens to.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows any guild and its members, with a button to join it, to ask for that, to accept an invitation, or to open the player's own guild.</summary>
public sealed class GuildInfoDialog : Dialog
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_loading = null!;
    [Bound] private GuildHeader m_header = null!;
    [Bound] private TextLocalizer m_members = null!;
    [Bound] private SceneObject m_joinButton = null!;
    [Bound] private SceneObject m_sendRequestButton = null!;
    [Bound] private SceneObject m_goToGuildButton = null!;
    [Bound] private SceneObject m_acceptInviteButton = null!;
    [Bound] private SceneObject m_requestSentText = null!;
    [Bound] private RecyclingScroll m_membersScroll = null!;
    [Bound] private PinnedRow m_ownEntry = null!;
    private ulong m_address;
    /// <summary>
    /// Null from Request until the reply comes. ShowButtons and TryJoin do nothing for the guild as
    /// long as it is.
    /// </summary>
    private GroupInfo? m_guild;
    private List<MemberInfo> m_guildMembers = [];
    /// <summary>
    /// True while an attempt made with JoinGuild waits for its outcome. It tells a real join from
    /// other reasons for OnGroupJoined.
    /// </summary>
    private bool m_isJoining;

    public static GuildInfoDialog Create(GroupInfo guildInfo)
    {
        var dialog = GetInstance<GuildInfoDialog>(DialogAssets.Require(nameof(GuildInfoDialog)));
        dialog.m_isJoining = false;
        dialog.Prepare(guildInfo);
        return dialog;
    }

    public static GuildInfoDialog Create(ulong guildid)
    {
        // The player's own guild is known already, so it is shown at once without a request.
        if (GroupController.Instance?.GuildInfo is { } own && own.Group == guildid)
            return Create(own);
        var dialog = GetInstance<GuildInfoDialog>(DialogAssets.Require(nameof(GuildInfoDialog)));
        dialog.Request(guildid);
        return dialog;
    }

    [Door("guild-info")]
    private static void Open(GroupAddress guild) => Create(guild.Repr).Show();

    /// <summary>
    /// Clears what an earlier guild left in the dialog. The address is set before the request is
    /// sent, because the reply is accepted only if it matches.
    /// </summary>
    private void Request(ulong guild)
    {
        (m_address, m_guild, m_guildMembers, m_isJoining) = (guild, null, [], false);
        m_content.Active = false;
        m_loading.Active = true;
        GroupController.RequestInfo(guild);
    }

    /// <summary>
    /// The index counts into m_guildMembers, so Prepare replaces that list before it prepares the
    /// scroll.
    /// </summary>
    protected override void OnCreate() => m_membersScroll.OnPopulate += (row, index) => row.Require<GuildMemberEntry>().Prepare(m_address, index, m_guildMembers[index], false);

    protected override void OnEnable()
    {
        // Ignores the reply to an earlier request.
        this.Listen<GroupInfo>(info =>
        {
            if (info.Group == m_address)
                Prepare(info);
        });
        this.Listen(GroupController.OnGroupChanged, Refresh);
        this.Listen(GroupController.OnGroupJoined, info =>
        {
            // This event is also raised when the server sends the player's own guild again.
            var hasJoined = m_isJoining && info.Group == m_address;
            // Cleared whichever guild the event is about, but only after hasJoined has been worked
            // out from it.
            m_isJoining = false;
            if (hasJoined)
                ShowGuildView();
            else
                Refresh(info);
        });
        // A refused attempt is over. If the flag stayed set, a later OnGroupJoined for this guild
        // would open the guild's page unasked.
        this.Listen<GroupError>(_ => m_isJoining = false);
        this.Listen<GuildJoinThrottled>(_ => m_isJoining = false);
        this.Listen(GroupController.OnGroupLeft, _ => ShowButtons());
        this.Listen(GroupController.OnRequestsChanged, ShowButtons);
        // Closes the dialog only while it still waits for a guild. One that is already shown
        // stays.
        this.Listen(GroupController.OnGroupMissing, () =>
        {
            if (m_guild == null)
                Close();
        });
        // Fills the dialog again from the guild it holds, as events may have changed which button
        // is right while it was off.
        if (m_guild != null)
            Prepare(m_guild);
    }

    /// <summary>
    /// News of the player's guild matters even if another one is shown here, since being in a guild
    /// changes which buttons are offered.
    /// </summary>
    private void Refresh(GroupInfo info)
    {
        if (info.Group == m_address)
            Prepare(info);
        else
            ShowButtons();
    }

    private void Prepare(GroupInfo guild)
    {
        (m_guild, m_address) = (guild, guild.Group);
        m_loading.Active = false;
        m_content.Active = true;
        m_header.Prepare(guild);
        m_members.SetArguments(guild.members.Count, guild.capacity);
        m_guildMembers = guild.ByInfamy();
        m_membersScroll.Prepare(m_guildMembers.Count);
        m_membersScroll.ForceUpdate(true);
        // The index is -1 if the player isn't a member, and then there is no row to fill.
        m_ownEntry.Index = m_guildMembers.FindIndex(member => member.id == PlayedMap.PlayerID);
        if (m_ownEntry.Index >= 0)
            m_ownEntry.Row<GuildMemberEntry>().Prepare(guild.Group, m_ownEntry.Index, m_guildMembers[m_ownEntry.Index], false);
        ShowButtons();
    }

    private void ShowButtons()
    {
        if (m_guild is not { } guild || GroupController.Instance is not { } controller)
            return;
        var flags = guild.properties.flags;
        // The first match wins. A member of this guild can go to it, and a member of another gets
        // no button. Otherwise an invitation comes before the guild's flags: with GROUP_BYREQUEST
        // the player can ask, or sees that this was done; with no flags the guild is open; with
        // other flags alone nothing is offered.
        var shown = controller.GuildInfo is { } own ? own.Group == guild.Group ? m_goToGuildButton : null
            : controller.HasPendingInvite(guild.Group) ? m_acceptInviteButton
            : (flags & (int)Flags.GROUP_BYREQUEST) != 0 ? controller.HasSentInvite(guild.Group) ? m_requestSentText : m_sendRequestButton
            : flags == 0 ? m_joinButton : null;
        // If shown is null, this hides them all.
        foreach (var button in (SceneObject[])[m_joinButton, m_sendRequestButton, m_goToGuildButton, m_requestSentText, m_acceptInviteButton])
            button.Active = button == shown;
    }

    /// <summary>Asks the server to join the guild. If that can't succeed, tells the player why and returns false.</summary>
    private bool TryJoin()
    {
        if (!StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareGuilds().Show();
            return false;
        }
        if (m_guild is not { } guild)
            return false;
        // The limit itself is enough: with a minimum of 1000, a player with 999 is turned away and
        // one with 1000 isn't.
        if (GuildRules.HasInfamyLimit && Captain.EffectiveInfamy < guild.properties.minimum_infamy)
        {
            var dialog = ConfirmationDialog.Create();
            dialog.SetTitle("MT_CANNOT_JOIN");
            dialog.SetText("GUILD_JOIN_LOW_INFAMY", guild.properties.minimum_infamy);
            dialog.ShowButton(false);
            dialog.Show();
            return false;
        }
        // Returning true means only that the message was sent, not that the player is in the
        // guild.
        GroupController.Join(guild.Group);
        return true;
    }

    public void JoinGuild() => m_isJoining = TryJoin();

    /// <summary>
    /// Shares the checks and the message with JoinGuild but doesn't set m_isJoining. If the request
    /// is accepted while the dialog is open, the dialog is refreshed and the player isn't taken to
    /// the guild's page.
    /// </summary>
    public void SendJoinRequest()
    {
        if (!TryJoin())
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_REQUEST_SENT");
        dialog.SetText("GUILD_JOIN_REQUEST_SENT");
        dialog.ShowButton(false);
        dialog.SetButtonText("MB_DONE");
        dialog.Show();
    }

    public void ShowGuildView() => GuildUI.ShowGuildInfoView();
}
