/*
 * Follows a player's session from login and arrival through saving and restarting to being closed
 * or thrown out. Most tests use Player, which takes the client's part and is moved on by the
 * test's own calls. Before InHarbour a test can attach listeners, so that it hears an arrival from
 * its first message. The last test does without Player's connection: it opens a real one and steps
 * the game loop itself.
 */
using System.Net;
using System.Reflection;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Login;
using Zorth.Proto;
using Zorth.Rules.Net;
using WebRequest = Zorth.Engine.WebRequest;

namespace Zorth.Practice.Tests;

public class SessionTests
{
    [Fact]
    public void PlayerComesToTheHarbour()
    {
        using var player = new Player();
        // This login names no assets, so it is refused with a list of all files the server has.
        // Each is then fetched and must have the SHA-1 hash the list gives, in lower-case hex.
        var refusal = Player.Login();
        Assert.Equal(LoginResponse.Code.ASSETS_MISSING, refusal.code);
        Assert.Equal(player.Server.Files.All.Count, refusal.asset_info.Count);
        foreach (var file in refusal.asset_info)
        {
            using var download = WebRequest.Get(file.url);
            Assert.Equal(file.hash, Convert.ToHexStringLower(System.Security.Cryptography.SHA1.HashData(download.Body)));
        }
        var heard = new List<string>();
        player.Connection.RTC.OnMessage += (message, _) => heard.Add(message.GetType().Name);
        player.InHarbour();
        string[] first = ["ServiceStatus", "ABTestGroups", "LoadMap", "Self", "NewBoat", "Resources"];
        Assert.Equal(first, heard.Take(first.Length));
        // What the harbour shows is decided once all is known.
        Assert.True(heard.IndexOf("ShowMap") > heard.IndexOf("QuestState"));
        // The cast makes a server that is one frame behind count as -1 instead of a huge number.
        Assert.InRange((int)(player.Session.Frame - player.Connection.Frame.Id), -2, 2);
    }

    /// <summary>Else the names of their classes would decide who sends first. Those that only answer requests need no step.</summary>
    [Fact]
    public void EachFeatureThatSendsHasAStepOfItsOwn()
    {
        // Finds the features that override a method first declared in Feature, other than Start.
        // GetBaseDefinition leads from an override back to that first declaration.
        var features = typeof(Feature).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Feature))
            && type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .Any(method => method.GetBaseDefinition().DeclaringType == typeof(Feature) && method.DeclaringType != typeof(Feature) && method.Name != "Start")).ToList();
        // Makes sure the search finds features at all; with an empty list the test would pass
        // without checking anything.
        Assert.True(features.Count > 40);
        // Features without a step share the key null and are reported even if there is only one.
        // The names go into the text so that a failure tells which classes to look at.
        var shared = features.GroupBy(type => type.GetCustomAttribute<HubOrderAttribute>()?.Step).Where(step => step.Key == null || step.Count() > 1);
        Assert.Empty(shared.Select(step => $"{string.Join(", ", step.Select(type => type.Name))}: {step.Key?.ToString() ?? "no step"}"));
    }

    /// <summary>Else the same chest would hold the same on each visit.</summary>
    [Fact]
    public void EachVisitHasItsOwnChance()
    {
        using var player = new Player();
        var thrown = new List<int>();
        // Called on each arrival, when the session is there but has thrown nothing for the test
        // yet. Three arrivals of one player must give three different numbers.
        player.BeforeArrival = () => thrown.Add(player.Session.Random.Next());
        for (var i = 0; i < 3; i++)
            player.InHarbour();
        Assert.Equal(3, thrown.Distinct().Count());
    }

    [Fact]
    public void StateSurvivesARestart()
    {
        var path = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName());
        try
        {
            using (var player = new Player(path).InHarbour())
            {
                // With these 50 the player has 80, the balance expected after the refused name
                // below.
                player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 50);
                Assert.False(player.Ask<UserNameAvailability>(new CheckUserNameAvailability { user_name = "x" }).is_available);
                // A name is taken whatever its case.
                Assert.Equal(NameError.Error.TAKEN, player.Ask<UserNameAvailability>(new CheckUserNameAvailability { user_name = player.Server.World.Captains[0].Name.ToLowerInvariant() }).error);
                Assert.True(player.Ask<UserNameAvailability>(new CheckUserNameAvailability { user_name = "Anna Teal" }).is_available);
                Assert.False(player.Ask<UserNameAvailability>(new CheckUserNameAvailability { user_name = "<b>Anna" }).is_available);
                Assert.True(player.Ask<SetNameResult>(new SetName { name = "Anna Tea" }).success);
                // The client has counted the price of a name that is taken: it gets its balances again.
                Assert.Contains(80, player.Ask<Resources>(new SetName { name = player.Server.World.Captains[0].Name }).total_amounts);
                Assert.False(player.Get<SetNameResult>().success);
                // The first name was free; the second costs what a token is worth.
                Assert.True(player.Ask<SetNameResult>(new SetName { name = " Anna   Teal " }).success);
                // The first name left the 80 untouched and the second cost 50. Its surplus spaces
                // are gone too, as the name read after the restart shows.
                Assert.Equal(30, player.Session.Get<Wallet>()[ResourceType.Type.HC]);
                player.Server.Account.Save();
                // Added after the explicit save, so it survives only if disposing the player saves
                // as well: 30 + 77 = 107.
                player.Session.Get<Wallet>().Add(ResourceType.Type.HC, 77);
            }
            using (var player = new Player(path).InHarbour())
            {
                Assert.Equal("Anna Teal", player.Server.Account.Get<ProfileState>().Name);
                Assert.Equal(107, player.Session.Get<Wallet>()[ResourceType.Type.HC]);
            }
            // An account that can't be read must not cost the player their progress: the state
            // comes back from an earlier copy, and the broken file is kept under another name.
            File.WriteAllText(path, "{ broken");
            using (var player = new Player(path).InHarbour())
                Assert.Equal("Anna Teal", player.Server.Account.Get<ProfileState>().Name);
            Assert.Equal("{ broken", File.ReadAllText(path + ".damaged"));
        }
        finally
        {
            // The account leaves other files beside it, such as the damaged one, so all that begin
            // with its name are deleted.
            foreach (var file in Directory.GetFiles(Path.GetDirectoryName(path)!, Path.GetFileName(path) + "*"))
                File.Delete(file);
        }
    }

    [Fact]
    public void DebugMessagesAreForDevelopers()
    {
        // On in both rounds, so that only the player's own forDevelopers makes the difference.
        DeveloperMode.IsOn = true;
        foreach (var forDevelopers in (bool[])[false, true])
        {
            using var player = new Player(forDevelopers: forDevelopers).InHarbour();
            var heard = false;
            // Listens on the server's side: the message of an ordinary player must not even reach
            // a handler.
            player.Session.On<DebugKill>(_ => heard = true);
            player.Send(new DebugKill());
            player.Run(0.5);
            Assert.Equal(forDevelopers, heard);
        }
    }

    [Fact]
    public void ServerThatWasStartedAnewTakesThePlayerBack()
    {
        using var player = new Player().InHarbour();
        var timeouts = new List<bool>();
        // Arriving again must replace the closed connection before the client gives it up as timed
        // out.
        player.Connection.ConnectionTimeout += timeouts.Add;
        player.Session.Close(SessionEnded.Reason.REQUEST);
        player.Get<SessionEnded>();
        player.InHarbour();
        Assert.Equal(ConnState.Established, player.Connection.RTC.State);
        Assert.Empty(timeouts);
    }

    /// <summary>Without a word the first window would come back and throw out the second, and so on.</summary>
    [Fact]
    public void WhoeverIsThrownOutHearsWhy()
    {
        // Nearly a third of what is sent gets lost, so the farewell must be repeated until it
        // arrives. The seed makes the losses the same in each run.
        using var player = new Player(network: new NetworkConditions { Loss = 0.3, Delay = 0.05, Seed = 4 }).InHarbour();
        Player.Login(request => request.assets.AddRange(player.Server.Files.All.Select(f => new Asset { name = f.Name, hash = f.Hash })));
        // The second login has already removed the first session, yet its reason for ending must
        // still reach the first client.
        Assert.Empty(player.Server.Realtime.Sessions);
        Assert.Equal(SessionEnded.Reason.KICK, player.Get<SessionEnded>().reason);
    }

    /// <summary>The one test over real sockets, with the network's own thread. A game's own server has no port for the login: there is nobody else to serve.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SocketsAndThreadsWork(bool servesOthers)
    {
        using var server = servesOthers ? new PracticeServer(new PracticeOptions()) : Game.Game.MakeServer(new(), accountFile: Path.Combine(UserFolder.Path, "sockets.json"));
        Assert.Equal(servesOthers, !server.IsLoginInProcess);
        server.UseHere();
        var info = Player.Login(request => request.assets.AddRange(server.Files.All.Select(f => new Asset { name = f.Name, hash = f.Hash }))).login_info;
        Assert.True(new IPAddress(info.ip) is { } address && IPAddress.IsLoopback(address));
        var connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        try
        {
            connection.Connect(info.session_id, info.client_secret, info.server_secret, new IPEndPoint(info.ip, (int)info.port), (int)info.protocol_version, true);
            var loaded = false;
            RealtimeConnection.AddListener<LoadMap>(_ => loaded = true);
            // Nobody else moves the client on here. Each round sleeps 5 ms and steps the game by
            // as much, which leaves the network's thread time to work.
            while (!loaded)
            {
                Thread.Sleep(5);
                GameLoop.Step(0.005f);
            }
        }
        finally
        {
            // The connection is a scene object and would outlive the test unless it is destroyed
            // here, also after a failure.
            connection.Object.DestroyNow();
            Trace.Listener = new NonceWatch.Quiet();
        }
    }
}
