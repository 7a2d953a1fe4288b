using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Gives the lessons in the harbour, one at a time and each when it makes sense: as quests, whose steps on the screen are the client's.
/// What is learnt is paid once; whoever leaves a lesson has had it.
/// </summary>
[HubOrder(HubStep.Rest)]
public sealed class Tutorials : Feature
{
    private const string FirstChest = "BOX_FIRST";

    /// <summary>Other quests are numbered from 1 as they come, and never get this far.</summary>
    private const uint FirstId = 1_000_000;

    /// <summary>From so many in the store room on something can be spared.</summary>
    private const int SpareItems = 3;

    /// <param name="Battles">How many must have been fought.</param>
    /// <param name="IsEarly">Doesn't count among the lessons of a visit, of which there is one.</param>
    /// <param name="Prepare">Gives what the lesson is about.</param>
    private sealed record Tutorial(uint Quest, int Battles, Func<Tutorials, bool> CanBeDone, Func<Tutorials, bool> IsDone, bool IsEarly = false, Action<Tutorials>? Prepare = null)
    {
        /// <summary>The number of the quest that the player has; <see cref="Quest"/> is the row in the table of quests.</summary>
        public uint Id => FirstId + Quest;
    }

    private static readonly Tutorial[] s_lessons =
    [
        new(200003, 1, _ => true, lessons => lessons.Chest == null, true, lessons => lessons.BringChest()),
        new(200004, 1, lessons => lessons.GunsAboard == 1 && lessons.Get<PlayerInventory>().State.ItemsIn(PlayerInventory.Grid).Any(IsGun), lessons => lessons.GunsAboard > 1, true),
        new(200001, 2, lessons => lessons.CanUpgrade, lessons => lessons.Get<PlayerInventory>().FittedItems.Exists(thing => thing.Xp > 0)),
        new(200002, 3, lessons => lessons.Account.Get<CrewState>() is { Training: null, Levels.Count: 0 } && lessons.Get<Wallet>()[ResourceType.Type.SC_CREW] >= 40,
            lessons => lessons.Account.Get<CrewState>() is { Training: not null } or { Levels.Count: > 0 }),
        new(200005, 7, lessons => !lessons.State.HasScrapped && lessons.Get<PlayerInventory>().State.ItemsIn(PlayerInventory.Grid).Count(IsSpare) >= SpareItems, lessons => lessons.State.HasScrapped),
        new(200006, 10, lessons => !lessons.IsPainted && lessons.Get<Skins>().IsUnlocked, lessons => lessons.IsPainted, Prepare: lessons => lessons.Get<Skins>().GiveTutorialSkin()),
    ];

    private int m_thisVisit;

    private TutorialState State => Account.Get<TutorialState>();

    private Tutorial? Current => Array.Find(s_lessons, lesson => lesson.Quest == State.Current);

    private StoredItem? Chest => Get<PlayerInventory>().State.Items.Find(thing => BaseItemRow.GetRow<ItemBoxRow>(thing.Type)?.IDText == FirstChest);

    private static bool IsGun(StoredItem thing) => thing.ToItem() is InventoryItem { IsAimed: true };

    private static bool IsSpare(StoredItem thing) => thing.ToItem() is InventoryItem { Scrap: not null };

    private bool IsPainted => Get<PlayerInventory>().State.ItemsIn(PlayerInventory.Skins).Any(pot => pot.PowerScore == Skins.EquippedPowerScore);

    private int GunsAboard => Get<PlayerInventory>().FittedItems.Count(IsGun);

    private bool CanUpgrade => Get<PlayerInventory>().FittedItems.Find(thing => thing.Index == 0)?.ToItem() is InventoryItem { Level: 1, LevelUpPrices: { } prices }
        && prices.All(price => Get<Wallet>()[price.Type] >= price.Value);

    protected internal override void Start()
    {
        // What can't be read any more was learnt even so.
        if (Account.LoadResult == AccountLoadResult.Salvaged && State is { Completed.Count: 0, Current: 0 })
            State.Completed.AddRange(s_lessons.Select(lesson => lesson.Quest));
        On<ClaimQuestReward>(message => Settle(message.quest_id));
        // For developers: the lesson ends without having been done.
        On<DebugCompleteQuest>(message =>
        {
            if (Current is not { } lesson || lesson.Id != message.quest_id)
                return;
            Send(new QuestComplete { quest_id = lesson.Id });
            Get<Quests>().SendQuests(Describe(lesson, Quest.State.COMPLETE));
        });
    }

    protected internal override void OnPlayerAction(PlayerAction action) => State.HasScrapped |= action.Trigger == QuestTrigger.Trigger.SCRAP_ITEM;

    protected internal override void EnterHub()
    {
        m_thisVisit = 0;
        // What was learnt before the connection was lost is paid now.
        if (Current is { } done && done.IsDone(this))
            Settle(done.Id);
        else if (Current is { } same)
            Tell(same);
        else
            Next();
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && !m_isTold && Current is { } lesson && lesson.IsDone(this))
        {
            m_isTold = true;
            Send(new QuestComplete { quest_id = lesson.Id });
        }
    }

    /// <summary>The client knows that the present lesson is done.</summary>
    private bool m_isTold;

    private void Next()
    {
        if (!Server.Options.StartsWithTutorial)
            return;
        var profile = Account.Get<ProfileState>();
        var battles = profile.CasualMatches + profile.RankedMatches + profile.FreeForAllMatches;
        var next = Array.Find(s_lessons, lesson => !State.Completed.Contains(lesson.Quest) && battles >= lesson.Battles && (lesson.IsEarly || m_thisVisit == 0) && lesson.CanBeDone(this));
        if (next == null)
            return;
        State.Current = next.Quest;
        next.Prepare?.Invoke(this);
        Tell(next);
    }

    private void BringChest()
    {
        if (Chest == null)
            Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(FirstChest)!.ID);
    }

    private void Tell(Tutorial lesson)
    {
        m_isTold = false;
        m_thisVisit++;
        Send(new NewQuest { quest = Describe(lesson, Quest.State.IN_PROGRESS) });
    }

    private static Quest Describe(Tutorial lesson, Quest.State state) => new() { quest_id = lesson.Id, quest_type_id = lesson.Quest, state = state, category = QuestCategory.Category.TUTORIAL };

    private void Settle(uint id)
    {
        if (Current is not { } lesson || lesson.Id != id)
            return;
        State.Completed.Add(lesson.Quest);
        State.Current = 0;
        if (lesson.IsDone(this) && World.Tables.Quests.First(plan => plan.ID == lesson.Quest) is { RewardResource: { } resource } plan)
        {
            Get<Wallet>().Add(resource, plan.RewardAmount ?? 0);
            Get<Wallet>().SendBalances();
        }
        Next();
    }
}
