using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;

namespace Zorth.Journeys;

/// <summary>What the player calls to the mates: it is seen, answered and done.</summary>
public sealed class CallTests
{
    [Fact]
    public void ACallStandsOverTheShipAndAMateFollowsItAndTheSunkCallNobody()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.ReachHarbour();
        journey.GoToBattle();
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle");
        var battle = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
        var (match, me) = (battle.Match, battle.Player);
        // One enemy lies in sight, the others far away; the mates have nothing else to do.
        var (first, place) = (match.Enemies(me).First(), me.Ship!.State.Position);
        foreach (var enemy in match.Enemies(me))
        {
            enemy.Bot = null;
            enemy.Ship!.Place(enemy == first ? place - 7 * System.Numerics.Vector3.Normalize(place) : new(0, 0, 60 + enemy.Id % 10), 0, enemy.Ship!.Frame);
        }
        journey.Loop.Run(2);
        uint? willing = null;
        void Hear(InstanceController.Player sender, InstanceController.Player? about, Emote call)
        {
            if (sender.ID != me.Id && call.action == Emote.Action.YES)
                willing = sender.ID;
        }

        void Call(Key key)
        {
            Input.TellKey(key, true);
            journey.Loop.Step(2);
            Input.TellKey(key, false);
            journey.Loop.Run(4);
        }

        FleetCommandController.OnFleetCommand.AddListener(Hear);
        Call(Key.F3);
        Assert.Contains(Scenes.FindAll<FleetCommandMarker>(), sign => sign is { Action: Emote.Action.ATTACK, Source.ID: var caller } && caller == me.Id
            && sign.GetInParents<PlayerIndicator>()!.Boat.Player.ID == first.Id);
        // One in four mates says no.
        willing = null;
        for (var calls = 0; calls < 8 && willing == null; calls++)
            Call(Key.F5);
        var mates = match.Fighters.Where(fighter => fighter.Team == me.Team && fighter != me).ToList();
        // Who is told to take the ring answers, however near the others are.
        var follower = willing;
        var told = mates.MaxBy(mate => Match.Distance(me, mate))!;
        (willing, match.Rules.capture) = (null, true);
        for (var calls = 0; calls < 8 && willing == null; calls++)
        {
            FleetCommandController.SendFleetCommand(Emote.Action.CAPTURE, InstanceController.Instance!.Players[told.Id]);
            journey.Loop.Run(0.2);
        }
        Assert.Equal(told.Id, willing);
        willing = follower;
        FleetCommandController.OnFleetCommand.RemoveListener(Hear);
        journey.Loop.Run(9);
        // The longer the calls took, the further the mate has gone.
        journey.Until(() => Match.Distance(me, mates.Single(mate => mate.Id == willing)) <= 8, "The mate who follows", 30);
        // The others sail to the enemies.
        Assert.All(mates.Where(mate => mate.Id != willing), mate => Assert.InRange(Match.Distance(me, mate), 12, 99));

        match.Damage(me, null, null, 1_000_000);
        journey.Loop.Run(1);
        var button = Scenes.FindAll<FleetCommandSelection>(true).Single();
        Assert.False(button.Object.ActiveInScene);
        Assert.Empty(journey.Errors);
    }
}
