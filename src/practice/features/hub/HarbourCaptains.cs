using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>Shows ships of simulated captains in the harbour, which come and go.</summary>
[HubOrder(HubStep.HarbourCaptains)]
public sealed class HarbourCaptains : Feature
{
    /// <summary>The object id of the ship at the first berth; the others follow.</summary>
    private const uint FirstShipId = 100;

    /// <summary>The object id of the ship of the player's teammate.</summary>
    private const uint MateShipId = 99;

    private const int UpdateSeconds = 4;

    /// <summary>The position of the teammate's ship: to the right of the player's own as seen from the pier, and a little behind.</summary>
    private static readonly Vector3 s_mateBerth = new(1.05f, 0, 2.1f);

    /// <summary>How many berths stay free at first, for captains who come later.</summary>
    private const int FreeBerths = 2;

    private MapNode[] m_berths = [];

    /// <summary>The captain at each berth; null if it is free.</summary>
    private WorldCaptain?[] m_captains = [];
    private uint m_nextUpdate;

    /// <summary>The teammate in the player's fleet whose ship is shown.</summary>
    private WorldCaptain? m_mate;

    protected internal override void EnterHub()
    {
        m_berths = [.. MapFiles.Load("harbour")!.Nodes.Where(node => node.Name == "Berth")];
        m_captains = new WorldCaptain?[m_berths.Length];
        m_mate = null;
        UpdateMate();
        for (var i = 0; i < m_captains.Length - FreeBerths; i++)
            AddCaptain();
        m_nextUpdate = Session.FrameIn(UpdateSeconds);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour)
            return;
        UpdateMate();
        if (Session.Frame < m_nextUpdate)
            return;
        m_nextUpdate = Session.FrameIn(UpdateSeconds);
        var berth = Array.FindIndex(m_captains, captain => captain is { Activity: not CaptainActivity.Harbour });
        if (berth >= 0)
            RemoveCaptain(berth);
        else if (m_captains.Count(captain => captain != null) < m_captains.Length - 1 && Session.Random.Next(5) == 0)
            AddCaptain();
    }

    private void AddCaptain()
    {
        var berth = Array.IndexOf(m_captains, null);
        var candidates = World.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour && captain != m_mate && !m_captains.Contains(captain)).ToList();
        if (berth < 0 || candidates.Count == 0)
            return;
        // Members of the player's guild are there more often.
        var guildMates = candidates.Where(captain => captain.Guild is { } guild && guild.Id == World.Guilds.PlayersGuild?.Id).ToList();
        var choice = guildMates.Count > 0 && Session.Random.Next(2) == 0 ? guildMates : candidates;
        var chosen = m_captains[berth] = choice[Session.Random.Next(choice.Count)];
        SendShip(chosen, FirstShipId + (uint)berth, m_berths[berth].Place, m_berths[berth].Heading);
    }

    /// <summary>Shows the ship of the teammate in the player's fleet beside the player's own, and removes it when the fleet is left.</summary>
    private void UpdateMate()
    {
        var mate = Get<Fleets>().Mate;
        if (mate == m_mate)
            return;
        if (m_mate != null)
        {
            Send(new RemoveBoat { object_id = MateShipId });
            Send(new Leave { client_id = m_mate.Id });
        }
        m_mate = mate;
        if (mate == null)
            return;
        if (Array.IndexOf(m_captains, mate) is >= 0 and var berth)
            RemoveCaptain(berth);
        SendShip(mate, MateShipId, s_mateBerth, 0);
    }

    private void SendShip(WorldCaptain captain, uint objectId, Vector3 place, float heading)
    {
        var ship = captain.Ships[0];
        Send(new Join { client_id = captain.Id, username = captain.Name, infamy = captain.Infamy, xp = captain.Xp, team = 1 });
        var boat = Presence.MakeBoat(objectId, captain.Id, ship.Row, 1, new Proto.Vector3 { x = place.X, y = place.Y, z = place.Z }, heading * MathF.PI / 180);
        if (ship.Skin > 0)
            boat.boat_skin_id = ship.Skin;
        if (ship.Fitting.SkillItems.FirstOrDefault() is { } weapon)
            boat.weapon_item_id = weapon.TypeID;
        Send(boat);
    }

    private void RemoveCaptain(int berth)
    {
        Send(new RemoveBoat { object_id = FirstShipId + (uint)berth });
        Send(new Leave { client_id = m_captains[berth]!.Id });
        m_captains[berth] = null;
    }
}
