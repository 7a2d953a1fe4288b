/*
 * Takes one captain through two weeks of harbour life and compares two readings of the screens
 * after each event: one from the harbour that stayed open, one after arriving anew. Moments lists
 * the events with their times, and the test sets the clock, lets the event happen, reads, calls
 * ComeAnew and reads again. A difference means that the open harbour missed some news. One journey
 * serves the whole list, so later events build on earlier ones.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>Things happen while the harbour lies open. Whoever stayed there reads the same on all screens as who comes anew.</summary>
public sealed class MeanwhileJourney
{
    /// <summary>Seconds in which what happened has been told, and what flew past is gone.</summary>
    private const double Settled = 5;

    /// <summary>
    /// At is read as UTC. Moments are listed in rising order, because the clock is moved forward to
    /// them.
    /// </summary>
    private sealed record Moment(string Name, DateTime At, Action<Journey> Happen);

    /// <summary>
    /// Adds up the requirements of the levels up to this one and goes one point beyond. If the
    /// first two levels asked 10 and 20, XpFor(2) would be 31.
    /// </summary>
    private static uint XpFor(uint level) => (uint)StaticData.Captain.Where(row => row.LevelID <= level).Sum(row => row.XPReq) + 1;

    private static Session SessionOf(Journey journey) => journey.Server.Realtime.Sessions.Single();

    /// <summary>
    /// The difference is worked out when the event happens, not when the list is made, so XP won in
    /// the meantime is taken into account. The target must lie above what the captain has, as it
    /// does with the rising levels 5, 8 and 12.
    /// </summary>
    private static Action<Journey> Reach(uint level) => journey =>
        journey.Server.RunLocked(() => SessionOf(journey).Get<CaptainLevels>().AddXp(XpFor(level) - journey.Server.Account.Get<ProfileState>().Xp));

    private static void Nothing(Journey journey) { }

    /// <summary>
    /// The purchase is entered in the account first, and the message follows, so the server can
    /// find it when the message arrives.
    /// </summary>
    private static void Buy(Journey journey, uint product)
    {
        PurchaseState.TryAdd(journey.Server.Account, $"{product}");
        RealtimeConnection.Send(new Proto.InAppPurchase());
    }

    /// <summary>Who has been sunk goes home, and there the battle ends.</summary>
    private static void LoseABattle(Journey journey)
    {
        var session = SessionOf(journey);
        // Not every arena need offer the ranked mode, so the map's file is asked for its modes
        // too.
        var row = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA && MapFiles.Load(map.FileName)!.Modes.Contains(BattleRules.ModeOf(BattleRules.Ranked)));
        var battle = new BattleMap(session, row, BattleRules.Ranked);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true } && InstanceController.Instance?.CurrentPlayerBoat != null, "The battle", 90);
        battle.Match.Damage(battle.Player, null, null, 1e6f);
        journey.Loop.Run(1);
        Come(journey, () => RealtimeConnection.Send(new Proto.LeaveMatch()));
        // The captain is settled in the harbour before the enemies are sunk, so the outcome has to
        // reach an open harbour.
        journey.Loop.Run(2);
        // Nobody writes to who did little.
        foreach (var enemy in battle.Match.Enemies(battle.Player).ToList())
            battle.Match.Damage(enemy, battle.Match.Fighters.First(mate => mate.Team == battle.Player.Team && mate != battle.Player), null, 1e6f);
    }

    /// <summary>
    /// Remembers the controller before leaving and waits for a different one. Without that, an old
    /// harbour would fulfil the other conditions at once, and the old screens would be read as new.
    /// </summary>
    private static void Come(Journey journey, Action go)
    {
        var last = InstanceController.Instance;
        go();
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } now && now != last && PlayedMap.IsHub && !LoadingScreen.Instance.IsAlive(), "The harbour again");
    }

    private static void ComeAnew(Journey journey) => Come(journey, () => SessionOf(journey).MoveToMap(new HubMap(journey.Server)));

    /// <summary>
    /// Takes a guild without flags and without a minimum of infamy; First throws if the server has
    /// none.
    /// </summary>
    private static void JoinAGuild(Journey journey) =>
        GroupController.Join(journey.Server.World.Guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 }).Address);

    private static Moment[] Moments(bool isWhole)
    {
        // A Wednesday, so three days on is Saturday and five days on is Monday. The week of
        // premium bought at 17:00 is over by the morning of the eighth day after. 23.999 hours is
        // 3.6 seconds before midnight, which the ten seconds run there carry the clock across.
        var first = new DateTime(2026, 6, 3);
        return
        [
            new("level 5", first.AddHours(14), Reach(5)),
            new("a battle left when sunk", first.AddHours(15), LoseABattle),
            new("level 8", first.AddHours(16), Reach(8)),
            new("a week of premium and a ship", first.AddHours(17), journey =>
            {
                Buy(journey, StaticData.IAPs.First(row => row.Duration == 7).ID);
                journey.Server.RunLocked(() => SessionOf(journey).Get<PlayerInventory>().Give(BaseItemRow.GetRow<ShipRow>("SHIP_SPEEDER")!.ID));
            }),
            // Where many talk, letters can't be compared.
            new("a guild", first.AddHours(18), isWhole ? JoinAGuild : Nothing),
            new("midnight", first.AddHours(23.999), journey => journey.Loop.Run(10)),
            new("a day's sleep and level 12", first.AddHours(24 + 20), Reach(12)),
            new("the weekend", first.AddDays(3).AddHours(10), Nothing),
            new("Monday", first.AddDays(5).AddHours(10), Nothing),
            new("the end of premium", first.AddDays(8).AddHours(10), Nothing),
            new("another season", first.AddDays(14).AddHours(10), Nothing),
        ];
    }

    /// <param name="isWhole">All screens are opened. By that much becomes old, so that the signs of what is new are compared without it.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoStaysInTheHarbourSeesWhatWhoComesAnewSees(bool isWhole)
    {
        using var journey = new Journey(frameSeconds: 1 / 10f);
        // Has to follow the journey's constructor, which opens the preferences anew.
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        var (time, account) = (journey.Loop.Time, journey.Server.Account);
        (account.Get<ProfileState>().IsNamed, account.Get<ProfileState>().Xp, account.Get<CaptainLevelState>().PaidLevel) = (true, XpFor(4), 4);
        journey.ReachHarbour();
        // The board opens with an arrival, and then all on it has been seen. The post is read.
        for (var i = 0; i < 2; i++)
        {
            Reading.Leave(journey);
            Doors.Open("post");
            journey.Loop.Run(1);
            Reading.Leave(journey);
            ComeAnew(journey);
            journey.Loop.Run(3);
        }
        // They come at any time.
        journey.Listen(LobbyInvites.OnReceived, invitation => Doors.Open("lobby-reject", invitation.lobby_id));
        // Differences are gathered over the whole list, so that one run names the events behind
        // them instead of stopping at the first.
        var faults = new List<string>();
        foreach (var moment in Moments(isWhole))
        {
            Reading.Leave(journey);
            time.SetAhead(new DateTimeOffset(moment.At, TimeSpan.Zero) - time.GetUtcNow());
            journey.Loop.Run(1);
            moment.Happen(journey);
            journey.Loop.Run(Settled);
            // Must be read before ComeAnew, which replaces the harbour that this reading is about.
            var stays = new Reading(journey, isWhole);
            ComeAnew(journey);
            journey.Loop.Run(1);
            faults.AddRange(stays.Compare(new Reading(journey, isWhole)).Select(fault => $"After {moment.Name}, {fault}"));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(journey.Errors);
    }
}
