/*
 * Sends bans and their removal through SocialController and updates the local lists and the
 * display at once, without waiting for an answer. Chat bans sit in the list that ChatController
 * holds, game bans in the one handed over through GameBans. Both kinds end in Show, which compares
 * a ban's end with the server's time to decide whether the controls for lifting it appear. An end
 * of 0 stands for no ban.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Profiles;

/// <summary>The profile's page for moderators: bans the player from the public channels or from the game for some time, ends such bans, and opens a private chat.</summary>
public sealed class PlayerInfoDialogAdminTab : DialogTab
{
    /// <summary>
    /// A position here is also the option's index in both drop-downs: OnEnable fills them in this
    /// order and EndOf reads the choice back by it.
    /// </summary>
    private static readonly TimeSpan[] s_banTimes =
        [TimeSpan.FromHours(1), TimeSpan.FromHours(6), TimeSpan.FromHours(12), TimeSpan.FromDays(1), TimeSpan.FromDays(7), TimeSpan.FromDays(30), TimeSpan.FromDays(365)];

    private static readonly ulong s_rooms = new GroupAddress(Data.Group.Type.Global, 0).Repr;

    [Bound] private SceneObject m_chatBanWindow = null!;
    [Bound] private DropDown m_chatBanLength = null!;
    [Bound] private SceneObject m_chatUnban = null!;
    [Bound] private CountdownTimer m_chatUnbanLength = null!;
    [Bound] private SceneObject m_gameBanWindow = null!;
    [Bound] private DropDown m_gameBanLength = null!;
    [Bound] private SceneObject m_gameUnban = null!;
    [Bound] private CountdownTimer m_gameUnbanLength = null!;
    private List<GameBan>? m_gameBans;

    /// <summary>The player whose profile is shown.</summary>
    public MemberInfo MemberInfo { get; set; } = new();

    /// <summary>The player's bans from the game. Null until the server has sent them; before that nobody can be banned.</summary>
    public List<GameBan>? GameBans
    {
        get => m_gameBans;
        set
        {
            m_gameBans = value;
            // While the tab is off the list is only stored; OnEnable draws it later.
            if (IsOn)
                ShowGameBan();
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        foreach (var list in new[] { m_chatBanLength, m_gameBanLength })
        {
            // The tab can be enabled repeatedly, and without clearing, the same options would be
            // appended each time.
            list.ClearOptions();
            list.Add(s_banTimes.Select(time => new DropDown.Option(() => Markup.Strip(StringUtils.DurationToString((int)time.TotalSeconds, 30, false)))));
        }
        m_chatBanWindow.Active = Account.Current.HasPrivilege(Privilege.Flags.CHAT_MODERATOR);
        ShowChatBan();
        ShowGameBan();
    }

    private void ShowChatBan() =>
        Show(m_chatUnban, m_chatUnbanLength, ChatController.Instance?.ChatBans?.Find(ban => ban.user_id == MemberInfo.id)?.end_timestamp ?? 0);

    private void ShowGameBan()
    {
        m_gameBanWindow.Active = m_gameBans != null && Account.Current.HasPrivilege(Privilege.Flags.GAME_MODERATOR);
        // Of several bans the latest end counts. DefaultIfEmpty supplies a 0 for an empty list, on
        // which Max would throw; a null list gives 0 too.
        Show(m_gameUnban, m_gameUnbanLength, m_gameBans?.Select(ban => ban.end_timestamp).DefaultIfEmpty().Max() ?? 0);
    }

    private static void Show(SceneObject lift, CountdownTimer left, ulong end)
    {
        lift.Active = (long)end > Account.Current.ServerTime;
        // Ends are Unix seconds, but the countdown is given a Windows file time, so the value is
        // converted.
        if (lift.Active)
            left.TargetTimeStamp = DateTimeOffset.FromUnixTimeSeconds((long)end).ToFileTime();
    }

    /// <summary>
    /// Clamping keeps the index inside the table. Option 3, for example, gives the server's present
    /// time plus one day, or 86,400 seconds.
    /// </summary>
    private static ulong EndOf(DropDown chosen) => (ulong)(Account.Current.ServerNow + s_banTimes[Math.Clamp(chosen.Value, 0, s_banTimes.Length - 1)]).ToUnixTimeSeconds();

    public void OnChatBan()
    {
        var ban = new ChatBan { user_id = MemberInfo.id, end_timestamp = EndOf(m_chatBanLength) };
        SocialController.BanFromChat(s_rooms, ban);
        var bans = ChatController.Instance?.ChatBans;
        // The longer one holds.
        if (bans?.Find(old => old.user_id == ban.user_id && old.end_timestamp > ban.end_timestamp) is { } longer)
            ban = longer;
        // The search for a longer ban has to come before this removal. If the old ban ends at 2000
        // and the new one at 1500, the entry with 2000 is put back as the player's only one.
        bans?.RemoveAll(old => old.user_id == ban.user_id);
        bans?.Add(ban);
        Show(m_chatUnban, m_chatUnbanLength, ban.end_timestamp);
    }

    public void OnChatUnban()
    {
        SocialController.LiftChatBan(s_rooms, MemberInfo.id);
        ChatController.Instance?.ChatBans?.RemoveAll(ban => ban.user_id == MemberInfo.id);
        m_chatUnban.Active = false;
    }

    /// <summary>
    /// While the list is null, the comparison below yields null rather than false, so the list
    /// stays null and the ban controls stay hidden.
    /// </summary>
    public void OnGameBan()
    {
        var ban = new GameBan { user_id = MemberInfo.id, end_timestamp = EndOf(m_gameBanLength) };
        SocialController.BanFromGame(ban);
        // The longer one holds.
        if (m_gameBans?.Exists(old => old.end_timestamp > ban.end_timestamp) == false)
            m_gameBans = [ban];
        ShowGameBan();
    }

    public void OnGameUnban()
    {
        SocialController.LiftGameBan(MemberInfo.id);
        // Emptying the list instead of dropping it keeps it non-null, so a moderator can ban again
        // straight away.
        m_gameBans?.Clear();
        ShowGameBan();
    }

    /// <summary>Opens a private chat. Moderators may do so with everybody.</summary>
    public void StartConversation() => Doors.Open("talk", MemberInfo);
}
