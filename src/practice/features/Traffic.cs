/*
 * Fills the berths of the harbour map with skippers from World.Online and exchanges them over
 * time. EnterHub reads the berths and seats the first guests; Step then looks again every few
 * seconds and makes at most one change, through Arrive or Depart. The berth's index ties it all
 * together: it picks the place on the map, the slot in m_guests and the object id of the ship.
 */
using Zorth.Battle;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Other captains lie in the harbour beside the player, come and go.</summary>
[HubOrder(HubStep.Rest)]
public sealed class Traffic : Feature
{
    /// <summary>
    /// Object ids count up from here by berth index, so the ship in berth 3 is object 103 and
    /// Depart can name it without a stored id.
    /// </summary>
    private const uint FirstShip = 100;
    private const int SecondsBetweenLooks = 4;

    /// <summary>So many berths stay free for those who come.</summary>
    private const int Free = 2;

    private MapNode[] m_berths = [];
    private Skipper?[] m_guests = [];
    private uint m_lookAt;

    protected internal override void EnterHub()
    {
        m_berths = [.. MapFiles.Load("harbour")!.Nodes.Where(node => node.Name == "Berth")];
        m_guests = new Skipper?[m_berths.Length];
        for (var i = 0; i < m_guests.Length - Free; i++)
            Arrive();
        m_lookAt = Session.FrameIn(SecondsBetweenLooks);
    }

    protected internal override void Step()
    {
        if (Session.Map is not HubMap || Session.Frame < m_lookAt)
            return;
        m_lookAt = Session.FrameIn(SecondsBetweenLooks);
        // An empty berth is null and doesn't match the pattern, so this finds only a guest who has
        // left the harbour.
        var gone = Array.FindIndex(m_guests, guest => guest is { Whereabouts: not Whereabouts.Harbour });
        // A departure comes first. Otherwise about one look in five lets somebody in, but only
        // while two or more berths are empty, so one stays free.
        if (gone >= 0)
            Depart(gone);
        else if (m_guests.Count(guest => guest != null) < m_guests.Length - 1 && Session.Dice.Next(5) == 0)
            Arrive();
    }

    private void Arrive()
    {
        var berth = Array.IndexOf(m_guests, null);
        var there = World.Online.Where(skipper => skipper.Whereabouts == Whereabouts.Harbour && !m_guests.Contains(skipper)).ToList();
        if (berth < 0 || there.Count == 0)
            return;
        // People one knows are met more often.
        var known = there.Where(skipper => skipper.Guild is { } guild && guild.Id == World.Guilds.PlayersGuild?.Id).ToList();
        // Half the time only guild mates are drawn from, else everyone: with 2 mates among 10
        // skippers, a mate comes in 60% of cases.
        var choice = known.Count > 0 && Session.Dice.Next(2) == 0 ? known : there;
        var guest = m_guests[berth] = choice[Session.Dice.Next(choice.Count)];
        var ship = guest.Ships[0];
        var (place, heading) = (m_berths[berth].Place, m_berths[berth].Heading);
        Send(new Join { client_id = guest.Id, username = guest.Name, infamy = guest.Infamy, xp = guest.Xp, team = 1 });
        var boat = Presence.MakeBoat(FirstShip + (uint)berth, guest.Id, ship.Row, 1, new Proto.Vector3 { x = place.X, y = place.Y, z = place.Z }, heading * MathF.PI / 180);
        if (ship.Paint > 0)
            boat.boat_skin_id = ship.Paint;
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
