/*
 * Fights short battles through Duel and checks what weapons, abilities, flags and the computer's
 * captains do in them. A test builds its own Duel from skill names and a distance, acts through
 * Use, Sail, Put or Match.Damage, lets time pass with Run, and then reads Lost, Health or the
 * match's counters. Order matters within a test: a shell needs Run to arrive, and a value such as
 * speed or health has to be read before the act it is compared with.
 */
namespace Zorth.Practice.Tests;

/// <summary>Each weapon and ability does in a battle what its rows in the tables say.</summary>
public class WeaponTests
{
    /// <summary>
    /// The last value is the damage before armour and luck. Both rows of LONG_GUN fit a full 820:
    /// 246 is three tenths of that, and 533 is 0.65 of it, midway between 0.3 and 1.
    /// </summary>
    [Theory]
    [InlineData("DECK_GUN", 8, 240)]
    [InlineData("SWIVEL_GUN", 8, 136)]
    [InlineData("LONG_GUN", 6, 246)]        // too near for more than three tenths
    [InlineData("LONG_GUN", 12.3f, 533)]    // half way up
    [InlineData("SCATTER_GUN", 2, 440)]
    [InlineData("RATTLE_GUN", 8, 52)]
    [InlineData("MORTAR", 11, 700)]
    [InlineData("TORPEDO", 5, 980)]
    [InlineData("HARPOON", 8, 240)]
    public void Damage(string weapon, float distance, float expected)
    {
        var duel = new Duel(weapon, distance);
        duel.Use(weapon);
        // The shot needs time to land before Lost is read. For DECK_GUN the check then wants 240 *
        // 0.95 = 228 times one of the four factors, so 228, 250.8, 273.6 or 342, each give or take
        // less than 14.4.
        duel.Run(5);
        // The shooter's armour is 5; one hit in twenty is a lucky one.
        Assert.Contains(new[] { 1, 1.1f, 1.2f, 1.5f }, luck => Math.Abs(duel.Lost - expected * 0.95f * luck) < expected * 0.06f);
    }

    /// <summary>Who merely taps the trigger aims at where the target is. On the fastest ships, on whatever course, every second shell at half range hits.</summary>
    [Theory]
    [InlineData("DECK_GUN", 8)]
    [InlineData("SWIVEL_GUN", 6)]
    [InlineData("RATTLE_GUN", 6)]
    [InlineData("BREAKER_GUN", 6.5f)]
    public void EverySecondTapHitsAtHalfRange(string weapon, float distance)
    {
        // Twelve duels with courses 30 degrees apart go once round the compass. Each has a new
        // Duel, so that one hit cannot count for the next course.
        var hits = Enumerable.Range(0, 12).Count(i =>
        {
            var duel = new Duel(weapon, distance);
            // The target is under way before the shot, since the tap aims at the place she has at
            // that moment.
            duel.Sail(i * MathF.Tau / 12, 2.65f);
            duel.Use(weapon);
            duel.Run(1.5f);
            return duel.Lost > 0;
        });
        Assert.InRange(hits, 6, 12);
    }

    [Fact]
    public void AnEmptyClipReloads()
    {
        var duel = new Duel("RATTLE_GUN", 8);
        var gun = duel.Me.Skills[0];
        // The 0.3 seconds after each shot must be enough for the next one, which CanFire checks
        // before every shot until the clip is empty.
        for (var i = 0; i < gun.ClipSize; i++)
        {
            Assert.True(duel.Match.CanFire(duel.Me, gun));
            duel.Use("RATTLE_GUN");
            duel.Run(0.3f);
        }
        Assert.False(duel.Match.CanFire(duel.Me, gun));
        // One cooldown brings back the whole clip and not just one round, so ClipLeft has to equal
        // ClipSize afterwards.
        duel.Run(gun.Cooldown);
        Assert.True(duel.Match.CanFire(duel.Me, gun));
        Assert.Equal(gun.ClipSize, gun.ClipLeft);
    }

    [Fact]
    public void ACapturedFlagWaitsUntilTheOwnOneIsHome()
    {
        var duel = new Duel("DECK_GUN", 8, rules: BattleRules.CaptureTheFlag, map: "glass-reef");
        var flags = duel.Match.Objectives.OfType<FlagGame>().Single();
        // Puts a ship on a side's base and runs a moment, so that the flag game can notice her
        // there.
        void Sail(Fighter fighter, uint toBaseOf)
        {
            duel.Put(fighter, flags.BasePosition(toBaseOf).x, flags.BasePosition(toBaseOf).y);
            duel.Run(0.1f);
        }

        Sail(duel.Me, 2);
        Sail(duel.Other, 1);
        // Carrier takes the side that owns the flag, so the pair is crossed: side 1's flag is with
        // Other and side 2's with Me.
        Assert.Equal((duel.Other, duel.Me), (flags.Carrier(1), flags.Carrier(2)));
        duel.Put(duel.Other, 0, 0);
        // Me is home with the enemy's flag, but her own is still away with Other, so there is no
        // point yet.
        Sail(duel.Me, 1);
        Assert.Equal(0, flags.Points(1));
        // Sunk at the base, she drops it there, and it is home at once.
        Sail(duel.Other, 1);
        // Me still lies at her base with the flag, so the return of her own flag is all that the
        // point was waiting for.
        duel.Match.Damage(duel.Other, duel.Me, null, 99999);
        duel.Run(0.2f);
        Assert.Equal(1, flags.Points(1));
    }

    /// <summary>The computer's captains lead their targets, and err as people do.</summary>
    [Fact]
    public void ACaptainHitsMostShipsThatSailAcross()
    {
        var (hits, shots) = (0, 0);
        for (var i = 0; i < 24; i++)
        {
            // The seed differs from duel to duel but is the same on every run, so the captain's
            // errors vary and the total still repeats.
            var duel = new Duel("DECK_GUN", 10, seed: i);
            // Even rounds sail on course 0 and odd ones on the opposite course, so leading to one
            // side only would show.
            duel.Sail(i % 2 * MathF.PI, 1.85f);
            duel.Me.Bot = new Bot(duel.Match, duel.Me, BotSkill.ForCaptain(5));
            duel.Run(4);
            (hits, shots) = (hits + duel.Match.ShotCounts.Hits, shots + duel.Match.ShotCounts.All);
        }
        // The share is taken over all 24 duels together. The upper limit counts as much as the
        // lower one: a captain who hardly ever misses fails too.
        Assert.InRange(hits / (float)shots, 0.65f, 0.95f);
    }

    [Fact]
    public void AMateWhoIsCalledComes()
    {
        // The call comes from Me, and the mate has 12 seconds to get within 8 of her.
        var duel = new Duel("DECK_GUN", 16);
        var mate = duel.AddMate(3);
        var bot = new Bot(duel.Match, mate, BotSkill.ForCaptain(5));
        mate.Bot = bot;
        bot.FollowCall(Proto.Emote.Action.HELP, duel.Me);
        duel.Run(12);
        Assert.InRange(Match.Distance(duel.Me, mate), 0, 8);
    }

    /// <summary>Between two enemies beside a ring a mate fights the near one, until somebody calls for something else.</summary>
    [Theory]
    [InlineData(null, false, false)]
    [InlineData(Proto.Emote.Action.ATTACK, true, false)]
    [InlineData(Proto.Emote.Action.CAPTURE, false, true)]
    public void AMateDoesWhatIsCalled(Proto.Emote.Action? call, bool attacksTheFar, bool fillsTheRing)
    {
        var duel = new Duel("DECK_GUN", 30, captures: true);
        var ring = duel.Match.Map.Rings[0];
        var (far, mate) = (duel.AddFoe(0), duel.AddMate(0));
        // All three lie outside the ring on one line, at 2, 7 and 14 from its edge. The mate in
        // the middle thus has the near enemy 5 away and the far one 7 away.
        duel.Put(mate, ring.Place.X + ring.Radius + 7, ring.Place.Y);
        duel.Put(duel.Other, ring.Place.X + ring.Radius + 2, ring.Place.Y);
        duel.Put(far, ring.Place.X + ring.Radius + 14, ring.Place.Y);
        duel.Run(0.5f);
        var bot = new Bot(duel.Match, mate, BotSkill.ForCaptain(5));
        mate.Bot = bot;
        // An ATTACK call names the enemy to go for, while any other call here passes Me. Without a
        // call the bot keeps to its own choice.
        if (call is { } action)
            bot.FollowCall(action, action == Proto.Emote.Action.ATTACK ? far : duel.Me);
        duel.Run(12);
        // Any scratch on the far enemy counts as attacking her, and any point for side 1 as
        // filling the ring.
        Assert.Equal((attacksTheFar, fillsTheRing), (far.Health < far.MaxHealth, duel.Match.Objectives.Single().Points(1) > 0));
    }

    [Fact]
    public void WhoIsBesideTheTargetKeepsHerHealth()
    {
        var duel = new Duel("MORTAR DECK_GUN", 11);
        var mate = duel.AddMate(1);
        duel.Use("MORTAR");
        duel.Run(5);
        // The mortar must have hit, else the mate's full health would prove nothing.
        Assert.True(duel.Lost > 0);
        Assert.Equal(mate.MaxHealth, mate.Health);
    }

    [Fact]
    public void SlowedAndStunnedForAWhile()
    {
        var duel = new Duel("HARPOON SHOCK_SHELL", 8);
        // Read before the harpoon strikes, as both later checks measure against the unslowed
        // speed.
        var speed = duel.Other.Ship!.Stats.Speed;
        duel.Use("HARPOON");
        duel.Run(1);
        Assert.Equal(speed / 2, duel.Other.Ship.Stats.Speed, 0.001f);
        duel.Use("SHOCK_SHELL");
        duel.Run(1);
        Assert.False(duel.Match.CanFire(duel.Other, duel.Other.Skills[0]));
        // Now 5 seconds have passed since the harpoon and 4 since the shell, and both effects must
        // be over.
        duel.Run(3);
        Assert.Equal(speed, duel.Other.Ship.Stats.Speed, 0.001f);
        Assert.True(duel.Match.CanFire(duel.Other, duel.Other.Skills[0]));
    }

    [Fact]
    public void RepairsAndScreens()
    {
        var duel = new Duel("PATCH_KIT REPAIR_CREW HULL_SCREEN DECK_GUN", 8);
        // The damage makes room for the repairs that follow. What is left is read afterwards,
        // because armour takes its part of the 2000.
        duel.Match.Damage(duel.Me, null, null, 2000);
        var hurt = duel.Me.Health;
        duel.Use("PATCH_KIT");
        // No Run comes before this check, so the kit has to work at once. The crew below needs its
        // 6 seconds to bring 420.
        Assert.Equal(hurt + 600, duel.Me.Health);
        duel.Use("REPAIR_CREW");
        duel.Run(6);
        Assert.Equal(hurt + 600 + 420, duel.Me.Health);
        duel.Use("HULL_SCREEN");
        // Armour turns 480 into 456, and the screen takes all of it.
        duel.Match.Damage(duel.Me, null, null, 480);
        Assert.Equal(hurt + 600 + 420, duel.Me.Health);
        // Armour comes first: 24 points of the screen were left.
        duel.Match.Damage(duel.Me, null, null, 100);
        // Armour turns 100 into 95, the screen takes its last 24, and 71 reach the hull.
        Assert.Equal(hurt + 600 + 420 - 71, duel.Me.Health);
    }

    [Fact]
    public void AMineIsArmedAfterAMoment()
    {
        var duel = new Duel("SEA_MINE", 1);
        duel.Use("SEA_MINE");
        duel.Run(1.3f);
        Assert.Equal(0, duel.Lost);
        duel.Run(0.5f);
        // The bounds are 520 * 0.95 = 494 and one and a half times that, the least and the
        // greatest luck.
        Assert.InRange(duel.Lost, 494, 741);
        Assert.Empty(duel.Match.Shots);
    }

    [Fact]
    public void ShieldsGiveBack()
    {
        var duel = new Duel("DECK_GUN", 8, "DECK_GUN SHIELD_REFLECT SHIELD_CHARGE_BACK");
        // The third argument of Duel gave Other her shields. Damage is called directly, so neither
        // aim nor flight plays a part.
        duel.Match.Damage(duel.Other, duel.Me, duel.Me.Skills[0], 1000);
        Assert.InRange(duel.Me.DamageTaken, 40, 75);
        Assert.InRange(duel.Other.StoredDamage, 140, 220);
        // The second hit sets the store free: it is empty afterwards, and the damage that Me has
        // taken rises well above what the first hit sent back.
        duel.Match.Damage(duel.Other, duel.Me, duel.Me.Skills[0], 1200);
        Assert.Equal(0, duel.Other.StoredDamage);
        Assert.InRange(duel.Me.DamageTaken, 350, 500);

        // Two of them store twice as much.
        duel = new Duel("DECK_GUN", 8, "DECK_GUN SHIELD_CHARGE_BACK SHIELD_CHARGE_BACK");
        duel.Match.Damage(duel.Other, duel.Me, duel.Me.Skills[0], 1000);
        Assert.InRange(duel.Other.StoredDamage, 280, 440);
    }

    [Fact]
    public void TheLastSideAfloatWins()
    {
        var duel = new Duel("DECK_GUN", 8);
        duel.Match.Damage(duel.Other, duel.Me, duel.Me.Skills[0], 99999);
        // The match notices the sunk ship only as it runs, and then names the winning side.
        duel.Run(0.1f);
        Assert.Equal((1u, 1), (duel.Match.Winner, duel.Me.Kills));
        Assert.NotEmpty(duel.Match.Medals.Of(duel.Me));
    }
}
