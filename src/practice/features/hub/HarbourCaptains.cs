using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>Other captains lie in the harbour beside the player, come and go.</summary>
[HubOrder(HubStep.Rest)]
public sealed class HarbourCaptains : Feature
{
    private const uint FirstShip = 100;
    private const int SecondsBetweenLooks = 4;

    private const uint MateShip = 99;

    /// <summary>Beside the player's own ship as it is seen from the pier: to the right, and a little behind.</summary>
    private static readonly Vector3 s_mateBerth = new(1.05f, 0, 2.1f);

    /// <summary>So many berths stay free for those who come.</summary>
    private const int Free = 2;

    private MapNode[] m_berths = [];
    private WorldCaptain?[] m_guests = [];
    private uint m_lookAt;
    private WorldCaptain? m_mate;

    protected internal override void EnterHub()
    {
        m_berths = [.. MapFiles.Load("harbour")!.Nodes.Where(node => node.Name == "Berth")];
        m_guests = new WorldCaptain?[m_berths.Length];
        m_mate = null;
        WelcomeMate();
        for (var i = 0; i < m_guests.Length - Free; i++)
            Arrive();
        m_lookAt = Session.FrameIn(SecondsBetweenLooks);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour)
            return;
        WelcomeMate();
        if (Session.Frame < m_lookAt)
            return;
        m_lookAt = Session.FrameIn(SecondsBetweenLooks);
        var gone = Array.FindIndex(m_guests, guest => guest is { Activity: not CaptainActivity.Harbour });
        if (gone >= 0)
            Depart(gone);
        else if (m_guests.Count(guest => guest != null) < m_guests.Length - 1 && Session.Random.Next(5) == 0)
            Arrive();
    }

    private void Arrive()
    {
        var berth = Array.IndexOf(m_guests, null);
        var there = World.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour && captain != m_mate && !m_guests.Contains(captain)).ToList();
        if (berth < 0 || there.Count == 0)
            return;
        // People one knows are met more often.
        var known = there.Where(captain => captain.Guild is { } guild && guild.Id == World.Guilds.PlayersGuild?.Id).ToList();
        var choice = known.Count > 0 && Session.Random.Next(2) == 0 ? known : there;
        var guest = m_guests[berth] = choice[Session.Random.Next(choice.Count)];
        Show(guest, FirstShip + (uint)berth, m_berths[berth].Place, m_berths[berth].Heading);
    }

    /// <summary>Who sails with the player lies beside the player's ship.</summary>
    private void WelcomeMate()
    {
        var mate = Get<Fleets>().Mate;
        if (mate == m_mate)
            return;
        if (m_mate != null)
        {
            Send(new RemoveBoat { object_id = MateShip });
            Send(new Leave { client_id = m_mate.Id });
        }
        m_mate = mate;
        if (mate == null)
            return;
        if (Array.IndexOf(m_guests, mate) is >= 0 and var berth)
            Depart(berth);
        Show(mate, MateShip, s_mateBerth, 0);
    }

    private void Show(WorldCaptain guest, uint objectId, Vector3 place, float heading)
    {
        var ship = guest.Ships[0];
        Send(new Join { client_id = guest.Id, username = guest.Name, infamy = guest.Infamy, xp = guest.Xp, team = 1 });
        var boat = Presence.MakeBoat(objectId, guest.Id, ship.Row, 1, new Proto.Vector3 { x = place.X, y = place.Y, z = place.Z }, heading * MathF.PI / 180);
        if (ship.Skin > 0)
            boat.boat_skin_id = ship.Skin;
        if (ship.Fitting.SkillItems.FirstOrDefault() is { } weapon)
            boat.weapon_item_id = weapon.TypeID;
        Send(boat);
    }

    private void Depart(int berth)
    {
        Send(new RemoveBoat { object_id = FirstShip + (uint)berth });
        Send(new Leave { client_id = m_guests[berth]!.Id });
        m_guests[berth] = null;
    }
}
