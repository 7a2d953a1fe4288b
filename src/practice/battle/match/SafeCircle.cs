using Zorth.Data;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Practice;

/// <summary>Shrinks the safe circle of a free for all, and damages ships in the storm outside.</summary>
public sealed class SafeCircle : Objective
{
    private readonly ArenaRules.SafeArea[] m_areas;
    private readonly float m_damage;
    private int m_index = -1;

    public SafeCircle(Match match) : base(match)
    {
        m_areas = [.. match.Rules.safe_area];
        m_damage = match.Tables.EffectsOf("").FirstOrDefault(effect => effect.Row.ProcAction == EffectsProcAction.Action.DANGER_ZONE).Detail?.Value ?? 0.04f;
        Centre = match.Map.Last.Length == 0 ? default : match.Map.Last[match.Random.Next(match.Map.Last.Length)];
        Radius = MathF.Max(match.Map.HalfWidth, match.Map.HalfHeight) + match.Map.Corner;
    }

    /// <summary>The middle of all circles, drawn at random. Clients let them shrink round it, so whoever lies safe stays so.</summary>
    public Vector2 Centre { get; }

    public float Radius { get; private set; }

    /// <summary>The circle that comes next, within which bots keep.</summary>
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

    private uint StartOf(int index) => (Match.BattleStart == 0 ? Match.Frame + 150 : Match.BattleStart) + m_areas[index].activation_time;

    private void SendCircle(float radius, uint frame, bool isNext) => Match.Send(MakeMessage(radius, frame, isNext));

    private SafeArea MakeMessage(float radius, uint frame, bool isNext) =>
        new() { timestamp = frame, origin = new Proto.Vector2 { x = Centre.X, y = Centre.Y }, radius = radius, is_next = isNext };

    public override void Step()
    {
        if (m_index + 1 < m_areas.Length)
        {
            var next = m_index + 1;
            var at = Match.BattleStart + m_areas[next].activation_time;
            if (Match.Frame >= at)
            {
                m_index = next;
                Radius = m_areas[next].radius;
                // Told once more in this very frame, or the drawn circle grows back.
                SendCircle(Radius, Match.Frame, false);
                if (next + 1 < m_areas.Length)
                    SendNext(next + 1);
            }
        }
        if (Match.Frame % Frames.PerSecond != 0)
            return;
        foreach (var fighter in Match.Fighters.Where(fighter => fighter.IsAfloat && !IsIn(fighter)).ToArray())
            Match.Damage(fighter, null, null, fighter.MaxHealth * m_damage / (1 - fighter.Defence / 100));
    }

    private bool IsIn(Fighter fighter) => (fighter.Ship!.State.Position.ToPlane() - new PlaneVector(Centre.X, Centre.Y)).magnitude <= Radius;
}
