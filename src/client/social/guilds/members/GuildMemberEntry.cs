/*
 * Displays one entry of a guild list and passes clicks on it to the profile, the options dialog or
 * GroupController. Prepare stores the entry and guild, then sets every part of the row again,
 * because a recycling list reuses rows for different players. The entry's flags decide whether it
 * appears as a member or as an invitation or request, and the player's own rank decides which
 * buttons work. Between calls to Prepare, online and offline events update only the presence part,
 * through ShowOnlineStatus.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Client.Social.Guilds;

/// <summary>A row for a player in one of a guild's lists: a member, an invited player, or one who asks to join. A click opens the player's profile.</summary>
public sealed class GuildMemberEntry : Behaviour
{
    [Bound] private Label m_position = null!;
    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private Image m_role = null!;
    [Bound] private TextLocalizer m_roleText = null!;
    [Bound] private Label m_points = null!;
    [Bound] private OnlineIndicator m_onlineIndicator = null!;
    [Bound] private TextLocalizer m_whereabouts = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private ControlGroup m_optionsButton = null!;
    [Bound] private SceneObject m_memberGroup = null!;
    [Bound] private SceneObject m_letterGroup = null!;
    [Bound] private SceneObject m_acceptButton = null!;
    [Bound] private SceneObject m_rejectButton = null!;
    [Bound] private TextLocalizer m_letterText = null!;
    [Bound] private Label m_date = null!;
    /// <summary>
    /// The click handlers act on this entry, so they follow whichever player the row was last
    /// prepared for. The empty default keeps it from being null before that.
    /// </summary>
    private MemberInfo m_memberInfo = new();
    private ulong m_guild;

    protected override void OnEnable()
    {
        this.Listen(SocialController.OnGuildMemberOnline, (id, map) => ShowOnlineStatus(id, true, map));
        this.Listen(SocialController.OnGuildMemberOffline, id => ShowOnlineStatus(id, false, null));
    }

    /// <summary>
    /// The events concern any guild member, so each row picks out its own by id. Prepare calls this
    /// too and must have stored the new entry beforehand, or the check would drop the call and a
    /// reused row would keep the previous player's status.
    /// </summary>
    private void ShowOnlineStatus(uint id, bool isOnline, uint? map)
    {
        if (id != m_memberInfo.id)
            return;
        m_onlineIndicator.SetOnline(isOnline, map);
        // The map only matters while the player is online, so an offline player is shown as away
        // whatever map is passed.
        var inBattle = isOnline && PlayedMap.IsBattle(map);
        m_whereabouts.TextID = inBattle ? "MI_IN_BATTLE" : isOnline ? "MI_IN_HARBOUR" : "MI_AWAY";
        m_whereabouts.Text.Colour = Colour.Parse(inBattle ? "#FFBA30" : isOnline ? "#8CF2A4" : "#8FA6B5");
    }

    /// <param name="guild">The guild that the list is about.</param>
    /// <param name="showOptions">Whether the row has a button that opens the options for a member.</param>
    public void Prepare(ulong guild, int position, MemberInfo entry, bool showOptions)
    {
        (m_memberInfo, m_guild) = (entry, guild);
        var own = GroupController.Instance?.GuildInfo;
        var isSelf = entry.id == PlayedMap.PlayerID;
        // This is about the player looking at the list, not the entry. It holds only when the list
        // is of the player's own guild, since rank there gives no rights over another one.
        var isOfficer = own?.Group == guild && own.IsUserOfficerOrHigher(PlayedMap.PlayerID);
        var (isInvited, asksToJoin) = ((entry.flags & (int)Roles.MEMBER_INVITEE) != 0, (entry.flags & (int)Roles.MEMBER_JOIN_REQUEST) != 0);
        // Positions count from zero, so index 0 is shown as "1.".
        m_position.Text = string.Create(CultureInfo.InvariantCulture, $"{position + 1}.");
        m_playerLabel.Prepare(entry);
        // The first match wins: an entry with both the invitee and the join request flag is shown
        // as invited, and a leader who also has the officer flag as leader.
        var (icon, role) = isInvited ? ("envelope", "MI_INVITED") : asksToJoin ? ("hand", "MI_ASKS_TO_JOIN") : (entry.flags & (int)Roles.MEMBER_LEADER) != 0 ? ("crown", "MT_GUILD_LEADER")
            : (entry.flags & (int)Roles.MEMBER_OFFICER) != 0 ? ("star", "MT_GUILD_OFFICER") : ("anchor", "MT_GUILD_MEMBER");
        UIUtils.SetSprite(m_role, icon);
        m_roleText.TextID = role;
        var onlineEntry = SocialController.Instance?.GetOnlineStatus(entry.id);
        // The player's own entry always counts as online and gets no map, so it doesn't depend on
        // the controller's list. For others the map is passed only if the status specifies one.
        ShowOnlineStatus(entry.id, isSelf || onlineEntry != null, onlineEntry is { map_idSpecified: true } && !isSelf ? onlineEntry.map_id : null);
        // For other guilds it isn't known who is online.
        m_onlineIndicator.Object.Active = m_whereabouts.Text.Enabled = isSelf || onlineEntry != null || own?.IsMember(entry.id) == true;
        // The player's own infamy comes from Captain and counts as known even if the entry lacks a
        // value.
        m_points.Text = StringUtils.FormatInfamy(isSelf ? Captain.EffectiveInfamy : entry.infamy, isSelf || entry.infamySpecified);
        m_highlight.Active = isSelf;
        m_memberGroup.Active = !isInvited && !asksToJoin;
        m_letterGroup.Active = isInvited || asksToJoin;
        m_optionsButton.Object.Active = showOptions;
        // The button can be visible and still disabled: showOptions decides the first, rank and
        // guild the second. Members without rank can use it on their own row, where the dialog
        // offers leaving.
        UIUtils.SetInteractable(m_optionsButton, own?.Group == guild && (isSelf || isOfficer));
        m_acceptButton.Active = isOfficer && asksToJoin;
        // An officer can reject both kinds of entry but accept only a request, because an
        // invitation is for the invited player to answer.
        m_rejectButton.Active = isOfficer && (asksToJoin || isInvited);
        m_letterText.Object.Active = isInvited && entry.invite_sender_nameSpecified;
        m_letterText.SetTextAndArguments("MI_INVITED_BY", entry.invite_sender_name);
        // Without a timestamp the text is emptied, so that a reused row doesn't keep the date of
        // an earlier entry.
        m_date.Text = entry.timestampSpecified ? StringUtils.FormatDateTime(GameTime.ToLocal(DateUtil.UnixTimeToDateTime(entry.timestamp)).DateTime) : "";
    }

    public void Clicked() => People.Show(m_memberInfo.id, new ReportContext(ReportUser.Context.MEMBER_LIST, m_guild));

    public void OnMenuClick() => GuildMemberDialog.Create(m_memberInfo).Show();

    /// <summary>Accepts a request to join, by inviting the player.</summary>
    public void OnAcceptInviteClick() => GroupController.Invite(m_memberInfo.id);

    /// <summary>
    /// One button serves both kinds of entry. The invitee flag is tested first, as in Prepare, so
    /// the action agrees with the role shown when both flags are set.
    /// </summary>
    public void OnRejectInviteClick()
    {
        if ((m_memberInfo.flags & (int)Roles.MEMBER_INVITEE) != 0)
            GroupController.CancelInvitation(m_memberInfo.id);
        else
            GroupController.DenyRequest(m_memberInfo.id);
    }
}
