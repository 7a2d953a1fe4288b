using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Medals go to whoever did what they say.</summary>
public class MedalTests
{
    [Fact]
    public void WhoeverSinksTheShipThatSankAMateHasAvengedThem()
    {
        var duel = new Duel("DECK_GUN", 6, rules: BattleRules.Deathmatch);
        var (match, me, foe) = (duel.Match, duel.Me, duel.Other);
        Fighter Add(uint id, uint team) => match.Add(new Fighter(id, team, "", 1, me.Fitting));
        var (mate, secondFoe) = (Add(3, 1), Add(4, 2));
        var medal = StaticData.Achievements.First(row => row.IDText == "AVENGER").ID;
        uint Avenged(Fighter fighter) => match.Medals.Of(fighter).GetValueOrDefault(medal);
        void Sink(Fighter target, Fighter by) => match.Damage(target, by, null, 99999);

        Sink(mate, foe);
        // She has hit another since, and a minute passes, in which the mate comes back.
        match.Damage(me, foe, null, 10);
        duel.Run(60);
        Sink(secondFoe, me);
        Assert.Equal(0u, Avenged(me));
        Sink(foe, me);
        Assert.Equal(1u, Avenged(me));
        duel.Run(10);
        // Her new ship has sunk nobody. And who was sunk avenges nobody by paying it back, but a mate does.
        match.Damage(mate, foe, null, 10);
        Sink(foe, me);
        duel.Run(10);
        Sink(me, foe);
        duel.Run(10);
        Sink(foe, me);
        Assert.Equal((1u, 0u), (Avenged(me), Avenged(mate)));
        duel.Run(10);
        Sink(me, foe);
        Sink(foe, mate);
        Assert.Equal((1u, 1u), (Avenged(me), Avenged(mate)));
    }
}
