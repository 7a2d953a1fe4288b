/*
 * Checks what the client remembers of the player as messages arrive from the server and as time
 * passes. A test logs in, which builds a connection with its account controller, hands it messages
 * through Tell, and then steps the headless loop so that they are handled before anything is
 * asserted. Much of the state is static, so a new login has to reset it, and threading is switched
 * off for the length of each test.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class AccountTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();

    public AccountTests() => RealtimeConnection.IsMultiThreaded = false;

    public void Dispose()
    {
        RealtimeConnection.IsMultiThreaded = true;
        m_loop.Dispose();
    }

    /// <summary>
    /// The old connection must be gone before the new one is added, because Instance is read right
    /// afterwards. The controller sits on the connection's object, so destroying that object ends
    /// both.
    /// </summary>
    private AccountController LogIn()
    {
        RealtimeConnection.Instance?.Object.DestroyNow();
        SceneObject.Create("Bootstrap").AddComponent<RealtimeConnection>();
        return RealtimeConnection.Instance!.Object.AddComponent<AccountController>();
    }

    private static void Tell(object message) => RealtimeConnection.Instance!.RTC.Hear(message);

    [Fact]
    public void ANewLoginKnowsNothingOfThePlayerBefore()
    {
        LogIn();
        // Privileges are a bit mask, and the flag's value is the number of its bit.
        Tell(new Self { username = "Anna", client_id = 7, premium_expires_at = 900, privileges = 1ul << (int)Privilege.Flags.STAFF, casual_match_count = 3 });
        // Of 50 pearls 20 are free, which leaves 30 paid ones.
        Tell(new Resources { types = { ResourceType.Type.HC }, total_amounts = { 50 }, free_amounts = { 20 } });
        m_loop.Step(2);
        Assert.Equal(("Anna", 50, 30, 3, "Anna"),
            (PlayerName.Name, ZorthResources.Get(ResourceType.Type.HC), ZorthResources.GetPaidAmount(ResourceType.Type.HC), Account.Current.CasualMatchesCount, KnownPlayers.KnownUserNames[7]));
        Assert.True(Account.Current.IsPremium() && Account.Current.HasPrivilege(Privilege.Flags.STAFF));
        (PlayedMap.CurrentMap, PlayedMap.PlayerTeam, PlayedMap.IsFighting, ShipSkinsUtils.IsSkinTutorialActive) = (new LoadMap { self_client_id = 7 }, 2, false, true);

        // The values set just above all differ from those a fresh login starts with, so one that
        // is not reset is noticed. The match count starts at -1, not at 0.
        LogIn();
        Assert.Equal((null, 0, true, false), (PlayedMap.CurrentMap, PlayedMap.PlayerTeam, PlayedMap.IsFighting, ShipSkinsUtils.IsSkinTutorialActive));
        Assert.Equal(("", 0, -1), (PlayerName.Name, ZorthResources.Get(ResourceType.Type.HC), Account.Current.CasualMatchesCount));
        Assert.False(Account.Current.IsPremium() || Account.Current.HasPrivilege(Privilege.Flags.STAFF) || KnownPlayers.KnownUserNames.ContainsKey(7));
    }

    /// <summary>Each map has frames of its own: one server tells the whole crew anew there, another only the training's end.</summary>
    [Fact]
    public void ATrainingEndsAfterAChangeOfMap()
    {
        StaticData.Load(name => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null);
        LogIn().Object.AddComponent<CrewController>();
        m_loop.Step(2);
        Account.Current.IsMapShown = true;
        Tell(new Crew { members = { new CrewMember { id = 20, level = 1, training_finishes_at = 900000 } } });
        Tell(new Self { username = "Anna", client_id = 7 });
        m_loop.Step(2);
        Assert.Equal((true, 1), (CrewController.IsTraining(20), CrewController.GetLevel(20)));
        // A finishing time of 0 means that the training is over. The message carries no level, so
        // the client raises it from 1 to 2 itself.
        Tell(new CrewTraining { crew_member_id = 20, finishes_at = 0 });
        m_loop.Step(2);
        Assert.Equal((false, 2), (CrewController.IsTraining(20), CrewController.GetLevel(20)));
    }

    /// <summary>A battle that began with premium keeps it; in the harbour it ends, and everybody is told once.</summary>
    [Fact]
    public void PremiumEndsInTheHarbour()
    {
        LogIn();
        var told = 0;
        Account.Current.Map = MapType.Type.ARENA;
        // This time is long past, so only the arena keeps premium alive here.
        Account.Current.PremiumExpiresAt = 1;
        Account.Current.OnPremiumChanged.AddListener(() => told++);
        m_loop.Run(1);
        Assert.Equal((true, 0), (Account.Current.IsPremium(), told));
        Account.Current.Map = MapType.Type.HUB;
        m_loop.Run(1);
        // The second in the harbour spans many frames, yet the listener is called once.
        Assert.Equal((false, 1), (Account.Current.IsPremium(), told));
    }
}
