using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A map on which ships sail: moves them frame by frame, and sends players where the others are.</summary>
public class SeaMap : MapInstance
{
    /// <summary>Frames between two messages with another ship's position.</summary>
    private const uint FramesPerUpdate = 3;

    private readonly List<ServerShip> m_ships = [];
    private readonly List<Helm> m_helms = [];

    public SeaMap(PracticeServer server, MapRow row) : base(server, row.ID)
    {
        File = MapFiles.Load(row.FileName) ?? throw new InvalidOperationException($"There is no map file \"{row.FileName}\"");
        Simulation = MapSimulation.Create(File);
        LastFrame = Frame;
    }

    public MapFile File { get; }

    public ShipSimulation Simulation { get; }

    public IReadOnlyList<ServerShip> Ships => m_ships;

    public IReadOnlyList<Helm> Helms => m_helms;

    /// <summary>True while no ship may move, as before a battle.</summary>
    public virtual bool AreShipsHeld => false;

    /// <summary>The frame up to which everything is simulated.</summary>
    protected uint LastFrame { get; private set; }

    public ServerShip AddShip(ServerShip ship)
    {
        m_ships.Add(ship);
        return ship;
    }

    public void RemoveShip(ServerShip ship)
    {
        m_ships.Remove(ship);
        m_helms.RemoveAll(helm => helm.Ship == ship);
    }

    /// <summary>Makes the helm by which a player sails a ship.</summary>
    public Helm AddHelm(Session session, ServerShip ship)
    {
        var helm = new Helm(session, ship, this);
        m_helms.Add(helm);
        return helm;
    }

    public override LoadMap MakeLoadMap(Session session)
    {
        var map = new LoadMap { map_id = MapId, self_client_id = session.Account.Get<ProfileState>().UserId };
        SetWaves(map, File);
        return map;
    }

    /// <summary>Writes a map file's waves into the message that loads the map.</summary>
    public static void SetWaves(LoadMap map, MapFile? file)
    {
        var waves = file?.Waves ?? new MapWaves(0.1f, 0.11f, new(1, 0.6f));
        map.wave_amplitude_mul = waves.Height;
        map.wave_amplitude_add = 0;
        map.wave_scale = new Vector2 { x = waves.Scale, y = waves.Scale };
        map.wave_velocity = new Vector2 { x = waves.Drift.X, y = waves.Drift.Y };
    }

    public override void Leave(Session session) => m_helms.RemoveAll(helm => helm.Session == session);

    public override void Step()
    {
        for (; LastFrame < Frame; LastFrame++)
        {
            Simulation.Waves?.Cover(ShipSimulation.WaveTime(LastFrame), MapSimulation.WaveSeconds);
            StepFrame(LastFrame);
            if (LastFrame % FramesPerUpdate == 0)
                SendStates();
        }
    }

    protected virtual void StepFrame(uint frame)
    {
        foreach (var ship in m_ships)
        {
            var helm = m_helms.Find(h => h.Ship == ship);
            if (helm != null)
                helm.Step();
            else
                ship.Step(Simulation);
        }
    }

    /// <summary>Whether a player may see a ship.</summary>
    protected virtual bool Sees(Session session, ServerShip ship) => true;

    private void SendStates()
    {
        foreach (var session in m_helms.Select(h => h.Session).Distinct())
        {
            foreach (var ship in m_ships)
            {
                if (Sees(session, ship) && !m_helms.Exists(h => h.Ship == ship && h.Session == session))
                    session.Send(PhysUtil.Pack(ship.State, ship.Id, ship.Frame, false), Proto.Channel.Semantic.Physics);
            }
        }
    }
}
