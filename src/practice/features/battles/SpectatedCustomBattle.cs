using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A custom battle without the player, who may watch it. It goes on while the player is in the harbour.</summary>
public sealed class SpectatedCustomBattle
{
    /// <summary>Level of captains and ships if no captain has joined who could set it.</summary>
    private const int DefaultLevel = 5;

    /// <summary>Most frames that one call simulates.</summary>
    private const uint MaxFramesPerCall = 60;

    private readonly Match m_match;
    private readonly uint m_mapId;

    /// <summary>The harbour's frame up to which the battle is simulated; null before the first one of this visit.</summary>
    private uint? m_lastFrame;

    public SpectatedCustomBattle(Session session, MapRow map, ArenaRules rules, MatchParticipants.Sides sides)
    {
        m_mapId = map.ID;
        m_match = SpectatedBattles.MakeMatch(session, map, rules);
        var shipLevel = sides.Guests.Count == 0 ? DefaultLevel : (int)sides.Guests.Average(guest => guest.Captain.Ships[0].Level);
        var captainLevel = sides.Guests.Count == 0 ? DefaultLevel : (int)sides.Guests.Average(guest => guest.Captain.Level);
        MatchParticipants.Fill(m_match, session.Server.World, new() { CaptainLevel = captainLevel, ShipLevel = shipLevel }, sides: sides);
        m_match.Finished += () => m_match.Send(BattlePay.MakeResult(m_match));
        m_match.Start(StaticData.GetConfigFloat("COMBAT_PRE_BATTLE_WAIT"));
    }

    public bool IsOver => m_match.IsOver;

    /// <summary>Simulates the battle up to a frame of the harbour.</summary>
    public void AdvanceTo(uint frame)
    {
        m_match.Listener = null;
        // Each visit to the harbour counts its frames anew. After a long pause, as when the computer slept, the battle doesn't catch up.
        for (var remaining = m_lastFrame <= frame ? Math.Min(frame - m_lastFrame.Value, MaxFramesPerCall) : 0; remaining > 0 && !IsOver; remaining--)
            m_match.Step();
        m_lastFrame = frame;
    }

    /// <summary>Makes a map on which the player watches the battle from this moment on.</summary>
    public ReplayMap Watch(Session session)
    {
        m_lastFrame = null;
        return SpectatedBattles.Watch(session, m_match, m_mapId);
    }
}
