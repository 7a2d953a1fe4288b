using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A battle of captains in a room where the player only looks on. It goes on while nobody watches.</summary>
public sealed class CustomBattle
{
    private const int ShipLevel = 5;

    /// <summary>Frames that are caught up with.</summary>
    private const uint LongestLeap = 60;

    private readonly Match m_match;
    private readonly uint m_map;
    private uint? m_lastFrame;

    public CustomBattle(Session session, MapRow map, ArenaRules rules, MatchParticipants.Sides sides)
    {
        m_map = map.ID;
        m_match = SpectatedBattle.NewMatch(session, map, rules);
        var level = sides.Guests.Count == 0 ? ShipLevel : (int)sides.Guests.Average(guest => guest.Skipper.Ships[0].Level);
        var captain = sides.Guests.Count == 0 ? ShipLevel : (int)sides.Guests.Average(guest => guest.Skipper.Level);
        MatchParticipants.Fill(m_match, session.Server.World, null, captain, level, int.MaxValue, sides: sides);
        m_match.Finished += () => m_match.Tell(BattlePay.Tell(m_match));
        m_match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    public bool IsOver => m_match.IsOver;

    /// <summary>Fights on up to a frame of the harbour's.</summary>
    public void GoOn(uint frame)
    {
        m_match.Listener = null;
        // Another visit counts anew, and while the machine slept nobody fought.
        for (var left = m_lastFrame <= frame ? Math.Min(frame - m_lastFrame.Value, LongestLeap) : 0; left > 0 && !IsOver; left--)
            m_match.Step();
        m_lastFrame = frame;
    }

    /// <summary>The battle from this moment on.</summary>
    public ReplayMap Watch(Session session)
    {
        m_lastFrame = null;
        return SpectatedBattle.Join(session, m_match, m_map);
    }
}
