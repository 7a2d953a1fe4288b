/*
 * Shows one player's profile, which arrives as a message some time after it is requested. Prepare
 * stores the id, hides what depends on the profile and sends the request; OnPlayerProfile2 then
 * keeps the reply and fills the dialog from it. Later events, such as a block or a change of lobby
 * guests, draw again from the kept reply instead of asking for a new one. The buttons pass the
 * stored id to the social, group and lobby code, and the handlers for that code's events bring the
 * buttons up to date.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Client.Social.Profiles;

/// <summary>A player's profile: name, ships and statistics, and buttons for all that can be done with the player.</summary>
public sealed class PlayerInfoDialog : Dialog
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_loading = null!;
    [Bound] private SceneObject m_seasonGroup = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_tag = null!;
    [Bound] private Label m_guild = null!;
    [Bound] private SceneObject m_guildGroup = null!;
    [Bound] private Label m_captainLevel = null!;
    [Bound] private Label m_battles = null!;
    [Bound] private Label m_wins = null!;
    [Bound] private Label m_kills = null!;
    [Bound] private Label m_killsPerBattle = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Label m_seasonalInfamy = null!;
    [Bound] private Image m_flag = null!;
    [Bound] private LeagueIcon m_league = null!;
    [Bound] private CaptainIcon m_captainIcon = null!;
    [Bound] private PlayerInfoDialogShipList m_shipList = null!;
    [Bound] private SceneObject m_guildInvite = null!;
    [Bound] private SceneObject m_guildInvited = null!;
    [Bound] private SceneObject m_lobbyInvite = null!;
    [Bound] private SceneObject m_lobbyKick = null!;
    [Bound] private SceneObject m_addFriend = null!;
    [Bound] private SceneObject m_removeFriend = null!;
    [Bound] private SceneObject m_cancelFriend = null!;
    [Bound] private SceneObject m_block = null!;
    [Bound] private SceneObject m_unblock = null!;
    [Bound] private SceneObject m_changeName = null!;
    [Bound] private SceneObject m_tabs = null!;
    [Bound] private SceneObject m_titleBar = null!;
    [Bound] private SceneObject m_reportTabButton = null!;
    [Bound] private SceneObject m_blocksTabButton = null!;
    [Bound] private List<DialogTab> m_pages = [];
    [Bound] private PlayerInfoDialogReportTab m_reportTab = null!;
    [Bound] private CaptainCompany m_company = null!;
    [Bound] private SceneObject m_adminTabButton = null!;
    [Bound] private PlayerInfoDialogAdminTab m_adminTab = null!;
    /// <summary>
    /// Set by Prepare before anything is requested. Replies about another id are dropped.
    /// </summary>
    private uint m_userIDQueried;
    private ReportContext? m_context;
    private bool m_allowAddFriend;
    /// <summary>
    /// Null until the profile has come. Handlers test it to tell whether there is anything to draw
    /// again.
    /// </summary>
    private PlayerProfile2? m_msg;

    /// <summary>
    /// These stay hidden while loading, so that no button from the last player can be clicked for
    /// the next one. A new button that depends on the profile belongs here too.
    /// </summary>
    private SceneObject[] Buttons => [m_guildInvite, m_guildInvited, m_lobbyInvite, m_lobbyKick, m_addFriend, m_removeFriend, m_cancelFriend, m_block, m_unblock, m_changeName];

    private bool IsOwn => m_userIDQueried == PlayedMap.PlayerID;

    /// <param name="context">Where the local player has met them, for a report.</param>
    public static PlayerInfoDialog Create(uint id, bool allowAddFriend = true, ReportContext? context = null)
    {
        if (context == null)
            Log.Info("Player Info Dialog created with null report context");
        var dialog = GetInstance<PlayerInfoDialog>(DialogAssets.Require(nameof(PlayerInfoDialog)));
        dialog.Prepare(id, allowAddFriend, context);
        return dialog;
    }

    /// <summary>
    /// People.Show comes in through this door, so the parameter must keep the shape of the tuple
    /// passed there.
    /// </summary>
    [Door("player")]
    private static void Open((uint Id, ReportContext? Met) who) => Create(who.Id, true, who.Met).Show();

    protected override void OnCreate()
    {
        this.Listen<PlayerProfile2>(OnPlayerProfile2);
        this.Listen<PlayerProfileGetFailed>(OnPlayerProfileGetFailed);
        this.Listen<UpdateFriends>(OnUpdateFriends);
        this.Listen<GameBans>(OnGameBans);
        this.Listen(SocialController.OnPlayerBlocked, friend => BlockChanged(friend, true));
        this.Listen(SocialController.OnPlayerUnblocked, friend => BlockChanged(friend, false));
        this.Listen(LobbyInvites.OnGuestsChanged, () =>
        {
            // Not if the scene is just being destroyed.
            if (m_msg != null && IsOn)
                OnPlayerProfile2(m_msg);
        });
        // This may run before the profile is there; ShowGuildInvitation then hides both of its
        // buttons.
        this.Listen(GroupController.OnGroupChanged, _ => ShowGuildInvitation());
        this.Listen(PlayerName.NameChanged, () =>
        {
            // An empty name is skipped, which leaves the shown one in place.
            if (IsOwn && PlayerName.Name.Length > 0)
                m_name.Text = PlayerName.Name;
        });
    }

    /// <summary>
    /// Puts the dialog into its loading state for a player. The fields are set first, because IsOwn
    /// compares the new id when the tabs are chosen below.
    /// </summary>
    public void Prepare(uint id, bool allowAddFriend, ReportContext? context)
    {
        (m_msg, m_userIDQueried, m_context, m_allowAddFriend) = (null, id, context, allowAddFriend);
        m_content.Active = false;
        foreach (var button in Buttons)
            button.Active = false;
        m_company.Prepare(null);
        m_loading.Active = true;
        // The first page in the list is the one that opens.
        foreach (var page in m_pages)
            page.Object.Active = page == m_pages[0];
        var mayAct = !PlayedMap.PlayerIsObserver;
        m_reportTabButton.Active = mayAct && !IsOwn && StaticData.GetConfigBoolOrDefault("REPORT_PLAYER_ENABLED", false);
        m_blocksTabButton.Active = mayAct && IsOwn;
        // Either privilege opens the admin tab, but the bans are requested only with
        // GAME_MODERATOR.
        var isModerator = Account.Current.HasPrivilege(Data.Privilege.Flags.CHAT_MODERATOR) || Account.Current.HasPrivilege(Data.Privilege.Flags.GAME_MODERATOR);
        m_adminTabButton.Active = mayAct && !IsOwn && isModerator && PlayedMap.IsHub;
        // Null means that no bans have been received for this player, which lets OnPlayerProfile2
        // request them.
        m_adminTab.GameBans = null;
        // The title bar takes the place of the tabs when no tab button is left.
        m_tabs.Active = m_reportTabButton.Active || m_blocksTabButton.Active || m_adminTabButton.Active;
        m_titleBar.Active = !m_tabs.Active;
        SocialController.RequestProfile(id);
    }

    private void OnPlayerProfileGetFailed(PlayerProfileGetFailed msg)
    {
        // A failure counts only while nothing is shown. It ends the loading sign and leaves the
        // content hidden.
        if (msg.user_id == m_userIDQueried && m_msg == null)
            m_loading.Active = false;
    }

    private static string Number(uint value) => StringUtils.ToStringWithThousandSeparators(value);

    /// <summary>
    /// Also called with the kept message to refresh the dialog, so each step must give the right
    /// result when it is repeated.
    /// </summary>
    private void OnPlayerProfile2(PlayerProfile2 msg)
    {
        // If player 5 was requested and then player 8, a late reply about 5 ends here.
        if (msg.user_id != m_userIDQueried)
            return;
        m_msg = msg;
        m_content.Active = true;
        m_loading.Active = false;
        var mayAct = !PlayedMap.PlayerIsObserver;
        m_changeName.Active = IsOwn && mayAct;
        m_block.Active = !IsOwn && mayAct && !msg.is_blocked;
        m_unblock.Active = !IsOwn && mayAct && msg.is_blocked;

        // The own name is read locally, as it may have changed since the server sent the profile.
        m_name.Text = IsOwn ? PlayerName.Name : msg.name;
        m_tag.Text = "#" + msg.tag;
        m_captainLevel.Text = msg.captain_level.ToString(CultureInfo.InvariantCulture);
        m_battles.Text = Number(msg.battle_count);
        m_wins.Text = Number(msg.win_count);
        m_kills.Text = Number(msg.kills);
        // The cast avoids whole-number division: 7 kills in 4 battles give 1.75 and not 1. With no
        // battles there is no ratio to show.
        m_killsPerBattle.SetText(() =>
            msg.battle_count == 0 ? Localization.Instance.Get("MI_NOT_AVAILABLE_SHORT") : (msg.kills / (float)msg.battle_count).ToString("0.00", StringUtils.Culture));
        m_infamy.Text = msg.infamySpecified ? Number(msg.infamy) : StringUtils.FormatInfamy(null);
        m_flag.Sprite = Flags.Load(msg.country, true);
        m_captainIcon.Prepare(msg.badge);
        ProfilePictures.Show(msg.user_id, m_captainIcon.Image);
        m_shipList.Prepare(msg.active_ship, msg.items);
        ShowSeason(msg);
        // The own guild comes from the group controller, except for an observer, who gets the one
        // in the message.
        var guild = IsOwn && mayAct ? GroupController.Instance?.GuildInfo?.properties.name : msg.guild_nameSpecified ? msg.guild_name : null;
        m_guild.Text = guild ?? "";
        m_guildGroup.Active = !string.IsNullOrEmpty(guild);
        // Null hides both lobby buttons. Otherwise a guest can be removed and anybody else
        // invited, unless the profile hides the invitation.
        var guests = mayAct && !IsOwn ? LobbyInvites.OwnGuests : null;
        ShowGuildInvitation();
        m_lobbyKick.Active = guests?.Contains(msg.user_id) == true;
        m_lobbyInvite.Active = guests != null && !m_lobbyKick.Active && !msg.hide_lobby_invite;
        // With a full lobby the button stays visible but can't be used.
        m_lobbyInvite.GetOrAdd<ControlGroup>().Interactable = !LobbyInvites.IsFull;
        ShowFriendship(msg, mayAct);
        m_company.Prepare(IsOwn || !mayAct ? null : SocialController.ToMemberInfo(msg));
        if (m_reportTabButton.Active)
            m_reportTab.Prepare(msg.user_id, msg.name, m_context);
        m_adminTab.MemberInfo = SocialController.ToMemberInfo(msg);
        // A refresh after the bans have come doesn't request them again, because even an empty
        // list isn't null.
        if (m_adminTabButton.Active && m_adminTab.GameBans == null && Account.Current.HasPrivilege(Data.Privilege.Flags.GAME_MODERATOR))
            SocialController.RequestGameBans(msg.user_id);
    }

    private void OnGameBans(GameBans msg)
    {
        // Keeps only bans of the shown player that have an end time.
        if (m_msg != null)
            m_adminTab.GameBans = [.. msg.bans.Where(ban => ban.user_id == m_msg.user_id && ban.end_timestampSpecified)];
    }

    private void ShowSeason(PlayerProfile2 msg)
    {
        // Both the tier and the infamy must be in the message, and the tier must be in the static
        // data; otherwise the season is hidden.
        var tier = msg is { league_tierSpecified: true, last_season_infamySpecified: true } ? StaticData.LeagueTiers.FirstOrDefault(row => row.TierID == msg.league_tier) : null;
        m_seasonGroup.Active = tier != null;
        m_seasonalInfamy.Text = Number(msg.last_season_infamy);
        if (tier != null)
            m_league.Prepare(tier.LeagueNumber, tier.TierNumber);
    }

    private void ShowGuildInvitation()
    {
        // While the local player has lobby guests to manage, OwnGuests isn't null and the guild
        // buttons give way to the lobby's.
        var isOffered = m_msg is { is_blocked: false } && !PlayedMap.PlayerIsObserver && !IsOwn && LobbyInvites.OwnGuests == null && Doors.Exists("guild");
        m_guildInvite.Active = isOffered && GroupController.Instance?.CanInviteToGuild(m_userIDQueried) == true;
        m_guildInvited.Active = isOffered && GroupController.Instance?.GuildInfo.SentInviteTo(m_userIDQueried) == true;
    }

    private void ShowFriendship(PlayerProfile2 msg, bool mayAct)
    {
        var isOffered = mayAct && !IsOwn && !msg.is_blocked && AppController.Instance?.ServiceStatus.friends == true;
        // At most one button results: no status or RECEIVED allows adding, MUTUAL removing and
        // SENT cancelling.
        var status = SocialController.Instance?.GetFriend(msg.user_id)?.status;
        m_addFriend.Active = isOffered && m_allowAddFriend && status is null or Status.RECEIVED;
        m_removeFriend.Active = isOffered && status == Status.MUTUAL;
        m_cancelFriend.Active = isOffered && status == Status.SENT;
    }

    private void OnUpdateFriends(UpdateFriends msg)
    {
        // The friends' controller has handled the same message already.
        if (m_msg != null && msg.added.Concat(msg.removed).Any(friend => friend.info.id == m_msg.user_id))
            ShowFriendship(m_msg, !PlayedMap.PlayerIsObserver);
    }

    private void BlockChanged(Friend friend, bool isBlocked)
    {
        // This also returns when no profile has come yet, since null differs from any id.
        if (m_msg?.user_id != friend.info.id)
            return;
        // The kept message is changed, or drawing it again would bring back the old block button.
        m_msg.is_blocked = isBlocked;
        OnPlayerProfile2(m_msg);
    }

    /// <summary>Invites the player to the guild. The dialog stays open and then shows "Invited".</summary>
    public void OnGuildInvite() => GroupController.Invite(m_userIDQueried);

    /// <summary>Invites the player to the local player's custom battle, or removes them from it.</summary>
    /// <param name="door">The name of the door that does so.</param>
    public void OnLobby(string door)
    {
        Doors.Open(door, m_userIDQueried);
        Pop();
    }

    public void OnAddFriend() => SocialController.AddFriend(m_userIDQueried);

    /// <summary>Ends a friendship or withdraws a friend request, after a confirmation.</summary>
    /// <param name="question">The id of the dialog's text.</param>
    public void OnRemoveFriend(string question)
    {
        // The id is copied, because Prepare could give the field another player before the
        // confirmation is answered.
        var (dialog, id) = (ConfirmationDialog.Create(), m_userIDQueried);
        // The visible cancel button tells a request that was sent from a friendship.
        dialog.SetTitle(m_cancelFriend.Active ? "MB_CANCEL_REQUEST" : "MT_REMOVE_FRIEND");
        dialog.SetText(question, m_name.Text);
        dialog.SetButtonText("MB_OK");
        dialog.SetOk(() =>
        {
            dialog.Close();
            SocialController.RemoveFriend(id);
        });
        dialog.Show();
    }

    public void OnChangeName() => InputNameDialog.Create(false).Show();

    public void OnGuildClicked()
    {
        // A guild's id in the profile is optional, so without it a click does nothing.
        if (m_msg is { guild_idSpecified: true } && Doors.Exists("guild-info"))
            Doors.Open("guild-info", new GroupAddress(Data.Group.Type.Guild, m_msg.guild_id));
    }

    public void BlockPlayer()
    {
        if (m_msg != null)
            AskToBlock(m_msg.user_id);
    }

    public void UnblockPlayer()
    {
        if (m_msg != null)
            UnblockPlayer(m_msg.user_id);
    }

    /// <summary>Blocks a player after a confirmation, whose button works only after some seconds.</summary>
    [Door("block-player")]
    public static void AskToBlock(uint userid)
    {
        // Needs no open profile, as the id comes from the caller and is captured for the OK
        // button.
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_BLOCK_PLAYER");
        dialog.SetText("MI_BLOCK_PLAYER");
        dialog.SetButtonText("MB_BLOCK");
        dialog.SetDelay(3);
        dialog.SetOk(() =>
        {
            BlockPlayer(userid);
            dialog.Pop();
        });
        dialog.Show();
    }

    /// <summary>
    /// Blocks without asking and also removes the player's messages from the chat.
    /// </summary>
    public static void BlockPlayer(uint userid)
    {
        SocialController.Block(userid);
        // There is no chat during a battle.
        ChatController.Instance?.RemoveMessages(userid);
    }

    [Door("unblock-player")]
    public static void UnblockPlayer(uint userid) => SocialController.Unblock(userid);
}
