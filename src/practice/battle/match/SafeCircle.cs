using Zorth.Data;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Practice;

/// <summary>Shrinks the safe circle of a free for all, and damages ships in the storm outside.</summary>
public sealed class SafeCircle : Objective
{
    /// <summary>Frames from the countdown's start to the battle's, as assumed until the battle has started.</summary>
    private const uint UsualCountdown = 150;

    private readonly ArenaRules.SafeArea[] m_areas;
    /// <summary>The share of a ship's full health that it loses each second outside the circle.</summary>
    private readonly float m_damageShare;

    /// <summary>The index of the present circle; -1 before the first has shrunk.</summary>
    private int m_index = -1;

    public SafeCircle(Match match) : base(match)
    {
        m_areas = [.. match.Rules.safe_area];
        m_damageShare = match.Tables.MatchEffects.FirstOrDefault(effect => effect.Row.ProcAction == EffectsProcAction.Action.DANGER_ZONE).Detail?.Value ?? 0.04f;
        Centre = match.Map.LastCircles.Length == 0 ? default : match.Map.LastCircles[match.Random.Next(match.Map.LastCircles.Length)];
        Radius = MathF.Max(match.Map.HalfWidth, match.Map.HalfHeight) + match.Map.Corner;
    }

    /// <summary>The centre of all circles, drawn at random. Clients show each circle shrinking around it, so a ship that is safe in the next one needn't move.</summary>
    public Vector2 Centre { get; }

    public float Radius { get; private set; }

    /// <summary>The next circle, or the last one once it has come. Bots stay within it.</summary>
    public (Vector2 Centre, float Radius) Next => (Centre, m_index + 1 < m_areas.Length ? m_areas[m_index + 1].radius : Radius);

    public override void Start()
    {
        SendCircle(Radius, Match.Frame, false);
        if (m_areas.Length > 0)
            SendNext(0);
    }

    public override IEnumerable<object> MakeStateMessages()
    {
        yield return MakeMessage(Radius, Match.Frame, false);
        if (m_index + 1 < m_areas.Length)
            yield return MakeMessage(m_areas[m_index + 1].radius, StartOf(m_index + 1), true);
    }

    private void SendNext(int index) => SendCircle(m_areas[index].radius, StartOf(index), true);

    private uint StartOf(int index) => (Match.BattleStart == 0 ? Match.Frame + UsualCountdown : Match.BattleStart) + m_areas[index].activation_time;

    private void SendCircle(float radius, uint frame, bool isNext) => Match.Send(MakeMessage(radius, frame, isNext));

    private SafeArea MakeMessage(float radius, uint frame, bool isNext) =>
        new() { timestamp = frame, origin = new Proto.Vector2 { x = Centre.X, y = Centre.Y }, radius = radius, is_next = isNext };

    public override void Step()
    {
        if (m_index + 1 < m_areas.Length)
        {
            var next = m_index + 1;
            var start = Match.BattleStart + m_areas[next].activation_time;
            if (Match.Frame >= start)
            {
                m_index = next;
                Radius = m_areas[next].radius;
                // Sent again in the frame in which it is reached, since clients would else draw the old circle again.
                SendCircle(Radius, Match.Frame, false);
                if (next + 1 < m_areas.Length)
                    SendNext(next + 1);
            }
        }
        if (Match.Frame % Frames.PerSecond != 0)
            return;
        foreach (var fighter in Match.Fighters.Where(fighter => fighter.IsAfloat && !IsIn(fighter)).ToArray())
            Match.Damage(fighter, null, null, fighter.MaxHealth * m_damageShare / (1 - fighter.Defence / 100));
    }

    private bool IsIn(Fighter fighter) => (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(Centre.X, Centre.Y)).magnitude <= Radius;
}
