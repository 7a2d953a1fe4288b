/*
 * Sets up a bare sea for sailing tests, where the player's ship and any further ships start at
 * chosen berths. MakeLoadMap names the players to the client, then Enter launches a ship for each
 * of them, so both count the bots' ids up from FirstBot in the order of the berths. Own, Helm and
 * Others are filled by Enter and are of no use before it. From then on StepFrame lets the Steer
 * hook act ahead of the base step.
 */
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Journeys;

/// <summary>A sea with the player's ship and some of the server's own.</summary>
public sealed class SailingMap(PracticeServer server, MapRow row, SailingMap.Berth own, SimulationMode.SimMode mode, params SailingMap.Berth[] others) : SeaMap(server, row)
{
    public readonly record struct Berth(float X, float Z, float Heading, string Ship = "SHIP_SHOOTER");

    public ServerShip Own { get; private set; } = null!;

    public Helm Helm { get; private set; } = null!;

    public List<ServerShip> Others { get; } = [];

    /// <summary>Steers the server's own ships, each frame.</summary>
    public Action<uint>? Steer { get; set; }

    public override LoadMap MakeLoadMap(Session session)
    {
        var map = base.MakeLoadMap(session);
        var side = new ArenaInfo.Team();
        side.players.Add(Listed(map.self_client_id, "Captain"));
        for (var i = 0; i < others.Length; i++)
            side.players.Add(Listed(FirstBot + (uint)i, $"Bot {i}"));
        map.arena_info = new ArenaInfo();
        map.arena_info.teams.AddRange([new ArenaInfo.Team(), side, new ArenaInfo.Team()]);
        return map;
    }

    private const uint FirstBot = 0xFFFF8000;

    private static ArenaInfo.Player Listed(uint id, string name) => new() { user_id = id, name = name };

    public override void Enter(Session session)
    {
        var me = session.Account.Get<ProfileState>().UserId;
        session.SendSelf(session.Get<Presence>().MakeSelf());
        session.Send(new ShowMap());
        Own = Launch(session, 1, me, own);
        Helm = AddHelm(session, Own);
        // The player's ship has id 1, so the others go from 2 up. Others keeps the order of the
        // berths, which lets a test pair Others[i] with berth i.
        for (var i = 0; i < others.Length; i++)
            Others.Add(Launch(session, 2 + (uint)i, FirstBot + (uint)i, others[i]));
        Helm.SetMode(mode);
    }

    private ServerShip Launch(Session session, uint id, uint client, Berth berth)
    {
        var ship = AddShip(new ServerShip(id, client, 1, BaseItemRow.GetRow<ShipRow>(berth.Ship)!, new Vector3(berth.X, 0, berth.Z), berth.Heading, LastFrame));
        session.Send(ship.MakeStats(1000));
        session.Send(ship.MakeNewBoat(1000));
        return ship;
    }

    protected override void StepFrame(uint frame)
    {
        Steer?.Invoke(frame);
        base.StepFrame(frame);
    }
}
