/*
 * Measures one step of the client's loop without a window, with no ships and with ten, so the
 * difference between the two tells what ships cost. Setup loads the tables, builds a scene with
 * water and feeds the connection the messages that a server would send. Frame then gives the other
 * ships a new state at every sixth call and steps the loop. The boats in m_others are gathered
 * once in Setup and used by Frame.
 */
using BenchmarkDotNet.Attributes;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Benchmarks;

/// <summary>What ships cost a client's frame: the own one simulated, the others blended, all hulls afloat. Nothing is drawn.</summary>
public class ShipFrameBenchmarks
{
    private const string Map = "shark-fins";

    private readonly Rules.Motion.ShipPhysUpdate m_update = new() { velocity = new Rules.Motion.ShipPhysUpdate.Velocity(1.5f, 0) };
    private readonly List<Boat> m_others = [];
    private HeadlessLoop m_loop = null!;
    private RealtimeConnection m_connection = null!;
    private uint m_frame;

    [Params(0, 10)]
    public int Ships;

    [GlobalSetup]
    public void Setup()
    {
        StaticData.Load(name => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null);
        m_loop = new HeadlessLoop();
        // Set before the connection is made, so that its work falls within the measured steps and
        // not on another thread.
        RealtimeConnection.IsMultiThreaded = false;
        m_connection = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        var side = new ArenaInfo.Team();
        // Ids begin at 1 and the client's own id is 1, so with ten ships the first is its own and
        // nine are others.
        for (var i = 0u; i < Ships; i++)
            side.players.Add(new ArenaInfo.Player { user_id = i + 1, name = "Anna" });
        var map = new LoadMap { map_id = StaticData.Maps.First(row => row.FileName == Map).ID, self_client_id = 1, wave_amplitude_mul = 0.25f, arena_info = new ArenaInfo() };
        map.arena_info.teams.AddRange([new ArenaInfo.Team(), side]);
        PlayedMap.SetCurrentMap(map);
        var scene = new SceneObject("Map");
        scene.AddComponent<SubdivisionWater>();
        scene.AddComponent<InstanceController>();
        Engine.Scenes.Add(scene);
        var place = MapFiles.Load(Map)!.Safe[0];
        for (var i = 0u; i < Ships; i++)
        {
            // Hear puts a message in as if it had come over the network. The stats of a ship go
            // ahead of the boat with the same id.
            m_connection.RTC.Hear(new ShipStatsData { id = i + 1, speed = 2, agility = 1, hp = 100 }, m_connection.Frame);
            m_connection.RTC.Hear(new NewBoat
            {
                object_id = i + 1,
                client_id = i + 1,
                boat_item = StaticData.Ships.First().ID,
                health = 100,
                position = new Proto.Vector3 { x = place.X, z = place.Y }
            }, m_connection.Frame);
        }
        // The boats are read only after these steps, which give the loop time to make them from
        // the messages.
        m_loop.Step(5);
        m_others.AddRange(InstanceController.Instance!.Boats.Values.Where(boat => boat.Predictor != null));
        // Without ships there is no own boat, hence the null check. Full throttle keeps the own
        // ship's simulation busy.
        InstanceController.Instance.CurrentPlayerBoat?.SetThrottle(1, true);
    }

    [GlobalCleanup]
    public void End() => m_loop.Dispose();

    [Benchmark(Description = "a client's frame")]
    public void Frame()
    {
        // Ten states a second for each of the others, on a circle.
        if (++m_frame % 6 == 0)
        {
            var now = m_connection.Frame;
            // The angle grows by 0.06 between states, on a circle of radius 3: at call 6 the
            // position is about (0.18, 2.99). One update object is filled again and given to all
            // the others, so they share a place and a heading.
            var (sin, cos) = MathF.SinCos(m_frame * 0.01f);
            (m_update.position, m_update.orientation) = (new PlaneVector(sin * 3, cos * 3), m_frame * 0.01f);
            foreach (var boat in m_others)
                boat.Predictor!.OnPhysUpdate(m_update, now, false);
        }
        m_loop.Step();
    }
}
