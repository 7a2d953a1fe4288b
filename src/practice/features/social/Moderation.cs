using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Handles players' reports, and bans from the chat and from the game.</summary>
[HubOrder(HubStep.Moderation)]
public sealed class Moderation : Feature
{
    private const int MaxReports = 200;
    private static readonly TimeSpan s_maxBan = TimeSpan.FromDays(366);

    /// <summary>Whether the client was last told that the player may not chat.</summary>
    private bool m_wasMuted;

    private ModerationState State => Account.Get<ModerationState>();

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    /// <summary>Whether the player has a privilege, such as moderating the chat.</summary>
    public bool HasPrivilege(Privilege.Flags privilege) => (Session.Privileges >> (int)privilege & 1) != 0;

    /// <summary>The prefix for the player's chat lines, if the player has turned it on in the options: staff's or a moderator's; null for others.</summary>
    public SenderPrefix.Prefix? ChatPrefix => HasPrivilege(Privilege.Flags.STAFF) ? SenderPrefix.Prefix.DEV : HasPrivilege(Privilege.Flags.CHAT_MODERATOR) ? SenderPrefix.Prefix.MOD : null;

    /// <summary>Whether a captain, or the player, may write in the harbour's chat rooms.</summary>
    public bool MayChat(uint id) => !(State.ChatBans.TryGetValue(id, out var end) && end > UtcNow);

    /// <summary>Bans the player from the harbour's chat rooms for a while.</summary>
    public void BanFromChat(TimeSpan time)
    {
        State.ChatBans[PlayerId] = UtcNow + time;
        SendOwnBan();
    }

    protected internal override void Start()
    {
        On<ReportUser>(report =>
        {
            if (World.Find(report.user_id) == null || report.user_id == PlayerId)
                return;
            var description = report.description ?? "";
            State.Reports.Add($"{UtcNow:u} {report.user_id} {report.reason} {description[..Math.Min(description.Length, 200)]}");
            if (State.Reports.Count > MaxReports)
                State.Reports.RemoveAt(0);
        });
        On<GetChatBans>(message =>
        {
            var answer = new ChatBans { channel_address = message.channel_address };
            if (HasPrivilege(Privilege.Flags.CHAT_MODERATOR))
                answer.bans.AddRange(ActiveBans(State.ChatBans).Select(ban => new ChatBan { user_id = ban.Id, end_timestamp = ban.End }));
            Send(answer);
        });
        On<AddChatBan>(message => AddBan(State.ChatBans, Privilege.Flags.CHAT_MODERATOR, message.ban?.user_id, message.ban?.end_timestamp ?? 0));
        On<RemoveChatBan>(message => RemoveBan(State.ChatBans, Privilege.Flags.CHAT_MODERATOR, message.ban?.user_id));
        On<GetGameBans>(message =>
        {
            // Also when there are none: the moderator's page waits for it.
            var answer = new GameBans();
            if (HasPrivilege(Privilege.Flags.GAME_MODERATOR))
                answer.bans.AddRange(ActiveBans(State.GameBans).Where(ban => ban.Id == message.user_id).Select(ban => new GameBan { user_id = ban.Id, end_timestamp = ban.End }));
            Send(answer);
        });
        On<AddGameBan>(message =>
        {
            AddBan(State.GameBans, Privilege.Flags.GAME_MODERATOR, message.ban?.user_id, message.ban?.end_timestamp ?? 0);
            World.ResetOnline();
        });
        On<RemoveGameBan>(message =>
        {
            RemoveBan(State.GameBans, Privilege.Flags.GAME_MODERATOR, message.ban?.user_id);
            World.ResetOnline();
        });
    }

    private IEnumerable<(uint Id, ulong End)> ActiveBans(Dictionary<uint, DateTimeOffset> bans) =>
        bans.Where(ban => ban.Key != PlayerId && ban.Value > UtcNow).Select(ban => (ban.Key, (ulong)ban.Value.ToUnixTimeSeconds()));

    /// <summary>Bans a captain, if the player has the privilege that this needs.</summary>
    /// <param name="end">When the ban ends, in Unix seconds; it is limited to <see cref="s_maxBan"/>.</param>
    private void AddBan(Dictionary<uint, DateTimeOffset> bans, Privilege.Flags privilege, uint? user, ulong end)
    {
        var latest = UtcNow + s_maxBan;
        if (user is not { } id || !HasPrivilege(privilege) || id == PlayerId || World.Find(id) == null)
            return;
        var until = end < (ulong)latest.ToUnixTimeSeconds() ? DateTimeOffset.FromUnixTimeSeconds((long)end) : latest;
        // A longer ban isn't shortened: a moderator has to remove it first.
        if (until > bans.GetValueOrDefault(id))
            bans[id] = until;
    }

    private void RemoveBan(Dictionary<uint, DateTimeOffset> bans, Privilege.Flags privilege, uint? user)
    {
        if (user is { } id && HasPrivilege(privilege) && id != PlayerId)
            bans.Remove(id);
    }

    protected internal override void EnterHub()
    {
        m_wasMuted = false;
        if (!MayChat(PlayerId))
            SendOwnBan();
    }

    /// <summary>Sends until when the player is banned from the chat rooms, or that the ban is over.</summary>
    private void SendOwnBan()
    {
        m_wasMuted = !MayChat(PlayerId);
        var answer = new ActiveChatBan();
        if (m_wasMuted)
            answer.end_timestamp = (ulong)State.ChatBans[PlayerId].ToUnixTimeSeconds();
        Send(answer);
        Get<Chats>().SendRooms();
    }

    protected internal override void Step()
    {
        if (m_wasMuted && MayChat(PlayerId) && Session.IsInHarbour)
            SendOwnBan();
    }
}
