using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Answers the client's first message, and moves the player to the harbour, at the start and after battles.</summary>
[HubOrder(HubStep.HubEntry)]
public sealed class HubEntry : Feature
{
    private bool m_isWelcomed;

    protected internal override void Start()
    {
        On<Hello>(_ => Welcome());
        On<MapReady>(_ => Session.OnMapLoaded());
        On<LeaveMatch>(_ =>
        {
            (Session.Map as BattleMap)?.MarkResultRead();
            GoToHub();
        });
        On<Quit>(_ =>
        {
            (Session.Map as BattleMap)?.MarkResultRead();
            Session.OnClientQuit();
        });
        // Messages that need no answer.
        On<AppFocus>(_ => { });
        On<SocialNetworkId>(_ => { });
        On<GetForumLink>(_ => Send(new ForumLink { url = StaticData.GetConfigStringOrDefault("FORUM_URL", "") ?? "" }));
    }

    protected internal override void Step()
    {
        if (Session.Map is ReplayMap { HasEndedWithoutResults: true })
            GoToHub();
    }

    private void Welcome()
    {
        if (m_isWelcomed)
            return;
        m_isWelcomed = true;
        Send(new ServiceStatus { matchmaking = true, friends = true, guilds = true, globalchat = true, vipchat = true, leaderboards = true, lobby = true });
        // The client applies them only once, at the end of its start, so they are sent before the first map.
        var tests = new ABTestGroups();
        tests.abtest_groups.AddRange(Server.Options.AbTests.Select(test => new ABTestGroups.ABTestGroup { test_id = test.TestId, cohort_id = test.Cohort }));
        Send(tests);
        if (Get<BattleTutorials>().IsNewcomer)
        {
            var battle = new FirstBattle(Session);
            Session.MoveToMap(battle);
            Server.Add(battle);
        }
        else if (!Get<Replays>().TryWatchLink())
        {
            GoToHub();
        }
    }

    /// <summary>Moves the player to the harbour, unless they are there.</summary>
    public void GoToHub()
    {
        if (Session.IsInHarbour)
            return;
        Session.MoveToMap(new HubMap(Server));
    }
}
