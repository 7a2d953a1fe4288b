using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Keeps order in the harbour: reports, bans from the rooms and from the game, and who may speak.</summary>
[HubOrder(HubStep.Chat)]
public sealed class Moderation : Feature
{
    private const int MostReports = 200;
    private static readonly TimeSpan s_longest = TimeSpan.FromDays(366);

    private bool m_wasMuted;

    private ModerationState State => Account.Get<ModerationState>();

    private uint Me => Account.Get<ProfileState>().UserId;

    public bool May(Privilege.Flags what) => (Session.Privileges >> (int)what & 1) != 0;

    /// <summary>What the player may sign lines with.</summary>
    public SenderPrefix.Prefix? Sign => May(Privilege.Flags.STAFF) ? SenderPrefix.Prefix.DEV : May(Privilege.Flags.CHAT_MODERATOR) ? SenderPrefix.Prefix.MOD : null;

    /// <summary>Whether somebody, the player too, may write in the harbour's rooms.</summary>
    public bool MaySpeak(uint id) => !(State.ChatBans.TryGetValue(id, out var end) && end > UtcNow);

    /// <summary>Keeps the player from writing in the rooms for a while.</summary>
    public void Mute(TimeSpan time)
    {
        State.ChatBans[Me] = UtcNow + time;
        TellOwnBan();
    }

    protected internal override void Start()
    {
        On<ReportUser>(report =>
        {
            if (World.Find(report.user_id) == null || report.user_id == Me)
                return;
            var words = report.description ?? "";
            State.Reports.Add($"{UtcNow:u} {report.user_id} {report.reason} {words[..Math.Min(words.Length, 200)]}");
            if (State.Reports.Count > MostReports)
                State.Reports.RemoveAt(0);
        });
        On<GetChatBans>(message =>
        {
            var told = new ChatBans { channel_address = message.channel_address };
            if (May(Privilege.Flags.CHAT_MODERATOR))
                told.bans.AddRange(Standing(State.ChatBans).Select(ban => new ChatBan { user_id = ban.Id, end_timestamp = ban.End }));
            Send(told);
        });
        On<AddChatBan>(message => Ban(State.ChatBans, Privilege.Flags.CHAT_MODERATOR, message.ban?.user_id, message.ban?.end_timestamp ?? 0));
        On<RemoveChatBan>(message => Lift(State.ChatBans, Privilege.Flags.CHAT_MODERATOR, message.ban?.user_id));
        On<GetGameBans>(message =>
        {
            // Also when there are none: the moderator's page waits for it.
            var told = new GameBans();
            if (May(Privilege.Flags.GAME_MODERATOR))
                told.bans.AddRange(Standing(State.GameBans).Where(ban => ban.Id == message.user_id).Select(ban => new GameBan { user_id = ban.Id, end_timestamp = ban.End }));
            Send(told);
        });
        On<AddGameBan>(message =>
        {
            Ban(State.GameBans, Privilege.Flags.GAME_MODERATOR, message.ban?.user_id, message.ban?.end_timestamp ?? 0);
            World.ResetOnline();
        });
        On<RemoveGameBan>(message =>
        {
            Lift(State.GameBans, Privilege.Flags.GAME_MODERATOR, message.ban?.user_id);
            World.ResetOnline();
        });
    }

    private IEnumerable<(uint Id, ulong End)> Standing(Dictionary<uint, DateTimeOffset> bans) =>
        bans.Where(ban => ban.Key != Me && ban.Value > UtcNow).Select(ban => (ban.Key, (ulong)ban.Value.ToUnixTimeSeconds()));

    private void Ban(Dictionary<uint, DateTimeOffset> bans, Privilege.Flags right, uint? user, ulong end)
    {
        var latest = UtcNow + s_longest;
        if (user is not { } id || !May(right) || id == Me || World.Find(id) == null)
            return;
        var until = end < (ulong)latest.ToUnixTimeSeconds() ? DateTimeOffset.FromUnixTimeSeconds((long)end) : latest;
        // A longer one stands until somebody lifts it.
        if (until > bans.GetValueOrDefault(id))
            bans[id] = until;
    }

    private void Lift(Dictionary<uint, DateTimeOffset> bans, Privilege.Flags right, uint? user)
    {
        if (user is { } id && May(right) && id != Me)
            bans.Remove(id);
    }

    protected internal override void EnterHub()
    {
        m_wasMuted = false;
        if (!MaySpeak(Me))
            TellOwnBan();
    }

    private void TellOwnBan()
    {
        m_wasMuted = !MaySpeak(Me);
        var told = new ActiveChatBan();
        if (m_wasMuted)
            told.end_timestamp = (ulong)State.ChatBans[Me].ToUnixTimeSeconds();
        Send(told);
        Get<Chats>().TellRooms();
    }

    protected internal override void Step()
    {
        if (m_wasMuted && MaySpeak(Me) && Session.IsInHarbour)
            TellOwnBan();
    }
}
