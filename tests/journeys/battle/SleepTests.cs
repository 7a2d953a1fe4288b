/*
 * Lets time pass for one end or for both and checks where the client stands afterwards. When only
 * the client sleeps, SleepyClock holds back its timestamps while the server is stepped: a short
 * sleep is caught up, a long one costs the session and leads to a reboot. When both sleep, time
 * simply jumps between two steps. The last two tests cover a map that the client can't load and a
 * server lost while input is blocked.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>The player's machine sleeps, and its clock with it, while a server elsewhere goes on; and other ways in which the way back was missing.</summary>
public class SleepTests
{
    /// <summary>A clock that stands still while its machine sleeps.</summary>
    private sealed class SleepyClock(TimeProvider world) : TimeProvider
    {
        /// <summary>
        /// In timestamp ticks of the world's clock, not in seconds.
        /// </summary>
        public long Slept { get; set; }

        public override long TimestampFrequency => world.TimestampFrequency;

        public override TimeZoneInfo LocalTimeZone => world.LocalTimeZone;

        public override long GetTimestamp() => world.GetTimestamp() - Slept;

        /// <summary>
        /// The calendar isn't held back: after a sleep it shows the whole time gone by, while the
        /// timestamps don't.
        /// </summary>
        public override DateTimeOffset GetUtcNow() => world.GetUtcNow();
    }

    private static void Sleep(Journey journey, SleepyClock clock, double seconds)
    {
        // The client gets no frame in here, only the server does: 10 s are 300 steps. The ticks
        // that passed are then added to Slept, so the client's clock reads the same after the
        // sleep as before it.
        var begin = journey.Loop.Time.GetTimestamp();
        for (var i = 0; i < seconds * 30; i++)
        {
            journey.Loop.Time.Advance(1 / 30.0);
            journey.Server.Step();
        }
        clock.Slept += journey.Loop.Time.GetTimestamp() - begin;
    }

    [Fact]
    public void AfterASleepTheClientIsSoonInTheServersTimeOrStartsOver()
    {
        // Right after a sleep its clock is wrong, and all that follows it.
        using var journey = new Journey(network: new NetworkConditions { Delay = 0.04 }) { IsClientDeceived = true };
        var clock = new SleepyClock(journey.Loop.Time);
        // Must be in place before the client starts, so that it measures by this clock from the
        // beginning.
        GameTime.Provider = clock;
        journey.ReachHarbour();
        journey.GoToBattle();
        journey.Loop.Run(2);
        Sleep(journey, clock, 10);
        journey.Loop.Run(5);
        // As a signed number the difference may go either way: the client can be up to two frames
        // behind or ahead.
        Assert.InRange((int)(RealtimeConnection.Instance!.Frame.Id - journey.Server.Realtime.Sessions.Single().Frame), -2, 2);

        // Kept to show at the end that the client came back with a new session and didn't resume
        // this one.
        var session = journey.Server.Realtime.Sessions.Single();
        Sleep(journey, clock, 60);
        // A minute without a word from the client is too long for the server, which has dropped
        // the session by now.
        Assert.Empty(journey.Server.Realtime.Sessions);
        Assert.True(journey.Loop.RunUntil(() => AppController.Instance is { IsRebooting: true }, 1));
        journey.ReachHarbour();
        Assert.NotSame(session, journey.Server.Realtime.Sessions.Single());
    }

    /// <summary>The game's own server sleeps with it, so nothing has happened meanwhile; in the harbour it is later by the calendar.</summary>
    [Fact]
    public void AfterASleepOfBothEndsAllGoesOnWhereItWas()
    {
        using var journey = new Journey();
        journey.StartServer(options => options with { Clock = new AwakeTime(journey.Loop.Time) });
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        // The frame that the calendar demands 45 s from now, asked for before the jump.
        var day = journey.Server.Clock.GetUtcNow().AddSeconds(45);
        var frame = session.FrameAt(day);
        journey.Loop.Time.Advance(45);
        journey.Loop.Run(1);
        // In the harbour the session catches up with the calendar. It may be up to 60 frames
        // further, as another second has run since.
        Assert.InRange((int)(session.Frame - frame), 0, 60);

        journey.GoToBattle();
        journey.Until(() => ArenaController.Instance!.IsBattleState, "The battle's begin");
        journey.Loop.Run(1);
        var boat = InstanceController.Instance!.CurrentPlayerBoat!;
        var (at, health) = (boat.Transform.Position, boat.HP);
        journey.Loop.Time.Advance(40);
        journey.Loop.Step();
        // In battle the 40 s are not made up for: a ship that had sailed on all that time would be
        // much farther away. The same health a second later shows that no damage was made up for
        // either.
        Assert.InRange((boat.Transform.Position - at).Length(), 0, 1);
        journey.Loop.Run(1);
        Assert.Equal(health, boat.HP);
        Assert.Same(session, journey.Server.Realtime.Sessions.Single());
        Assert.InRange((int)(RealtimeConnection.Instance!.Frame.Id - session.Frame), -2, 2);
    }

    /// <summary>A word, and a way on.</summary>
    [Fact]
    public void AMapThatTheClientLacksIsNamed()
    {
        using var journey = new Journey();
        journey.ReachHarbour();
        var row = StaticData.Maps.First(map => map.Type == Data.MapType.Type.ARENA);
        var session = journey.Server.Realtime.Sessions.Single();
        // Built while the row still has its real file name; only then is the row spoilt for the
        // client.
        var battle = new BattleMap(session, row, BattleRules.Deathmatch);
        var name = row.FileName;
        row.FileName = "nowhere";
        session.MoveToMap(battle);
        journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word", 20);
        journey.Loop.Run(1);
        Assert.Contains(DisconnectedDialog.Instance!.GetAllInChildren<TextLocalizer>(), text => text.TextID == "MAP_MISSING");
        // The row belongs to the shared static data, so its name is put back before anything else
        // loads a map by it.
        row.FileName = name;
        DisconnectedDialog.Instance!.Reconnect();
        journey.ReachHarbour();
    }

    [Fact]
    public void AServerLostWhileItSettlesAPurchaseLeavesTheKeys()
    {
        using var journey = new Journey();
        journey.ReachHarbour();
        journey.Server.Realtime.Sessions.Single().Send(new NeedIAPBlockState());
        // Seen to be blocked first, or the last check would prove nothing.
        journey.Until(() => HubController.IsInputBlocked, "The block");
        journey.LoseServer();
        journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word", 60);
        // With the server gone, no message from it can lift the block any more, and the player
        // needs the input to answer the dialog.
        Assert.False(HubController.IsInputBlocked);
    }
}
