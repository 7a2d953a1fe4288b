/*
 * Plays a guild's common life: the rivalry, the quest board, boosts and the wheel. The Make
 * methods build the server's states afresh at each call, Visit sends them with Tell, and QuestAt
 * finds a paper on the board by its place. Sending a state again replaces the one before, which is
 * how the steps play a new day, a Monday or a finished board. The quest indices and ids in Visit
 * rely on the order in which MakeState lays out the board.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;

namespace Zorth.Scenes;

/// <summary>What a guild does together: its board, boosts, wheel and rivalry.</summary>
public sealed class GuildPlay : GuildScene
{
    /// <summary>
    /// MakeRivalry numbers its guilds from 100, so the own one is the second there, Tideborn.
    /// </summary>
    private const uint Own = 101;

    /// <summary>
    /// One board with twelve quests and a present waiting among the boosts. A new call gives new
    /// objects, so what a step claimed before is open again.
    /// </summary>
    private static GuildQuestState MakeState()
    {
        var board = new GuildQuestBoard { epoch = 600, level = 1, reward = { new Reward { resource = new Proto.Resource { type = ResourceType.Type.HC, amount = 10 } } } };
        // The "and" binds first: every third quest from 301 to 331, which are eleven, and 345 as
        // the twelfth. So place 0 is 301, place 2 is 307 and place 11 is 345.
        foreach (var (row, i) in StaticData.Quests.Where(row => row.ID is >= 301 and <= 333 && (row.ID - 301) % 3 == 0 || row.ID == 345).Select((row, i) => (row, i)))
        {
            var need = QuestRules.ObjectivesOf(QuestRules.StepOf(row, 0))[0].Count;
            // The place decides the state: 3 and 8 are claimed, 2 waits to be claimed, the others
            // are under way. Those three have their full count, the rest i thirteenths of it,
            // rounded down: of 26, place 5 has 10. As i ends at 11, an open quest is never full.
            board.quests.Add(new Quest
            {
                quest_id = 1000 + row.ID,
                quest_type_id = row.ID,
                category = QuestCategory.Category.GUILD_QUEST,
                state = i is 3 or 8 ? Quest.State.CLAIMED : i == 2 ? Quest.State.COMPLETE : Quest.State.IN_PROGRESS,
                selected = i is 0 or 6,
                contributors = (uint)i,
                progress = { i is 2 or 3 or 8 ? need : (uint)(need * i / 13) },
                reward = { new Reward { resource = new Proto.Resource { type = ResourceType.Type.SC_GUILD, amount = 3 } } },
            });
        }
        return new GuildQuestState
        {
            boards = { board },
            boards_reset_frame = 30 * 224_000,
            active_normal_boosts = 2,
            claimable_boosts = { new ClaimableQuestBoost { type = Boost.BIG_SINGLE, sender = 2000, sender_info = Card(0) } },
        };
    }

    /// <summary>On Mondays the old board comes first, as long as something on it can be claimed.</summary>
    private static GuildQuestState MakeMonday(bool isClaimed)
    {
        // Two calls, so that the boards share no quests and changing the old one leaves the new
        // one alone.
        var (state, old) = (MakeState(), MakeState().boards[0]);
        // An epoch of 599 against 600 marks the board as the older one.
        old.epoch--;
        // Ids move up by 1000, from 1301 to 2301, so that no quest is found on both boards. Unless
        // all is claimed, open quests expire and the complete one stays to be claimed.
        foreach (var quest in old.quests)
            (quest.quest_id, quest.state) = (quest.quest_id + 1000, isClaimed ? Quest.State.CLAIMED : quest.state == Quest.State.IN_PROGRESS ? Quest.State.EXPIRED : quest.state);
        // Added behind the new board although it is shown first, so the place in the list can't be
        // what decides.
        state.boards.Add(old);
        // MakeState selects places 0 and 6. Without this, the reminder to choose quests would have
        // less to remind of.
        state.boards[0].quests.ForEach(quest => quest.selected = false);
        return state;
    }

    /// <summary>
    /// The guilds stand in order of falling score, and rank counts from 0.
    /// </summary>
    private static GuildRivalryLeaderboard MakeRivalry(uint id, bool isOver)
    {
        var board = new GuildRivalryLeaderboard { rivalry_id = id };
        (string Name, uint Score, uint Prize)[] guilds = [("Gannet Club", 18, 20), ("Tideborn", 16, 15),
            ("Salt & Rope", 13, 12), ("Northern Lights", 9, 9), ("The Long Wake", 6, 6), ("Driftwood", 2, 4)];
        for (var i = 0; i < guilds.Length; i++)
            board.entries.Add(new GuildRivalryEntry
            {
                guild_id = 100 + (uint)i,
                guild_name = guilds[i].Name,
                quests_completed = guilds[i].Score,
                guild_token_reward = guilds[i].Prize,
                members = 20,
                member_cap = 30,
                rank = (uint)i,
                top_contrib_user_name = Card(i).name
            });
        // Only a rivalry that is over has something to claim. The 15 is the prize of the second
        // guild, the own one.
        if (isOver)
            board.unclaimed_reward = new Proto.Resource { type = ResourceType.Type.SC_GUILD, amount = 15 };
        return board;
    }

    private static RaffleState MakeRaffle()
    {
        var state = new RaffleState();
        // The golden one first: the client knows their order.
        foreach (var board in StaticData.RaffleBoards.Reverse())
        {
            var raffle = new RaffleState.Raffle { raffle_id = board.RaffleBoard, reset_time = 30 * 300_000 };
            // Counts from 1 because the bundle names do.
            for (var i = 1; i <= board.Slots; i++)
            {
                // A board that gives no currency has level 0 here, and its bundles are called
                // RAFFLE_BONUS_1 and so on. On the others the levels go round: slot 1 has 2, slot
                // 2 has 3, slot 3 has 1, so slot 1 looks for RAFFLE_2_1. The slot itself is told a
                // level of at least 1, and Single throws unless exactly one bundle has the name.
                var level = board.GiveCurrency == null ? 0 : i % 3 + 1;
                raffle.slots.Add(new RaffleSlot
                {
                    level = (uint)Math.Max(level, 1),
                    bundle_id = StaticData.Bundles.Single(row => row.BundleID == (level == 0 ? $"RAFFLE_BONUS_{i}" : $"RAFFLE_{level}_{i}")).ID
                });
            }
            state.raffles.Add(raffle);
        }
        return state;
    }

    /// <summary>
    /// Looks the paper up at each call, since a newly told state may have changed the board
    /// meanwhile.
    /// </summary>
    private SceneObject QuestAt(int i) => Guild.Find("In/Pages/Quests/Board/Papers/Viewport/Content")!.Children[i];

    protected override void Visit()
    {
        ZorthResources.Set(ResourceType.Type.SC_GUILD_BONUS, 7);
        Then("the guild", () =>
        {
            Tell(MakeState());
            Tell(new GroupMembership { info = MakeGuild(Own, 12, Group.MemberFlags.MEMBER_NONE) });
            Tell(MakeRaffle());
            // Rivalry 7 is over with its prize unclaimed, which opens the dialog; 8 is the one
            // that begins after the claim.
            Tell(MakeRivalry(7, true));
            Tell(MakeRivalry(8, false));
        }, 0.4f);
        ThenSee("the end of the rivalry is told", () => DialogManager.Instance!.TopMostDialog is RivalryEndedDialog);
        ThenTapTop("Go");
        ThenSee("its results", () => Guild.Find("In/Pages/Rivals/Over")!.Active);
        // The rivalry's entry speaks of 20 members, so 13 can only come from the guild itself.
        ThenSee("the own guild has the members that its page tells", () => Guild.Find("In/Pages/Rivals/Over")!.GetAllInChildren<Label>().Exists(label => label.Text == "13/30"));
        ThenTapIn("In/Pages/Rivals/Over/Share/Claim");
        ThenSee("then a new one begins", () => Guild.Find("In/Pages/Rivals/Lanes/Start")!.Active);
        ThenTapIn("In/Pages/Rivals/Lanes/Start");
        ThenSee("the boats are under way", () => Guild.Find("In/Pages/Rivals/Lanes/Head/Time")!.Active);
        ThenTapIn("In/Tabs/Quests");
        Then("look at a quest", () => Tap(QuestAt(0)), 0.4f);
        // The quest's id is that of place 0, the one just opened. The third helper has made no
        // progress and must not be listed.
        Then("who helped", () => Tell(new QuestContributors
        {
            quest_id = 1301,
            contribs =
            {
                new QuestContribution { user_id = PlayedMap.PlayerID, progress = 2, rank = 1,
                    trophies = 4, bonus_resources = { new Proto.Resource { type = ResourceType.Type.SC_GUILD, amount = 2 } } },
                new QuestContribution { user_id = 2000, progress = 5.9f, rank = 0, trophies = 2, member_info = Card(0) },
                new QuestContribution { user_id = 2001, progress = 0, rank = 2, member_info = Card(1) },
            },
        }), 0.3f);
        // The 5 is the quest's reward of 3 and the player's bonus of 2.
        ThenSee("two did, and the bonus counts", () => Top("Total/Row/Reward").Require<PriceLabel>().Cost?.Value == 5
            && Top("Helpers/All/List").Require<RecyclingScroll>().Entries.Count(row => row.Active) == 2);
        ThenTapTop("Acts/Back");
        ThenTapTop("Close");
        Then("look at one that a ship is good for", () => QuestAt(11).Require<GuildQuest>().ShowInfo(), 0.4f);
        ThenSee("it tells by how much", () => Top("Paper/Task").Require<Label>().Text.Contains("Counts 2 times with"));
        ThenTapTop("Close");
        // Places 0 and 6 are selected already, so this would be the third.
        Then("look at a third", () => Tap(QuestAt(1)), 0.4f);
        ThenTapTop("Acts/Select");
        ThenSee("that takes premium", () => DialogManager.Instance!.TopMostDialog is ConfirmationDialog);
        Then("look at that", () => ((ConfirmationDialog)DialogManager.Instance!.TopMostDialog!).OkClicked(), 0.4f);
        ThenSee("it is in the shop", () => Engine.Scenes.FindOne<IAPShopDialog>() != null && !Guild.Active);
        Then("back to the guild", GuildUI.ShowQuestsView, 0.4f);
        Then("look at a done one", () => QuestAt(2).Require<GuildQuest>().ShowInfo(), 0.4f);
        // Replaces the quests while the dialog shows one of them. The claim that follows must
        // reach the new quest 1307 and not the one the dialog was opened with.
        Then("at midnight all quests come anew", () => Tell(MakeState()));
        Then("who helped", () => Tell(new QuestContributors { quest_id = 1307 }), 0.3f);
        ThenTapTop("Acts/Claim");
        ThenSee("its reward is taken once", () => QuestAt(2).Find("Stamp")!.Active && QuestsController.FindQuest(1307)!.state == Quest.State.CLAIMED);
        // Makes the quest at place 2 claimable again, to claim it this time from the paper itself.
        Then("the next day", () => Tell(MakeState()));
        Then("claim one", () => Tap(QuestAt(2).Find("Claim")!), 0.4f);
        ThenSee("it is stamped", () => QuestAt(2).Find("Stamp")!.Active);
        Then("on Monday the old board is still there", () => Tell(MakeMonday(false)), 0.3f);
        ThenSee("it tells that the next one waits", () => Guild.Find("In/Pages/Quests/Facts/Next")!.ActiveInScene && !Guild.Find("In/Pages/Quests/Facts/Time")!.Active);
        ThenSee("who has chosen nothing is reminded", () => QuestsController.CountSelectableQuests() > 0);
        // With every quest claimed the page changes from its facts to the board's reward, and the
        // new board must wait until that is taken.
        Then("all on it is claimed", () => Tell(MakeMonday(true)), 0.3f);
        ThenSee("the next one waits behind that, too", () => Guild.Find("In/Pages/Quests/Claim/Next")!.ActiveInScene && !Guild.Find("In/Pages/Quests/Claim/Time")!.Active);
        ThenTapIn("In/Pages/Quests/Claim/Take");
        ThenSee("it comes up", () => Guild.Find("In/Pages/Quests/Facts/Time")!.ActiveInScene);
        ThenTapIn("In/Tabs/Boosts");
        Then("take the present", () => Tap(Guild.Find("In/Pages/Boosts/Boosts")!.Children[2].Find("Claim")!), 0.2f);
        ThenSee("nothing can be bought for a moment", () => !Guild.Find("In/Pages/Boosts/Boosts")!.Children[2].Find("Buy")!.Require<ControlGroup>().Interactable);
        ThenTapIn("In/Tabs/Raffle");
        ThenSee("the badges of both have gone", () => !Guild.Find("In/Tabs/Boosts/New")!.Active && !Guild.Find("In/Tabs/Raffle/New")!.Active);
        ThenTapIn("In/Pages/Raffle/Side/Draw", 0.5f);
        // The draw is under way and its answer still to come; a new state in between must not
        // disturb it.
        Then("other cards come while the light runs", () => Tell(MakeRaffle()));
        // The long wait lets the light run out before the prize is looked for.
        Then("the answer", () => Tell(new RaffleResult { slot = 3, next_bundle_id = 72, next_level = 2 }), 6);
        ThenSee("the prize is shown", () => DialogManager.Instance!.TopMostDialog is RewardDialog);
        Then("all quests are claimed", () =>
        {
            // The prize's dialog has to go first, as it would lie over the guild's tabs.
            DialogManager.Instance!.PopAllDialogs();
            var state = MakeState();
            state.boards[0].quests.ForEach(quest => quest.state = Quest.State.CLAIMED);
            Tell(state);
        });
        ThenTapIn("In/Tabs/Quests");
        // Epoch and level are those of MakeState's board. Two helpers are level at 30 trophies,
        // and the one with 50 comes last, so the message brings no order of its own.
        Then("the best", () => Tell(new BoardContributors
        {
            epoch = 600,
            level = 1,
            contributors = { new BoardContribution { user_id = PlayedMap.PlayerID, trophies = 30 },
            new BoardContribution { user_id = 2000, trophies = 30 }, new BoardContribution { user_id = 2003, trophies = 50, member_info = Card(3) } }
        }), 0.3f);
        ThenTapIn("In/Pages/Quests/Claim/Take");
        ThenSee("every board is done", () => Guild.Find("In/Pages/Quests/AllDone")!.Active);
    }
}
