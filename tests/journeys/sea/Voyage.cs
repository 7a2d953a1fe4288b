/*
 * Runs client and practice server on one HeadlessLoop, whose clock the server shares, so a test
 * decides when time passes. The constructor logs in, connects and waits for the harbour; Sail then
 * moves the session to a SailingMap and waits for the ship. Whenever the server sends a LoadMap,
 * OnLoadMap swaps the client's scene for a new one. After that a test drives both ends with Step
 * and Run, and Dispose puts back the static threading flag.
 */
using System.Net;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Login;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using WebRequest = Zorth.Engine.WebRequest;

namespace Zorth.Journeys;

/// <summary>The client's map instance and the practice server in one process and in made-up time.</summary>
public sealed class Voyage : IDisposable
{
    private readonly HeadlessLoop m_loop;
    /// <summary>
    /// Read by the initializer, before the constructor's body switches the flag off.
    /// </summary>
    private readonly bool m_wasThreaded = RealtimeConnection.IsMultiThreaded;
    private readonly PracticeServer m_server;

    public Voyage(NetworkConditions? network = null, float frameSeconds = 1 / 60f)
    {
        m_loop = new HeadlessLoop(frameSeconds: frameSeconds);
        m_server = new PracticeServer(new PracticeOptions { Clock = m_loop.Time, InMemory = true, Seed = 1, Network = network ?? new NetworkConditions() });
        m_server.UseHere();
        RealtimeConnection.IsMultiThreaded = false;
        // The server steps ahead of the client in the same frame and on the same thread, which
        // keeps a run repeatable.
        m_loop.BeforeFrame += m_server.Step;
        var connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        // Must be in place before Connect, since the first LoadMap builds the scene that the wait
        // below looks for.
        RealtimeConnection.AddListener<LoadMap>(OnLoadMap);

        var request = new Login.Login { version = "test", protocol_version = ProtocolVersion.V2 };
        // Lists the server's own files with their hashes, so the client appears to hold them all.
        request.assets.AddRange(m_server.Files.All.Select(f => new Asset { name = f.Name, hash = f.Hash }));
        using var answer = WebRequest.Post(ServerEnvironment.LoginServerURL, LoginCipher.Encrypt(Serializer.ToBytes(request), ServerEnvironment.LoginClientKey));
        answer.WaitHere();
        var info = Serializer.Parse<LoginResponse>(LoginCipher.Decrypt(answer.Body, ServerEnvironment.LoginServerKey)).login_info;
        connection.Connect(info.session_id, info.client_secret, info.server_secret, new IPEndPoint(info.ip, (int)info.port), (int)info.protocol_version, true);
        Assert.True(m_loop.RunUntil(() => InstanceController.Instance is { ShowMapReceived: true }), "no harbour");
        m_loop.Run(2);
    }

    public Session Session => m_server.Realtime.Sessions.Single();

    public PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    private static void OnLoadMap(LoadMap map)
    {
        RealtimeConnection.Instance!.DeferMessages = true;
        // The list is copied because destroying a root changes the collection being walked.
        foreach (var root in Scenes.Current.Roots.ToList())
            root.DestroyNow();
        PlayedMap.SetCurrentMap(map);
        var scene = new SceneObject("Map");
        scene.AddComponent<SubdivisionWater>();
        scene.AddComponent<InstanceController>();
        Scenes.Add(scene);
    }

    public SailingMap Sail(string mapName, SimulationMode.SimMode mode, SailingMap.Berth own, params SailingMap.Berth[] others)
    {
        ZorthPrefs.SetBool("controls.copilot", false);
        ZorthPrefs.SetBool("controls.autopilot", false);
        var map = new SailingMap(m_server, StaticData.Maps.Data.First(row => row.FileName == mapName), own, mode, others);
        m_server.Add(map);
        Session.MoveToMap(map);
        // The harbour has an InstanceController too, so the map's name is checked as well as the
        // ship. The client's ship comes from what SailingMap.Enter sends, so Own and Helm are set
        // by the time this returns.
        Assert.True(m_loop.RunUntil(() => PlayedMap.MapData?.FileName == mapName && InstanceController.Instance?.CurrentPlayerBoat != null), "no ship");
        return map;
    }

    public void Step() => m_loop.Step();

    public void Run(double seconds) => m_loop.Run(seconds);

    public void Dispose()
    {
        m_server.Dispose();
        m_loop.Dispose();
        RealtimeConnection.IsMultiThreaded = m_wasThreaded;
    }
}
