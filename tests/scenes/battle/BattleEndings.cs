/*
 * Takes things away from a running battle one after another and checks that the screen lets go of
 * them. Play queues the steps: a click or a server message goes in, a wait lets it work, and a
 * step with no wait looks at the outcome. The order counts, since a ship must be locked before its
 * loss can clear the target, and the own ship sinks last, after the steps that use her gun.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>What ends, ends: locks, signs, effects and pauses leave nothing behind.</summary>
public sealed class BattleEndings : SampleBattle
{
    private const uint Mate = 3, Hidden = 6, Sunk = 7, Gone = 8;

    protected override ArenaRules Rules => new() { match_type = Data.MatchType.Type.CASUAL, time_limit = 9000 };

    private static Boat ShipOf(uint player) => InstanceController.Instance!.Boats[player];

    /// <summary>
    /// Null stands for a missing controller as well as a missing sign, but the ship itself must
    /// still be in Boats.
    /// </summary>
    private static PlayerIndicator? SignOf(uint player) => ShipOf(player).Get<PlayerIndicatorController>()?.Indicator;

    private static Boat? Target => Aiming.Instance?.GetTargeting().CurrentTarget;

    /// <summary>
    /// The index is the button's place among the children: 0 is the gun and 1 the patch kit, as
    /// told in Begin.
    /// </summary>
    private static string Seconds(int skill) => CombatSkills.Instance!.Object.Children[skill].Find("Seconds")!.Require<Label>().Text;

    private static int Effects => Hud.Find("Effects/Good")!.Children.Count(icon => icon.Active);

    /// <summary>
    /// Looks in the same step as the click, so target and mark have to change at once, without
    /// waiting for a frame.
    /// </summary>
    private void ThenLock(uint player) => Then("lock " + player, () =>
    {
        ShipOf(player).Require<ClickableShip>().NotifyShipClicked();
        Assert.Equal(ShipOf(player), Target);
        Assert.True(SignOf(player)!.Object.Find("Group/Locked")!.Active);
    }, 0.2f);

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1", "PATCH_KIT_R4_E1");

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 200), 0.5f);
        ThenLock(Hidden);
        Then("a mate is no target", () =>
        {
            // The lock on Hidden must outlast this click: a mate is refused without dropping the
            // target already held.
            ShipOf(Mate).Require<ClickableShip>().NotifyShipClicked();
            Assert.Equal(ShipOf(Hidden), Target);
        }, 0);
        Then("out of sight", () => Tell(new VisibilityLost { ship_id = Hidden, timestamp = FrameIn(0) }), 1.5f);
        Then("no target, no ship, no sign", () =>
        {
            Assert.Null(Target);
            // A ship out of sight keeps its entry in Boats, which ShipOf needs here; a missing
            // sign counts as off.
            Assert.False(ShipOf(Hidden).Object.ActiveInScene || SignOf(Hidden) is { IsOn: true });
        }, 0);
        ThenLock(Sunk);
        Then("sunk", () => TellDeath(Sunk, Own, "DECK_GUN_R1_E1"), 2.5f);
        Then("no target, no sign", () => Assert.True(Target == null && SignOf(Sunk) is not { IsOn: true }), 0);
        Then("gone", () => Tell(new RemoveBoat { object_id = Gone }), 0.2f);
        // A removed ship must leave Boats altogether, so this asks by key and searches the signs
        // by ship id instead of going through ShipOf.
        Then("with sign and mark", () => Assert.False(InstanceController.Instance!.Boats.ContainsKey(Gone)
            || PlayerIndicators.Instance!.Object.Children.Any(sign => sign.Get<PlayerIndicator>()?.Boat.ObjectId == Gone)), 0);

        Then("hidden in smoke", () =>
            Tell(new NewBuff { id = 4, target_player = Own, start_time = FrameIn(0), duration = 300, effect_id = StaticData.Effects.Data.First(e => e.BuffPerk == "HIDDEN").ID!.Value }), 0.2f);
        Then("it has a sign", () => Assert.Equal(1, Effects), 0);
        // The message names the buff by id alone, so 4 has to match the NewBuff above.
        Then("the smoke clears", () => Tell(new BuffEnded { id = 4 }), 0.2f);
        Then("and none now", () => Assert.Equal(0, Effects), 0);

        Then("fire", () => Aiming.Instance!.Fire(), 0.1f);
        Then("only the gun counts", () => Assert.Equal(("3", ""), (Seconds(0), Seconds(1))), 0);
        // The new end is 1 second off; after the wait of 0.2 about 0.8 is left, which the button
        // must show as "1".
        Then("it takes less", () => Tell(new CooldownChanged { skill_index = 0, cooldown_end = FrameIn(1) }), 0.2f);
        Then("the button says so", () => Assert.Equal("1", Seconds(0)), 0);

        Then("own ship sunk", () => TellDeath(Own, 9, "DECK_GUN_R1_E1"), 1);
        // The sunk ship can still be found in Boats, and the observer's controller has to be the
        // last in the camera's list.
        Then("the spectator's camera has the view", () =>
            Assert.True(ObserverCameraController.Current?.Boat == ShipOf(Own) && SimpleCamera.Instance!.Controllers[^1] == ObserverCameraController.Current), 0);
    }
}
