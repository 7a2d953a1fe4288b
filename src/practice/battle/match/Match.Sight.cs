using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Motion;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

// Who sees whom: ships tell their side what they see.
public sealed partial class Match
{
    private const float UsualSight = 24;

    /// <summary>Height above the sea from which a crew looks out, and at which it is seen.</summary>
    private const float LookoutHeight = 0.8f;

    /// <summary>Frames for which a ship stays in view after it was lost, so that it doesn't flicker behind a rock.</summary>
    private const uint SightLasts = 45;

    /// <summary>Last frame in which a side saw a ship, by side and captain.</summary>
    private readonly Dictionary<(uint Team, uint Fighter), uint> m_lastSeen = [];
    private readonly HashSet<(uint Team, uint Fighter)> m_visible = [];

    /// <summary>Whether a side sees a ship; everybody sees wrecks.</summary>
    public bool Sees(uint team, Fighter fighter) => fighter.Team == team || !fighter.IsAfloat || m_visible.Contains((team, fighter.Id));

    private void ForgetSight(uint team, Fighter fighter)
    {
        m_lastSeen.Remove((team, fighter.Id));
        m_visible.Remove((team, fighter.Id));
    }

    /// <summary>Shows a ship to all sides: a wreck, which burns, or one that takes a flag.</summary>
    public void Reveal(Fighter fighter)
    {
        foreach (var team in Teams())
        {
            if (team != fighter.Team && m_visible.Add((team, fighter.Id)))
                SendVisibility(team, fighter, true);
        }
    }

    private void UpdateSight()
    {
        foreach (var fighter in m_fighters)
        {
            if (!fighter.IsAfloat)
                continue;
            foreach (var team in Teams())
            {
                if (team == fighter.Team)
                    continue;
                var key = (team, fighter.Id);
                if (IsInSight(team, fighter))
                    m_lastSeen[key] = Frame;
                // Smoke hides at once.
                var seen = m_lastSeen.TryGetValue(key, out var last) && Frame - last <= (fighter.HasBuff("HIDDEN") ? 0 : SightLasts);
                if (seen ? m_visible.Add(key) : m_visible.Remove(key))
                    SendVisibility(team, fighter, seen);
            }
        }
    }

    private void SendVisibility(uint team, Fighter fighter, bool seen)
    {
        if (Listener == null)
            return;
        foreach (var other in m_fighters)
        {
            if (other.Team == team && other.Bot == null)
                Send(seen ? MakeVisibilityGained(fighter) : new VisibilityLost { ship_id = fighter.Ship!.Id, timestamp = Frame }, only: other);
        }
    }

    public VisibilityGained MakeVisibilityGained(Fighter fighter)
    {
        Span<byte> packed = stackalloc byte[ShipPhysUpdate.LongestLength];
        var length = PhysUtil.Pack(fighter.Ship!.State, fighter.Ship.Id, fighter.Ship.Frame, false).encode(packed);
        return new VisibilityGained { ship_id = fighter.Ship.Id, timestamp = fighter.Ship.Frame, ship_phys_update = packed[..length].ToArray() };
    }

    private bool IsInSight(uint team, Fighter fighter)
    {
        // Who is out of a battle of all against all may watch anybody.
        if (!Rules.Respawns() && !m_fighters.Exists(other => other.Team == team && other.IsAfloat))
            return true;
        // A flag is seen wherever it is carried, through smoke too.
        if (fighter.CarriedFlag != 0)
            return true;
        if (fighter.HasBuff("HIDDEN"))
            return false;
        var at = fighter.Ship!.State.Position;
        foreach (var other in m_fighters)
        {
            if (other.Team != team || !other.IsAfloat)
                continue;
            var eye = other.Ship!.State.Position;
            var reach = other.Fitting.Ship.Sight ?? UsualSight;
            if (Vector3.DistanceSquared(eye, at) <= reach * reach && Cover.Hit(eye with { Y = LookoutHeight }, at with { Y = LookoutHeight }) == null)
                return true;
        }
        return false;
    }
}
