using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs a custom battle in which the player only looks on. It goes on while nobody watches.</summary>
public sealed class SpectatedCustomBattle
{
    private const int ShipLevel = 5;

    /// <summary>Most frames that one call catches up with.</summary>
    private const uint MostFramesAtOnce = 60;

    private readonly Match m_match;
    private readonly uint m_map;
    private uint? m_lastFrame;

    public SpectatedCustomBattle(Session session, MapRow map, ArenaRules rules, MatchParticipants.Sides sides)
    {
        m_map = map.ID;
        m_match = SpectatedBattles.MakeMatch(session, map, rules);
        var level = sides.Guests.Count == 0 ? ShipLevel : (int)sides.Guests.Average(guest => guest.Captain.Ships[0].Level);
        var captain = sides.Guests.Count == 0 ? ShipLevel : (int)sides.Guests.Average(guest => guest.Captain.Level);
        MatchParticipants.Fill(m_match, session.Server.World, null, captain, level, int.MaxValue, sides: sides);
        m_match.Finished += () => m_match.Send(BattlePay.MakeResult(m_match));
        m_match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    public bool IsOver => m_match.IsOver;

    /// <summary>Steps the battle up to a frame of the harbour.</summary>
    public void AdvanceTo(uint frame)
    {
        m_match.Listener = null;
        // Another visit counts anew, and while the machine slept nobody fought.
        for (var left = m_lastFrame <= frame ? Math.Min(frame - m_lastFrame.Value, MostFramesAtOnce) : 0; left > 0 && !IsOver; left--)
            m_match.Step();
        m_lastFrame = frame;
    }

    /// <summary>Makes a map on which the player watches the battle from this moment on.</summary>
    public ReplayMap Watch(Session session)
    {
        m_lastFrame = null;
        return SpectatedBattles.Watch(session, m_match, m_map);
    }
}
