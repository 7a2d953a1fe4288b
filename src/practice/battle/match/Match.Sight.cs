using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Motion;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

// Which ships a side sees: all that any of its ships has in sight.
public sealed partial class Match
{
    /// <summary>Distance at which a ship sees others, if the table has none for its type.</summary>
    private const float DefaultSight = 24;

    /// <summary>Height above the sea at which the line of sight between two ships begins and ends.</summary>
    private const float LookoutHeight = 0.8f;

    /// <summary>Frames for which a ship stays visible after nobody sees it any more, so that it doesn't flicker behind a rock.</summary>
    private const uint FramesUntilHidden = 45;

    /// <summary>The last frame in which a side saw a ship, by side and captain.</summary>
    private readonly Dictionary<(uint Team, uint Fighter), uint> m_lastSeen = [];

    /// <summary>The enemies that each side's clients show.</summary>
    private readonly HashSet<(uint Team, uint Fighter)> m_visible = [];

    /// <summary>Whether a side sees a captain's ship. Everybody sees wrecks.</summary>
    public bool Sees(uint team, Fighter fighter) => fighter.Team == team || !fighter.IsAfloat || m_visible.Contains((team, fighter.Id));

    private void ForgetSight(uint team, Fighter fighter)
    {
        m_lastSeen.Remove((team, fighter.Id));
        m_visible.Remove((team, fighter.Id));
    }

    /// <summary>Makes a ship visible to all sides, as when it sinks or takes a flag.</summary>
    public void Reveal(Fighter fighter)
    {
        foreach (var team in Teams())
        {
            if (team != fighter.Team && m_visible.Add((team, fighter.Id)))
                SendVisibility(team, fighter, true);
        }
    }

    /// <summary>Finds out which ships each side sees now, and informs the players of changes.</summary>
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
                // Smoke hides a ship at once.
                var isSeen = m_lastSeen.TryGetValue(key, out var last) && Frame - last <= (fighter.HasBuff("HIDDEN") ? 0 : FramesUntilHidden);
                if (isSeen ? m_visible.Add(key) : m_visible.Remove(key))
                    SendVisibility(team, fighter, isSeen);
            }
        }
    }

    private void SendVisibility(uint team, Fighter fighter, bool isSeen)
    {
        if (Listener == null)
            return;
        foreach (var other in m_fighters)
        {
            if (other.Team == team && other.Bot == null)
                Send(isSeen ? MakeVisibilityGained(fighter) : new VisibilityLost { ship_id = fighter.Ship!.Id, timestamp = Frame }, only: other);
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
        // A side that has no ship left, and gets none, only watches: it sees everybody.
        if (!Rules.Respawns() && !m_fighters.Exists(other => other.Team == team && other.IsAfloat))
            return true;
        // A flag is seen wherever it is carried, through smoke too.
        if (fighter.CarriedFlag != 0)
            return true;
        if (fighter.HasBuff("HIDDEN"))
            return false;
        var position = fighter.Ship!.State.Position;
        foreach (var other in m_fighters)
        {
            if (other.Team != team || !other.IsAfloat)
                continue;
            var otherPosition = other.Ship!.State.Position;
            var range = other.Fitting.Ship.Sight ?? DefaultSight;
            if (Vector3.DistanceSquared(otherPosition, position) <= range * range && Cover.Hit(otherPosition with { Y = LookoutHeight }, position with { Y = LookoutHeight }) == null)
                return true;
        }
        return false;
    }
}
