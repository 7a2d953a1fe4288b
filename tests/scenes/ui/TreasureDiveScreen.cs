/*
 * Plays a whole treasure dive against server messages made by hand. State builds the dive's
 * condition and Result tells what the chests held; after a chest is opened the result is told
 * first and the new state after it, as the screen needs both to move on. The run goes from level
 * 10 through a won chest, a mine, a paid revival and the claim to the next dive. The last steps
 * check where the shop's Back leads, depending on how the shop was entered.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A treasure dive: deeper with each chest, into a mine, on again, and home with all of it.</summary>
public sealed class TreasureDiveScreen : ShopScene
{
    /// <summary>The gauge reaches over the edge.</summary>
    internal override string[] MeantSo => ["/Gauge/"];

    private SceneObject Screen => Hub.Find("Views/Dive")!;

    /// <summary>
    /// Makes a new message on each call, so a step may change its copy before telling it. Without
    /// changes it is a dive that is open and not failed, with 20 pearls as the price of a revival.
    /// </summary>
    private static TOFState State(uint level, uint chests = 5)
    {
        var state = new TOFState { tof_id = 1, level = level, slot_count = chests, max_level = 25, retry_price = new Resource { type = ResourceType.Type.HC, amount = 20 } };
        // Each row gives a level and the three rarities of its loot, up to max_level 25.
        foreach (var (rich, rarities) in new (uint, uint[])[] { (5, [1, 1, 2]), (10, [2, 2, 3]), (15, [2, 3, 3]), (20, [3, 3, 4]), (25, [4, 4, 5]) })
        {
            var row = new TOFState.LootLevel { level = rich };
            row.rarities.AddRange(rarities);
            state.loot_levels.Add(row);
        }
        return state;
    }

    private static Reward Of(ResourceType.Type type, uint amount) => new() { resource = new Resource { type = type, amount = amount } };

    /// <summary>
    /// Seven rewards, but two are the same patch kit, which share one entry; the catch therefore
    /// shows 6.
    /// </summary>
    private static TOFState AtTen()
    {
        var state = State(10);
        state.restored_rewards.AddRange([Of(ResourceType.Type.SC_ITEM, 2450), Of(ResourceType.Type.SC_CREW, 880), Of(ResourceType.Type.HC, 45), Of(ResourceType.Type.SC_UPGRADE_R3, 14),
            new Reward { item_id = IdOf("PATCH_KIT_R2_E1") }, new Reward { item_id = IdOf("PATCH_KIT_R2_E1") }, new Reward { item_id = IdOf("LONG_GUN_R3_E1") }]);
        return state;
    }

    private void Result(bool success, params Reward[] rewards)
    {
        var result = new TOFResult { tof_id = 1, success = success };
        result.all_rewards.AddRange(rewards);
        Tell(result);
    }

    /// <summary>
    /// Places count from 0, so OpenChest(1) taps the second chest.
    /// </summary>
    private void OpenChest(int place) => Tap(Screen.Find("Chests/Row")!.Children[place].Find("Place/Body/Closed")!);

    protected override void Visit()
    {
        Then("the server tells of a dive", () => Tell(AtTen()));
        ThenTapIn(null, "Harbour/SideButton/Open", 0.6f);
        ThenSee("there is a door to it", () => Hub.Find("Side/Panel/Doors/Viewport/Content/Dive")!.Active);
        ThenTapIn(null, "Side/Panel/Doors/Viewport/Content/Dive", 0.8f);
        ThenSee("five chests, and the catch so far", () => Screen.Find("Chests/Row")!.Children.Count == 5 && Screen.Find("Chests/Catch/List")!.GetAllInChildren<TreasureDiveItemReward>().Count == 6);
        Then("the second one", () => OpenChest(1));
        Then("it holds a gun", () =>
        {
            // One reward for each of the five chests. The torpedo is at index 1, the place just
            // opened, and adds the seventh entry to the catch. The state told next has no
            // restored_rewards, so the earlier six must be kept by the screen.
            Result(true, Of(ResourceType.Type.HC, 10), new Reward { item_id = IdOf("TORPEDO_R4_E1") },
                new Reward(), new Reward { item_id = IdOf("DECK_GUN_R2_E1") }, new Reward { item_id = IdOf("DECK_GUN_R3_E1") });
            Tell(State(11));
        }, 1);
        // Does nothing but let four seconds pass, so that the reward has arrived and the next
        // level's chests stand before the check.
        Then("it comes along", () => { }, 4);
        ThenSee("a level deeper", () => Screen.Find("Chests/Catch/List")!.GetAllInChildren<TreasureDiveItemReward>().Count == 7 && Screen.Find("Chests/Row")!.GetAllInChildren<DiveChest>().Count == 5);
        Then("the first one", () => OpenChest(0));
        Then("a mine", () =>
        {
            // The empty reward is at index 0, the chest just opened. With success false, none of
            // the others joins the catch.
            Result(false, new Reward(), Of(ResourceType.Type.HC, 5), Of(ResourceType.Type.SC_ITEM, 190), Of(ResourceType.Type.SC_CREW, 95), Of(ResourceType.Type.SC_UPGRADE_R3, 5));
            // Still level 11, but with four chests, as the one with the mine is used up; last_slot
            // names its place.
            var state = State(11, 4);
            (state.failed, state.last_slot) = (true, 0);
            Tell(state);
        }, 1.4f);
        ThenSee("up or on", () => Screen.Find("Chests/Catch/Buttons/Revive")!.ActiveInScene
            && Screen.Find("Chests/Catch/Buttons/GiveUp")!.ActiveInScene && !Screen.Find("Chests/Catch/Buttons/Claim")!.Active);
        // The opened chest is still among the row's children, shrunk to a scale of 0, while the
        // others must be at exactly 1. It leaves the row when the dive goes on.
        ThenSee("its chest is gone, the others stand still",
            () => Screen.Find("Chests/Row")!.GetAllInChildren<DiveChest>().Select((chest, i) => chest.Body.LocalScale.X == (i == 0 ? 0 : 1)).All(isSo => isSo));
        Then("give up?", () => Tap(Screen.Find("Chests/Catch/Buttons/GiveUp")!), 0.5f);
        // Closing the question gives nothing up, so the revival can still be chosen.
        Then("no", () => DialogManager.Instance!.CloseCurrent(), 0.3f);
        Then("on", () => Tap(Screen.Find("Chests/Catch/Buttons/Revive")!), 0.2f);
        // 640 - 20 = 620, taken at the tap. The 45 pearls in the catch are not in the balance,
        // since nothing has been claimed.
        ThenSee("it is paid", () => ZorthResources.Get(ResourceType.Type.HC) == 620);
        // The same state without failed is the server's yes to the revival: same level, four
        // chests.
        Then("the mine goes", () =>
        {
            var state = State(11, 4);
            state.last_slot = 0;
            Tell(state);
        }, 1.5f);
        ThenSee("four chests are left", () => Screen.Find("Chests/Row")!.GetAllInChildren<DiveChest>().Count == 4);
        Then("home with it", () => Tap(Screen.Find("Chests/Catch/Buttons/Claim")!), 0.6f);
        // Seven entries as before the mine, so neither the mine nor the revival changed the catch.
        ThenSee("all of it once more", () => Screen.Find("Summary/List")!.GetAllInChildren<TreasureDiveItemReward>().Count == 7);
        Then("claim it", () => Tap(Screen.Find("Summary/Claim")!), 0.2f);
        // The claimed result closes the old dive, and the state after it brings the next, with its
        // own tof_id. As next_available is set, that one shows a wait and a price instead of
        // chests.
        Then("it is claimed", () =>
        {
            Tell(new TOFResult { tof_id = 1, success = true, claimed = true });
            var state = State(1);
            (state.tof_id, state.next_available, state.retry_price.amount) = (2, 30 * 18_720, 60);
            Tell(state);
        }, 0.4f);
        ThenSee("back in the harbour", () => !Screen.Active);
        Then("have another look", () => Doors.Open("dive"), 0.6f);
        ThenSee("the next one takes time, or pearls", () => Screen.Find("Entry/Wait")!.ActiveInScene);
        Then("dive in now", () => Tap(Screen.Find("Entry/Buy")!), 0.2f);
        // Without next_available the same dive is open at once, which is the server's answer to
        // the purchase.
        Then("it is paid, and the water is open", () =>
        {
            var state = State(1);
            state.tof_id = 2;
            Tell(state);
        }, 0.8f);
        // Claim is hidden on the first level, where nothing has been caught yet.
        ThenSee("the first level", () => Screen.Find("Chests/Row")!.GetAllInChildren<DiveChest>().Count == 5 && !Screen.Find("Chests/Catch/Buttons/Claim")!.Active);
        Then("for more pearls", () => Tap(Screen.Find("Pearls/Add")!), 0.5f);
        ThenTapIn(Shop, "Back");
        // The shop was opened from the dive, so its Back returns there.
        ThenSee("back in the water", () => Screen.ActiveInScene);
        Then("once more", () => Tap(Screen.Find("Pearls/Add")!), 0.5f);
        // Going by way of the shipyard breaks that link: the shop opened after it must lead home,
        // with neither screen left active.
        Then("and from there to the yard", () => Doors.Open("shipyard"), 0.5f);
        Then("later to the shop", () => Doors.Open("shop"), 0.5f);
        ThenTapIn(Shop, "Back");
        ThenSee("that way leads home", () => !Screen.Active && !Shop.Active);
        Then("to the chests", () => Doors.Open("dive"), 0.5f);
        Then("away", () => Tap(Screen.Find("Back")!), 0.3f);
    }
}
