using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Keeps the player's balances. Other features add and charge here, and the client is sent what is left.</summary>
[HubOrder(HubStep.Balances)]
public sealed class Wallet : Feature
{
    private Dictionary<ResourceType.Type, int> Amounts => Account.Get<WalletState>().Amounts;

    protected internal override void Refresh() => EnterHub();

    protected internal override void EnterHub()
    {
        SendBalances();
        if (Account.Get<ProfileState>().Infamy is { } infamy)
            Send(new Infamy { value = infamy });
        Send(new BadgeChanged { badge_id = Account.Get<ProfileState>().Badge });
    }

    /// <summary>The balance of one currency.</summary>
    public int this[ResourceType.Type type] => Amounts.GetValueOrDefault(type);

    private int Bought(ResourceType.Type type) => Account.Get<WalletState>().Bought.GetValueOrDefault(type);

    /// <summary>Adds what was bought for money, and counts it apart: the player may ask how much of a balance that is.</summary>
    public void AddPurchased(ResourceType.Type type, int amount)
    {
        Add(type, amount);
        Account.Get<WalletState>().Bought[type] = Math.Min(this[type], Bought(type) + amount);
    }

    /// <summary>Adds an amount or, if it is negative, takes it, without asking whether there is enough; the balance never falls below 0. What was earned is spent first.</summary>
    public void Add(ResourceType.Type type, int amount)
    {
        Amounts[type] = (int)Math.Clamp((long)this[type] + amount, 0, int.MaxValue);
        if (Bought(type) > this[type])
            Account.Get<WalletState>().Bought[type] = this[type];
        Server.SaveSoon();
        Report(QuestTrigger.Trigger.EARN_CURRENCY, amount, type.ToString());
    }

    private int? LimitOf(ResourceType.Type type) => StoreLimit.Of(type, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    /// <summary>True if the captain's store has room for a reward of this currency.</summary>
    public bool HasRoom(ResourceType.Type type) => !(this[type] >= LimitOf(type));

    /// <summary>Adds a reward, as far as the captain's store has room for it, and returns how much that was. The client asks before it claims into a full one.</summary>
    public int AddReward(ResourceType.Type type, int amount, bool allowOverflow = true)
    {
        var taken = StoreLimit.LimitReward(LimitOf(type), this[type], amount, allowOverflow);
        Add(type, taken);
        return taken;
    }

    /// <summary>Takes the price and returns true, if there is enough. The balances are sent either way: the client has counted already.</summary>
    public bool Pay(ResourceType.Type type, int price) => Pay(new Price(type, price));

    /// <summary>Takes several prices: all or none. What is missing of other resources is bought for pearls, as the client has offered.</summary>
    public bool Pay(params IReadOnlyCollection<Price> prices)
    {
        var pearls = prices.Sum(price => price.Type == ResourceType.Type.HC ? price.Value
            : price.Value > this[price.Type] ? HardCurrency.ConvertToHC(price with { Value = price.Value - this[price.Type] }) : 0);
        var isPaid = prices.All(price => price.Value >= 0) && this[ResourceType.Type.HC] >= pearls;
        if (isPaid)
        {
            foreach (var price in prices.Where(price => price.Type != ResourceType.Type.HC))
                Add(price.Type, -price.Value);
            Add(ResourceType.Type.HC, -pearls);
        }
        SendBalances();
        return isPaid;
    }

    /// <summary>Sends every balance, those at 0 too: the client refuses to count what it never heard of.</summary>
    public void SendBalances()
    {
        var message = new Resources();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
        {
            message.types.Add(type);
            message.total_amounts.Add(this[type]);
            message.free_amounts.Add(this[type] - Bought(type));
        }
        Send(message);
    }
}
