using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Gives the player the harbour's tutorials, one at a time and each when the player can do it. The client gets them as quests, and shows their steps
/// itself. Each comes once, and gives a reward if it was completed.
/// </summary>
[HubOrder(HubStep.Tutorials)]
public sealed class Tutorials : Feature
{
    private const string FirstChest = "BOX_FIRST";

    /// <summary>Added to a tutorial's quest type to make its quest id. The ids of other quests count from 1, and never get this high.</summary>
    private const uint FirstId = 1_000_000;

    /// <summary>Number of unused items that the player must have for the tutorial about scrapping one.</summary>
    private const int MinSpareItems = 3;

    /// <param name="Quest">The tutorial's id in the table of quests.</param>
    /// <param name="Battles">Number of battles that the player must have fought.</param>
    /// <param name="CanBeDone">Whether the player has what the tutorial needs.</param>
    /// <param name="IsDone">Whether the player has done what the tutorial teaches.</param>
    /// <param name="MayFollowAnother">True if it may follow another tutorial in the same visit to the harbour; else only one comes in each.</param>
    /// <param name="Prepare">Gives the player what the tutorial needs.</param>
    /// <param name="CanGoOn">Whether the player still has what the tutorial is about: the items, or the price; null if it needs nothing. Else it ends, and comes again once it can be done.</param>
    private sealed record Tutorial(uint Quest, int Battles, Func<Tutorials, bool> CanBeDone, Func<Tutorials, bool> IsDone, bool MayFollowAnother = false,
        Action<Tutorials>? Prepare = null, Func<Tutorials, bool>? CanGoOn = null)
    {
        /// <summary>The id of the quest that the client is sent.</summary>
        public uint Id => FirstId + Quest;
    }

    private static readonly Tutorial[] s_tutorials =
    [
        new(200003, 1, _ => true, tutorials => tutorials.Chest == null, MayFollowAnother: true, tutorials => tutorials.GiveChest()),
        new(200004, 1, tutorials => tutorials.FittedGuns == 1 && tutorials.HasSpareGun, tutorials => tutorials.FittedGuns > 1, MayFollowAnother: true,
            CanGoOn: tutorials => tutorials.HasSpareGun),
        new(200001, 2, tutorials => tutorials.CanUpgrade, tutorials => tutorials.Get<PlayerInventory>().FittedItems.Exists(item => item.Xp > 0),
            CanGoOn: tutorials => tutorials.CanUpgrade),
        new(200002, 3, tutorials => tutorials.Account.Get<CrewState>() is { Training: null, Levels.Count: 0 } && tutorials.CanTrain,
            tutorials => tutorials.Account.Get<CrewState>() is { Training: not null } or { Levels.Count: > 0 }, CanGoOn: tutorials => tutorials.CanTrain),
        new(200005, 7, tutorials => !tutorials.State.HasScrapped && tutorials.SpareItems >= MinSpareItems, tutorials => tutorials.State.HasScrapped,
            CanGoOn: tutorials => tutorials.SpareItems > 0),
        new(200006, 10, tutorials => !tutorials.HasSkin && tutorials.Get<Skins>().IsUnlocked, tutorials => tutorials.HasSkin, Prepare: tutorials => tutorials.Get<Skins>().GiveTutorialSkin()),
    ];

    /// <summary>Number of tutorials sent since the player entered the harbour.</summary>
    private int m_sentInThisVisit;

    private TutorialState State => Account.Get<TutorialState>();

    private Tutorial? Current => Array.Find(s_tutorials, tutorial => tutorial.Quest == State.Current);

    /// <summary>The chest that the first tutorial gives; null once it was opened.</summary>
    private StoredItem? Chest => Get<PlayerInventory>().State.Items.Find(item => BaseItemRow.GetRow<ItemBoxRow>(item.Type)?.IDText == FirstChest);

    private static bool IsGun(StoredItem item) => item.ToItem() is InventoryItem { IsAimed: true };

    /// <summary>Number of unused items that can be scrapped.</summary>
    private int SpareItems => Get<PlayerInventory>().State.ItemsIn(PlayerInventory.StoreRoom).Count(item => item.ToItem() is InventoryItem { Scrap: not null });

    private bool HasSkin => Get<PlayerInventory>().State.ItemsIn(PlayerInventory.Skins).Any(skin => skin.PowerScore == Skins.EquippedPowerScore);

    private bool HasSpareGun => Get<PlayerInventory>().State.ItemsIn(PlayerInventory.StoreRoom).Any(IsGun);

    private int FittedGuns => Get<PlayerInventory>().FittedItems.Count(IsGun);

    private bool CanUpgrade => Get<PlayerInventory>().FittedItems.Find(item => item.Index == 0)?.ToItem() is InventoryItem { Level: 1, LevelUpPrices: { } prices }
        && prices.All(price => Get<Wallet>()[price.Type] >= price.Value);

    private bool CanTrain => Get<Wallet>()[ResourceType.Type.SC_CREW] >= 40;

    protected internal override void Start()
    {
        // If the account was damaged and its tutorials are lost, the player counts as having completed them all.
        if (Account.LoadResult == AccountLoadResult.Salvaged && State is { Completed.Count: 0, Current: 0 })
            State.Completed.AddRange(s_tutorials.Select(tutorial => tutorial.Quest));
        On<ClaimQuestReward>(message => FinishTutorial(message.quest_id));
        // For developers: completes the tutorial without the player.
        On<DebugCompleteQuest>(message =>
        {
            if (Current is not { } tutorial || tutorial.Id != message.quest_id)
                return;
            Send(new QuestComplete { quest_id = tutorial.Id });
            Get<Quests>().SendQuests(Describe(tutorial, Quest.State.COMPLETE));
        });
    }

    protected internal override void OnPlayerAction(PlayerAction action) => State.HasScrapped |= action.Trigger == QuestTrigger.Trigger.SCRAP_ITEM;

    protected internal override void EnterHub()
    {
        m_sentInThisVisit = 0;
        // The player may have done it just before the connection was lost.
        if (Current is { } done && done.IsDone(this))
        {
            FinishTutorial(done.Id);
            return;
        }
        if (Current is { CanGoOn: { } canGoOn } && !canGoOn(this))
            State.Current = 0;
        if (Current is { } current)
            SendTutorial(current);
        else
            StartNext();
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || m_isDoneSent || Current is not { } tutorial)
            return;
        if (tutorial.IsDone(this))
        {
            m_isDoneSent = true;
            Send(new QuestComplete { quest_id = tutorial.Id });
        }
        else if (tutorial.CanGoOn?.Invoke(this) == false)
        {
            State.Current = 0;
            Send(new RemoveQuest { quest_id = tutorial.Id });
        }
    }

    /// <summary>Whether the client was informed that the present tutorial is done.</summary>
    private bool m_isDoneSent;

    /// <summary>Starts the next tutorial for which the player is ready, if any.</summary>
    private void StartNext()
    {
        if (!Server.Options.StartsWithTutorial)
            return;
        var profile = Account.Get<ProfileState>();
        var battles = profile.CasualMatches + profile.RankedMatches + profile.FreeForAllMatches;
        var next = Array.Find(s_tutorials, tutorial => !State.Completed.Contains(tutorial.Quest) && battles >= tutorial.Battles
            && (tutorial.MayFollowAnother || m_sentInThisVisit == 0) && tutorial.CanBeDone(this));
        if (next == null)
            return;
        State.Current = next.Quest;
        next.Prepare?.Invoke(this);
        SendTutorial(next);
    }

    private void GiveChest()
    {
        if (Chest == null)
            Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(FirstChest)!.ID);
    }

    private void SendTutorial(Tutorial tutorial)
    {
        m_isDoneSent = false;
        m_sentInThisVisit++;
        Send(new NewQuest { quest = Describe(tutorial, Quest.State.IN_PROGRESS) });
    }

    private static Quest Describe(Tutorial tutorial, Quest.State state) => new() { quest_id = tutorial.Id, quest_type_id = tutorial.Quest, state = state, category = QuestCategory.Category.TUTORIAL };

    /// <summary>Ends the present tutorial if it has this quest id, gives its reward if it was done, and starts the next.</summary>
    private void FinishTutorial(uint id)
    {
        if (Current is not { } tutorial || tutorial.Id != id)
            return;
        State.Completed.Add(tutorial.Quest);
        State.Current = 0;
        if (tutorial.IsDone(this) && World.Tables.Quests.First(row => row.ID == tutorial.Quest) is { RewardResource: { } resource } row)
        {
            Get<Wallet>().Add(resource, row.RewardAmount ?? 0);
            Get<Wallet>().SendBalances();
        }
        StartNext();
    }
}
