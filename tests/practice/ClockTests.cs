/*
 * Shifts the server's clock by days, hours or a whole year, forwards and backwards, while the
 * player stays in the harbour, and listens for what is told anew. Two kinds of time meet here:
 * dates in the saved account, and frame numbers which the client has been given and which must
 * still point to the same moment after a jump. Further tests raise the captain's experience in the
 * harbour and expect the features of the new level without another arrival.
 */
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Days, levels and a sleeping machine change what the harbour has told while it stays open.</summary>
public sealed class ClockTests
{
    /// <summary>
    /// Adds up what the levels up to this one require, plus one point to lie just above the sum.
    /// With requirements of 0, 100 and 200 for the first three, level 3 gives 301.
    /// </summary>
    private static uint XpFor(uint level) => (uint)StaticData.Captain.Where(row => row.LevelID <= level).Sum(row => row.XPReq) + 1;

    [Fact]
    public void AnEventOfADayComesAndGoesAtMidnight()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = XpFor(4);
        // The event looked for runs on Wednesdays, so the days pass until one begins.
        while (player.Server.Clock.GetUtcNow().DayOfWeek != DayOfWeek.Wednesday)
            player.NextDay();
        var told = Assert.Single(player.Heard.OfType<AddEvent>());
        Assert.Equal("GAME_MODE_TEAM_DEATHMATCH", told.client_data!.event_name);

        // A mate waits for its battles, and no longer when there are none.
        var fleets = player.Session.Get<Fleets>();
        fleets.CreateFleet(player.Server.World.OnlineCaptains[0].Id);
        player.Send(new JoinMatchmaking { event_id = told.event_id });
        player.Run(0.5);
        player.Send(new CancelMatchmaking());
        QueueState waiting;
        // Other queue states may come before the mate is the one who waits, so they are read and
        // dropped until the right one arrives.
        do
            waiting = player.Get<QueueState>(100);
        while (waiting.state != QueueState.State.WAITING_FOR_YOU);
        Assert.Equal(told.event_id, waiting.event_id);
        player.NextDay();
        Assert.Equal(told.event_id, Assert.Single(player.Heard.OfType<RemoveEvent>()).event_id);
        // With the event gone, the waiting must be called off by a single message which names that
        // same event.
        Assert.Equal((QueueState.State.NONE, told.event_id), player.Heard.OfType<QueueState>().Select(state => (state.state, state.event_id)).Single());
    }

    [Fact]
    public void CasualBattlesCountForTheirDay()
    {
        using var player = new Player().InHarbour();
        var duel = new Duel("DECK_GUN", 5, rules: BattleRules.Casual);
        // Pays for a casual duel directly, so the match counts for today without being fought.
        BattlePay.Pay(player.Session, duel.Match, duel.Me);
        Self Arrive()
        {
            // Clearing first makes sure that the Self returned belongs to this arrival and not to
            // an earlier one.
            player.Heard.Clear();
            player.Session.MoveToMap(new HubMap(player.Server));
            player.Send(new MapReady());
            return player.Get<Self>();
        }
        Assert.Equal(1u, Arrive().casual_match_count);
        player.NextDay();
        Assert.Equal(0u, Arrive().casual_match_count);
    }

    [Fact]
    public void AfterASleepAllEndsWhenItShould()
    {
        using var player = new Player().InHarbour();
        var end = player.Server.Clock.GetUtcNow().AddHours(10);
        player.Session.Account.Get<ProfileState>().PremiumUntil = end;
        // A frame number given out before the sleep; the checks below ask whether it still means
        // the same moment.
        var frame = player.Session.FrameAt(end);
        player.Skip(TimeSpan.FromHours(9));
        // Nine of ten hours were slept through, so 3600 seconds are left, less up to two for the
        // time spent running.
        Assert.InRange(player.Connection.SecondsTo(player.Heard.OfType<Self>().Last().premium_expires_at), 3598, 3600);
        Assert.InRange(player.Connection.SecondsTo(frame), 3598, 3600);
        // Converting the end anew may differ by rounding, so two frames either way are allowed.
        Assert.InRange((int)(player.Session.FrameAt(end) - frame), -2, 2);
        // An ordinary request must still be answered after the jump.
        player.Send(new CheckUserNameAvailability { user_name = "Anna" });
        player.Get<UserNameAvailability>();
    }

    /// <summary>The machine starts with a wrong date and finds the right one when the player is in the harbour already.</summary>
    [Fact]
    public void AClockThatIsPutRightGivesPremiumBackAtOnce()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().PremiumUntil = player.Server.Clock.GetUtcNow().AddDays(20);
        for (var i = 0; i < 2; i++)
        {
            // A year ahead the 20 days are long over, so the field is unset. Going back must
            // restore them, and the second round shows that this leaves nothing behind.
            player.Skip(TimeSpan.FromDays(365));
            Assert.False(player.Heard.OfType<Self>().Last().premium_expires_atSpecified);
            player.Skip(TimeSpan.FromDays(-365));
            // Seconds divided by 86400 are days; the tolerance of 0.01 day is about 14 minutes.
            Assert.Equal(20, player.Connection.SecondsTo(player.Heard.OfType<Self>().Last().premium_expires_at) / 86400, 0.01);
        }
        // Then it is behind for once.
        player.Skip(TimeSpan.FromDays(-365));
        // The same jumps in the other order have to end at 20 days as well.
        player.Skip(TimeSpan.FromDays(365));
        Assert.Equal(20, player.Connection.SecondsTo(player.Heard.OfType<Self>().Last().premium_expires_at) / 86400, 0.01);
    }

    /// <summary>All whom the player has asked something answer, and the offers come again.</summary>
    [Fact]
    public void NobodyWaitsUntilAClockThatWasSetBackIsThereAgain()
    {
        using var player = new Player().InHarbour();
        var (asked, channel) = (player.Server.World.OnlineCaptains[0].Id, player.Heard.OfType<ChatChannels>().Single().selected_channel);
        var room = player.Ask<Lobby>(new LobbyCreate()).lobby_id;
        player.Send(new LobbySendInvite { lobby_id = room, user_id = asked, team = 2 });
        player.Send(new AddFleet { user_id = asked });
        player.Send(new Chat { Group = channel, message = "Ahoy!" }, Channel.Semantic.Chat);
        player.Run(0.5);
        // The answers to the invitation, the fleet and the chat are still due at this point. Tied
        // to the old date, they would come a day late.
        player.Skip(TimeSpan.FromDays(-1));
        player.Run(30);
        // Accepting and leaving both count as an answer; what matters is that one comes.
        Assert.Contains(player.Heard, message => message is LobbyAccept or LobbyLeave);
        Assert.Contains(player.Heard, message => message is FleetStateChange);
        Assert.Contains(player.Heard, message => message is GroupMessage);
        player.Heard.Clear();
        player.Run(600);
        Assert.Contains(player.Heard, message => message is TargetedOffers);
    }

    [Fact]
    public void ALevelReachedInTheHarbourOpensWhatItPromises()
    {
        using var player = new Player().InHarbour();
        var (session, captainLevels) = (player.Session, player.Session.Get<CaptainLevels>());
        Assert.DoesNotContain(player.Heard, message => message is DailyBonusState or TOFState);
        player.Heard.Clear();
        // The points come on top of what the captain has, so level 7 is reached whatever the start
        // was.
        captainLevels.AddXp(XpFor(7));
        player.Run(0.5);
        Assert.Contains(player.Heard, message => message is DailyBonusState);
        Assert.Contains(player.Heard, message => message is TOFState);
        var today = player.Heard.OfType<Proto.Calendar>().Last();
        // The day's gift decides which balance is watched, so the test holds for whichever
        // resource the calendar gives.
        var gold = session.Get<Wallet>()[today.days[(int)today.current_day].reward.resource.type];
        player.Ask<Resources>(new ClaimCalendarDailyReward { day = today.current_day });
        Assert.Equal(gold + (int)today.days[(int)today.current_day].reward.resource.amount, session.Get<Wallet>()[today.days[(int)today.current_day].reward.resource.type]);

        session.Server.World.Guilds.Join(session.Account.Get<ProfileState>().UserId, session.Server.World.Guilds.Find(100)!);
        player.Heard.Clear();
        captainLevels.AddXp(2000);
        player.Run(0.5);
        var me = player.Heard.OfType<GroupMembership>().Last().info.members.Find(member => member.id == session.Account.Get<ProfileState>().UserId)!;
        // The expected level is computed from the experience, so it need not be known how far 2000
        // more points lead.
        Assert.Equal(CaptainCurve.CaptainLevel(session.Account.Get<ProfileState>().Xp), me.captain_level);
    }
}
