/*
 * Checks the harbour scene and the rules around it: which view covers it, what the pointer meets,
 * what casual battles pay, when daily counts expire, and how clock and ship move. Some tests add
 * copies of the real scenes and others build bare components. The headless loop supplies the
 * frames and is disposed after each test.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class HarbourTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();

    public void Dispose() => m_loop.Dispose();

    /// <summary>The harbour must not flash up between two views.</summary>
    [Fact]
    public void OneViewAtATimeCoversTheHarbour()
    {
        var root = Content.Load<SceneObject>("Hub")!.CopyDetached();
        root.Find("MatchMaking")!.Active = false;
        Scenes.Add(root);
        var told = new List<bool>();
        HubView.OnHubVisibilityChanged.AddListener(told.Add);
        var (harbour, yard, crew) = (root.Find("Harbour")!, root.Find("Views/Shipyard")!, root.Find("Views/Crew")!);
        yard.Active = true;
        // Opening the crew closes the shipyard without showing the harbour in between. Listeners
        // therefore hear one false when the first view opens and one true when the last closes,
        // and nothing for the change.
        crew.Active = true;
        Assert.Equal((false, false, true), (harbour.Active, yard.Active, crew.Active));
        Assert.Equal(crew.Get<HubView>(), HubView.ActiveView);
        crew.Active = false;
        // The event is static; the listener is removed before the assertions, so a failure doesn't
        // leave it behind.
        HubView.OnHubVisibilityChanged.RemoveListener(told.Add);
        Assert.True(harbour.Active);
        Assert.Null(HubView.ActiveView);
        Assert.Equal([false, true], told);
    }

    [Fact]
    public void NothingCoversTheShipToTurn()
    {
        Scenes.Add(Content.Load<SceneObject>("World")!.CopyDetached());
        Scenes.Add(Content.Load<SceneObject>("Hub")!.CopyDetached());
        m_loop.Run(0.5);
        // The middle of the screen must belong to the camera controller, or dragging there would
        // not turn the ship.
        Assert.NotNull(Pointers.ObjectAt(new(Device.ScreenWidth / 2f, Device.ScreenHeight / 2f))?.Get<HubCameraController>());
    }

    /// <summary>
    /// With an empty configuration level 34 loses 10 percent per battle: 100 - 3 × 10 = 70. The
    /// configured 2.5 gives 100 - 4 × 2.5 = 90. From level 35 the share falls faster.
    /// </summary>
    [Theory]
    [InlineData(34, 3, 70, null)]
    [InlineData(35, 3, 20, null)]
    [InlineData(35, 6, 0, null)]
    [InlineData(34, 4, 90, "Key,FloatVal\nCASUAL_REWARDS_DECREASE_PERCENT_PER_MATCH,2.5")]
    public void CasualBattlesPayLessEachTime(uint level, int played, int percent, string? configuration)
    {
        StaticData.Config = new DataTable<ConfigRow>(configuration);
        Assert.Equal(percent, CasualRewards.Percent(level, played));
        StaticData.Config = new DataTable<ConfigRow>(null);
    }

    /// <summary>
    /// Exactly 86400 seconds, one day, still belongs to the old count; one second more clears it.
    /// </summary>
    [Theory]
    [InlineData(86400, 3)]
    [InlineData(86401, 0)]
    public void TheCountBeginsAnewAfterADay(long ago, int count)
    {
        (Account.Current.CasualMatchesCount, Account.Current.CasualLastPlayedTimeSec) = (3, Account.Current.ServerTime - ago);
        (Account.Current.FFAMatchesCount, Account.Current.FFALastPlayedTimeSec) = (3, Account.Current.ServerTime - ago);
        Assert.Equal((count, count), (DailyMatches.Casual, DailyMatches.FreeForAll));
    }

    [Fact]
    public void TheServersTimeGoesOnWhateverTheComputerTakesForNow()
    {
        // The server is put 40 days ahead of the computer's clock, so a timer that used the local
        // time would miss by far. After 30.5 seconds 30 whole ones have passed, and 70 of the 100
        // remain.
        Account.Current.ServerTime = GameTime.UtcNow.AddDays(40).ToUnixTimeSeconds();
        var (timer, began) = (SceneObject.Create("Timer").AddComponent<Label>().Object.AddComponent<CountdownTimer>(), Account.Current.ServerTime);
        timer.TargetTimeStamp = Account.Current.ServerNow.AddSeconds(100).ToFileTime();
        m_loop.Run(30.5);
        Assert.Equal((30, 70), (Account.Current.ServerTime - began, timer.TimeRemaining()));
    }

    [Fact]
    public void ADraggedShipTurnsWithTheFinger()
    {
        var ship = SceneObject.Create("Ship");
        var turn = SceneObject.Create("Turn").AddComponent<HubCameraController>();
        turn.ShipRoot = ship.Transform;
        var finger = new PointerEvent(1);
        turn.OnBeginDrag(finger);
        // The position is set by reflection. A quarter of the screen's width turns the ship by 90
        // degrees.
        typeof(PointerEvent).GetProperty(nameof(PointerEvent.Position))!.SetValue(finger, new System.Numerics.Vector2(Device.ScreenWidth / 4f, 0));
        turn.OnDrag(finger);
        // A second finger must not take over or restart the turn of the first.
        turn.OnBeginDrag(new PointerEvent(2));
        m_loop.Step();
        Assert.Equal(-90, Maths.WrapAngleDeg(ship.Transform.LocalAngles.Y), 1);
        turn.OnEndDrag(finger);
        // Once released, the ship swings back to its rest position by itself.
        m_loop.Run(8);
        Assert.InRange(Maths.WrapAngleDeg(ship.Transform.LocalAngles.Y), -1, 1);
    }
}
