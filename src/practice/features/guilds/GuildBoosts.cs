using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Practice;

/// <summary>Winds that speed up the guild's quests: bought, free once a day, and given by mates.</summary>
public sealed class GuildBoosts : Feature
{
    private const float FairWind = 1.5f;
    private const float Storm = 2;

    /// <summary>A mate gives something about once in three weeks, so that a guild has a present nearly every day.</summary>
    private const float Generosity = 0.05f;

    private const int DaysToTake = 3;

    private DateTimeOffset m_lookAt;

    private Guild? Own => World.Guilds.PlayersGuild;

    private GuildQuestsState State => Account.Get<GuildQuestsState>();

    protected internal override void Start()
    {
        On<BuyQuestBoost>(message => Buy(message.type));
        On<ClaimQuestBoost>(message => Take(message.type, message.want_free));
        On<SetQuestBoostDisableFlags>(message => State.Off = message.disabled_boost_flags & 3);
        On<DebugResetFreeGuildQuestBoost>(_ =>
        {
            State.FreeAt = default;
            Get<GuildQuests>().SendState();
        });
    }

    private static GuildQuestBoostRow RowOf(Boost type) => StaticData.GuildQuestBoosts.Single(row => row.Type == type);

    private static bool IsBig(Boost type) => type is Boost.BIG_SINGLE or Boost.BIG_GUILD;

    private void Add(Boost type, uint battles)
    {
        var kind = IsBig(type) ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE;
        State.Boosts[kind] = State.Boosts.GetValueOrDefault(kind) + battles;
    }

    /// <summary>A battle is over: by how much its actions count more.</summary>
    public float UseOne()
    {
        foreach (var (kind, bit, speed) in new[] { (Boost.BIG_SINGLE, 2u, Storm), (Boost.NORMAL_SINGLE, 1u, FairWind) })
        {
            if (State.Boosts.GetValueOrDefault(kind) == 0 || (State.Off & bit) != 0)
                continue;
            State.Boosts[kind]--;
            return speed;
        }
        return 1;
    }

    public void Describe(GuildQuestState state)
    {
        (state.active_normal_boosts, state.active_big_boosts) = (State.Boosts.GetValueOrDefault(Boost.NORMAL_SINGLE), State.Boosts.GetValueOrDefault(Boost.BIG_SINGLE));
        (state.free_boost_frame, state.disabled_boost_flags) = (FreeFrame, State.Off);
        Collect(false);
        state.claimable_boosts.AddRange(Gifts.Where(gift => State.Gifts.TryGetValue(gift.Key, out var isTaken) && !isTaken).Select(Describe));
    }

    private uint FreeFrame => State.FreeAt <= UtcNow ? 0 : Session.FrameAt(State.FreeAt);

    private static ClaimableQuestBoost Describe((ulong Key, WorldCaptain From, DateTimeOffset At, bool IsBig) gift) =>
        new() { type = gift.IsBig ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE, sender = gift.From.Id, sender_info = gift.From.ToMember() };

    /// <summary>What mates have given to all in the last days, since the player is there.</summary>
    private IEnumerable<(ulong Key, WorldCaptain From, DateTimeOffset At, bool IsBig)> Gifts
    {
        get
        {
            if (Own is not { } guild)
                yield break;
            var (today, since) = (GameDates.DayOf(UtcNow), Account.Get<GuildRegisterState>().MemberSince);
            var joined = since.GetValueOrDefault(Account.Get<ProfileState>().UserId);
            for (var day = today - DaysToTake; day <= today; day++)
            {
                foreach (var mate in guild.Members.Where(mate => mate.RandomValue("present", day) < Generosity))
                {
                    var from = GameDates.StartOfDay(day);
                    from = new[] { from, joined, since.GetValueOrDefault(mate.Id) }.Max();
                    foreach (var at in mate.BattlesBetween(from, GameDates.StartOfDay(day + 1)).Where(at => at <= UtcNow).Take(1))
                        yield return ((ulong)mate.Id << 32 | (uint)day, mate, at, mate.RandomValue("storm", day) < 0.25f);
                }
            }
        }
    }

    /// <summary>Takes notice of new presents, and names their givers in the guild's channel.</summary>
    private void Collect(bool isLive)
    {
        foreach (var gift in Gifts.Where(gift => !State.Gifts.ContainsKey(gift.Key)).ToArray())
        {
            State.Gifts[gift.Key] = false;
            if (isLive)
                Send(new QuestBoostsAdded { claimable_boost = { Describe(gift) }, type = { Describe(gift).type } });
            Say(gift.From.Id, gift.From.Name, gift.IsBig ? Boost.BIG_GUILD : Boost.NORMAL_GUILD, gift.At, isLive);
        }
        foreach (var old in State.Gifts.Keys.Where(key => (int)(uint)key < GameDates.DayOf(UtcNow) - DaysToTake).ToArray())
            State.Gifts.Remove(old);
    }

    private void Say(uint from, string name, Boost type, DateTimeOffset at, bool isLive)
    {
        var message = Get<Chats>().Keep(Own!.Address, from, name, said => said.res_share = new GroupMessage.ResShareParams { quest_boost = type }, at);
        if (isLive)
            Send(message);
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour || Own == null)
            return;
        m_lookAt = UtcNow.AddSeconds(20);
        Collect(true);
    }

    private void Buy(Boost type)
    {
        if (Own == null || !Enum.IsDefined(type) || RowOf(type) is var row && !Get<Wallet>().Pay(row.BuyCurrency, row.BuyPrice))
        {
            Get<Wallet>().SendBalances();
            Get<GuildQuests>().SendState();
            return;
        }
        row = RowOf(type);
        Add(type, row.Amount);
        if (type is not (Boost.NORMAL_GUILD or Boost.BIG_GUILD))
            return;
        Get<GuildQuests>().WorkOf(GameDates.WeekOf(UtcNow))!.Winds.Add(new ActiveGuildBoost(UtcNow, IsBig(type) ? Storm : FairWind, (int)row.Amount));
        Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)(row.GuildTokens ?? 0));
        Get<Wallet>().SendBalances();
        Say(Account.Get<ProfileState>().UserId, Account.Get<ProfileState>().Name, type, UtcNow, true);
    }

    private void Take(Boost type, bool isFree)
    {
        if (isFree && Own != null && State.FreeAt <= UtcNow && type == Boost.NORMAL_SINGLE)
        {
            State.FreeAt = UtcNow.AddDays(1);
            Add(type, 1);
        }
        else if (!isFree && Gifts.Where(gift => gift.IsBig == IsBig(type) && State.Gifts.TryGetValue(gift.Key, out var isTaken) && !isTaken).Take(1).ToArray() is [var gift])
        {
            Take(gift.Key, type);
            Get<Wallet>().SendBalances();
        }
        else
        {
            Get<GuildQuests>().SendState();
        }
    }

    private void Take(ulong gift, Boost type)
    {
        State.Gifts[gift] = true;
        var row = RowOf(type);
        Add(type, row.Amount);
        if (row.ParentType is { } parent && RowOf(parent).GuildTokens is { } tokens)
            Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)tokens);
    }

    /// <summary>Takes all presents of the mates that still lie there: the player is about to leave the guild.</summary>
    public void TakeAll()
    {
        foreach (var gift in Gifts.Where(gift => !State.Gifts.GetValueOrDefault(gift.Key)).ToArray())
            Take(gift.Key, gift.IsBig ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE);
    }
}
