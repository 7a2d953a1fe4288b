/*
 * Fills the gold store to its limit or to one below, lets a quest reward or a sale pay in, and
 * checks that a full store stays as it is while one with room goes beyond the limit. Each way of
 * earning is a function that prepares what it needs and returns the request, and both are tried
 * with both fillings.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>What the store's limit means, as the client's question tells it.</summary>
public sealed class WalletTests
{
    [Fact]
    public void AFullStoreTakesNothingOfWhatIsClaimedAndOneWithRoomAll()
    {
        using var player = new Player().InHarbour();
        var (session, wallet, inventory) = (player.Session, player.Session.Get<Wallet>(), player.Session.Get<PlayerInventory>());
        (session.Account.Get<ProfileState>().Xp, session.Account.Get<CaptainLevelState>().PaidLevel) = (5000, 30);
        player.Run(0.5);
        // Worked out from the same 5000 experience that the account was given, as the limit
        // depends on the captain's level.
        var limit = StoreLimit.Of(ResourceType.Type.SC_ITEM, (int)CaptainCurve.CaptainLevel(5000))!.Value;
        var plan = session.Server.World.Tables.Quests.First(plan => plan is { Category: QuestCategory.Category.DAILY_QUEST, RewardResource: ResourceType.Type.SC_ITEM });
        foreach (var act in new Func<object>[]
        {
            () =>
            {
                // Progress equal to each aim's count makes the quest ready to be claimed.
                var progress = session.Server.World.Tables.ObjectivesOf(plan).Select(aim => aim.Count);
                session.Account.Get<QuestsState>().Quests.Add(new PlayerQuest { Id = 900, Type = plan.ID, Level = 1, Progress = [.. progress] });
                return new ClaimQuestReward { quest_id = 900 };
            },
            () => new SellItem { transient_id = inventory.Give(StaticData.PerkItems
                .First(row => inventory.Give(row.ID).ToItem()!.SalePrice is { Type: ResourceType.Type.SC_ITEM, Value: > 0 }).ID).Id },
        })
        {
            foreach (var room in new[] { 0, 1 })
            {
                var request = act();
                // Set after act, so that nothing done in preparing can shift the starting amount.
                wallet.Add(ResourceType.Type.SC_ITEM, limit - room - wallet[ResourceType.Type.SC_ITEM]);
                player.Ask<Resources>(request);
                // With room for 1 the gold must end above the limit, so the payment isn't cut down
                // to fit.
                Assert.Equal(room > 0, wallet[ResourceType.Type.SC_ITEM] > limit);
                Assert.Equal(room == 0, wallet[ResourceType.Type.SC_ITEM] == limit);
            }
        }
    }
}
