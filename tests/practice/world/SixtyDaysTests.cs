/*
 * Plays sixty made-up days for ten captains and compares the averages with a table of promised
 * figures. The static data is loaded first, since the test itself reads its ship and captain rows.
 * Each captain gets a fresh account, world and clock, so one run doesn't touch the next. What is
 * measured goes through Note into one dictionary, whose keys must match the texts in the table at
 * the end letter for letter.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>What two months with five battles a day come to.</summary>
public sealed class SixtyDaysTests
{
    private const int Captains = 10;
    private const int PerDay = 5;

    [Fact]
    public void SixtyDaysBringWhatTheEconomyPromises()
    {
        var files = new DataFiles(Content.Root);
        StaticData.Load(files.GetText);
        var figures = new Dictionary<string, float>();
        // Adds a tenth of the value each time, so a name noted once per captain ends as the
        // average: ten captains with 50 give ten times 5. A name noted twice for one captain would
        // count double.
        void Note(string what, float value) => figures[what] = figures.GetValueOrDefault(what) + value / Captains;
        for (var seed = 1; seed <= Captains; seed++)
        {
            // The clocks start on 2 to 8 March, one for each weekday: seed 6 begins on the 8th,
            // seed 7 on the 2nd again.
            var time = new MadeUpTime(new DateTimeOffset(2026, 3, 2 + seed % 7, 0, 0, 0, TimeSpan.Zero));
            var captain = new MadeUpCaptain(new World(new Account(null), seed, time, files.GetText), time, seed);
            var firstMonth = 0;
            for (var day = 1; day <= 60; day++)
            {
                captain.LiveADay(PerDay);
                // Looked up anew each day, because the limits depend on the level the captain has
                // by then. Single also fails if a level has no row or two.
                var limits = StaticData.Captain.Single(row => row.LevelID == captain.Level);
                Assert.True(captain[ResourceType.Type.SC_ITEM] <= limits.SCItemLimit && captain[ResourceType.Type.SC_CREW] <= limits.SCCrewLimit
                    && captain[ResourceType.Type.VICTORY_TOKEN] <= limits.VictoryTokenLimit, $"Something is lost to full stores on day {day}");
                if (day is 14 or 30 or 60)
                    Note($"of all ships after {day} days, %", captain.Ships * 100f / StaticData.Ships.Count(ship => ship.InShipyard));
                if (day == 7)
                    Note("pearls in the first week", captain.Pearls);
                if (day == 30)
                    firstMonth = captain.Pearls;
            }
            // What was there on day 30 is taken off and the rest spread over 30 days: 1000 more
            // pearls make 233.3 a week.
            Note("pearls a week in the second month", (captain.Pearls - firstMonth) * 7 / 30f);
            Note("level of the main ship's items", captain.ItemLevel);
            Note("their rarity", captain.ItemRarity);
            Note("battles after which something is bought, %", captain.Battles.Count(battle => battle.Bought) * 100f / captain.Battles.Count);
            Note("bought or won, %", captain.Battles.Count(battle => battle.Bought || battle.Gained) * 100f / captain.Battles.Count);
            Note("days of the second month with a choice, %", captain.Choices.Skip(30).Count(choice => choice) * 100 / 30f);
            Note("infamy", captain.Infamy);
        }
        (string What, float Promised)[] promises =
        [
            ("of all ships after 14 days, %", 70), ("of all ships after 30 days, %", 90), ("of all ships after 60 days, %", 100),
            ("pearls in the first week", 425), ("pearls a week in the second month", 240),
            ("level of the main ship's items", 26), ("their rarity", 3.2f),
            ("battles after which something is bought, %", 59), ("bought or won, %", 83), ("days of the second month with a choice, %", 68),
            ("infamy", 860),
        ];
        // The ratio may be off by a fifth either way, so 425 pearls pass from 340 to 510. A
        // promise that was never noted throws instead of passing.
        Assert.All(promises, promise => Assert.True(Math.Abs(figures[promise.What] / promise.Promised - 1) <= 0.2f, $"{promise.What}: {figures[promise.What]:0.0} instead of {promise.Promised}"));
    }
}
