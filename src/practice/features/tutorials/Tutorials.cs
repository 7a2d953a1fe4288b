using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Gives the player the harbour's tutorials, one at a time and each when it makes sense: as quests, whose steps on the screen are the client's.
/// Each is paid once, and one that was left doesn't come again.
/// </summary>
[HubOrder(HubStep.Others)]
public sealed class Tutorials : Feature
{
    private const string FirstChest = "BOX_FIRST";

    /// <summary>First number of the tutorials' quests: other quests are numbered from 1 as they come, and never get this far.</summary>
    private const uint FirstId = 1_000_000;

    /// <summary>Items in the store room from which on the player can spare one to scrap.</summary>
    private const int SpareItems = 3;

    /// <param name="Battles">How many battles must have been fought.</param>
    /// <param name="IsEarly">Comes beside the one tutorial that a visit to the harbour may bring.</param>
    /// <param name="Prepare">Gives what the tutorial is about.</param>
    private sealed record Tutorial(uint Quest, int Battles, Func<Tutorials, bool> CanBeDone, Func<Tutorials, bool> IsDone, bool IsEarly = false, Action<Tutorials>? Prepare = null)
    {
        /// <summary>The number of the quest that the player has; <see cref="Quest"/> is the row in the table of quests.</summary>
        public uint Id => FirstId + Quest;
    }

    private static readonly Tutorial[] s_tutorials =
    [
        new(200003, 1, _ => true, tutorials => tutorials.Chest == null, true, tutorials => tutorials.GiveChest()),
        new(200004, 1, tutorials => tutorials.GunsAboard == 1 && tutorials.Get<PlayerInventory>().State.ItemsIn(PlayerInventory.StoreRoom).Any(IsGun), tutorials => tutorials.GunsAboard > 1, true),
        new(200001, 2, tutorials => tutorials.CanUpgrade, tutorials => tutorials.Get<PlayerInventory>().FittedItems.Exists(thing => thing.Xp > 0)),
        new(200002, 3, tutorials => tutorials.Account.Get<CrewState>() is { Training: null, Levels.Count: 0 } && tutorials.Get<Wallet>()[ResourceType.Type.SC_CREW] >= 40,
            tutorials => tutorials.Account.Get<CrewState>() is { Training: not null } or { Levels.Count: > 0 }),
        new(200005, 7, tutorials => !tutorials.State.HasScrapped && tutorials.Get<PlayerInventory>().State.ItemsIn(PlayerInventory.StoreRoom).Count(IsSpare) >= SpareItems,
            tutorials => tutorials.State.HasScrapped),
        new(200006, 10, tutorials => !tutorials.HasSkin && tutorials.Get<Skins>().IsUnlocked, tutorials => tutorials.HasSkin, Prepare: tutorials => tutorials.Get<Skins>().GiveTutorialSkin()),
    ];

    private int m_sentThisVisit;

    private TutorialState State => Account.Get<TutorialState>();

    private Tutorial? Current => Array.Find(s_tutorials, tutorial => tutorial.Quest == State.Current);

    private StoredItem? Chest => Get<PlayerInventory>().State.Items.Find(thing => BaseItemRow.GetRow<ItemBoxRow>(thing.Type)?.IDText == FirstChest);

    private static bool IsGun(StoredItem thing) => thing.ToItem() is InventoryItem { IsAimed: true };

    private static bool IsSpare(StoredItem thing) => thing.ToItem() is InventoryItem { Scrap: not null };

    private bool HasSkin => Get<PlayerInventory>().State.ItemsIn(PlayerInventory.Skins).Any(pot => pot.PowerScore == Skins.EquippedPowerScore);

    private int GunsAboard => Get<PlayerInventory>().FittedItems.Count(IsGun);

    private bool CanUpgrade => Get<PlayerInventory>().FittedItems.Find(thing => thing.Index == 0)?.ToItem() is InventoryItem { Level: 1, LevelUpPrices: { } prices }
        && prices.All(price => Get<Wallet>()[price.Type] >= price.Value);

    protected internal override void Start()
    {
        // An old account whose tutorials can't be read has had them all.
        if (Account.LoadResult == AccountLoadResult.Salvaged && State is { Completed.Count: 0, Current: 0 })
            State.Completed.AddRange(s_tutorials.Select(tutorial => tutorial.Quest));
        On<ClaimQuestReward>(message => FinishTutorial(message.quest_id));
        // For developers: the tutorial ends without having been done.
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
        m_sentThisVisit = 0;
        // What was done before the connection was lost is paid now.
        if (Current is { } done && done.IsDone(this))
            FinishTutorial(done.Id);
        else if (Current is { } same)
            SendTutorial(same);
        else
            StartNext();
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && !m_isDoneSent && Current is { } tutorial && tutorial.IsDone(this))
        {
            m_isDoneSent = true;
            Send(new QuestComplete { quest_id = tutorial.Id });
        }
    }

    /// <summary>The client was sent that the present tutorial is done.</summary>
    private bool m_isDoneSent;

    private void StartNext()
    {
        if (!Server.Options.StartsWithTutorial)
            return;
        var profile = Account.Get<ProfileState>();
        var battles = profile.CasualMatches + profile.RankedMatches + profile.FreeForAllMatches;
        var next = Array.Find(s_tutorials, tutorial => !State.Completed.Contains(tutorial.Quest) && battles >= tutorial.Battles
            && (tutorial.IsEarly || m_sentThisVisit == 0) && tutorial.CanBeDone(this));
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
        m_sentThisVisit++;
        Send(new NewQuest { quest = Describe(tutorial, Quest.State.IN_PROGRESS) });
    }

    private static Quest Describe(Tutorial tutorial, Quest.State state) => new() { quest_id = tutorial.Id, quest_type_id = tutorial.Quest, state = state, category = QuestCategory.Category.TUTORIAL };

    private void FinishTutorial(uint id)
    {
        if (Current is not { } tutorial || tutorial.Id != id)
            return;
        State.Completed.Add(tutorial.Quest);
        State.Current = 0;
        if (tutorial.IsDone(this) && World.Tables.Quests.First(plan => plan.ID == tutorial.Quest) is { RewardResource: { } resource } plan)
        {
            Get<Wallet>().Add(resource, plan.RewardAmount ?? 0);
            Get<Wallet>().SendBalances();
        }
        StartNext();
    }
}
