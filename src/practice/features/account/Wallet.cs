using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Keeps the player's balances, which other features add to and take prices from.</summary>
[HubOrder(HubStep.Wallet)]
public sealed class Wallet : Feature
{
    private Dictionary<ResourceType.Type, int> Amounts => Account.Get<WalletState>().Amounts;

    /// <summary>Sends the balances and the infamy again: a battle may have changed them.</summary>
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

    /// <summary>How much of a balance was bought for money.</summary>
    private int Bought(ResourceType.Type type) => Account.Get<WalletState>().Bought.GetValueOrDefault(type);

    /// <summary>Adds what was bought for money. That is also counted separately, since the client is told how much of each balance is bought and how much earned.</summary>
    public void AddPurchased(ResourceType.Type type, int amount)
    {
        Add(type, amount);
        Account.Get<WalletState>().Bought[type] = Math.Min(this[type], Bought(type) + amount);
    }

    /// <summary>Adds an amount to a balance, or takes it if it is negative. The balance never falls below 0, even if there isn't enough. What was earned is spent before what was bought.</summary>
    public void Add(ResourceType.Type type, int amount)
    {
        Change(type, amount);
        Report(QuestTrigger.Trigger.EARN_CURRENCY, amount, type.ToString());
    }

    private void Change(ResourceType.Type type, int amount)
    {
        Amounts[type] = (int)Math.Clamp((long)this[type] + amount, 0, int.MaxValue);
        if (Bought(type) > this[type])
            Account.Get<WalletState>().Bought[type] = this[type];
        Server.SaveSoon();
    }

    /// <summary>Up to what balance rewards are added; null for no limit.</summary>
    private int? LimitOf(ResourceType.Type type) => StoreLimit.Of(type, (int)CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp));

    /// <summary>Whether the balance is below the limit up to which rewards are added.</summary>
    public bool HasRoom(ResourceType.Type type) => !(this[type] >= LimitOf(type));

    /// <summary>Adds a reward, but not beyond the limit of its currency, and returns how much was added. Quests count all of it: it was earned.</summary>
    /// <param name="allowOverflow">Whether a reward is added whole that goes beyond the limit, if the balance was below it.</param>
    public int AddReward(ResourceType.Type type, int amount, bool allowOverflow = true)
    {
        var taken = StoreLimit.LimitReward(LimitOf(type), this[type], amount, allowOverflow);
        Change(type, taken);
        Report(QuestTrigger.Trigger.EARN_CURRENCY, amount, type.ToString());
        return taken;
    }

    /// <summary>Takes a price and returns true, or takes nothing and returns false if the player can't pay it. What is missing of a currency other than pearls is bought for pearls.</summary>
    public bool Pay(ResourceType.Type type, int price) => Pay(new Price(type, price));

    /// <summary>
    /// Takes several prices and returns true, or takes nothing and returns false if the player can't pay them all. What is missing of a currency other
    /// than pearls is bought for pearls. The balances are sent either way, since the client has already subtracted the prices itself.
    /// </summary>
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

    /// <summary>Sends every balance, also those at 0: the client can't change a balance that it was never sent.</summary>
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
