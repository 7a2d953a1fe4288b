using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Practice;

/// <summary>Manages the boosts that make battles count more for the guild's quests: bought ones, a free one each day, and gifts of other members.</summary>
[HubOrder(HubStep.GuildBoosts)]
public sealed class GuildBoosts : Feature
{
    /// <summary>The factor by which the actions in a battle with a normal boost count.</summary>
    private const float NormalSpeed = 1.5f;

    /// <summary>The factor by which the actions in a battle with a big boost count.</summary>
    private const float BigSpeed = 2;

    /// <summary>The chance that a member gives a boost on a day: about once in three weeks, so that a large guild gets one nearly every day.</summary>
    private const float GiftChance = 0.05f;

    /// <summary>For how many days a member's gift can be claimed.</summary>
    private const int DaysToClaim = 3;

    private DateTimeOffset m_nextCheckAt;

    private Guild? PlayersGuild => World.Guilds.PlayersGuild;

    private GuildQuestsState State => Account.Get<GuildQuestsState>();

    protected internal override void Start()
    {
        On<BuyQuestBoost>(message => Buy(message.type));
        On<ClaimQuestBoost>(message => Claim(message.type, message.want_free));
        On<SetQuestBoostDisableFlags>(message => State.DisabledBoosts = message.disabled_boost_flags & 3);
        On<DebugResetFreeGuildQuestBoost>(_ =>
        {
            State.FreeBoostAt = default;
            Get<GuildQuests>().SendState();
        });
    }

    private static GuildQuestBoostRow RowOf(Boost type) => StaticData.GuildQuestBoosts.Single(row => row.Type == type);

    private static bool IsBig(Boost type) => type is Boost.BIG_SINGLE or Boost.BIG_GUILD;

    /// <summary>Makes the player's normal or big boost, whichever the type is, last for more battles.</summary>
    private void AddBattles(Boost type, uint battles)
    {
        var boost = IsBig(type) ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE;
        State.Boosts[boost] = State.Boosts.GetValueOrDefault(boost) + battles;
    }

    /// <summary>Uses up one battle of the player's best boost that is switched on, and returns the factor by which the battle's actions count; 1 without a boost.</summary>
    public float UseBoost()
    {
        foreach (var (boost, disabledFlag, speed) in new[] { (Boost.BIG_SINGLE, 2u, BigSpeed), (Boost.NORMAL_SINGLE, 1u, NormalSpeed) })
        {
            if (State.Boosts.GetValueOrDefault(boost) == 0 || (State.DisabledBoosts & disabledFlag) != 0)
                continue;
            State.Boosts[boost]--;
            return speed;
        }
        return 1;
    }

    /// <summary>Adds the boosts and the unclaimed gifts to the guild's quest message.</summary>
    public void AddBoostsTo(GuildQuestState state)
    {
        (state.active_normal_boosts, state.active_big_boosts) = (State.Boosts.GetValueOrDefault(Boost.NORMAL_SINGLE), State.Boosts.GetValueOrDefault(Boost.BIG_SINGLE));
        (state.free_boost_frame, state.disabled_boost_flags) = (FreeBoostFrame, State.DisabledBoosts);
        ReceiveGifts(isLive: false);
        state.claimable_boosts.AddRange(Gifts.Where(gift => State.Gifts.TryGetValue(gift.Key, out var isTaken) && !isTaken).Select(ToMessage));
    }

    private uint FreeBoostFrame => State.FreeBoostAt <= UtcNow ? 0 : Session.FrameAt(State.FreeBoostAt);

    private static ClaimableQuestBoost ToMessage((ulong Key, WorldCaptain From, DateTimeOffset At, bool IsBig) gift) =>
        new() { type = gift.IsBig ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE, sender = gift.From.Id, sender_info = gift.From.ToMember() };

    /// <summary>
    /// The boosts that members gave to the guild in the last days, since the player joined. They follow from chance and the members' battles, so they aren't
    /// stored. The key has the giver's id in its upper half and the day in the lower one.
    /// </summary>
    private IEnumerable<(ulong Key, WorldCaptain From, DateTimeOffset At, bool IsBig)> Gifts
    {
        get
        {
            if (PlayersGuild is not { } guild)
                yield break;
            var (today, since) = (GameDates.DayOf(UtcNow), Account.Get<GuildRegisterState>().MemberSince);
            var joined = since.GetValueOrDefault(Account.Get<ProfileState>().UserId);
            for (var day = today - DaysToClaim; day <= today; day++)
            {
                foreach (var member in guild.Members.Where(member => member.RandomValue("present", day) < GiftChance))
                {
                    var from = GameDates.StartOfDay(day);
                    from = new[] { from, joined, since.GetValueOrDefault(member.Id) }.Max();
                    foreach (var at in member.BattlesBetween(from, GameDates.StartOfDay(day + 1)).Where(at => at <= UtcNow).Take(1))
                        yield return ((ulong)member.Id << 32 | (uint)day, member, at, member.RandomValue("storm", day) < 0.25f);
                }
            }
        }
    }

    /// <summary>Records new gifts, and names their givers in the guild's channel.</summary>
    /// <param name="isLive">Whether to send them to the client now; if not, they reach it with the guild's state and the channel's history.</param>
    private void ReceiveGifts(bool isLive)
    {
        foreach (var gift in Gifts.Where(gift => !State.Gifts.ContainsKey(gift.Key)).ToArray())
        {
            State.Gifts[gift.Key] = false;
            if (isLive)
                Send(new QuestBoostsAdded { claimable_boost = { ToMessage(gift) }, type = { ToMessage(gift).type } });
            Announce(gift.From.Id, gift.From.Name, gift.IsBig ? Boost.BIG_GUILD : Boost.NORMAL_GUILD, gift.At, isLive);
        }
        foreach (var oldKey in State.Gifts.Keys.Where(key => (int)(uint)key < GameDates.DayOf(UtcNow) - DaysToClaim).ToArray())
            State.Gifts.Remove(oldKey);
    }

    /// <summary>Posts in the guild's channel that somebody gave a boost to the guild.</summary>
    private void Announce(uint from, string name, Boost type, DateTimeOffset at, bool isLive)
    {
        var message = Get<Chats>().AddToLog(PlayersGuild!.Address, from, name, post => post.res_share = new GroupMessage.ResShareParams { quest_boost = type }, at);
        if (isLive)
            Send(message);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || PlayersGuild == null || !IsDue(ref m_nextCheckAt, TimeSpan.FromSeconds(20)))
            return;
        ReceiveGifts(isLive: true);
    }

    private void Buy(Boost type)
    {
        if (PlayersGuild == null || !Enum.IsDefined(type) || RowOf(type) is var row && !Get<Wallet>().Pay(row.BuyCurrency, row.BuyPrice))
        {
            Get<Wallet>().SendBalances();
            Get<GuildQuests>().SendState();
            return;
        }
        row = RowOf(type);
        AddBattles(type, row.Amount);
        if (type is not (Boost.NORMAL_GUILD or Boost.BIG_GUILD))
            return;
        Get<GuildQuests>().GetOrCreatePlayerWeek(GameDates.WeekOf(UtcNow))!.SharedBoosts.Add(new ActiveGuildBoost(UtcNow, IsBig(type) ? BigSpeed : NormalSpeed, (int)row.Amount));
        Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)(row.GuildTokens ?? 0));
        Get<Wallet>().SendBalances();
        Announce(Account.Get<ProfileState>().UserId, Account.Get<ProfileState>().Name, type, UtcNow, true);
    }

    /// <summary>Gives the player the free boost, which comes once a day, or one that another member gave.</summary>
    private void Claim(Boost type, bool isFree)
    {
        if (isFree && PlayersGuild != null && State.FreeBoostAt <= UtcNow && type == Boost.NORMAL_SINGLE)
        {
            State.FreeBoostAt = UtcNow.AddDays(1);
            AddBattles(type, 1);
        }
        else if (!isFree && Gifts.Where(gift => gift.IsBig == IsBig(type) && State.Gifts.TryGetValue(gift.Key, out var isTaken) && !isTaken).Take(1).ToArray() is [var gift])
        {
            ClaimGift(gift.Key, type);
            Get<Wallet>().SendBalances();
        }
        else
        {
            Get<GuildQuests>().SendState();
        }
    }

    private void ClaimGift(ulong key, Boost type)
    {
        State.Gifts[key] = true;
        var row = RowOf(type);
        AddBattles(type, row.Amount);
        if (row.ParentType is { } parent && RowOf(parent).GuildTokens is { } tokens)
            Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)tokens);
    }

    /// <summary>Claims all gifts that are left, since the player is about to leave the guild.</summary>
    public void ClaimAllGifts()
    {
        foreach (var gift in Gifts.Where(gift => !State.Gifts.GetValueOrDefault(gift.Key)).ToArray())
            ClaimGift(gift.Key, gift.IsBig ? Boost.BIG_SINGLE : Boost.NORMAL_SINGLE);
    }
}
